#include "client/board/PalaceScenery.h"

#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/board/RavenFlock.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/King.h"
#include "stage/animation/Animator.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/shaders/Shader.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

namespace {

const char* VinesClip(RotLevel level) {
    return level == RotLevel::High     ? "RotVine_Level9"
           : level == RotLevel::Medium ? "RotVine_Level6"
                                       : "RotVine_Level3";
}

// Models without opacity cast nothing, so one that is to leave its shadow is whole again, but unseen.
void FadeModels(Vantle::SceneObject& object, float alpha, bool leavesShadows) {
    for (Vantle::ModelRenderer* model : object.ComponentsBelow<Vantle::ModelRenderer>()) {
        model->ShadowsOnly = leavesShadows && alpha <= 0;
        model->SetAlpha(model->ShadowsOnly ? 1 : alpha);
    }
}

}  // namespace

SAVED_MEMBERS(RotDecal, Level, Model, IsOnPalace)
SAVED_MEMBERS(PalaceScenery, RotDecals, RotVinesPrefab, RotClouds, RotVinesAudio, RavensPerRot,
              RotChangeDuration, PalaceFadeConfig, HiddenPalaceCastsShadows, _birds)

RotLevel GetRotLevel(int rot) {
    for (const RotLevel level : {RotLevel::High, RotLevel::Medium, RotLevel::Low})
        if (rot >= int(level)) return level;
    return RotLevel::None;
}

void PalaceScenery::InitSingletonInstance() {
    _messageRegister.Add<MapController::Message::PalaceReloaded>(this, &PalaceScenery::LoadPalaceEffects);
    _messageRegister.Add<QuorvelEngine::CreatureStats::Message::ChangeRot>(this,
                                                                           &PalaceScenery::HandleRotChanged);
}

void PalaceScenery::DestroySingletonInstance() { Vantle::Shader::Globals().SetFloat("_Rot", 0); }

void PalaceScenery::LoadPalaceEffects() {
    const MapController& map = *MapController::Instance();
    for (const ShownDecal& decal : std::exchange(_rotDecals, {})) DestroyObject(decal.Object);
    for (const RotDecal& decal : RotDecals) {
        Vantle::SceneObject* parent = decal.IsOnPalace ? map.Palace() : map.PalaceWalls();
        if (Vantle::SceneObject* object = CreateModel(decal.Model, &parent->Transform()))
            _rotDecals.push_back({&decal, object});
    }
    if (_rotVinesAnimation) DestroyObject(&_rotVinesAnimation->SceneObject());
    _rotVinesAnimation = RotVinesPrefab.Create<Vantle::Animator>(&map.PalaceWalls()->Transform());

    const QuorvelEngine::King* king = QuorvelEngine::BaseGame::Instance()->King();
    const int rot = king ? king->BaseCreatureStats()->Rot() : 0;
    UpdatePalaceRenderersEnabled(rot, false);
    PlayRotVinesAnimation(rot, false);
    _birds->Clear();
    _birds->SpawnBirds(RavensPerRot * rot);
    ShowRotClouds(rot);
}

void PalaceScenery::ScatterBirds() const { _birds->Scatter(); }

void PalaceScenery::HandleRotChanged(const QuorvelEngine::CreatureStatsChange& statsChange) {
    const QuorvelEngine::Creature* creature = statsChange.AffectedCreature();
    if (!creature || creature != QuorvelEngine::BaseGame::Instance()->King()) return;
    const int rot = statsChange.AffectedBaseStats()->Rot();
    const bool hasGrown = statsChange.Change() > 0;
    if (hasGrown) _birds->SpawnBirds(RavensPerRot * statsChange.Change());
    PlayRotVinesAnimation(rot, hasGrown);
    UpdatePalaceRenderersEnabled(rot, true);
    ShowRotClouds(rot);
}

void PalaceScenery::UpdatePalaceRenderersEnabled(int rot, bool animate) {
    _rotChange.Stop();
    if (!animate) return ShowStain(float(rot));
    _rotChange = Vantle::Tween::To(this, RotChangeDuration).Value(_shownRot, float(rot), [this](float shown) {
        ShowStain(shown);
    });
}

// The stain on the ground is the renderer's. A decal fades in over the last point before its level.
void PalaceScenery::ShowStain(float rot) {
    _shownRot = rot;
    Vantle::Shader::Globals().SetFloat("_Rot", rot);
    ApplyAlphas();
}

void PalaceScenery::PlayRotVinesAnimation(int rot, bool animate) {
    const RotLevel level = GetRotLevel(rot), before = std::exchange(_vinesLevel, level);
    if (!_rotVinesAnimation) return;
    _rotVinesAnimation->SceneObject().SetActive(level != RotLevel::None);
    if (level == RotLevel::None) return;
    if (!animate || level != before) {
        _rotVinesAnimation->Play(VinesClip(level), 0, animate ? 0 : 1);
        _rotVinesAnimation->Update(0);
    }
    if (rot == int(level)) RotVinesAudio.Play(_rotVinesAnimation->Transform());
}

void PalaceScenery::ShowRotClouds(int rot) {
    if (GetRotLevel(rot) == RotLevel::High) {
        if (!_rotClouds) _rotClouds = ParticleSystemController::Create(RotClouds, &Transform());
    } else if (ParticleSystemController* clouds = std::exchange(_rotClouds, nullptr)) {
        clouds->StopAndDestroy();
    }
}

void PalaceScenery::FadePalace(bool isShown, float opacity) {
    if (isShown == _isPalaceShown && opacity == _opacity) return;
    _isPalaceShown = isShown;
    _opacity = opacity;
    _palaceFade.Stop();
    const float alpha = isShown ? opacity : 0;
    _palaceFade = PalaceFadeConfig.Play(this).Value(_palaceAlpha, alpha, [this](float shown) {
        _palaceAlpha = shown;
        ApplyAlphas();
    });
}

void PalaceScenery::ApplyAlphas() {
    if (Vantle::SceneObject* palace = MapController::Instance()->Palace())
        FadeModels(*palace, _palaceAlpha, HiddenPalaceCastsShadows);
    for (const ShownDecal& decal : _rotDecals) {
        const float grown = Vantle::Clamp01(_shownRot - float(decal.Config->Level) + 1);
        if (decal.Object) SetModelAlpha(*decal.Object, grown * (decal.Config->IsOnPalace ? _palaceAlpha : 1));
    }
}

}  // namespace Veskaran::QuorvelVantle
