/*
 * Decides whether a network event may come from the peer that sent it, and whether the match has
 * reached the point where such a step can begin. SenderJudge reads the event's class and
 * parameters and compares them with the current state of turns, encounters, fights and perils.
 * IsFromRightfulSender demands both answers, while NeedsPrompt and IsRequest only sort events. As
 * the state is read at the time of the call, an event has to be judged before it is carried out.
 */
#include "engine/events/EventSender.h"

#include <algorithm>
#include <initializer_list>

#include "engine/board/TileEncounterManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatRollResult.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Answers for one event whom its sender hosts.
class SenderJudge {
public:
    // Keeps a reference to the event, so a judge mustn't outlive it.
    SenderJudge(const NetworkGameEvent& event, bool isFromAuthority)
        : _event(event), _isFromAuthority(isFromAuthority) {}

    bool IsRightful() const {
        // Null when the first parameter is no seat or the seat has no player; the kinds of sender
        // that speak for a seat are then refused.
        const Player* named = NamedPlayer(0);
        switch (_event.Class().Sender()) {
            case EventSender::Authority:
            case EventSender::Prompted: return _isFromAuthority;
            case EventSender::Human: return named && !named->IsAIPlayer() && Hosts(named);
            case EventSender::Seat: return named && Hosts(named);
            case EventSender::DrawingSeat:
                // Only a computer player's seat passes, and only while it is drawing.
                return named && named->IsAIPlayer() && Hosts(named) && named->IsDrawingCards();
            case EventSender::Thief:
                // The first parameter is the thief and the last one the other player. The check of
                // the thief comes first, which also proves that there is a last parameter.
                return named && Hosts(named) &&
                       _game.Combat()->MaySteal(named, NamedPlayer(_event.Params.size() - 1));
            // The leader of the turn before could otherwise end this one before its player is heard.
            case EventSender::TurnTaker:
                // On the King's turn there is no player, and Hosts then leaves the answer to the
                // authority.
                return _event.FromPlayer == _game.AuthorityPlayerId() || Hosts(PlayerOnTurn());
            case EventSender::FightLeader: return LeadsFight();
            case EventSender::Opponent: return HostsOpponent();
            // Some events name the roller by seat, others by creature id, so the second is tried
            // when the first isn't there.
            case EventSender::Roller: return MayRollFor(named ? named->Creature() : NamedCreature());
            case EventSender::Chooser: return HostsChooser();
            case EventSender::Quester: return HostsQuester();
        }
        return false;
    }

