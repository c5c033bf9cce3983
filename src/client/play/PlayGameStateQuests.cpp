// Rumours, quests, explorations and the King's declarations. In a scene without their panels, others answer.

#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/states/ChooseRumourGameState.h"
#include "client/hud/states/EncounterQuestGameState.h"
#include "client/hud/states/ExploreGameState.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/hud/states/SpawnNightSpiritStoneGameState.h"
#include "client/hud/states/SpawnQuestGameState.h"
#include "client/hud/states/VisualizeCardEffectState.h"
#include "client/play/PlayGameState.h"
#include "client/session/MetaGame.h"
#include "engine/board/ExploreManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Hero.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsEffects.h"
#include "engine/presenter/Pump.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// A new quest waits for these, so that it gets the camera to itself.
bool PutsQuestOff(const QuorvelVantle::GameState* state) {
    // A null state fails all four casts, so with nothing pushed a quest isn't put off. Each cast
    // also matches classes derived from the one it names.
    return dynamic_cast<const ChooseRumourGameState*>(state) ||
           dynamic_cast<const SpawnNightSpiritStoneGameState*>(state) ||
           dynamic_cast<const CardAffectingPlayerState*>(state) ||
           dynamic_cast<const VisualizeCardEffectState*>(state);
}

}  // namespace

// A spawned quest is only put by in its handler. None of these messages starts its visit; that
// takes a separate call of SpawnWaitingQuest.
void PlayGameState::SubscribeToQuests() {
    using Self = PlayGameState;
    Common::MessageRegister& on = _messageRegister;
    on.Add<ExploreManager::Message::Begin>(this, &Self::OnExploreBegin);
    on.Add<QuestManager::Message::SpawnQuest>(this, &Self::HandleQuestSpawned);
    on.Add<QuestManager::Message::EncounterQuest>(this, &Self::HandleQuestEncounterStarted);
    on.Add<LocalPlayer::Message::ForceChooseRumour>(this, &Self::StartChooseRumourState);
    on.Add<KingsDeclaration::Message::Begin>(this, &Self::HandleKingsDeclaration);
    on.Add<KingsEffects::Message::BeginKingsDecNightPhase>(this, &Self::HandleKingsDeclarationNightPhase);
    on.Add<KingsEffects::Message::ApplySequenceComplete>(this, &Self::OnKingsEffectComplete);
}

void PlayGameState::OnExploreBegin(Hero* hero) {
    // Explorations of other turn takers open no state here.
    if (hero->TurnTaker()->IsLocalNetworkPlayer()) Present<ExploreGameState>(__func__);
}

void PlayGameState::StartChooseRumourState(ResultTransactionPtr<bool> transaction) {
    if (auto* state = ChooseRumourGameState::Open(*this, true))
        state->ForceStartRumourSelection(std::move(transaction));
}

void PlayGameState::HandleQuestSpawned(Quest* quest, TransactionPtr transaction) {
    // Another player's quest neither interrupts the pushed state nor takes the waiting slot.
    if (!QuestController::HasInstance() || quest->Player() != BaseGame::Instance()->LocalPlayer()) return;
    // A rumour selection is left to finish. PutsQuestOff names that state too, so the quest waits
    // behind it, while any other pushed state is interrupted now.
    if (!dynamic_cast<ChooseRumourGameState*>(PushedState())) InterruptPushedState(__func__, false);
    // Has to come before the two assignments, because it empties the same two fields. When quest A
    // waits and B arrives, A is placed without a visit and its transaction completes, and only
    // then does B take the slot. Called afterwards, it would place B at once.
    PlaceWaitingQuest();  // only one can wait
    _questWaitingToSpawn = quest;
    _questSpawnTransaction.Hold(std::move(transaction));
}

void PlayGameState::SpawnWaitingQuest() {
    // While the quest is put off, both fields stay as they are for a later call.
    if (!_questWaitingToSpawn || PutsQuestOff(PushedState())) return;
    // The visit needs this state in focus and a push that succeeds. Failing either, the quest is
    // still placed, and its transaction still completes.
    auto* visit = InFocus() ? PushGameState<SpawnQuestGameState>() : nullptr;
    if (!visit) return PlaceWaitingQuest();
    // Handing over empties both fields, so a second call finds nothing waiting. From here on the
    // visit owns the completion.
    visit->Begin(std::exchange(_questWaitingToSpawn, nullptr), _questSpawnTransaction.Release());
}

// Without the camera.
void PlayGameState::PlaceWaitingQuest() {
    // The field is cleared before SpawnQuest runs, so a call that comes back into this class can't
    // place the same quest twice.
    if (Quest* quest = std::exchange(_questWaitingToSpawn, nullptr))
        QuestController::Instance()->SpawnQuest(quest, false, nullptr);
    // Outside the if, so it is also reached when no quest was waiting.
    _questSpawnTransaction.Complete();
}

void PlayGameState::HandleQuestEncounterStarted(Quest* quest) {
    // A quest may have no player, so that is tested before the player is asked whether it is the
    // local human.
    if (!UIQuestDialoguePanel::HasInstance() || !quest->Player() || !quest->Player()->IsLocalHumanPlayer())
        return;
    if (auto* state = Present<EncounterQuestGameState>(__func__)) state->Begin(quest);
}

void PlayGameState::HandleKingsDeclaration(KingsDeclaration* declaration, TransactionPtr transaction) {
    if (!UIKingsDecPrestigeLeaderPanel::HasInstance()) return;
    if (auto* state = Present<KingsDeclarationGameState>(__func__))
        state->Begin(declaration, std::move(transaction));
}

// Both transactions have the same type, so swapping them would compile unnoticed. They are passed
// on in the order in which they came.
void PlayGameState::HandleKingsDeclarationNightPhase(TransactionPtr complete, TransactionPtr beginComplete) {
    if (!UIKingsDecPrestigeLeaderPanel::HasInstance()) return;
    if (auto* state = Present<KingsDeclarationNightPhaseGameState>(__func__))
        state->Begin(std::move(complete), std::move(beginComplete));
}

// The effect ends after the message, whose other subscribers still need the match as it is.
void PlayGameState::OnKingsEffectComplete() {
    // Release empties the holder, so a repeated message queues nothing. The lambda keeps its own
    // copy of the pointer, which is there when the pump gets to it.
    if (const TransactionPtr effect = _kingsEffect.Release())
        MetaGame::Instance()->Pump().Add([effect] { effect->Complete(); });
}

}  // namespace Veskaran::QuorvelVantle
