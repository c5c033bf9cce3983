#include "client/prologue/steps/TriggerSequenceElement.h"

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
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/turn/StartTurnScrollController.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/match/states/SpawnQuestGameState.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/LocalHero.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "client/prologue/advice/UIPrologueElement.h"
#include "client/ui/UILabel.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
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

SAVED_MEMBERS_OF(TriggerSequenceElement, SequenceElement, Trigger, CardId, HeroId, Pos,
                 WaitForTriggerComplete)

namespace {

void SpawnGuard(Pos pos, PatrolType patrolType) {
    NetworkGameEvents::SpawnKingsGuard::Sync(Game::Instance()->GenerateSyncInstanceId(), pos, patrolType, 0,
                                             false);
}

void SpawnGuardBesideLocalHero(const Game& game) {
    std::vector<Tile*> gates = game.TileManager()->GetPalaceTiles(false);
    std::erase_if(gates,
                  [](const Tile* gate) { return !gate->IsAdjacentTo(LocalHero::Creature().MapPos()); });
    if (gates.empty()) return;
    game.NPCManager()->SetWorldKingsGuardCount(game.NPCManager()->WorldKingsGuardCount() + 1);
    SpawnGuard(gates.back()->MapPos(), PatrolType::PrologueAct1KillPlayer);
}

void SendGuardsAfterLocalHero(const Game& game) {
    if (const auto& gates = game.TileManager()->TilesByType(TileType::KingsPalaceSouth); !gates.empty())
        SpawnGuard(gates.front()->MapPos(), PatrolType::PrologueAct1KillPlayer);
    for (KingsGuard* guard : game.KingsGuards()) guard->SetPatrolType(PatrolType::PrologueAct1KillPlayer);
}

void ChangeToNextPhase(TurnManager& turns) {
    const TransactionPtr announced =
        SimpleTransaction::Create([&turns] { turns.StartNewPhase(SimpleTransaction::Create()); });
    turns.PrepareToChangePhase(announced);
}

void MakeLocalPlayerChooseRumour(const Game& game, const TransactionPtr& done) {
    game.QuestManager()->CalculateRumoursForPlayer(game.LocalPlayer());
    done->Accept();
    game.LocalPlayer()->ForceChooseRumour(
        GameFlowTransaction::Create(GameFlowTransactionType::ChooseRumour, [done] { done->Complete(); }));
}

void StartPrestigeRace(const Game& game) {
    game.PlayerManager()->SetupInitialPlayerPrestigePositions();
    if (auto* notifications = World::Find<NotificationsController>())
        notifications->DisappearAutomatically = false;
    Game::Message::NewPrestigeLeader::Send(game.PrestigeLeader(), LogTag::Gameplay);
}

template <class Test>
UICardController* FindHandWidget(Test test) {
    if (const auto* hand = World::Find<UILocalPlayerHandController>())
        for (UICardController* widget : hand->CardControllers())
            if (test(*widget)) return widget;
    return nullptr;
}

UICardController* FocusedCard() {
    return FindHandWidget(
        [](const UICardController& widget) { return widget.IsIn<CardDrawFocusState, CardFocusState>(); });
}

void NamePartsOfFocusedCard() {
    const UICardController* card = FocusedCard();
    const CardFace* face = card ? card->Face() : nullptr;
    const auto name = [](const char* key, const Vantle::UIWidget* part, Vantle::UIPivot side) {
        if (UIPrologueElement* former = PrologueMenuController::Instance()->GetUIPrologueElement(key))
            former->Deregister();
        if (!part) return;
        UIPrologueElement::Name(part->SceneObject(), key);
        part->SceneObject().Component<UIPrologueElement>()->OverridePivot = side;
    };
    name("FOCUSED_CARD_ACTION", face ? face->ActionLabel.Target() : nullptr, Vantle::UIPivot::Left);
    name("FOCUSED_CARD_COST", face ? face->CostLabel.Target() : nullptr, Vantle::UIPivot::Right);
    name("FOCUSED_CARD_EFFECT", face ? face->DescriptionLabel.Target() : nullptr, Vantle::UIPivot::Left);
    name("FOCUSED_CARD_SYMBOL", face ? face->SymbolIcon() : nullptr, Vantle::UIPivot::Right);
}

}  // namespace

Vantle::Routine TriggerSequenceElement::Process(CustomSequence&) {
    return Await([this](TransactionPtr done) {
        if (Game::HasInstance() && !SwitchInput(done) && !WaitForMessage(done) && !ChangeMatch(done) &&
            !ChangeViews(done))
            Log::Error(LogTag::Gameplay,
                       "SequenceTriggerDelegateDictionary missing entry for SequenceTrigger.{0}", Trigger);
    });
}

bool TriggerSequenceElement::SwitchInput(const TransactionPtr& done) const {
    using enum SequenceTrigger;
    struct Gate {
        PrologueInput Input;
        SequenceTrigger Enables, Disables;
    };
    constexpr Gate Gates[] = {{PrologueInput::MoveActionInput, EnableMovement, DisableMovement},
                              {PrologueInput::CardInputState, EnableCardInput, DisableCardInput},
                              {PrologueInput::HeroShelfInput, EnableHeroShelfInput, DisableHeroShelfInput},
                              {PrologueInput::EndTurnButton, EnableEndTurn, DisableEndTurn}};
    for (const Gate& gate : Gates) {
        if (Trigger != gate.Enables && Trigger != gate.Disables) continue;
        if (auto* act = PrologueStateController::Running())
            act->SetInputEnabled(gate.Input, Trigger == gate.Enables, done);
        return true;
    }
    return false;
}

template <class... Payload>
void TriggerSequenceElement::OnAwaitedMessage(Payload...) {
    _messageRegister.Clear();
    _onCompleteTransaction.Complete();
}

