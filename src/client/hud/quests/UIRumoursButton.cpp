#include "client/hud/quests/UIRumoursButton.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/states/ChooseRumourGameState.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// The chooser that this button has opened; never one that the rules have forced.
ChooseRumourGameState* VoluntaryChooser() {
    const RootGameState* root = GameController::Instance()->PlayGameState();
    auto* state = root ? dynamic_cast<ChooseRumourGameState*>(root->PushedState()) : nullptr;
    return state && state->Modes().IsInterruptible ? state : nullptr;
}

bool IsPageMoving() {
    using enum UIQuestRumoursPanel::State;
    const auto page =
        UIQuestRumoursPanel::HasInstance() ? UIQuestRumoursPanel::Instance()->PanelState() : Closed;
    return page == Opening || page == Closing;
}

bool IsKingsDayTurn(const BaseGame& game) {
    const TurnManager& turns = *game.TurnManager();
    return turns.CurrentPhase() == PhaseType::Day && turns.CurrentCreature() == game.King()->Creature();
}

}  // namespace

SAVED_MEMBERS(UIRumoursButton, Button, PickRumourBubble, ControllerIcon, Caption, PickRumourLabel, Farewell,
              FarewellLabel, PickRumourBubbleDuration, CalmBeforeReturn, ShowRumoursButtonAudio)

void UIRumoursButton::InitSingletonInstance() {
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this,
                                                                   &UIRumoursButton::OnTurnTakerStartTurn);
    _messageRegister.Add<QuestManager::Message::SpawnQuest>(this, &UIRumoursButton::OnQuestSpawned);
}

void UIRumoursButton::OnStart() { Button->Clicked.Add(this, &UIRumoursButton::OnClick); }

// Among several players nobody is waited for.
std::string_view UIRumoursButton::Invitation() {
    const BaseGame& game = *BaseGame::Instance();
    if (VoluntaryChooser()) return "UI_BACK";
    return game.IsMultiplayer() && !game.LocalPlayer()->IsOnTurn() ? "UI_RUMOURS_BUTTON_BEFORE_TURN"
                                                                   : "UI_RUMOURS_BUTTON";
}

// Whether it shows follows from the match alone, so no order of events can leave it standing.
void UIRumoursButton::OnUpdate() {
    constexpr float SecondsOfStrayPresses = .6f;
    if (!BaseGame::HasInstance() || !GameController::Instance()->PlayGameState()) return;
    SetShown(ShouldBeShown());
    if (_rumoursButtonShown) Caption->SetText(Invitation());
    _calm = _rumoursButtonShown ? _calm + Time::DeltaTime() : 0;
    if (_opensAgain && _calm > CalmBeforeReturn && !IsPageMoving()) OpenChooser();
    // The bubble would cover the news that has just come, and can wait.
    if (IsUp(Foreground::Banner))
        HideBubble();
    else if (_rumoursButtonShown && std::exchange(_owesReminder, false))
        ShowBubble();

    const BaseGame& game = *BaseGame::Instance();
    if (_opensAgain && Hud::IsRumourLeftToChance()) TakeLeave();
    ChooseRumourGameState* chooser = VoluntaryChooser();
    if (chooser && (Hud::IsRumourLeftToChance() || IsKingsDayTurn(game) ||
                    !CameraManager::Instance()->WorldRenderingEnabled())) {
        chooser->FinishState();
        TakeLeave();
        // A press that was meant for the page mustn't move the hero.
        _stray = PlayerInput::Instance()->BlockAll();
        After(SecondsOfStrayPresses, [this] { _stray.Release(); });
    }
}

void UIRumoursButton::TakeLeave() {
    const BaseGame& game = *BaseGame::Instance();
    if (game.State() != QuorvelEngine::GameState::Play ||
        !game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer()))
        return;
    const bool isLeftToChance = Hud::IsRumourLeftToChance();
    _opensAgain = !isLeftToChance;
    _calm = 0;
    if (!CameraManager::Instance()->WorldRenderingEnabled()) return;  // a fight explains itself
    Farewell->SetSprite(GetCurrentCitizenSpriteName());
    FarewellLabel->SetText(QuestTexts::AddressedTo(
        *LocalHero(), StringTable::Text(isLeftToChance ? "UI_RUMOURS_TOO_LATE" : "UI_RUMOURS_COME_BACK")));
    Farewell->SceneObject().Notify("OnShow");
    Vantle::StopRoutine(_farewell);
    _farewell = After(PickRumourBubbleDuration, [this] { Farewell->SceneObject().Notify("OnHide"); });
}

