/*
 * Maps the triggers of scripted prologue steps to small functions that act on the running match,
 * the input gates or the views. Find looks a trigger up in a table, and
 * TriggerSequenceElement::Process calls the result with its own step and transaction. The step
 * supplies hero, card, tile and caption, while the helpers fetch the rest from the match, the
 * local hero and the view singletons. Handlers that take time hand the transaction on or complete
 * it from a callback, and the others leave it alone. Several belong in pairs, because what one
 * switches stays that way until its counterpart runs.
 */
#include "client/prologue/steps/SequenceTriggerDelegates.h"

#include "assets/LoadoutItemAsset.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/dice/DiceController.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/turn/StartTurnScrollController.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/MatchButtons.h"
#include "client/hud/states/SpawnQuestGameState.h"
#include "client/match/LocalHero.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameClient.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/QuestManager.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::World;

namespace {

// NamePartsOfFocusedCard registers the card's parts under these keys and also finds the previous
// holders by them, so a changed key must change for whoever looks the part up.
constexpr const char *FocusedCardAction = "FOCUSED_CARD_ACTION", *FocusedCardCost = "FOCUSED_CARD_COST",
                     *FocusedCardEffect = "FOCUSED_CARD_EFFECT", *FocusedCardSymbol = "FOCUSED_CARD_SYMBOL";

// Dereferences the singleton without a check. Handlers can rely on it because Process calls them
// only while BaseGame has an instance.
Game& Match() { return *Game::Instance(); }

// The guard enters through a sync event with an instance id generated for it, and is not put on
// the board directly. All three helpers that spawn guards go through here.
void SpawnGuard(Pos pos, PatrolType patrolType) {
    NetworkGameEvents::SpawnKingsGuard::Sync(Game::Instance()->GenerateSyncInstanceId(), pos, patrolType, 0,
                                             false);
}

void SpawnGuardBesideLocalHero(const Game& game) {
    std::vector<Tile*> gates = game.TileManager()->GetPalaceTiles(false);
    // Keeps only the palace tiles next to the local hero. If two of four tiles are adjacent, the
    // other two are erased and the guard comes out of the last one left.
    std::erase_if(gates,
                  [](const Tile* gate) { return !gate->IsAdjacentTo(LocalHero::Creature().MapPos()); });
    if (gates.empty()) return;
    // Raised only once a gate is found, so that the count grows by exactly one for a guard that is
    // really sent, for example from 2 to 3. Without an adjacent gate it stays as it was.
    game.NPCManager()->SetWorldKingsGuardCount(game.NPCManager()->WorldKingsGuardCount() + 1);
    SpawnGuard(gates.back()->MapPos(), PatrolType::PrologueAct1KillPlayer);
}

void SendGuardsAfterLocalHero(const Game& game) {
    // The new guard already carries the hunting patrol type, so it does not matter whether the
    // list in the loop below contains it yet.
    if (const auto& gates = game.TileManager()->TilesByType(TileType::KingsPalaceSouth); !gates.empty())
        SpawnGuard(gates.front()->MapPos(), PatrolType::PrologueAct1KillPlayer);
    // Redirects the guards that were already in the match too, even when there is no south palace
    // tile to spawn another from.
    for (KingsGuard* guard : game.KingsGuards()) guard->SetPatrolType(PatrolType::PrologueAct1KillPlayer);
}

void SpawnGuardIfEmpty(Pos pos) {
    // A position without a tile and an occupied tile both end in nothing. Unlike the guards of the
    // first act, this one gets the palace patrol and does not hunt the player.
    const Tile* tile = Match().TileManager()->GetTile(pos);
    if (tile && !tile->IsOccupied()) SpawnGuard(pos, PatrolType::Palace);
}

void SpawnSpiritStoneAtTile(Pos pos) { NetworkGameEvents::SpawnSpiritStone::Sync(pos, InstanceId::Invalid); }

// The power comes from the match configuration, not from the step. If the database has no such
// asset, the king keeps what he has.
void EquipKingsPower(const Game& game) {
    if (const auto* power = GameDatabase::Lookup<LoadoutItemAsset>(game.Config()->KingHeroPowerAssetId))
        game.King()->EquipLoadoutItem(&power->Data);
}

void SetCardDrawEnabled(bool isEnabled) {
    // Applies to all players of the match, not just the local one, and lasts until the opposite
    // trigger is run.
    for (Player* player : Match().Players()) player->SetCardDrawEnabled(isEnabled);
}

void GiveTemporaryCard(GameDatabaseAssetId heroId, GameDatabaseAssetId cardId) {
    // The owner is resolved before the card is created, so that no temporary card or instance id
    // is made for a hero whom nobody plays.
    Player* player = PlayerOfHero(heroId);
    if (!player) return;
    if (Card* card = Match().DeckManager()->CreateTemporaryCard(cardId, Match().GenerateSyncInstanceId()))
        player->AddCard(card, CardSource::Prologue, CardDisplayState::Idle);
}

// Through the hero, who counts his settlements.
void ClaimSettlement(GameDatabaseAssetId heroId, Pos pos) {
    const Player* player = PlayerOfHero(heroId);
    Tile* tile = Match().TileManager()->GetTile(pos);
    // Both the player and the tile must exist. The transaction is a new one that nothing here
    // waits for, so the step does not learn when the capture is finished.
    if (player && tile)
        player->Hero()->CaptureSettlement(tile, SettlementOwnerChangeSource::Card,
                                          SimpleTransaction::Create());
}

void ChangeToNextPhase(TurnManager& turns) {
    // The new phase starts only in the callback of this transaction, that is, after the
    // preparation has completed it. The callback holds the turn manager by reference, so the
    // manager must outlive the transaction.
    const TransactionPtr announced =
        SimpleTransaction::Create([&turns] { turns.StartNewPhase(SimpleTransaction::Create()); });
    turns.PrepareToChangePhase(announced);
}

// A skipped script asks for the round while the phase before it is still being announced.
Vantle::Routine StartRoundInNewPhase() {
    // Completes the pending phase change and then checks once per frame until its transaction is
    // done. Starting the round straight after the call could overtake an announcement that needs
    // several frames.
    const TransactionPtr announced = SimpleTransaction::Create();
    Match().TurnManager()->CompletePhaseChange(announced);
    while (!announced->Completed()) co_await Vantle::NextFrame();
    NetworkGameEvents::StartRound::Sync();
}

void MakeLocalPlayerChooseRumour(const Game& game, const TransactionPtr& done) {
    // The rumours are worked out first, because the forced choice that follows offers them to the
    // player.
    game.QuestManager()->CalculateRumoursForPlayer(game.LocalPlayer());
    // Accepted before the choice opens and completed only from the choice's own transaction, so a
    // step that waits lasts as long as the player takes to choose.
    done->Accept();
    game.LocalPlayer()->ForceChooseRumour(
        GameFlowTransaction::Create(GameFlowTransactionType::ChooseRumour, [done] { done->Complete(); }));
}

void StartPrestigeRace(const Game& game) {
    // The positions must be set before the message at the end, which reads the prestige leader
    // from the match.
    game.PlayerManager()->SetupInitialPlayerPrestigePositions();
    if (auto* notifications = World::Find<NotificationsController>())
        notifications->DisappearAutomatically = false;
    Game::Message::NewPrestigeLeader::Send(game.PrestigeLeader(), LogTag::Gameplay);
}

// Calls one setter of the current act's controller, given as a member pointer with its arguments.
// Without a controller nothing happens, and for the end turn gates that also means that the
// transaction is not passed on.
template <class Setter, class... Arguments>
void SetGate(Setter set, const Arguments&... arguments) {
    if (PrologueStateController* act = PrologueMenuController::StateController()) (act->*set)(arguments...);
}

// May return null while the hero has no controller, so each caller checks the result before using
// it.
HeroController* LocalHeroView() {
    return CreatureControllerManager::Instance()->FindHeroController(LocalHero::Player().Hero());
}

// Sets up the starting point for WalkOntoCastle and should therefore run in an earlier step than
// the walk.
void PutBeforeCastle() {
    if (HeroController* hero = LocalHeroView()) hero->SetToClanCastleRunOnPos();
}

// The target is the tile on which the match already has the hero, so the model catches up with the
// board and the hero's position in the match is not changed here. The transaction goes to the
// movement, which can then end the step.
void WalkOntoCastle(const TransactionPtr& done) {
    if (HeroController* hero = LocalHeroView())
        hero->MoveModel(LocalHero::Creature().MapPos(), LookAtTarget::Forward, done, "Walk", 0.5f);
}

// Makes the hero faint, so that what he stands in front of can be seen. He can still be seen himself.
void MakeLocalHeroFaint(bool isFaint) {
    // Both directions use the same fade: fainting goes to 0.8 and showing him again goes back to
    // 1, each in 0.4 seconds.
    constexpr float FaintAlpha = 0.8f, FadeSeconds = 0.4f;
    if (HeroController* hero = LocalHeroView()) hero->SetOverrideAlpha(isFaint ? FaintAlpha : 1, FadeSeconds);
}

// The example die is no result: the banner says so for as long as it is there.
void AnnounceInFight(std::string_view step) {
    CombatMenu::Instance()->SceneObject().Component<EncounterScreen>()->Announce(step);
}

// The flag sits on the shared highlighter, so the pulse outlasts the step that enabled it until
// DisableTileHighlightPulse runs.
void SetTilesPulse(bool pulse) { TileHighlighter::Instance()->PulseValidSelectedTiles = pulse; }

void CloseShelf(const TransactionPtr& done) {
    // Accepted before the shelf is told to close, so that even a shelf that closes at once cannot
    // complete a transaction that was not yet accepted.
    done->Accept();
    HeroShelfController::Instance()->Close([done] { done->Complete(); });
}

void LetNotificationGo(const TransactionPtr& done) {
    auto* notifications = World::Find<NotificationsController>();
    if (!notifications) return;
    // Restores the automatic disappearance that StartPrestigeRace turned off, so that later
    // notices do not stay up as well. The transaction then follows the banner's own disappearance.
    notifications->DisappearAutomatically = true;
    notifications->Disappear(done);
}

// Searches the local player's hand by asset id, not by instance, so with two copies of a card the
// script cannot tell which one is focused. Without a match no card changes state.
void FocusCard(GameDatabaseAssetId cardId) {
    if (auto* card = UILocalPlayerHandController::FindCard(
            [&](const UICardController& widget) { return widget.Card()->AssetId == cardId; }))
        card->ChangeState<CardFocusState>();
}

// Prompts find interface parts by key, so this has to run after a card is focused, and again
// whenever another card takes its place.
void NamePartsOfFocusedCard() {
    const UICardController* card = UILocalPlayerHandController::FocusedCard();
    const CardFace* face = card ? card->Face() : nullptr;
    const auto name = [](const char* key, const Vantle::UIWidget* part, Vantle::UIPivot side) {
        // The former holder of the key is removed before the check for a missing part. With no
        // focused card all four keys are thus cleared, and none goes on pointing at an earlier
        // card.
        if (UIPrologueElement* former = PrologueMenuController::Instance()->GetUIPrologueElement(key))
            former->Deregister();
        if (!part) return;
        UIPrologueElement::Name(part->SceneObject(), key);
        // The pivot is set on the element of the object that was just named, so the naming has to
        // come first.
        part->SceneObject().Component<UIPrologueElement>()->OverridePivot = side;
    };
    name(FocusedCardAction, face ? face->ActionLabel.Target() : nullptr, Vantle::UIPivot::Left);
    name(FocusedCardCost, face ? face->CostLabel.Target() : nullptr, Vantle::UIPivot::Right);
    name(FocusedCardEffect, face ? face->DescriptionLabel.Target() : nullptr, Vantle::UIPivot::Left);
    name(FocusedCardSymbol, face ? face->SymbolIcon() : nullptr, Vantle::UIPivot::Right);
}

}  // namespace