bool TriggerSequenceElement::WaitForMessage(const TransactionPtr& done) {
    using Self = TriggerSequenceElement;
    using enum SequenceTrigger;
    if (Trigger == WaitForStartTurnScrollHidden)
        _messageRegister.Add<StartTurnScrollController::Message::ScrollHidden>(this,
                                                                               &Self::OnAwaitedMessage<>);
    else if (Trigger == WaitForEndTurn)
        _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this,
                                                                     &Self::OnAwaitedMessage<ITurnTaker*>);
    else
        return false;
    _onCompleteTransaction.Hold(done);
    return true;
}

bool TriggerSequenceElement::ChangeMatch(const TransactionPtr& done) const {
    using enum SequenceTrigger;
    Game& game = *Game::Instance();
    Player* player = PlayerOfHero(HeroId);
    Tile* tile = game.TileManager()->GetTile(Pos);
    switch (Trigger) {
        case ChangePhase: ChangeToNextPhase(*game.TurnManager()); break;
        case StartTurn: NetworkGameEvents::StartRound::Sync(); break;
        case CompleteAct: game.EndPrologue(); break;
        case EnableCardDraw:
        case DisableCardDraw:
            for (Player* each : game.Players()) each->SetCardDrawEnabled(Trigger == EnableCardDraw);
            break;
        case EnableCombatCardBurning: game.CombatCardBurningEnabled = true; break;
        case EnablePerilCardBurning: game.PerilCardBurningEnabled = true; break;
        case ChooseRumour: MakeLocalPlayerChooseRumour(game, done); break;
        case EnablePrestigeRace: StartPrestigeRace(game); break;

        case GrantBountyToHero:
            if (player) player->Hero()->ApplyBounty();
            break;
        case StripActionPoints:
            if (player) player->Creature()->CreatureStats()->ClearActionPoints();
            break;
        case GivePlayerCard:
            if (player) PutIntoHand(*player, CardId);
            break;
        case ClaimSettlementForHero:
            if (player && tile)
                tile->CaptureSettlement(player->Hero(), SettlementOwnerChangeSource::Card,
                                        SimpleTransaction::Create());
            break;
        case SpawnSpiritStoneAtPos:
            NetworkGameEvents::SpawnSpiritStone::Sync(Pos, InstanceId::Invalid);
            break;

        case SpawnAdjacentKingsGuard: SpawnGuardBesideLocalHero(game); break;
        case TriggerAct1KingsGuard: SendGuardsAfterLocalHero(game); break;
        case SpawnKingsGuardIfEmpty:
            if (tile && !tile->IsOccupied()) SpawnGuard(Pos, PatrolType::Palace);
            break;
        case KingPlayPalacePerils: game.King()->PlacePalacePerilsSync(); break;
        case KingEquipHeroPower:
            if (const auto* power =
                    GameDatabase::Lookup<LoadoutItemAsset>(game.Config()->KingHeroPowerAssetId))
                game.King()->EquipLoadoutItem(&power->Data);
            break;
        case KingAddInterruptTurn: game.TurnManager()->OverrideTurnIndex(-1); break;
        default: return false;
    }
    return true;
}

bool TriggerSequenceElement::ChangeViews(const TransactionPtr& done) const {
    using enum SequenceTrigger;
    const auto hero = [] {
        return CreatureControllerManager::Instance()->FindHeroController(LocalHero::Player().Hero());
    };
    switch (Trigger) {
        case SetLocalCreatureToClanCastleRunOnPos: hero()->SetToClanCastleRunOnPos(); break;
        case LocalCreatureRunOnToClanCastle:
            hero()->MoveModel(LocalHero::Creature().MapPos(), LookAtTarget::Forward, done, "Walk", 0.5f);
            break;
        case PlayIntroCamera: MapCameraController::Instance()->PlayIntro(true, done); break;
        case PrehideLetterboxing: CustomSequence::SetLetterboxShown(false); break;
        case EnableTileHighlightPulse:
        case DisableTileHighlightPulse:
            TileHighlighter::Instance()->PulseValidSelectedTiles = Trigger == EnableTileHighlightPulse;
            break;
        case CloseHeroShelf:
            done->Accept();
            HeroShelfController::Instance()->Close([done] { done->Complete(); });
            break;
        case ResetFocusElements: UIFocusPanel::Instance()->Hide(false); break;
        case FocusQuestTokens:
            if (auto* book = World::Find<UIQuestDialoguePanel>()) book->HighlightTokens();
            break;
        case InterruptSpawnQuestGameState:
            if (auto* state = World::Find<SpawnQuestGameState>()) state->FinishState();
            break;
        case DisappearPrestigeLeaderNotification:
            if (auto* notifications = World::Find<NotificationsController>()) {
                notifications->DisappearAutomatically = true;
                notifications->Disappear(done);
            }
            break;

        case TriggerRemoteDiceRoll: DiceController::Instance()->DoRoll(Side::Right); break;
        case CreatePrologueDie: DiceController::Instance()->CreatePrologueExampleDie(done); break;
        case DestroyPrologueDie: DiceController::Instance()->HideAndDestroyPrologueExampleDie(done); break;

        case FocusCardInHand:
            if (auto* card = FindHandWidget(
                    [&](const UICardController& widget) { return widget.Card()->AssetId == CardId; }))
                card->ChangeState<CardFocusState>();
            break;
        case SetupFocusedCardForPrompts: NamePartsOfFocusedCard(); break;
        case UnfocusCard:
            if (UICardController* card = FocusedCard()) card->ChangeState<CardIdleState>();
            break;
        default: return false;
    }
    return true;
}

}  // namespace Veskaran::QuorvelVantle
