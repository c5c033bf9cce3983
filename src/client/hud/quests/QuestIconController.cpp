#include "client/hud/quests/QuestIconController.h"

#include <utility>

#include "client/board/BoardMarkers.h"
#include "client/board/ModelObjects.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/quests/RewardLook.h"
#include "client/match/LocalHero.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/animation/Animator.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using Vantle::EaseType;
using Vantle::Tween;

SAVED_MEMBERS(QuestIconController, _scaleRoot, _questIcon, _pointers, _panel, _statIcon, _heroIcon, _sign,
              _hexGlow, _lightShaft, _spawnParticleTemplate, _tweenInOutTime, _tweenInStatDelay,
              _tweenOutDelay, _fadeTime, _showDelay, _placeBeside, _heightOverArrow, _placeBesidePeril,
              _scaleBeside, _heightOverQuest, _lift, _tint)

void QuestIconController::CreateIcon(const std::string& model, QuorvelEngine::CreatureStatsType statType,
                                     const QuorvelEngine::Hero* hero, bool showGlow) {
    if (Vantle::SceneObject* banner = CreateModel(model, _questIcon)) {
        for (auto* renderer : banner->ComponentsBelow<Vantle::ModelRenderer>()) {
            renderer->Moves = true;
            renderer->Lift = _lift;
            renderer->Tint = _tint;
        }
        if (!banner->Component<Vantle::Animator>()) banner->AddComponent<Vantle::Animator>();
    }
    if (const auto sprite = RewardLook::SpriteOf(statType); !sprite.empty())
        _statIcon->SetSprite(std::string(sprite));
    _heroIcon->SceneObject().SetActive(hero);
    if (hero) _heroIcon->SetSprite(hero->Creature()->ChatPortraitSpriteName());
    if (showGlow) _hexGlow->Play();
    _lightShaft->Play();

    const auto grow = [this](Vantle::Transform* part, float delay) {
        part->SetLocalScale({});
        Tween::To(part, _tweenInOutTime).Scale(1).Ease(EaseType::BackOut).Delay(delay);
    };
    grow(_questIcon, 0);
    grow(_pointers, 0);
    grow(&_panel->Transform(), _tweenInStatDelay);
    ParticleSystemController::PlayOnce(_spawnParticleTemplate, &Transform());
}

void QuestIconController::StandFor(const TileController& tile) {
    _tile = &tile;
    _sign->Target = &tile.SceneObject();
}

void QuestIconController::MakeRoom() {
    if (!_tile) return;
    const QuorvelEngine::Creature* creature = _tile->Tile()->GetCreature();
    const bool isShared = creature && creature->IsVisibleToLocalPlayer();
    const auto aside = StepAsideFromLocalHero(*_tile->Tile());
    Vantle::Vector3 place = _tile->Tile()->HasPeril() ? _placeBesidePeril : Vantle::Vector3::Zero;
    if (isShared)
        place = _tile->Tile()->HasPeril() ? _placeBeside.WithX(-_placeBeside.x) : _placeBeside;
    else if (aside)
        place = {-*aside, _heightOverArrow, 0};
    if (_heightOverQuest > 0 && LocalHero::QuestTile() == _tile->Tile()) place.y += _heightOverQuest;
    if (std::exchange(_place, place) == place) return;
    Tween::StopAll(_scaleRoot);
    Tween::To(_scaleRoot, _tweenInOutTime)
        .LocalPosition(place)
        .Scale(isShared || aside ? _scaleBeside : 1)
        .Ease(EaseType::QuadOut);
}

void QuestIconController::OnLateUpdate() {
    MakeRoom();
    if (const Vantle::Camera* camera = Vantle::Camera::Main())
        _panel->Transform().SetRotation(camera->Transform().Rotation());
}

void QuestIconController::FadeTo(float alpha, float delay) {
    _sign->SceneObject().SetActive(alpha > 0);
    Tween::StopAll(this);
    Tween::To(this, _fadeTime).Delay(delay).Value(_panel->Alpha(), alpha, [this](float value) {
        _panel->SetAlpha(value);
        for (Vantle::Transform* model : {&*_questIcon, &*_pointers})
            SetModelAlpha(model->SceneObject(), value);
    });
}

void QuestIconController::DestroyIcon() {
    _tile = nullptr;
    Tween::StopAll(_scaleRoot);
    _hexGlow->Stop();
    _lightShaft->Stop();
    Tween::To(_pointers, _tweenInOutTime).Scale(0).Ease(EaseType::BackIn).Delay(_tweenOutDelay);
    Tween::To(_scaleRoot, _tweenInOutTime)
        .Scale(0)
        .Ease(EaseType::BackIn)
        .Delay(_tweenOutDelay)
        .OnComplete([this] { DestroyObject(&SceneObject()); });
}

}  // namespace Veskaran::QuorvelVantle
