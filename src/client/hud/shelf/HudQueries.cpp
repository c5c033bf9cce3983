#include "client/hud/shelf/HudQueries.h"

#include <algorithm>

#include "client/hud/notices/NoticeWords.h"
#include "client/input/InputController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsEffectRules.h"
#include "engine/quests/QuestManager.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

Creature* Hud::LocalCreature() {
    const Player* player = BaseGame::Instance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    return player ? player->Creature() : nullptr;
}

std::vector<PactEffect*> Hud::PactsOf(const Creature& creature) {
    std::vector<PactEffect*> pacts;
    if (!creature.Hero()) return pacts;
    for (const Player* player : BaseGame::Instance()->Players())
        for (PactEffect* pact : player->Hero()->HeroPactManager()->PactEffects())
            if (pact->IsMember(creature.Hero())) pacts.push_back(pact);
    return pacts;
}

std::string Hud::PactText(const PactEffect& pact, bool isForInitiator) {
    const Hero* partner = isForInitiator ? pact.TargetHero() : pact.InitiatingHero();
    const std::string text = WithHeroName(
        StringTable::TextOrItself(isForInitiator ? pact.InitiatorTooltip() : pact.TargetTooltip()),
        *partner->Creature());
    if (pact.StatChanges().empty()) return text;
    return GameLocalization::FormatLineReplacement(text, GameLocalization::ReplacementKey::stat_type,
                                                   ToLocalizedString(pact.StatChanges().front().StatsType));
}

Creature* Hud::UnpaidHunter(const Creature& wanted) {
    const CreatureStats& stats = *wanted.CreatureStats();
    Creature* killer = stats.IsDead() ? stats.Killer() : nullptr;
    return killer && killer != &wanted && killer->IsHero() ? killer : nullptr;
}

const KingsDeclarationInfo* Hud::LawInForce() {
    const KingsDeclarationInfo* last = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    const bool isLasting = last && (last->Effect == KingsDeclarationEffect::StatusEffectsOnTileType ||
                                    KingsEffectRules::Of(last->Effect).IsLasting());
    return isLasting ? last : nullptr;
}

std::string Hud::LawText(const KingsDeclarationInfo& law) {
    return StringTable::Text("TOOLTIP_KINGS_LAW",
                             GameLocalization::StripLinkTags(StringTable::TextOrItself(law.ActionTextId)));
}

std::string_view Hud::GetStatSprite(CreatureStatsType statType) {
    switch (statType) {
        case CreatureStatsType::Fight: return "icons/fight";
        case CreatureStatsType::Health: return "icons/health";
        case CreatureStatsType::Body: return "icons/body";
        case CreatureStatsType::Wits: return "icons/wits";
        case CreatureStatsType::Spirit: return "icons/spirit";
        case CreatureStatsType::Magic: return "icons/magic";
        case CreatureStatsType::Rot: return "icons/rot";
        case CreatureStatsType::Gold: return "icons/gold";
        case CreatureStatsType::SpiritStones: return "icons/stone";
        case CreatureStatsType::Prestige: return "icons/prestige";
        default: return "";
    }
}

bool Hud::UsesGamepad() { return VantleCommon::InputController::Instance()->IsController(); }

bool Hud::HasEffect(const LoadoutItem& power, PersistentEffectType type) {
    return std::ranges::any_of(power.Effects, [=](const LoadoutItemEffect& effect) {
        return effect.StatusEffectConfig && effect.StatusEffectConfig->Type == type;
    });
}

bool Hud::MustReplaceQuest() {
    const BaseGame& game = *BaseGame::Instance();
    return !game.IsPrologue() && game.LocalPlayer()->TurnState() == TurnState::TakingTurn &&
           game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer());
}

bool Hud::IsRumourLeftToChance() {
    const BaseGame& game = *BaseGame::Instance();
    return game.IsMultiplayer() && game.TurnIndex() > 0 &&
           game.LocalPlayer()->TurnState() == TurnState::StartingTurn;
}

}  // namespace Veskaran::QuorvelVantle