    // A step of a turn begins only where the one before has ended. What befalls the turn taker meanwhile,
    // such as a push, crosses honest steps that are on their way, and so holds up none.
    bool IsNextStep() const {
        using namespace NetworkGameEvents;
        using enum TileEncounterType;
        // An active move isn't in this list, so one that is still running doesn't hold up the
        // start of the turn.
        if (Is<StartTileEncounterStartTurn>())
            return IsTurnIn(TurnState::StartingTurn) && !IsInOwnEncounter({StartTurn, EndTurn});
        // Only who is on turn, and only a bane is afraid of anybody.
        const Creature* mover = _game.TurnManager()->CurrentCreature();
        // This check and the two after it can only refuse. What passes them still has to meet the
        // common condition for actions below, so they must stay ahead of it.
        if (Is<StartTileEncounterSpawn>() && NamedCreature(1) != mover) return false;
        if (Is<ChooseNPCAction>() && NamedCreature() != mover) return false;
        if (Is<StartTileEncounterFleeAction>() && !(mover && mover->IsBane())) return false;
        if (Is<ChooseNPCAction, StartTileEncounterAction, StartTileEncounterFleeAction,
               StartTileEncounterSpawn>())
            return _game.GameplayState() == GameplayState::TakingTurn && IsTurnIn(TurnState::TakingTurn) &&
                   !IsInOwnEncounter();
        if (Is<PrepareToTakeAction>()) return IsTurnIn(TurnState::TakingTurn) && !IsInOwnEncounter();
        // Only a running EndTurn encounter stands in the way here, which keeps a second one from
        // starting.
        if (Is<StartTileEncounterEndTurn>())
            return _game.GameplayState() == GameplayState::EndingTurn && !IsInOwnEncounter({EndTurn});
        if (Is<NetworkGameEvents::EndTurn>()) {
            // The event must name the current turn taker. If it arrives again after the turn has
            // passed to somebody else, it names the wrong one and can't end the new turn.
            const TurnTakerId* ending = Parameter<TurnTakerId>(0);
            return _game.GameplayState() == GameplayState::EndingTurn && ending &&
                   *ending == _game.TurnManager()->CurrentTurnTakerId() && !IsInOwnEncounter();
        }
        // A card that somebody holds mustn't come to a second hand.
        if (Is<PlayerDrawCard>()) return _game.DeckManager()->IsToBeGiven(*Parameter<InstanceId>(1));
        if (Is<PlayerDrawNextCard>()) return DeckManager::FillsHands(*Parameter<CardType>(1));
        // By day a declaration can begin or be cleared only until the King has declared.
        if (Is<RemoveLastKingsDeclarationEffect, StartKingsDeclaration>())
            return IsKingsTurn(PhaseType::Day) && !_game.King()->HasDeclared();
        if (Is<StartKingsDeclarationNightPhase, KingPlayCardsBegin>()) return IsKingsTurn(PhaseType::Night);
        if (Is<KingPlayTemporaryCardOnCreature, KingPlayTemporaryCardOnTileAsAuthority,
               KingPlayTemporaryCardAsPerilAsAuthority, KingShufflePlayerHands, SpawnBaneAsAuthority,
               SpawnKingsGuardAsAuthority>())
            return !PlayerOnTurn();
        // Whatever has no rule above is tried against the rules of fights and perils.
        return IsNextStepOfFight();
    }

    // People draw cards at the start of their turn.
    bool IsFillingHand() const {
        const Player* player = NamedPlayer(0);
        // The parameters are the seat, the card and the source of the draw. All conditions must
        // hold, so a card that reaches a person by another source than Draw still needs a prompt.
        return Is<NetworkGameEvents::PlayerDrawCard>() && player && !player->IsAIPlayer() &&
               player->MayDrawCard() && *Parameter<CardSource>(2) == CardSource::Draw &&
               DeckManager::FillsHands(_game.DeckManager()->GetCardType(*Parameter<InstanceId>(1)));
    }

    bool IsRequest() const {
        using namespace NetworkGameEvents;
        return Is<PlayerPlayCardOnCreatureRequest, PlayerPlayCardOnTileRequest, PlayerPlayCardAsPerilRequest,
                  PlayerEquipCardRequest, PlayerDevourCardRequest, PlayerBurnCardAttempt, SpawnQuestRequest,
                  ChooseKingsDeclarationRequest>();
    }