bool UIRumoursButton::ShouldBeShown() const {
    const BaseGame& game = *BaseGame::Instance();
    const Player* player = game.LocalPlayer();
    if (game.IsPrologue() || player->SelfTurnCount() == 0 ||
        !game.QuestManager()->PlayerShouldSelectRumour(player))
        return false;
    const bool isOwnTurn = game.TurnManager()->CurrentCreature() == player->Creature();
    if (isOwnTurn ? !Hud::MustReplaceQuest() : IsKingsDayTurn(game)) return false;
    return CameraManager::Instance()->WorldRenderingEnabled() &&
           (GameController::Instance()->PlayGameState()->InFocus() || VoluntaryChooser());
}

void UIRumoursButton::SetShown(bool isShown) {
    if (std::exchange(_rumoursButtonShown, isShown) == isShown) return;
    SceneObject().Notify(isShown ? "OnShow" : "OnHide");
    Button->SetInteractive(isShown);
    ControllerIcon->SetActive(isShown);
    if (!isShown) return PickRumourBubble->Notify("OnHide");
    if (_currentCitizen == Citizen::None) SelectNewCitizen();
    Button->SetIcon(GetCurrentCitizenSpriteName());
    ShowRumoursButtonAudio.PlayOneShot();
}

void UIRumoursButton::ShowBubble() {
    if (VoluntaryChooser()) return;
    const BaseGame& game = *BaseGame::Instance();
    const auto& players = game.Players();
    const auto current = std::ranges::find(players, game.TurnManager()->CurrentCreature(), &Player::Creature);
    if (current == players.end()) return;
    const auto seatsBehind =
        (std::ssize(players) + (current - std::ranges::find(players, game.LocalPlayer()))) %
        std::ssize(players);
    const std::string key =
        Common::Format("UI_PICK_RUMOUR_WARNING_{0}_{1}", std::max(1, int(seatsBehind)), CitizenIndex());
    PickRumourLabel->SetText(QuestTexts::AddressedTo(*LocalHero(), StringTable::Instance()->GetText(key)));
    PickRumourBubble->Notify("OnShow");
    Vantle::StopRoutine(_bubble);
    _bubble = After(PickRumourBubbleDuration, [this] { PickRumourBubble->Notify("OnHide"); });
}

void UIRumoursButton::HideBubble() {
    if (!_bubble) return;
    Vantle::StopRoutine(_bubble);
    PickRumourBubble->Notify("OnHide");
}

// A second click that comes while the page still opens or closes belongs to the first.
void UIRumoursButton::OnClick() {
    if (IsPageMoving()) return;
    if (ChooseRumourGameState* open = VoluntaryChooser()) return open->FinishState();
    OpenChooser();
}

void UIRumoursButton::OpenChooser() {
    _opensAgain = false;
    PickRumourBubble->Notify("OnHide");
    Vantle::StopRoutine(_farewell);
    Farewell->SceneObject().Notify("OnHide");
    RootGameState& root = *GameController::Instance()->PlayGameState();
    if (ChooseRumourGameState* state = ChooseRumourGameState::Open(root, false))
        state->StartRumourSelection();
}

void UIRumoursButton::OnQuestSpawned(Quest* quest) {
    if (quest->Player() != BaseGame::Instance()->LocalPlayer()) return;
    ClearCurrentCitizen();
    _opensAgain = false;
}

void UIRumoursButton::SelectNewCitizen() {
    if (_validCitizens.empty())
        for (int number = int(Citizen::Quest01); number <= int(Citizen::Quest10); ++number)
            _validCitizens.push_back(Citizen(number));
    _currentCitizen = Random::DefaultRandom().Pick(_validCitizens);
    std::erase(_validCitizens, _currentCitizen);
}

void UIRumoursButton::SetCustomCitizen(std::string spriteName, std::string questDescription) {
    _customCitizenSpriteName = std::move(spriteName);
    _customCitizenQuestDescription = std::move(questDescription);
}

std::string UIRumoursButton::GetCurrentCitizenSpriteName() const {
    if (!_customCitizenSpriteName.empty()) return _customCitizenSpriteName;
    return _currentCitizen == Citizen::None ? "" : Common::Format("citizens/{0}", CitizenIndex());
}

std::string UIRumoursButton::GetCurrentCitizenQuestDescriptionForTier(int tier) const {
    if (!_customCitizenQuestDescription.empty())
        return QuestTexts::AddressedTo(*LocalHero(), _customCitizenQuestDescription);
    const std::string key = Common::Format("QUESTS_TIER_{0}_QUEST_DESCRIPTION_{1}", tier, CitizenIndex());
    return QuestTexts::AddressedTo(*LocalHero(), StringTable::Instance()->GetText(key));
}

}  // namespace Veskaran::QuorvelVantle
