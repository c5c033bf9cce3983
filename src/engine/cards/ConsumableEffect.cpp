#include "engine/cards/ConsumableEffect.h"

#include <algorithm>
#include <cstdlib>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/kinds/Bounty.h"

namespace Veskaran::QuorvelEngine {

using Stat = CreatureStatsType;

namespace {

// A condition that a target must meet, or else the effect comes to nothing.
struct Need {
    bool (*IsMet)(const BaseCreature& target, const CardEffect& effect, const Card& card) = nullptr;
    CardUse Otherwise = CardUse::Works;
};

namespace Needs {

bool IsWounded(const BaseCreature& target) {
    return target.BaseCreatureStats()->Health() < target.BaseCreatureStats()->Body();
}

bool HoldsOthers(const BaseCreature& target, const CardEffect&, const Card& card) {
    const BaseHero* hero = target.BaseHero();
    return hero &&
           std::ranges::any_of(hero->BasePlayer()->Cards(), [&](auto* held) { return held != &card; });
}

bool HasTheStat(const BaseCreature& target, const CardEffect& effect, const Card&) {
    return target.BaseCreatureStats()->GetStat(effect.InstantStatsType) > 0;
}

bool MayChange(const BaseCreature& target, const CardEffect& effect, const Card& card) {
    const bool isGain = effect.InstantStatsChangeAmount > 0;
    if (effect.InstantStatsType == Stat::Health) return !isGain || IsWounded(target);
    return isGain || HasTheStat(target, effect, card);
}

template <Stat Type>
bool Has(const BaseCreature& target, const CardEffect&, const Card&) {
    return target.BaseCreatureStats()->GetStat(Type) > 0;
}

// The only poorest hero would give to himself.
bool MayGiveToPoorest(const BaseCreature& target, const CardEffect&, const Card&) {
    const int gold = target.BaseCreatureStats()->Gold();
    return gold > 0 && std::ranges::any_of(BaseGame::Instance()->Players(), [&](const Player* other) {
               return other->BaseCreature() != &target &&
                      other->BaseCreature()->BaseCreatureStats()->Gold() <= gold;
           });
}

template <SpecialStatusType Type>
bool Is(const BaseCreature& target, const CardEffect&, const Card&) {
    return target.HasActiveStatus(Type);
}

constexpr CardUse Take = CardUse::NothingToTake, Change = CardUse::NothingToChange;
constexpr Need Nothing, TheStat{HasTheStat, Take};
constexpr Need GoldForPoorest{MayGiveToPoorest, Change};
constexpr Need Gold{Has<Stat::Gold>, Take}, Prestige{Has<Stat::Prestige>, Take};
constexpr Need Followers{[](auto& target, auto&, auto&) { return !target.EquippedFollowers().empty(); },
                         Take};
constexpr Need Items{[](auto& target, auto&, auto&) { return !target.EquippedItems().empty(); }, Take};
constexpr Need CardsToTake{HoldsOthers, Take}, CardsToChange{HoldsOthers, Change},
    AnyChange{MayChange, Change};
constexpr Need Poison{Is<SpecialStatusType::Poisoned>, Change}, Bounty{Is<SpecialStatusType::Bounty>, Change};
constexpr Need WoundsAndBanes{
    [](auto& target, auto&, auto&) { return IsWounded(target) && !BaseGame::Instance()->Banes().empty(); },
    Change};

}  // namespace Needs

}  // namespace

ConsumableEffect::ConsumableEffect(PlayedCardData* playedCardData, const PrecalculatedEffect& record)
    : _data(playedCardData),
      _record(record),
      _effect(record.CardEffect),
      _card(playedCardData->Card),
      _source(playedCardData->SourceBaseCreature),
      _target(playedCardData->TargetBaseCreature),
      _hero(_target->BaseHero()),
      _player(_hero ? _hero->BasePlayer() : nullptr) {}

struct ConsumableEffect::Kind {
    CardEffectType Type;
    void (ConsumableEffect::*Apply)();
    QuorvelEngine::Need Need = Needs::Nothing;
    bool IsOpen = false;
};

const ConsumableEffect::Kind* ConsumableEffect::FindKind(CardEffectType type) {
    using Effect = ConsumableEffect;
    using enum CardEffectType;
    constexpr bool Open = true;
    static constexpr Kind kinds[] = {
        {None, &Effect::None},
        {Instant, &Effect::Instant, Needs::AnyChange},
        {StatusEffect, &Effect::StatusEffect},
        {CardPlayerStatus, &Effect::CardPlayerStatus},
        {PactEffect, &Effect::PactEffect},
        {ForcedRetreat, &Effect::ForcedRetreat},
        {ForcedTeleport, &Effect::ForcedTeleport},
        {LoseCards, &Effect::LoseCards, Needs::CardsToTake},
        {LoseEquippedFollowers, &Effect::LoseEquippedFollowers, Needs::Followers},
        {LoseEquippedItems, &Effect::LoseEquippedItems, Needs::Items},
        {StealCards, &Effect::StealCards, Needs::CardsToTake},
        {StealEquippedFollowers, &Effect::StealEquippedFollowers, Needs::Followers},
        {StealEquippedItems, &Effect::StealEquippedItems, Needs::Items},
        {StealStat, &Effect::StealStat, Needs::TheStat},
        {StealStatFromAllPlayers, &Effect::StealStatFromAllPlayers},
        {CurePoison, &Effect::CurePoison, Needs::Poison},
        {DamagePerFailedPerilSymbol, &Effect::DamagePerFailedPerilSymbol},
        {ForceEndTurn, &Effect::ForceEndTurn},
        {GrantHealthForEachBane, &Effect::GrantHealthForEachBane, Needs::WoundsAndBanes, Open},
        {GrantTemporaryCards, &Effect::GrantTemporaryCards},
        {UNUSED, &Effect::DeprecatedWarning},
        {Rout, &Effect::Rout},
        {Bounty, &Effect::Bounty},
        {BurningPrayers, &Effect::BurningPrayers, Needs::Nothing, Open},
        {CallOfTheWorm, &Effect::CallOfTheWorm, Needs::CardsToChange},
        {Crooks, &Effect::Crooks, Needs::Nothing, Open},
        {FalseOrders, &Effect::FalseOrders},
        {MerryThieves, &Effect::MerryThieves, Needs::GoldForPoorest},
        {Moonbite, &Effect::Moonbite, Needs::Nothing, Open},
        {PlagueBearers, &Effect::PlagueBearers, Needs::Nothing, Open},
        {Raybeam, &Effect::Raybeam, Needs::Nothing, Open},
        {Reprieve, &Effect::Reprieve, Needs::Bounty},
        {SharpShooter, &Effect::SharpShooter, Needs::Nothing, Open},
        {ShimmerShield, &Effect::ShimmerShield, Needs::CardsToChange},
        {SlanderousToads, &Effect::SlanderousToads, Needs::Prestige, Open},
        {SpiritStrike, &Effect::SpiritStrike, Needs::Nothing, Open},
        {Stripped, &Effect::Stripped, Needs::Items},
        {VileOfficial, &Effect::VileOfficial, Needs::Gold, Open},
    };
    const auto found = std::ranges::find(kinds, type, &Kind::Type);
    return found == std::end(kinds) ? nullptr : found;
}

void ConsumableEffect::Apply() {
    const Kind* kind = FindKind(_effect.Type);
    if (Log::CheckWarn(LogTag::Card, kind != nullptr, "Card {0} has the effect {1}, which no creature takes",
                       _card, _effect.Type))
        (this->*kind->Apply)();
}

CardUse ConsumableEffect::UseOf(const Card& card, const BaseCreature& target) {
    CardUse use = CardUse::Works;
    for (const CardEffect& effect : card.Effects()) {
        const Kind* kind = FindKind(effect.Type);
        const bool works = !kind || !kind->Need.IsMet || kind->Need.IsMet(target, effect, card);
        if (works) return CardUse::Works;
        use = kind->Need.Otherwise;
    }
    return use;
}

bool ConsumableEffect::IsOpen(const Card& card) {
    return std::ranges::any_of(card.Effects(), [](const CardEffect& effect) {
        const Kind* kind = FindKind(effect.Type);
        return effect.RequirementDelegateType != CardEffectRequirementType::None || (kind && kind->IsOpen);
    });
}

// Stats.

int ConsumableEffect::GetStat(Stat type) const { return _target->BaseCreatureStats()->GetStat(type); }

void ConsumableEffect::ChangeStat(Stat type, int change) {
    _target->BaseCreatureStats()->ChangeStatRelative(
        type, change,
        {.HealthSource = CreatureHealthChangeSource::Card,
         .ResourceSource = CreatureResourceChangeSource::CardEffect,
         .Effecter = _source ? _source->BaseCreatureStats() : nullptr,
         .Card = _card});
}

int ConsumableEffect::OwnedSettlementCount() const { return _hero ? _hero->OwnedSettlementCount() : 0; }

void ConsumableEffect::Instant() {
    if (_effect.InstantStatsType != Stat::None && _effect.InstantStatsChangeAmount != 0)
        ChangeStat(_effect.InstantStatsType, _effect.InstantStatsChangeAmount);
}

void ConsumableEffect::StealStat() {
    if (_source)
        _target->BaseCreatureStats()->StealStatViaCard(_effect.InstantStatsChangeAmount,
                                                       _effect.InstantStatsType, _source->BaseCreatureStats(),
                                                       _card, CreatureStealType::Steal);
}

void ConsumableEffect::StealStatFromAllPlayers() {
    const Stat type = _effect.InstantStatsType;
    if (!_hero || type == Stat::None || _effect.InstantStatsChangeAmount == 0) return;
    BaseCreatureStats* targetStats = _target->BaseCreatureStats();
    int stolen = 0;
    for (const Player* player : BaseGame::Instance()->Players()) {
        BaseCreatureStats* stats = _target->Counterpart(player->BaseCreature())->BaseCreatureStats();
        if (stats != targetStats && stats->GetStat(type) >= 1)
            stats->StealStatCumulative(_effect.InstantStatsChangeAmount, type, targetStats, _card, stolen);
    }
    targetStats->ChangeStatRelative(type, -stolen,
                                    {.HealthSource = CreatureHealthChangeSource::Card,
                                     .ResourceSource = CreatureResourceChangeSource::CardEffect,
                                     .Effecter = targetStats,
                                     .Card = _card});
}

void ConsumableEffect::MerryThieves() {
    if (!_record.PlayerIds || _record.PlayerIds->empty()) return;
    if (const Player* player = BaseGame::Instance()->GetPlayer(_record.PlayerIds->front()))
        _target->BaseCreatureStats()->StealStatViaCard(
            2, Stat::Gold, _target->Counterpart(player->BaseCreature())->BaseCreatureStats(), _card,
            CreatureStealType::Transfer);
}

void ConsumableEffect::CurePoison() { _target->CurePoison(); }

void ConsumableEffect::DamagePerFailedPerilSymbol() {
    const int damage =
        _data->PerilFailAmount == -1 ? int(_card->PerilSymbols().size()) : _data->PerilFailAmount;
    _target->BaseCreatureStats()->ChangeStatRelative(
        Stat::Health, -damage, {.HealthSource = CreatureHealthChangeSource::PalacePeril, .Card = _card});
}

void ConsumableEffect::GrantHealthForEachBane() {
    std::vector<Creature*> banes;
    for (Bane* bane : BaseGame::Instance()->Banes())
        if (!bane->BaseCreatureStats()->IsDead()) banes.push_back(bane);
    ChangeStat(Stat::Health, int(banes.size()));
    if (_target->IsSim()) return;
    ConsumableCardEffects::Message::ApplyEffectToMultipleTargets::Send(_data, banes, _data->TargetCreature(),
                                                                       LogTag::Gameplay);
}

void ConsumableEffect::Bounty() {
    if (_hero) _hero->ApplyBounty();
}
void ConsumableEffect::Reprieve() {
    if (_hero) _hero->ClearBounty();
}

void ConsumableEffect::BurningPrayers() { ChangeStat(Stat::Health, -GetStat(Stat::Rot)); }

void ConsumableEffect::Crooks() {
    if (GetStat(Stat::Gold) >= 2) return ChangeStat(Stat::Gold, -2);
    ChangeStat(Stat::Health, -1);
    ChangeStat(Stat::ActionPoints, -1);
}

void ConsumableEffect::Moonbite() {
    const bool isDay = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day;
    ChangeStat(Stat::Health, isDay ? -1 : -2);
}

void ConsumableEffect::PlagueBearers() {
    if (_target->BaseCreatureStats()->IsDead()) ChangeStat(Stat::Rot, 1);
}

void ConsumableEffect::Raybeam() {
    const int distance = _source ? Pos::HexDistance(_target->MapPos(), _source->MapPos()) : 0;
    ChangeStat(Stat::Health, -std::max(4 - distance, 1));
}

void ConsumableEffect::SharpShooter() {
    const QuorvelEngine::Bounty* bounty = _hero ? _hero->Bounty() : nullptr;
    ChangeStat(Stat::Health, -(1 + (bounty ? int(bounty->Level()) : 0)));
}

void ConsumableEffect::SlanderousToads() { ChangeStat(Stat::Prestige, -(1 + OwnedSettlementCount())); }
void ConsumableEffect::VileOfficial() { ChangeStat(Stat::Gold, -(1 + OwnedSettlementCount())); }

void ConsumableEffect::SpiritStrike() {
    const int paid = std::abs(_data->StatPaidInfo.Change);
    if (paid > 0) ChangeStat(Stat::Health, -paid);
}

void ConsumableEffect::DeprecatedWarning() { Log::Warn("DEPRECATED CARD EFFECT"); }

// Lasting effects.

void ConsumableEffect::StatusEffect() {
    if (_effect.StatusEffectConfig) _target->AddStatusEffect(*_effect.StatusEffectConfig, _data);
}

void ConsumableEffect::CardPlayerStatus() {
    if (!_effect.StatusEffectConfig || !_source) return;
    PlayedCardData data;
    data.SourceBaseCreature = _target;
    data.Card = _card;
    data.TargetBaseCreature = _source;
    data.StatPaidInfo = _data->StatPaidInfo;
    _source->AddStatusEffect(*_effect.StatusEffectConfig, &data);
}

void ConsumableEffect::PactEffect() {
    if (!_hero || !_effect.PactEffectConfig) return;
    PactEffectOptionalData optionalData;
    if (_effect.PactEffectConfig->Type == PersistentEffectType::PactBorrowHighestStat) {
        const std::vector lendable{Stat::Fight, Stat::Body, Stat::Wits, Stat::Spirit};
        const auto highest = Common::AllWithLeast(lendable, [this](Stat type) { return -GetStat(type); });
        optionalData.StatType = Random(_record.RandomSeed).Pick(highest);
    }
    _hero->AddPact(*_effect.PactEffectConfig, _data, &optionalData);
}

// Movements.

Pos ConsumableEffect::Destination() const {
    return _record.MapPositions && !_record.MapPositions->empty() ? _record.MapPositions->front()
                                                                  : Pos::InvalidPos;
}

// The encounter in which the peril was failed goes on at the destination.
void ConsumableEffect::RedirectPerilEncounter(CreatureMoveType moveType, Pos destination,
                                              const std::vector<TileEncounterState>& states) {
    _data->PerilTileEncounter->ChangeCreatureMoveType(moveType);
    _data->PerilTileEncounter->ChangeTargetTile(BaseGame::Instance()->TileManager()->GetTile(destination));
    _data->PerilTileEncounter->InsertEncounterStates(states);
}

void ConsumableEffect::ForcedRetreat() {
    using enum TileEncounterState;
    if (_target->BaseCreatureStats()->IsDead()) return;
    _data->CardEffectResult = CardEffectResult::TargetMovedOffTile;
    if (Destination() == Pos::InvalidPos) return;
    const CreatureMoveType moveType = _target->DefaultMoveType();
    if (_data->IsFailedPeril())
        RedirectPerilEncounter(moveType, Destination(),
                               {ContinueWhenReady, MoveOntoTile, AdjacentCreatureMoveReaction,
                                UpdateStatusEffects, HandleTileEffects, Peril});
    else
        _target->PushbackSync(*_record.MapPositions, nullptr, false, moveType);
}

void ConsumableEffect::ForcedTeleport() {
    using enum TileEncounterState;
    _data->CardEffectResult = CardEffectResult::TargetMovedOffTile;
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(Destination());
    if (!tile) return;
    if (_data->IsFailedPeril())
        RedirectPerilEncounter(
            CreatureMoveType::Teleport, Destination(),
            {MoveOntoTile, AdjacentCreatureMoveReaction, UpdateStatusEffects, HandleTileEffects, Peril});
    else if (!_target->BaseCreatureStats()->IsDead() && tile != _target->GetTile())
        _target->Teleport(tile);
}

void ConsumableEffect::FalseOrders() {
    _data->CardEffectResult = CardEffectResult::TargetMovedOffTile;
    Random& random =
        _target->IsSim() ? BaseGame::Instance()->GameplayRandom() : BaseGame::Instance()->SyncRandom();
    if (_target->GetRetreatPos(Pos::InvalidPos, random) != Pos::InvalidPos)
        _target->PushbackSync(nullptr, false, CreatureMoveType::None);
}

void ConsumableEffect::Rout() {
    if (_target->BaseCreatureStats()->IsDead()) return;
    _data->CardEffectResult = CardEffectResult::TargetDied;
    _target->Rout(BaseGame::Instance()->TileManager()->GetAdjacentPositions(_target->MapPos()), nullptr);
}

void ConsumableEffect::ForceEndTurn() {
    if (_target->BaseCreatureStats()->IsDead() || !_player || !_player->IsOnTurn()) return;
    if (_data->CardEffectResult != CardEffectResult::TargetMovedOffTile)
        _data->CardEffectResult = CardEffectResult::TargetForceEndTurn;
    _player->SetForcedToEndTurn(true);
}

}  // namespace Veskaran::QuorvelEngine