// The lambdas capture nothing, which lets them convert to plain function pointers. Whatever a
// handler needs must therefore come from its step, its transaction or a singleton.
SequenceTriggerDelegate SequenceTriggerDelegates::Find(SequenceTrigger trigger) {
    using enum SequenceTrigger;
    using Step = TriggerSequenceElement&;
    using Done = const TransactionPtr&;
    using Act = PrologueStateController;
    using TurnScroll = StartTurnScrollController::Message;
    // Built once, at the first call, and never changed afterwards. Should a trigger be listed
    // twice, the map would keep the first entry and silently drop the second.
    static const std::map<SequenceTrigger, SequenceTriggerDelegate> SequenceTriggerDelegateDictionary = {
        // The match.
        {ChangePhase, [](Step, Done) { ChangeToNextPhase(*Match().TurnManager()); }},
        {StartTurn, [](Step, Done) { SequenceManager::Instance()->StartRoutine(StartRoundInNewPhase()); }},
        {CompleteAct, [](Step, Done) { GameClient::Instance()->DestroyCompletedGame(); }},
        {EnableCardDraw, [](Step, Done) { SetCardDrawEnabled(true); }},
        {DisableCardDraw, [](Step, Done) { SetCardDrawEnabled(false); }},
        {EnableCombatCardBurning, [](Step, Done) { Match().CombatCardBurningEnabled = true; }},
        {EnablePerilCardBurning, [](Step, Done) { Match().PerilCardBurningEnabled = true; }},
        {ChooseRumour, [](Step, Done done) { MakeLocalPlayerChooseRumour(Match(), done); }},
        {EnablePrestigeRace, [](Step, Done) { StartPrestigeRace(Match()); }},
        {GrantBountyToHero,
         [](Step step, Done) {
             if (Player* player = PlayerOfHero(step.HeroId)) player->Hero()->ApplyBounty();
         }},
        {StripActionPoints,
         [](Step step, Done) {
             // The points are cleared through the creature's stats, and a hero without a player is
             // passed over. The caption below is set independently of that.
             if (Player* player = PlayerOfHero(step.HeroId))
                 player->Creature()->CreatureStats()->ClearActionPoints();
             // An empty caption leaves the text of the corner as it is, so a step can take the
             // points without changing what is shown.
             auto* corner = World::Find<UIActionPointsDisplay>();
             if (corner && !step.Caption.empty()) corner->Caption->SetText(step.Caption);
         }},
        {GivePlayerCard, [](Step step, Done) { GiveTemporaryCard(step.HeroId, step.CardId); }},
        {ClaimSettlementForHero, [](Step step, Done) { ClaimSettlement(step.HeroId, step.Pos); }},
        {SpawnSpiritStoneAtPos, [](Step step, Done) { SpawnSpiritStoneAtTile(step.Pos); }},
        {SpawnAdjacentKingsGuard, [](Step, Done) { SpawnGuardBesideLocalHero(Match()); }},
        {TriggerAct1KingsGuard, [](Step, Done) { SendGuardsAfterLocalHero(Match()); }},
        {SpawnKingsGuardIfEmpty, [](Step step, Done) { SpawnGuardIfEmpty(step.Pos); }},
        {KingPlayPalacePerils, [](Step, Done) { Match().King()->PlacePalacePerilsSync(); }},
        {KingEquipHeroPower, [](Step, Done) { EquipKingsPower(Match()); }},
        {KingAddInterruptTurn, [](Step, Done) { Match().TurnManager()->OverrideTurnIndex(-1); }},

        // The input.
        {EnableMovement, [](Step, Done) { SetGate(&Act::SetMoveActionInputEnabled, true); }},
        {DisableMovement, [](Step, Done) { SetGate(&Act::SetMoveActionInputEnabled, false); }},
        {EnableCardInput, [](Step, Done) { SetGate(&Act::SetCardInputStateActive, true); }},
        {DisableCardInput, [](Step, Done) { SetGate(&Act::SetCardInputStateActive, false); }},
        {EnableHeroShelfInput, [](Step, Done) { SetGate(&Act::SetHeroShelfInputEnabled, true); }},
        {DisableHeroShelfInput, [](Step, Done) { SetGate(&Act::SetHeroShelfInputEnabled, false); }},
        {EnableEndTurn, [](Step, Done done) { SetGate(&Act::SetEndTurnEnabled, true, done); }},
        {DisableEndTurn, [](Step, Done done) { SetGate(&Act::SetEndTurnEnabled, false, done); }},
        {WaitForStartTurnScrollHidden,
         [](Step step, Done done) { step.CompleteAt<TurnScroll::ScrollHidden>(done); }},
        {WaitForEndTurn,
         [](Step step, Done done) { step.CompleteAt<TurnManager::Message::TurnTakerEndTurn>(done); }},

        // The views.
        {SetLocalCreatureToClanCastleRunOnPos, [](Step, Done) { PutBeforeCastle(); }},
        {LocalCreatureRunOnToClanCastle, [](Step, Done done) { WalkOntoCastle(done); }},
        {MakeLocalCreatureFaint, [](Step, Done) { MakeLocalHeroFaint(true); }},
        {ShowLocalCreature, [](Step, Done) { MakeLocalHeroFaint(false); }},
        {PlayIntroCamera, [](Step, Done done) { MapCameraController::Instance()->PlayIntro(true, done); }},
        {PrehideLetterboxing, [](Step, Done) { CustomSequence::SetLetterboxShown(false); }},
        {EnableTileHighlightPulse, [](Step, Done) { SetTilesPulse(true); }},
        {DisableTileHighlightPulse, [](Step, Done) { SetTilesPulse(false); }},
        {CloseHeroShelf, [](Step, Done done) { CloseShelf(done); }},
        {ResetFocusElements, [](Step, Done) { UIFocusPanel::Instance()->Hide(false); }},
        {FocusQuestTokens,
         [](Step, Done) {
             if (auto* book = World::Find<UIQuestDialoguePanel>()) book->HighlightTokens();
         }},
        {InterruptSpawnQuestGameState,
         [](Step, Done) {
             if (auto* state = World::Find<SpawnQuestGameState>()) state->FinishState();
         }},
        {DisappearPrestigeLeaderNotification, [](Step, Done done) { LetNotificationGo(done); }},
        {TriggerRemoteDiceRoll, [](Step, Done) { DiceController::Instance()->DoRoll(Side::Right); }},
        {CreatePrologueDie,
         [](Step, Done done) {
             // The banner changes before the die is made, and DestroyPrologueDie changes it again
             // before the die goes. The two triggers belong together, and both need the combat
             // menu to be there.
             AnnounceInFight("COMBAT_STEP_EXAMPLE");
             DiceController::Instance()->CreatePrologueExampleDie(done);
         }},
        {DestroyPrologueDie,
         [](Step, Done done) {
             AnnounceInFight("COMBAT_STEP_GATHER");
             DiceController::Instance()->HideAndDestroyPrologueExampleDie(done);
         }},
        {FocusCardInHand, [](Step step, Done) { FocusCard(step.CardId); }},
        {SetupFocusedCardForPrompts, [](Step, Done) { NamePartsOfFocusedCard(); }},
        {UnfocusCard,
         [](Step, Done) {
             // Undoes FocusCard for whichever card is focused now, so the step needs no card id.
             if (UICardController* card = UILocalPlayerHandController::FocusedCard())
                 card->ChangeState<CardIdleState>();
         }},
    };
    const auto found = SequenceTriggerDelegateDictionary.find(trigger);
    return found == SequenceTriggerDelegateDictionary.end() ? nullptr : found->second;
}

}  // namespace Veskaran::QuorvelVantle
