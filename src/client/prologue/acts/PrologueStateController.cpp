/*
 * Runs one act of the prologue: it turns game messages into scripts, counts the act's state and
 * saves what the scripts have changed. OnWake builds the input gates and the table of listeners,
 * which a restored save then fills, and Open plays the opening once the game is in play. From
 * there an event goes through Follow, which retires its listener, switches on the next ones and
 * plays the script. Moves and computer turns are held by transactions until their script is over.
 * The acts supply the scripts and refusals through virtual methods.
 */
#include "client/prologue/acts/PrologueStateController.h"

#include "client/board/highlights/HighlightRules.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/hud/feed/StatusFeed.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/quests/UIRumoursButton.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/acts/PrologueAct1SequenceKeys.h"
#include "client/session/HubScreens.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UIPrologueElement.h"
#include "common/logging/Log.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameMessages.h"
#include "engine/core/PrologueConfig.h"
#include "engine/creatures/NPC.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(PrologueStateControllerSaveData, State, RegisteredMessageList, PulseValidSelectedTiles,
              PrestigeLeaderNotificationDisappearAutomatically, PrologueTilePos, InputStateDisableRefCounts,
              PrologueElementHiddenList, CitizenSprite, CitizenQuestDescription)

namespace {

PrologueAct RunningAct() { return BaseGame::Instance()->PrologueConfig()->PrologueAct; }

// The player's input counts for itself.
PrologueInputState PipedGate(InputKind kind) {
    return {
        [kind](bool isEnabled, TransactionPtr) { PlayerInput::Instance()->SetInputEnabled(kind, isEnabled); },
        true};
}

void SwitchStatusFeed(bool isEnabled, TransactionPtr) { StatusFeed::Instance()->SetToggleEnabled(isEnabled); }

void SwitchEndTurnButton(bool isEnabled, TransactionPtr onComplete) {
    if (isEnabled)
        GameController::Message::SetEndTurnButtonShown::Send(
            "PrologueStateController.SetEndTurnEnabled(true)", onComplete);
    else
        GameController::Message::SetEndTurnButtonHidden::Send(
            "PrologueStateController.SetEndTurnEnabled(false)", onComplete, nullptr);
}

}  // namespace

void PrologueStateController::OnWake() {
    _messageRegister.Add<UIPrologueElement::Message::Slides>(this, &PrologueStateController::OnElementSlides);
    using Self = PrologueStateController;
    // Card input stays suspended through the hold kept in _cardInputStop, and an empty hold
    // replaces it on opening. One hold is enough because this gate is not piped and acts only when
    // the count crosses between 0 and -1.
    const auto switchCardInput = [this](bool isEnabled, TransactionPtr) {
        _cardInputStop = isEnabled ? Vantle::Hold() : PlayerInput::Instance()->SuspendCardInput();
    };
    // The position in this list is the number of the PrologueInput value, by which SetInputEnabled
    // finds its gate. Saves store the counts in the same order, so an entry inserted in the middle
    // would shift the counts of existing saves.
    _inputStateList = {PipedGate(InputKind::Move),     PipedGate(InputKind::Camera),
                       PipedGate(InputKind::PlayCard), {switchCardInput, false},
                       PipedGate(InputKind::Dialog),   PipedGate(InputKind::HeroShelf),
                       {SwitchStatusFeed, false},      {SwitchEndTurnButton, false}};
    _messageRegister.Add<BaseGame::Message::Continue>(this, &Self::OnContinuePrologue);
    _messageRegister.Add<BaseGame::Message::EndPrologue>(this, &Self::OnEndPrologue);
    _messageRegister.Add<NPC::Message::PrepareToEndTurn>(this, &Self::OnEndAINPCTurn);
    _messageRegister.Add<AIPlayer::Message::PrepareToEndTurn>(this, &Self::OnEndAINPCTurn);
    // Uses the same RefusalOf as OnPrepareToMove, so a step reported as refused here is also
    // refused when the player tries it.
    IsStepRefused = [this](const Tile& tile) { return !RefusalOf(tile).empty(); };
    // Has to come before Open and OnSaveGameDeserialized, which switch listeners on by their index
    // in this table.
    ListListeners();
    // The first act has a listener of its own for it.
    if (RunningAct() != PrologueAct::Act1)
        _messageRegister.Add<PlayerInput::Message::MoveDisabledForPrologue>(this, &Self::OnMoveDisabled);
}

void PrologueStateController::OnStart() { StartRoutine(Open()); }

Vantle::Routine PrologueStateController::Open() {
    co_await Vantle::Until([] {
        return BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
    });
    // A game restored beyond the first state does not play the opening again.
    if (_data.State != 0) co_return;
    // A save from state 0 has already switched on its own listeners. Registering the first ones
    // again would bring back those that had done their work, but the opening itself is replayed.
    if (!_isRestored) RegisterFirstListeners();
    Play(OpeningSequenceKey());
}

