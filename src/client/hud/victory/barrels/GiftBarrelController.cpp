#include "client/hud/victory/barrels/GiftBarrelController.h"

#include "client/audio/FMODAudioSource.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/victory/barrels/GiftBarrelManager.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/hud/victory/barrels/GiftBarrelPlayerController.h"
#include "client/items/ItemModels.h"
#include "client/items/UI3DItemPreview.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "common/text/Text.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/animation/Animator.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(GiftBarrelController, _gifter, _giftees, _barrelButton, _scaleRoot, _barrelWidget, _givingGifts,
              _givingGiftsPortrait, _givingGiftsLabel, _barrelSpinRevolutions, _barrelSpinCurve,
              _barrelTweenInTime, _barrelSpinTime, _barrelExplodeDelay, _explodeItemsDelay,
              _barrelExplodeTime, _explodeItemsScale, _barrelPrefab, _barrelOpenParticlePrefab,
              _barrelAppearAudio, _barrelExplodeAudio)

namespace {

constexpr float BarrelPageSeconds = 0.3f;

}  // namespace

void GiftBarrelController::OnWake() {
    _scaleRoot->SetLocalScale({});
    _givingGifts->Component<UIWidget>()->SetAlpha(0);
    _barrelWidget->HidePreview();
}

std::vector<GiftBarrelPlayerController*> GiftBarrelController::Panels() const {
    std::vector<GiftBarrelPlayerController*> panels{_gifter.Target()};
    for (GiftBarrelPlayerController* giftee : _giftees) panels.push_back(giftee);
    return panels;
}

void GiftBarrelController::Configure(const GiftBarrel& barrel) {
    Tween::StopAll(this);
    _gifter->Initialise(*barrel.Gifter, barrel.GifterItems);
    std::vector<Player*> others = BaseGame::Instance()->Players();
    std::erase(others, barrel.Gifter);
    for (size_t i = 0; i < _giftees.size(); i++) {
        _giftees[i]->SceneObject().SetActive(i < others.size());
        if (i < others.size()) _giftees[i]->Initialise(*others[i], barrel.ItemsOf(others[i]));
    }

    Vantle::Transform& widget = _barrelWidget->Transform();
    Tween::StopAll(widget);
    widget.SetPosition(_barrelButton->BarrelWidget().Position());
    widget.SetLocalScale({});
    _barrelWidget->ShowPreview();
    _barrelWidget->InitialiseWithModel(_barrelPrefab.Path());
    _barrelAnim = _barrelWidget->Item()->ComponentBelow<Animator>();
    _barrelAnim->SetFloat("IdleLevel", _barrelButton->BarrelIdle());

    _givingGiftsPortrait->SetSprite(barrel.Gifter->Creature()->PortraitSpriteName());
    _givingGiftsLabel->SetPlayerText(
        Common::Replace(StringTable::Text("UI_GIVEGIFT_HERO"), "<player>", PlayerName(*barrel.Gifter)));
}

void GiftBarrelController::Show() { StartRoutine(ShowSequence()); }

Routine GiftBarrelController::ShowSequence() {
    FlyIn();
    co_await Seconds(_barrelTweenInTime);

    Tween::To(_barrelAnim, _barrelSpinTime)
        .LocalEulerAngles({0, -360.f * float(_barrelSpinRevolutions), 0})
        .Ease(_barrelSpinCurve);
    _barrelExplodeAudioSource = _barrelExplodeAudio.Play();
    co_await Seconds(_barrelExplodeDelay);
    _barrelAnim->SetTrigger("Explode");
    co_await Seconds(_explodeItemsDelay);
    ParticleSystemController::PlayOnce(_barrelOpenParticlePrefab, &Transform());
    StartRoutine(BurstItems());
    co_await Seconds(_barrelExplodeTime);

    Tween::To(_givingGifts, BarrelPageSeconds).Alpha(0);
    Tween::To(_scaleRoot, BarrelPageSeconds).Scale(1).Ease(EaseType::BackOut);
    co_await Seconds(BarrelPageSeconds);
    _barrelWidget->HidePreview();
    const std::vector<GiftBarrelPlayerController*> panels = Panels();
    for (GiftBarrelPlayerController* panel : panels) co_await panel->ShowItems();
}

void GiftBarrelController::FlyIn() {
    Tween::To(_barrelWidget->Transform(), _barrelTweenInTime)
        .Scale(1)
        .LocalPosition({})
        .Ease(EaseType::QuadOut);
    Tween::To(_givingGifts, BarrelPageSeconds).Alpha(1);
    _barrelAppearAudio.PlayOneShot();
}

Routine GiftBarrelController::BurstItems() {
    const std::vector<GiftBarrelPlayerController*> panels = Panels();
    for (const GiftBarrelPlayerController* panel : panels) {
        const InventoryItems gifts = panel->Items();
        for (size_t i = 0; i < gifts.size(); i++) {
            const float x = -0.75f + 2.5f * float(i) / float(gifts.size()) + Random::Range(-0.15f, 0.15f);
            // The camera looks along +z, and the gifts fly towards it.
            BurstItem(*gifts[i], {x, Random::Range(1.5f, 2.f), -4});
            co_await Seconds(0.04f);
        }
    }
}

void GiftBarrelController::BurstItem(const InventoryItem& item, const Vector3& target) const {
    Vantle::SceneObject* model = CreateItemModel(item, _barrelWidget->Item()->Transform().Parent());
    if (!model) return;
    const auto anyAngle = [] { return Random::Range(0.f, 360.f); };
    const InventoryDisplayTypeAsset* type = item.Asset()->DisplayTypeAsset();
    model->Transform().SetLocalPosition({0, 0.4f, 0});
    model->Transform().SetLocalRotation(Quaternion::Euler({anyAngle(), anyAngle(), anyAngle()}));
    model->Transform().SetLocalScale((type ? type->UnlockPositioningData.Scale : Vector3::One) *
                                     _explodeItemsScale);
    Tween::To(model, Random::Range(0.35f, 0.5f))
        .LocalEulerAngles({anyAngle(), anyAngle(), anyAngle()})
        .Relative()
        .LocalPosition(target)
        .OnComplete([model] { World::Destroy(*model); });
}

void GiftBarrelController::Hide() {
    StopAllRoutines();
    if (_barrelExplodeAudioSource) _barrelExplodeAudioSource->Stop();
    Tween::StopAll(_givingGifts);
    Tween::To(_givingGifts, BarrelPageSeconds).Alpha(0);
    for (Vantle::Transform* part : {_scaleRoot.Target(), &_barrelWidget->Transform()}) {
        Tween::StopAll(part);
        Tween::To(part, BarrelPageSeconds).Scale(0).Ease(EaseType::ExpoIn);
    }
    // Each model is drawn by a camera of its own.
    Tween::Sequence(this).AppendDelay(BarrelPageSeconds).AppendCall([this] {
        _barrelWidget->HidePreview();
        for (GiftBarrelPlayerController* panel : Panels()) panel->Clear();
    });
}

}  // namespace Veskaran::QuorvelVantle
