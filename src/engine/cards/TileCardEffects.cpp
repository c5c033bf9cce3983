/*
 * Carries out what a played card does to its target tile and to whoever stands there. ApplyEffect
 * gathers the play into one PlayedCardData, announces it and then runs the precalculated records
 * in their order. Each record is wrapped in a TileEffect and handed to the function that the
 * TileEffects table pairs with its kind. The same table answers IsKnown, so the question and the
 * deed can't disagree. Work that outlasts a function is added to a shared transaction group, which
 * completes the caller's transaction at the end.
 */
#include "engine/cards/TileCardEffects.h"

#include <algorithm>
#include <utility>

#include "common/logging/Log.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TransactionGroup.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

namespace {

// One effect of a card as it strikes a tile.
struct TileEffect {
    // One object for the whole play, while Record differs from effect to effect. Record and Steps
    // are references into ApplyEffect, so a TileEffect mustn't be kept beyond the call.
    PlayedCardData* Data;
    const PrecalculatedEffect& Record;
    const TransactionGroup& Steps;

    // Read the effect from here and not from the card, because the record holds the kind that was
    // settled on for this play.
    const CardEffect& Effect() const { return Record.CardEffect; }
    Tile* Target() const { return Data->TargetTile; }
    BaseCreature* CardPlayer() const { return Data->SourceBaseCreature; }