void PrologueStateController::OnMoveDisabled() { Play(PrologueAct1MoveDisabledForPrologueSequenceKey); }

void PrologueStateController::OnDestroy() {
    // The function holds this controller, so it must not outlive it.
    IsStepRefused = nullptr;
    _messageRegister.Clear();
    for (const auto& [index, listener] : _messageStateDictionary) listener->Remove();
}

// OnLeaveState still sees the old number, while the message carries the new number and its name.
// When act 4 leaves state 5, the message reports 6, EnterPalaceFirstTime.
void PrologueStateController::AdvanceToNextState() {
    OnLeaveState();
    ++_data.State;
    Message::AdvancePrologueState::Send(RunningAct(), _data.State, CurrentStateName());
}

void PrologueStateController::OnEndPrologue(PrologueAct prologueAct) {
    if (PlayerSaveData::Instance()->CompletePrologueAct(prologueAct))
        FrontendScreen::PrologueActCompleted = prologueAct;
    // Depends on the act alone, not on what CompletePrologueAct returned.
    if (prologueAct == PrologueAct::Act4)
        PlayerGameplayRecord::Message::AchievementSet::Send(
            BaseGame::Instance()->LocalPlayer(), GameDatabaseAssetId(Achievement::PrologueFinished));
    FrontendScreen::ShowPrologueSelectOnLoad = true;
}

// Listening and playing.

void PrologueStateController::RegisterUpTo(Listener last) {
    // Includes last, which makes the order of an act's message enum decide what listens from the
    // opening.
    for (int index = 0; index <= last.Index; ++index) Register(index);
}

// The next listeners are on before the script starts, so they cannot miss a message that the
// script sets off at once.
void PrologueStateController::Follow(Listener listener, const Cue& cue, TransactionPtr transaction) {
    Remove(listener);
    for (const Listener next : cue.Registers) Register(next);
    Play(cue.Script, cue.Sender == Awaited ? std::move(transaction) : nullptr);
}

void PrologueStateController::Play(std::string_view script, TransactionPtr onComplete) const {
    SequenceManager::Instance()->PlaySequence(script, std::move(onComplete));
}

// A missing script is passed over in silence, and the transaction is then neither accepted nor
// completed here.
void PrologueStateController::PlayTip(std::string_view script, TransactionPtr onComplete) const {
    if (SequenceManager::HasSequence(script)) Play(script, std::move(onComplete));
}

void PrologueStateController::ListMoveListener(Listener listener) {
    Always<PlayerInput::Message::ProloguePrepareToMove>(
        listener, [this](Tile* tile, MoveTransaction move) { OnPrepareToMove(*tile, move); });
}

void PrologueStateController::OnPrepareToMove(const Tile& tile, const MoveTransaction& move) {
    if (const std::string_view refusal = RefusalOf(tile); !refusal.empty())
        PlayBeforeMove(refusal, move, false);
}

void PrologueStateController::PlayBeforeMove(std::string_view script, const MoveTransaction& move,
                                             bool mayMove) const {
    // Accepting first tells the sender that the answer comes later. The callback keeps its own
    // copy of the move and answers it when the script ends: true lets the hero go on, false
    // cancels the step.
    move->Accept();
    Play(script, SimpleTransaction::Create([move, mayMove] { move->Complete(mayMove); }));
}

// The outro is kept as a view until the first script ends, so it must point to text that lasts, as
// the constant keys do.
void PrologueStateController::PlayClosing(std::string_view script, std::string_view outro) const {
    Game::Instance()->EndPrologue();
    Play(script, SimpleTransaction::Create([this, outro] { Play(outro); }));
}

// Offers the start of a computer turn to the act. If no script accepts, it returns false and
// accept is never called. Otherwise the turn's own transaction is taken and completed with the
// script's, or at once if the script is already over, since there is then no later completion to
// wait for.
bool PrologueStateController::TakeStartOfTurn(ITurnTaker* turnTaker, const AcceptStartOfTurn& accept) {
    const TransactionPtr scripted = SimpleTransaction::Create();
    OnStartAINPCTurn(turnTaker, scripted);
    if (!scripted->Accepted()) return false;
    const TransactionPtr startOfTurn = accept();
    scripted->Completed() ? startOfTurn->Complete() : CompleteWith(scripted, startOfTurn);
    return true;
}

// What the scripts have changed.

void PrologueStateController::SetInputEnabled(PrologueInput input, bool isEnabled,
                                              TransactionPtr onComplete) {
    PrologueInputState& gate = _inputStateList[size_t(input)];
    isEnabled ? gate.Enable(std::move(onComplete)) : gate.Disable(std::move(onComplete));
}

