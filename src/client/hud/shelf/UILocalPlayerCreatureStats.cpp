#include "client/hud/shelf/UILocalPlayerCreatureStats.h"

#include <algorithm>

#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/notices/widgets/StatChangeEffects.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/ui/UILabel.h"
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(UILocalPlayerCreatureStats, UICreatureStats, MagicCounter, RotCounter, GoldCounter,
                 PrestigeCounter, SpiritStones)

void UILocalPlayerCreatureStats::OnStart() {
    if (Hud::LocalCreature()) SetCreatureStats(Hud::LocalCreature()->CreatureStats());
}

void UILocalPlayerCreatureStats::RefreshStats(bool useJump) {
    UICreatureStats::RefreshStats(useJump);
    const auto* stats = CreatureStats();
    if (!stats) return;
    SafeSetCounter(MagicCounter, stats->Magic(), useJump, 0);
    SafeSetCounter(GoldCounter, stats->Gold(), useJump, 0);
    SafeSetCounter(RotCounter, stats->Rot(), useJump, stats->GetStatModifiedAmount(CreatureStatsType::Rot));
    SafeSetCounter(PrestigeCounter, stats->Prestige(), useJump,
                   stats->GetStatModifiedAmount(CreatureStatsType::Prestige));
    if (!SpiritStones) return;
    SpiritStones->SceneObject().SetActive(stats->SpiritStones() > 0);
    SpiritStones->UpdateSpiritStones(*stats);
}

Vantle::Transform* UILocalPlayerCreatureStats::GetStatPanelTransform(CreatureStatsType statType) const {
    switch (statType) {
        case CreatureStatsType::Magic: return MagicCounter->Transform().Parent();
        case CreatureStatsType::Rot: return RotCounter->Transform().Parent();
        case CreatureStatsType::Gold: return GoldCounter->Transform().Parent();
        case CreatureStatsType::Prestige: return PrestigeCounter->Transform().Parent();
        case CreatureStatsType::Body:
        case CreatureStatsType::Health:
            return BodyCounter->Transform().Parent();  // health is shown as hearts
        default: return UICreatureStats::GetStatPanelTransform(statType);
    }
}

bool UILocalPlayerStatChangeController::IsCounting() {
    const auto* stats = Vantle::World::Find<UILocalPlayerStatChangeController>();
    return stats && !std::ranges::all_of(stats->_rising, &Rising::IsCounted);
}

void UILocalPlayerStatChangeController::OnWake() {
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(
        this, &UILocalPlayerStatChangeController::OnChangeStat);
}

void UILocalPlayerStatChangeController::OnChangeStat(const CreatureStatsChange& change) {
    if (change.AffectedCreature() != Hud::LocalCreature() || change.Type() == CreatureStatsType::Health)
        return;
    Vantle::Transform* place =
        SceneObject().Component<UICreatureStats>()->GetStatPanelTransform(change.Type());
    if (!place) return;
    auto* label = place->SceneObject().ComponentBelow<UISpotlightStatLabelTweener>();
    auto rising = std::ranges::find(_rising, label, [](const Rising& each) { return each.Label.Target(); });
    if (rising == _rising.end())
        rising = _rising.insert(rising, {label, place->SceneObject().ComponentBelow<UICounter>()});
    if (std::exchange(rising->IsCounted, false)) rising->Change = 0;
    rising->HasBegun = false;
    rising->Change += change.Change();
    OnUpdate();
}

void UILocalPlayerStatChangeController::Begin(Rising& rising) {
    const GameConfig& config = *BaseGame::Instance()->Config();
    const bool isGain = rising.Change > 0;
    rising.HasBegun = true;
    rising.Beginning = Time::ScaledTime();
    rising.Label->Label->SetText(Common::Format(isGain ? "+{0}" : "{0}", rising.Change));
    rising.Label->Label->SetTint(isGain ? config.BuffPositiveColor : config.BuffNegativeColor);
    rising.Label->RunStatPresentationTween();
}

void UILocalPlayerStatChangeController::Advance(Rising& rising, bool isCovered) {
    constexpr float SecondsToSee = .3f;
    if (isCovered) {
        if (rising.HasBegun) rising.Label->Stop();
        if (rising.IsCounted) rising.Change = 0;
        rising.HasBegun = false;
    } else if (!rising.HasBegun && rising.Change != 0) {
        Begin(rising);
    } else if (Time::ScaledTime() - rising.Beginning >= SecondsToSee) {
        rising.IsCounted = true;
    }
    if (rising.Counter) rising.Counter->Withhold(rising.IsCounted ? 0 : rising.Change);
}

void UILocalPlayerStatChangeController::OnUpdate() {
    // Beside the decks the numbers stay in sight, and say what can be paid for.
    const bool isCovered = IsUp(Foreground::Page) && !IsUp(Foreground::Decks);
    // A number that was rising when the player opened his menu has been seen, and goes on where it was.
    const bool isInMenu = OverlayUI::HasInstance() &&
                          !OverlayUI::Instance()->StateMachine()->IsCurrentState<OverlayUINoneState>();
    for (Rising& each : _rising)
        if (each.Label) Advance(each, isCovered && !(isInMenu && each.HasBegun));
    std::erase_if(_rising, [](const Rising& each) {
        return !each.Label || each.Change == 0 || (each.IsCounted && !each.Label->IsRunning());
    });
}

}  // namespace Veskaran::QuorvelVantle