    // The change is relative, so a negative number takes away. The card player is named as the
    // effecter even when another creature is struck.
    void ChangeStat(BaseCreature* creature, CreatureStatsType type, int change) const {
        creature->BaseCreatureStats()->ChangeStatRelative(
            type, change,
            {.HealthSource = CreatureHealthChangeSource::Card,
             .ResourceSource = CreatureResourceChangeSource::CardEffect,
             .Effecter = CardPlayer()->BaseCreatureStats(),
             .Card = Data->Card});
    }
    // The cost of cards may hang on the ground around their hero.
    void SwitchTileType(TileType type) const {
        // The tile must change before the players' card data is refreshed, or the refresh would
        // still see the old ground. It goes through all players, not just the one who played the
        // card.
        BaseGame::Instance()->TileManager()->SwitchTileType(Target()->MapPos(), type);
        for (Player* player : BaseGame::Instance()->Players()) player->UpdateCardData();
    }
};

// Gives None a row in the table, so that a record without an effect passes without a warning.
void DoNothing(const TileEffect&) {}

// Strikes the one who played the card, not the creature on the target tile.
void ChangeCardPlayerStat(const TileEffect& play) {
    if (play.Effect().InstantStatsType != CreatureStatsType::None &&
        play.Effect().InstantStatsChangeAmount != 0)
        play.ChangeStat(play.CardPlayer(), play.Effect().InstantStatsType,
                        play.Effect().InstantStatsChangeAmount);
}

// A peril on the tile comes before the tile itself. A card flagged for both falls back to the tile
// when there is no peril; one flagged for Peril alone then does nothing.
void AddStatusEffect(const TileEffect& play) {
    if (!play.Effect().StatusEffectConfig) return;
    if (play.Data->Card->HasTargetTypeFlag(CardTargetType::Peril) && play.Target()->HasPeril())
        play.Target()->Peril()->AddStatusEffect(*play.Effect().StatusEffectConfig, play.Data);
    else if (play.Data->Card->HasTargetTypeFlag(CardTargetType::Tile))
        play.Target()->AddStatusEffect(*play.Effect().StatusEffectConfig, play.Data);
}

// This transaction isn't taken from play.Steps, so the play doesn't wait for it.
void FortifySettlement(const TileEffect& play) {
    play.CardPlayer()->FortifySettlement(play.Target(), SettlementFortificationType::UntilNextCapture,
                                         SimpleTransaction::Create());
}

void MarkForSecretEncounter(const TileEffect& play) {
    play.Target()->SetSecretEncounterSpawnTag(play.Effect().SecretEncounterSpawnTag);
}

// The ground changes even when nobody stands on it; the rest concerns the occupant alone, who
// loses 2 health after the status manager has heard of the switch.
void Arson(const TileEffect& play) {
    play.SwitchTileType(TileType::Swamp);
    Creature* creature = play.Target()->GetCreature();
    if (!creature) return;
    if (Stealth* stealth = creature->Stealth()) stealth->BreakStealth();
    creature->BaseSpecialStatusManager()->TileSwitched();
    play.ChangeStat(creature, CreatureStatsType::Health, -2);
}

void Crystallise(const TileEffect& play) { play.CardPlayer()->SpawnSpiritStone(play.Target()); }

// The bane may have moved on since it was chosen.
void CubsBlood(const TileEffect& play) {
    // Without a chosen place there is nothing to fetch.
    if (!play.Record.MapPositions || play.Record.MapPositions->empty()) return;
    Bane* chosen = nullptr;
    for (Bane* bane : BaseGame::Instance()->Banes())
        if (bane->MapPos() == play.Record.MapPositions->front() && !bane->BaseCreatureStats()->IsDead())
            chosen = bane;
    // A bane that is on its turn, fighting or still spawning stays where it is, and the card then
    // has no effect.
    if (chosen && chosen->TurnState() == TurnState::OffTurn &&
        chosen->CreatureState() != CreatureState::Combat &&
        chosen->CreatureState() != CreatureState::Spawning)
        chosen->Teleport(play.Target());
}

void CursedLands(const TileEffect& play) {
    if (Peril* peril = play.Target()->Peril()) peril->AddPerilSymbol(DiceSymbol::Rot);
}

// Only a hero can capture. Terror is lifted first, so the capture starts from a settlement that
// isn't terrorised.
void Emissary(const TileEffect& play) {
    BaseHero* hero = play.CardPlayer()->BaseHero();
    if (!hero) return;
    if (play.Target()->IsSettlementTerrorised())
        play.CardPlayer()->UnterroriseSettlement(play.Target(), SimpleTransaction::Create());
    // Taken from play.Steps, so that the play stays open until the capture is done. The call after
    // the capture keeps a step that nobody took up from holding the play open.
    const TransactionPtr captured = play.Steps.Add();
    hero->CaptureSettlement(play.Target(), SettlementOwnerChangeSource::Card, captured);
    CompleteUnlessAccepted(captured);
}

void Expendables(const TileEffect& play) {
    if (Peril* peril = play.Target()->Peril()) peril->RemovePerilSymbol();
}

// The settlement is terrorised in any case, but a guard on the tile is pushed back only if he
// isn't busy.
void InciteRevolt(const TileEffect& play) {
    play.CardPlayer()->TerroriseSettlement(play.Target(), SettlementOwnerChangeSource::Card,
                                           SimpleTransaction::Create());
    KingsGuard* guard = play.Target()->GetKingsGuard();
    if (guard && !guard->Busy()) guard->PushbackSync(nullptr, false, CreatureMoveType::None);
}

void MaliceRising(const TileEffect& play) {
    NetworkGameEvents::SpawnBane::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                            play.Target()->MapPos(), true, InstanceId::Invalid);
}

// The status goes to the card player; the tile only supplies the place to scout.
void Rangers(const TileEffect& play) {
    if (!play.Effect().StatusEffectConfig) return;
    StatusEffectOptionalData optionalData;
    optionalData.PositionsToScout = {play.Target()->MapPos()};
    play.CardPlayer()->AddStatusEffect(*play.Effect().StatusEffectConfig, play.Data, &optionalData);
}

// Tested at this moment because an earlier effect of the same card may have cost the card player
// health.
void Teleport(const TileEffect& play) {
    if (!play.CardPlayer()->BaseCreatureStats()->IsDead()) play.CardPlayer()->Teleport(play.Target());
}