void PrologueStateController::SetCustomCitizen(const std::string& sprite,
                                               const PrologueTextDisplayInfo& questDescription) {
    _data.CitizenSprite = sprite;
    _data.CitizenQuestDescription = questDescription;
    UIRumoursButton::Instance()->SetCustomCitizen(sprite, questDescription.GetFormattedDisplayText());
}

void PrologueStateController::OnElementSlides(const std::string& key, bool isShown) {
    isShown ? ClearPrologueElementHiddenState(key) : StorePrologueElementHiddenState(key);
}

void PrologueStateController::StorePrologueElementHiddenState(const std::string& key) {
    if (std::ranges::count(_data.PrologueElementHiddenList, key) > 0)
        Log::Warn("StorePrologueElementHiddenState({0}) PrologueElementHiddenList already contains key {0}!",
                  key);
    _data.PrologueElementHiddenList.push_back(key);
}

void PrologueStateController::ClearPrologueElementHiddenState(const std::string& key) {
    std::vector<std::string>& hidden = _data.PrologueElementHiddenList;
    if (const auto found = std::ranges::find(hidden, key); found != hidden.end())
        hidden.erase(found);
    else
        Log::Warn("ClearPrologueElementHiddenState({0}) PrologueElementHiddenList didn't contain key {0}!",
                  key);
}

// Saving.

void PrologueStateController::ListSaveGameData(Common::MemberList& members) {
    // Names and values are paired by position. The act's own record goes under the same name
    // whichever act is running.
    static const Common::MemberNames names("StateControllerData, ActData");
    members.Add(names, {_data, ActData()});
}

void PrologueStateController::OnSaveGamePreSerialize() {
    // This runs for each save, so the lists are emptied first; otherwise entries of the previous
    // save would stay in them.
    _data.RegisteredMessageList.clear();
    for (const auto& [index, listener] : _messageStateDictionary)
        if (listener->Registered()) _data.RegisteredMessageList.push_back(index);
    _data.InputStateDisableRefCounts.clear();
    for (const PrologueInputState& gate : _inputStateList)
        _data.InputStateDisableRefCounts.push_back(gate.EnableRefCount());
    _data.PrologueTilePos = PrologueTile ? PrologueTile->MapPos() : Pos::InvalidPos;
    _data.PulseValidSelectedTiles = TileHighlighter::Instance()->PulseValidSelectedTiles;
    // Without a notifications controller the field keeps its earlier value.
    if (const auto* notifications = Vantle::World::Find<NotificationsController>())
        _data.PrestigeLeaderNotificationDisappearAutomatically = notifications->DisappearAutomatically;
}

void PrologueStateController::OnSaveGameDeserialized() {
    // Tells Open to leave the listeners as the save has them.
    _isRestored = true;
    // An index that the act no longer lists is skipped.
    for (const int index : _data.RegisteredMessageList)
        if (_messageStateDictionary.contains(index)) Register(index);
    PrologueTile = BaseGame::Instance()->TileManager()->GetTile(_data.PrologueTilePos);
    TileHighlighter::Instance()->PulseValidSelectedTiles = _data.PulseValidSelectedTiles;
    if (auto* notifications = Vantle::World::Find<NotificationsController>())
        notifications->DisappearAutomatically = _data.PrestigeLeaderNotificationDisappearAutomatically;
    // The arguments are the saved fields themselves, so storing them changes nothing; the call is
    // there to bring the button up to date.
    SetCustomCitizen(_data.CitizenSprite, _data.CitizenQuestDescription);

    // Setup makes one call for each step of the count, so the limit bounds the work whatever the
    // save holds: a count of -500 becomes -16.
    constexpr int MostCalls = 16;
    const std::vector<int>& counts = _data.InputStateDisableRefCounts;
    // Gates without a saved count stay at 0, and surplus counts are ignored. A saved -2 closes a
    // piped gate with two calls to PlayerInput, but the status feed with one, at -1.
    for (size_t input = 0; input < std::min(counts.size(), _inputStateList.size()); ++input)
        _inputStateList[input].Setup(std::clamp(counts[input], -MostCalls, MostCalls));
}

void PrologueStateController::OnContinuePrologue() {
    // The list is emptied before the loop: a slide set off by hiding comes back through
    // OnElementSlides and is added to the fresh list, not to the one being walked. A key without
    // an element is logged and dropped.
    for (const std::string& key : std::exchange(_data.PrologueElementHiddenList, {}))
        if (UIPrologueElement* element = PrologueMenuController::Instance()->GetUIPrologueElement(key))
            element->PrologueHide(nullptr);
        else
            Log::Warn("uiPrologueElement was null for key {0}", key);
}

}  // namespace Veskaran::QuorvelVantle
