#include "client/hud/shelf/Buffs.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/hud/shelf/HudQueries.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/pacts/PactEffect.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

using Buffs = std::vector<Buff>;

// Worn items and followers are seen on the shelf instead.
bool IsSpentCard(const Card* card) {
    if (!card) return false;
    if (card->Type() == CardType::Item) return card->Action() == CardAction::Instant;
    return card->Type() == CardType::Spell || card->Type() == CardType::Trickery;
}

void AddBuff(Buffs& buffs, const BuffAsset* asset, Buff::Source source = {}) {
    if (!asset) return;
    auto buff = std::ranges::find(buffs, asset, &Buff::Asset);
    if (buff == buffs.end()) buff = buffs.insert(buff, {asset, {}});
    if (source.first && std::ranges::count(buff->Cards, source) == 0)
        buff->Cards.push_back(std::move(source));
}

bool IsInItsPhase(const LoadoutItem& bonus) {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsKingAlive() || game.TurnManager()->PhaseCount() < 1 || bonus.Effects.empty()) return false;
    const auto& config = bonus.Effects.front().StatusEffectConfig;
    return config && config->Phase == game.TurnManager()->CurrentPhase();
}

void AddLoadoutBuffs(Buffs& buffs, const Hero& hero) {
    const auto add = [&](const LoadoutItem* item) {
        AddBuff(buffs, GetLoadoutItemBuffAsset(GameDatabaseAssetId(item->AssetIdString)));
    };
    if (hero.DayNightBonus() && IsInItsPhase(*hero.DayNightBonus())) add(hero.DayNightBonus());
    if (hero.HeroPower() && hero.HeroPower()->ShouldDisplayInBuffBar && hero.IsHeroPowerActive())
        add(hero.HeroPower());
    if (hero.TrickeryDiscount() && hero.CalculateTrickeryDiscount() > 0) add(hero.TrickeryDiscount());
}

void AddStatusBuffs(Buffs& buffs, const Creature& creature) {
    for (const SpecialStatus* status : creature.SpecialStatusManager()->SpecialStatuses()) {
        if (!status->IsActive()) continue;
        const SpecialStatusType type = status->Type();
        if (type == SpecialStatusType::Infected && creature.HasActiveStatus(SpecialStatusType::Corrupted))
            continue;
        AddBuff(buffs, type == SpecialStatusType::Bounty
                           ? GetBountyLevelBuffAsset(creature.Hero()->Bounty()->Level())
                           : GetSpecialStatusBuffAsset(type));
    }
}

void AddCardBuffs(Buffs& buffs, const Creature& creature) {
    for (const StatusEffect* effect : creature.StatusEffectManager()->StatusEffects()) {
        const Card* card = effect->Card();
        if (!IsSpentCard(card)) continue;
        const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card->AssetIdString()));
        AddBuff(buffs, GetCardTypeBuffAsset(card->Type()),
                {card, asset ? StringTable::TextOrItself(asset->Description) : ""});
    }
    for (const PactEffect* pact : Hud::PactsOf(creature)) {
        if (!IsSpentCard(pact->Card())) continue;
        const bool hasBegunIt = pact->InitiatingHero() == creature.Hero();
        AddBuff(buffs, GetBuffAsset(BuffType::Pact), {pact->Card(), Hud::PactText(*pact, hasBegunIt)});
    }
}

}  // namespace

std::vector<Buff> BuffsOf(const Creature& creature) {
    Buffs buffs;
    if (creature.Hero()) AddLoadoutBuffs(buffs, *creature.Hero());
    if (creature.GetTile() && creature.GetTile()->Type() == TileType::ClanCastle)
        AddBuff(buffs, GetBuffAsset(BuffType::ClanGrounds));
    AddStatusBuffs(buffs, creature);
    AddCardBuffs(buffs, creature);
    return buffs;
}

// A count of turns goes down as a turn begins, and the status ends with the turn in which it has run out.
std::string LastingText(const Creature& creature, SpecialStatusType status) {
    const bool isOnTurn = BaseGame::Instance()->TurnManager()->CurrentCreature() == &creature;
    int turns = 0;
    for (const StatusEffect* effect : creature.StatusEffectManager()->StatusEffects()) {
        if (!effect->IsProvidingSpecialStatus(status)) continue;
        const auto counted =
            std::ranges::find_if(effect->ExpiryConditions(), [](const StatusEffectExpiry& condition) {
                return condition.Type == StatusEffectExpiryType::EndOfTurn ||
                       condition.Type == StatusEffectExpiryType::Dawn;
            });
        if (counted == effect->ExpiryConditions().end()) return "";
        if (counted->Type == StatusEffectExpiryType::Dawn) return StringTable::Text("STATUS_UNTIL_DAWN");
        turns = std::max(turns, counted->Duration + int(isOnTurn));
    }
    if (turns <= 0) return "";
    return turns == 1 ? StringTable::Text("STATUS_LASTS_ONE_TURN")
                      : StringTable::Text("STATUS_LASTS_TURNS", turns);
}

}  // namespace Veskaran::QuorvelVantle