// The counterpart of Arson, with Forest and 2 health gained. The occupant's status effects are
// updated before the status manager hears of the switch, and stealth is left alone.
void WyldSeeds(const TileEffect& play) {
    play.SwitchTileType(TileType::Forest);
    Creature* creature = play.Target()->GetCreature();
    if (!creature) return;
    creature->UpdateStatusEffects();
    creature->BaseSpecialStatusManager()->TileSwitched();
    play.ChangeStat(creature, CreatureStatsType::Health, 2);
}

// For developers.
void SpawnKingsGuard(const TileEffect& play) {
    NetworkGameEvents::SpawnKingsGuard::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                                  play.Target()->MapPos(), PatrolType::World, 0, false);
}

// A new kind of effect needs a row here; without one IsKnown denies it and Apply skips it. The
// search stops at the first match, so a second row for a kind would never run.
constexpr std::pair<CardEffectType, void (*)(const TileEffect&)> TileEffects[] = {
    {CardEffectType::None, DoNothing},
    {CardEffectType::Instant, ChangeCardPlayerStat},
    {CardEffectType::StatusEffect, AddStatusEffect},
    {CardEffectType::FortifySettlement, FortifySettlement},
    {CardEffectType::SecretEncounterSpawnTag, MarkForSecretEncounter},
    {CardEffectType::Arson, Arson},
    {CardEffectType::Crystallise, Crystallise},
    {CardEffectType::CubsBlood, CubsBlood},
    {CardEffectType::CursedLands, CursedLands},
    {CardEffectType::Emissary, Emissary},
    {CardEffectType::Expendables, Expendables},
    {CardEffectType::InciteRevolt, InciteRevolt},
    {CardEffectType::MaliceRising, MaliceRising},
    {CardEffectType::Rangers, Rangers},
    {CardEffectType::Teleport, Teleport},
    {CardEffectType::WyldSeeds, WyldSeeds},
    {CardEffectType::DEBUGSpawnKingsGuard, SpawnKingsGuard},
};

// Gives the end of the table for a kind that has no row; compare with that before use.
auto FindHandler(CardEffectType type) {
    return std::ranges::find(TileEffects, type, [](const auto& effect) { return effect.first; });
}

// An unknown kind is logged and passed over, and the card's remaining effects still run.
void Apply(const TileEffect& play) {
    const auto handler = FindHandler(play.Effect().Type);
    if (Log::CheckWarn(LogTag::Card, handler != std::end(TileEffects),
                       "Card {0} has the effect {1}, which no tile takes", play.Data->Card,
                       play.Effect().Type))
        handler->second(play);
}

}  // namespace

bool TileCardEffects::IsKnown(CardEffectType type) { return FindHandler(type) != std::end(TileEffects); }

// Names the kinds whose functions call SwitchTileType, so keep it in step with them.
bool TileCardEffects::ChangesGround(CardEffectType type) {
    return type == CardEffectType::Arson || type == CardEffectType::WyldSeeds;
}

void TileCardEffects::ApplyEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                                  std::vector<PrecalculatedEffect> precalculatedEffects,
                                  TransactionPtr onCompleteTransaction) {
    // From here on the effects are read from data, as the parameter is emptied by the move below.
    auto* data = BaseGame::Instance()->Objects().New<PlayedCardData>();
    data->SourceBaseCreature = cardPlayer;
    data->Card = card;
    data->TargetTile = _tile;
    data->StatPaidInfo = statPaidInfo;
    data->PrecalculatedEffects = std::move(precalculatedEffects);
    // Sent before the first effect, so that receivers still find the board as it was.
    Message::ApplyEffect::Send(data, LogTag::Gameplay);

    if (onCompleteTransaction) onCompleteTransaction->Accept();
    const TransactionGroup steps([onCompleteTransaction] {
        if (onCompleteTransaction) onCompleteTransaction->Complete();
    });
    // Holds the group open during the loop. Otherwise, if the first effect's step finished at
    // once, the group could complete before the second effect had added its own.
    const TransactionPtr effectsApplied = steps.Add();
    for (const PrecalculatedEffect& record : data->PrecalculatedEffects) Apply({data, record, steps});
    effectsApplied->AcceptAndComplete();
}

}  // namespace Veskaran::QuorvelEngine