    // Guards and banes go where the rules of every peer lead them.
    bool IsStepOfNPC() const {
        // The third parameter names the creature that acts.
        const Creature* creature = NamedCreature(2);
        return Is<NetworkGameEvents::StartTileEncounterAction>() && creature && creature->IsNPC();
    }

private:
    // A step of a fight or of a peril begins only where the one before has ended, too. Dice and burnt cards
    // count from the moment when the dice are counted out.
    bool IsNextStepOfFight() const {
        using namespace NetworkGameEvents;
        const Combat& fight = *_game.Combat();
        // Null when no peril is active, in which case a step of a peril is refused.
        const PerilChallenge* peril = _game.ActivePerilChallenge();
        if (Is<AdvanceToNextCombatState>()) return fight.MayAdvance();
        if (Is<CompleteCombatState>()) return fight.MayComplete();
        if (Is<RemoteCombatantReadyToAdvance>()) {
            // The opponent names the state that it is ready to leave. A message sent for an
            // earlier state no longer matches and can't push the fight on twice.
            const CombatState* state = Parameter<CombatState>(0);
            return fight.AwaitsOpponent() && state && *state == fight.CombatState();
        }
        if (Is<CombatResolve>()) return fight.MayResolve();
        if (Is<AdvanceToNextPerilState>()) return peril && peril->MayAdvance();
        if (Is<PlayerBurnCardAttempt, AIPlayerRollDiceEarly>())
            return !IsStillCountingDice(NamedPlayer(0)->Creature());
        if (Is<QuickRollDice, LaunchDice, LaunchExplodeDice>()) return !IsStillCountingDice(NamedCreature());
        if (Is<ResolveDie>()) {
            // A die can be resolved only while the creature's roll still has dice rolling, so a
            // surplus result is refused.
            const BaseDiceRollConfig* dice = NamedCreature()->CurrentBaseDiceRollConfig();
            return dice && dice->RollingCount() > 0;
        }
        // Events without a rule pass. A new event that depends on the order of steps needs its own
        // check, or it is accepted at every moment.
        return true;
    }
    bool IsStillCountingDice(const BaseCreature* creature) const {
        const Combat& fight = *_game.Combat();
        // A fight takes precedence over a peril. Both comparisons rely on the order of the enums:
        // every state declared before CardBurning counts as still counting. A creature in neither
        // gets false, so its dice aren't held up.
        if (fight.IsInCombat(creature)) return fight.CombatState() < CombatState::CardBurning;
        const PerilChallenge* peril = _game.ActivePerilChallenge();
        return peril && peril->BasePlayer()->BaseCreature() == creature &&
               peril->State() < PerilChallengeState::CardBurning;
    }

    template <class... Event>
    bool Is() const {
        // Compares the addresses of the class objects, and is true if the event belongs to at
        // least one of the listed classes.
        return ((&_event.Class() == &Event::Class()) || ...);
    }
    bool IsKingsTurn(PhaseType phase) const {
        const TurnManager* turns = _game.TurnManager();
        // The first test keeps a missing turn taker from matching a missing King.
        return turns->Current() && turns->Current() == _game.King() && turns->CurrentPhase() == phase;
    }
    bool IsTurnIn(TurnState state) const {
        const ITurnTaker* current = _game.TurnManager()->Current();
        return current && current->TurnState() == state;
    }
    // Whether the turn taker is in an encounter of one of the kinds that its own turn consists of.
    bool IsInOwnEncounter(std::initializer_list<TileEncounterType> types = {
                              TileEncounterType::StartTurn, TileEncounterType::ActiveMove,
                              TileEncounterType::EndTurn}) const {
        const BaseCreature* creature = _game.TurnManager()->CurrentCreature();
        // One matching encounter is enough. Encounters of other creatures, and those of a kind
        // outside the list, don't count.
        return std::ranges::any_of(
            _game.TileEncounterManager()->ActiveTileEncounterList(), [&](const TileEncounter* encounter) {
                return encounter->BaseCreature() == creature &&
                       std::ranges::find(types, encounter->EncounterType()) != types.end();
            });
    }
    template <class T>
    const T* Parameter(size_t index) const {
        // The type is checked as well as the index, because the value is stored without its type
        // and the cast below would misread any other.
        const bool isThere =
            index < _event.Params.size() && _event.Params[index].Type == &Common::TypeOf<T>();
        return isThere ? static_cast<const T*>(_event.Params[index].Value.get()) : nullptr;
    }
    const Player* NamedPlayer(size_t index) const {
        const PlayerId* seat = Parameter<PlayerId>(index);
        return seat ? _game.GetPlayer(*seat) : nullptr;
    }
    const Creature* NamedCreature(size_t index = 0) const {
        const InstanceId* id = Parameter<InstanceId>(index);
        return id ? _game.GetCreatureByInstanceId(*id) : nullptr;
    }
    const Player* PlayerOnTurn() const {
        ITurnTaker* current = _game.TurnManager()->Current();
        return current ? current->AsPlayer() : nullptr;
    }
    const Player* LeaderOf(const BaseCreature* creature) const {
        // Null for a creature that no player leads, which the callers treat as run by the
        // computer.
        for (const Player* player : _game.Players())
            if (player->Creature() == creature) return player;
        return nullptr;
    }

