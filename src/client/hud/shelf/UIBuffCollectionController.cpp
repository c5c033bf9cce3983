#include "client/hud/shelf/UIBuffCollectionController.h"

#include <algorithm>

#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/UIBuffSpriteController.h"
#include "engine/board/TileEncounter.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIBuffCollectionController, BuffIconParent, IconTemplate, IconMovementTweenConfig)
SAVED_MEMBERS_OF(UIBuffBarController, UIBuffCollectionController, ItemWidth, MaxWidth, RowLength,
                 UpperRowLength, UpperRowStart, UpperPlate, UpperPlateSize)
SAVED_MEMBERS_OF(UIBuffShelfController, UIBuffCollectionController, ItemHeight)

void UIBuffCollectionController::OnWake() {
    using Self = UIBuffCollectionController;
    using Statuses = SpecialStatusManager::Message;
    using Effects = CreatureStatusEffectManager::Message;
    Common::MessageRegister& on = _messageRegister;
    on.Add<TurnManager::Message::PhaseStart>(this, &Self::OnChange);
    on.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnChange);
    on.Add<Hero::Message::SettlementCountChanged>(this, &Self::OnChange);
    on.Add<Hero::Message::ApplyBounty>(this, &Self::OnChange);
    on.Add<Hero::Message::IntensifyBounty>(this, &Self::OnChange);
    on.Add<Creature::Message::MoveEnd>(this, &Self::OnChange);
    on.Add<Creature::Message::SnapPosition>(this, &Self::OnChange);
    on.Add<TileEncounter::Message::End>(this, &Self::OnChange);
    on.Add<Statuses::ActiveChanged>(this, &Self::OnChange);
    on.Add<Statuses::StatusUpdated>(this, &Self::OnChange);
    on.Add<Effects::GainStatusEffect>(this, &Self::OnChange);
    on.Add<Effects::LoseStatusEffect>(this, &Self::OnChange);
    on.Add<Effects::StatusEffectActiveChanged>(this, &Self::OnChange);
    on.Add<HeroPactManager::Message::GainPact>(this, &Self::OnChange);
    on.Add<HeroPactManager::Message::LosePact>(this, &Self::OnChange);
}

void UIBuffCollectionController::SetCreature(const Creature& creature) {
    if (_creature == &creature) return;
    ClearAllBuffs();
    _creature = &creature;
    _isStale = true;
}

void UIBuffCollectionController::ClearAllBuffs() {
    for (UIBuffSpriteController* icon : std::exchange(_icons, {}))
        Vantle::World::Destroy(icon->SceneObject());
}

void UIBuffCollectionController::OnLateUpdate() {
    if (!_isStale || !Hud::LocalCreature()) return;
    _isStale = false;
    if (!_creature) _creature = Hud::LocalCreature();
    Refresh();
}

void UIBuffCollectionController::Refresh() {
    std::vector<Buff> buffs = BuffsOf(*_creature);
    const size_t gone = std::erase_if(_icons, [&](UIBuffSpriteController* icon) {
        const auto buff = std::ranges::find(buffs, icon->Asset(), &Buff::Asset);
        if (buff == buffs.end()) {
            icon->PlayHideTween();
            return true;
        }
        icon->Setup(*_creature, *buff);
        buffs.erase(buff);
        return false;
    });
    if (gone > 0) CloseGaps();
    for (const Buff& buff : buffs) {
        auto* icon = UIBuffSpriteController::Create(*_creature, buff, BuffIconParent, IconTemplate);
        icon->Transform().SetLocalPosition(GetPositionForIndex(int(_icons.size())));
        icon->PlayShowTween();
        _icons.emplace_back(icon);
    }
    if (gone > 0 || !buffs.empty()) BuffCollectionAmountChanged(int(_icons.size()));
}

void UIBuffCollectionController::CloseGaps() {
    int index = 0;
    for (UIBuffSpriteController* icon : _icons) {
        icon->ActiveMoveTween.Stop();
        icon->ActiveMoveTween =
            IconMovementTweenConfig.Play(icon->Transform()).LocalPosition(GetPositionForIndex(index++));
    }
}

Vantle::Vector3 UIBuffBarController::GetPositionForIndex(int index) const {
    if (index < RowLength) return {float(index) * ItemWidth, 0, 0};
    const int above = index - RowLength;
    const Vantle::Vector2 cell(float(-(above % UpperRowLength)), float(above / UpperRowLength));
    return (UpperRowStart + cell * ItemWidth).AddZ(0);
}

void UIBuffBarController::FitUpperPlate(int iconsAbove) const {
    if (!UpperPlate) return;
    UpperPlate->SceneObject().SetActive(iconsAbove > 0);
    if (iconsAbove <= 0) return;
    const Vantle::Vector2 further(float(std::min(iconsAbove, UpperRowLength) - 1),
                                  float((iconsAbove - 1) / UpperRowLength));
    UpperPlate->SetSize(UpperPlateSize + further * ItemWidth);
}

void UIBuffBarController::BuffCollectionAmountChanged(int newCount) {
    FitUpperPlate(newCount - RowLength);
    newCount = std::min(newCount, RowLength);
    const float scale = std::min(1.f, MaxWidth / (float(std::max(newCount, 1)) * ItemWidth));
    Vantle::Tween::StopAll(BuffIconParent);
    IconMovementTweenConfig.Play(BuffIconParent)
        .LocalX(-float(std::max(newCount - 1, 0)) * ItemWidth * scale / 2)
        .Scale(scale);
}

}  // namespace Veskaran::QuorvelVantle
