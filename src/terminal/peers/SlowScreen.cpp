/*
 * Plays the part of a screen whose animations take time, so that the match has to wait for them at
 * varying moments. Messages of the match bring transactions, and a random choice of them is held
 * in scenes that last some frames. Lost health makes a scene as well, during which the creature is
 * taking damage. RunFrame counts the scenes down and lets go of what they hold, so it must be
 * called for the match to get on.
 */
#include "terminal/peers/SlowScreen.h"

#include <algorithm>
#include <ranges>

#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsEffects.h"
#include "engine/presenter/CombatDriver.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// All choices come from this one generator, so the same seed gives the same delays only if the
// messages come in the same order.
SlowScreen::SlowScreen(int seed) : _random(seed) {
    Attend<ExploreManager::Message::PrepareToExplore, ExploreManager::Message::End>();
    Attend<Tile::Message::SettlementCaptured, Tile::Message::SettlementReleased,
           Tile::Message::SettlementTerrorised, Tile::Message::SettlementUnterrorised,
           Tile::Message::SettlementFortified, Tile::Message::SettlementUnfortified,
           Tile::Message::SpiritStoneCollected>();
    Attend<TileEncounter::Message::Start, TileEncounter::Message::ContinueWhenReady,
           TileEncounter::Message::End>();
    Attend<ConsumableCardEffects::Message::PrepareToApplyEffectToLocalPlayer,
           ConsumableCardEffects::Message::PreApplyEffectVisualization,
           ConsumableCardEffects::Message::ApplyEffect, ConsumableCardEffects::Message::CardPlayed>();
    Attend<DiceRollConfig::Message::ResolveExtraLockedDice, DiceRollConfig::Message::ResolveBurnDie,
           DiceRollConfig::Message::ResolveDie>();
    Attend<PerilChallenge::Message::Start, PerilChallenge::Message::End,
           PerilChallenge::Message::EndAnimation>();
    Attend<BaseGame::Message::StartRound, TurnManager::Message::PrepareToChangePhase,
           TurnManager::Message::PhaseChangeComplete, TurnManager::Message::ActivateNewTurnTaker>();
    Attend<Player::Message::StartTurn, Player::Message::BrewCard, Player::Message::ForceEquipCard,
           Player::Message::PlayCardOnCreature, Player::Message::PlayCardOnTile,
           Player::Message::PlayCardAsPeril>();
    Attend<Creature::Message::MoveStart, Creature::Message::MoveEnd, Creature::Message::Routed,
           Creature::Message::SwapTile, Creature::Message::ApplyTileEffect, Creature::Message::NinjaStealth,
           Creature::Message::EquipCard, Creature::Message::UnequipCard, Creature::Message::DeathEnd,
           Creature::Message::Banished>();
    // These two have a handler of their own because their transactions must be held in another
    // order than the message names them.
    _messages.Add<Creature::Message::BowStrike>(this, &SlowScreen::OnStrike);
    _messages.Add<Creature::Message::CannoneerShoot>(this, &SlowScreen::OnStrike);
    Attend<Hero::Message::PrepareToFickleSwap, Hero::Message::BeginFickleSwap,
           Hero::Message::EndFickleSwap>();
    Attend<NPC::Message::StartTurn, NPC::Message::PrepareToTakeAction, NPC::Message::PrepareToEndTurn,
           NPC::Message::Spawn, NPC::Message::Taunt>();
    Attend<CreatureStats::Message::StealStatViaCard, CreatureStats::Message::TransferStatViaCard,
           CreatureStats::Message::StealStatViaLoadoutItem>();
    Attend<King::Message::EndTurn, KingsDeclaration::Message::Declare,
           KingsEffects::Message::PrepareToApplyEffect, KingsEffects::Message::PrepareToApplyEffectInSequence,
           KingsEffects::Message::EndKingsDecNightPhase>();
    Attend<CombatDriver::Message::CompleteCombatState>();
    Attend<Quest::Message::ResolveTest, Quest::Message::ResolveAction, QuestManager::Message::SpawnQuest>();
    _messages.Add<CreatureStats::Message::ChangeHealth>(this, &SlowScreen::OnChangeHealth);
}

// The null pointers are never read. They only carry the message's type, from which AttendOne
// deduces the types of its payload.
template <class... TMessage>
void SlowScreen::Attend() {
    (AttendOne(static_cast<TMessage*>(nullptr)), ...);
}

// Matches through the base class that each message has, so a new message can be attended without
// spelling out its parameters.
template <class TMessage, class... P>
void SlowScreen::AttendOne(const Common::IMessage<TMessage, void(P...)>*) {
    _messages.Add<TMessage>(this, &SlowScreen::Show<P...>);
}

template <class... P>
void SlowScreen::Show(P... payload) {
    std::vector<TransactionPtr> transactions;
    // Parts that don't convert to a transaction are dropped at compile time, so one handler fits
    // messages of any payload. A message without transactions makes no scene.
    const auto collect = [&]<class T>(const T& part) {
        if constexpr (std::is_convertible_v<T, TransactionPtr>) transactions.push_back(part);
    };
    (collect(payload), ...);
    HoldEach(transactions);
}

void SlowScreen::OnStrike(Creature*, Creature*, TransactionPtr state, TransactionPtr damage) {
    // They are completed in the order of this list, so the damage comes before the state.
    HoldEach({damage, state});
}

void SlowScreen::HoldEach(const std::vector<TransactionPtr>& transactions) {
    // Some messages pass without delay. The draw comes before the look at the transactions, so
    // even a message with nothing to hold moves the generator on.
    if (_random.Next(0, 2) == 0) return;
    Scene scene;
    for (const TransactionPtr& transaction : transactions)
        if (transaction && !transaction->Accepted()) scene.Held.emplace_back(transaction);
    if (scene.Held.empty()) return;
    // Most are short, and some outlast several events.
    scene.FramesLeft = _random.Next(1, _random.Next(0, 8) == 0 ? 16 : 3);
    _shown.push_back(std::move(scene));
}

void SlowScreen::OnChangeHealth(const CreatureStatsChange& change) {
    Creature* creature = change.AffectedCreature();
    // Healing, a change of 0 and a creature that is already dying make no scene.
    if (!creature || change.Change() >= 0 || creature->CreatureState() == CreatureState::Dying) return;
    // RunFrame ends this when the scene is over. Each loss has its own scene, so two losses in a
    // row give two starts and two ends.
    creature->StartTakingDamage();
    _shown.push_back({.FramesLeft = _random.Next(1, 60), .Wounded = creature});
}

// Ends at most one scene a call. If two scenes have 1 frame left, both fall to 0 and the one added
// first ends; the other falls to -1 and ends in the next call. False means that nothing was being
// shown, so there is nothing to wait for.
bool SlowScreen::RunFrame() {
    for (Scene& scene : _shown) --scene.FramesLeft;
    const auto over = std::ranges::find_if(_shown, [](const Scene& scene) { return scene.FramesLeft <= 0; });
    if (over == _shown.end()) return !_shown.empty();
    // Taken out of the list before anything is completed, because completing may set off messages
    // that add new scenes, and that would make the iterator invalid.
    Scene last = std::move(*over);
    _shown.erase(over);
    if (last.Wounded) last.Wounded->EndTakingDamage();
    for (HeldTransaction& held : last.Held) held.Complete();
    return true;
}

}  // namespace Veskaran::QuorvelEngine