    // No player stands for the King and his creatures.
    bool Hosts(const Player* player) const {
        // A person speaks only for themselves: here even the authority's word doesn't count unless
        // it is that person.
        if (player && !player->IsAIPlayer()) return _event.FromPlayer == player->Info().Id;
        // A computer player belongs to its host. With no host named, or no player at all, the
        // authority answers for it.
        const PlayerId host = player ? player->Info().HostPlayerId : PlayerId::Invalid;
        return host == PlayerId::Invalid ? _isFromAuthority : _event.FromPlayer == host;
    }
    std::vector<const Player*> FightingHumans() const {
        std::vector<const Player*> humans;
        // Computer players and creatures without a player are left out, so the size of the result
        // tells who leads the fight.
        for (const BaseCreature* fighter : _game.Combat()->Combatants())
            if (const Player* player = LeaderOf(fighter); player && !player->IsAIPlayer())
                humans.push_back(player);
        return humans;
    }
    bool LeadsFight() const {
        const std::vector<const Player*> humans = FightingHumans();
        // A single person leads a fight against the computer. With two people or none, the
        // authority leads.
        return humans.size() == 1 ? Hosts(humans.front()) : _isFromAuthority;
    }
    bool HostsOpponent() const {
        const std::vector<const Player*> humans = FightingHumans();
        // Needs two people in the fight. If the authority is one of them, only the other can be
        // the opponent, since the authority already leads.
        return humans.size() == 2 && (Hosts(humans[0]) || Hosts(humans[1])) &&
               _event.FromPlayer != _game.AuthorityPlayerId();
    }
    bool MayRollFor(const Creature* creature) const {
        if (!creature) return false;
        const Player* player = LeaderOf(creature);
        const bool isComputer = !player || player->IsAIPlayer();
        // Outside a fight the authority may roll for anybody, besides the roller's own host.
        if (!_game.Combat()->IsInCombat(creature)) return Hosts(player) || _isFromAuthority;
        // In a fight between a person and a bane, the bane's dice come from that person's peer,
        // and so do the person's own. Between two people each rolls only for themselves.
        return isComputer ? LeadsFight() : Hosts(player);
    }
    bool HostsChooser() const {
        const KingsDeclaration* declaration = _game.KingsDecManager()->CurrentDeclaration();
        // A declaration without a chooser falls to the authority, as Hosts does for any missing
        // player.
        return declaration && Hosts(declaration->KingsDecChooser());
    }
    bool HostsQuester() const {
        const Quest* quest = _game.QuestManager()->EncounteringQuest();
        // Unlike with the chooser, a quest without a player is refused, even from the authority.
        return quest && quest->Player() && Hosts(quest->Player());
    }

    // Fetched when the judge is made, so a match must exist by then.
    const BaseGame& _game = *BaseGame::Instance();
    const NetworkGameEvent& _event;
    bool _isFromAuthority;
};

}  // namespace

bool IsFromRightfulSender(const NetworkGameEvent& event, bool isFromAuthority) {
    const SenderJudge judge(event, isFromAuthority);
    // The sender is judged first, and the state of the match is looked at only for a sender who
    // passes.
    return judge.IsRightful() && judge.IsNextStep();
}

bool NeedsPrompt(const NetworkGameEvent& event) {
    // The flag has no influence here, as neither question below asks who sent the event.
    const SenderJudge judge(event, true);
    // Prompted events need one unless a person is filling their hand; other events need one only
    // when they are the action of an NPC.
    return event.Class().Sender() == EventSender::Prompted ? !judge.IsFillingHand() : judge.IsStepOfNPC();
}

// Looks only at the event's class, so the flag doesn't matter here either.
bool IsRequest(const NetworkGameEvent& event) { return SenderJudge(event, false).IsRequest(); }

}  // namespace Veskaran::QuorvelEngine
