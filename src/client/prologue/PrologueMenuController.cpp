#include "client/prologue/PrologueMenuController.h"

#include "client/hud/notices/turn/StartTurnScrollController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/GameState.h"
#include "client/prologue/acts/PresetRolls.h"
#include "client/prologue/acts/PrologueAct1StateController.h"
#include "client/prologue/acts/PrologueAct2StateController.h"
#include "client/prologue/acts/PrologueAct3StateController.h"
#include "client/prologue/acts/PrologueAct4StateController.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/prologue/advice/PrologueMetaAdvisor.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/TurnManager.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using DisplayType = PrologueMetaAdvisor::DisplayType;

SAVED_MEMBERS(PrologueMenuController, Advisor, SubtitleAdvisor, MetaAdvisor)

void PrologueMenuController::InitSingletonInstance() {
    const PrologueConfig* act = BaseGame::HasInstance() ? BaseGame::Instance()->PrologueConfig() : nullptr;
    Advisor->SceneObject().SetActive(act);
    MetaAdvisor->SceneObject().SetActive(act);
    if (!act) return;

    using Self = PrologueMenuController;
    Common::MessageRegister& on = _messageRegister;
    on.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnTakerStartTurn);
    on.Add<TurnManager::Message::TurnTakerEndTurn>(this, &Self::OnTurnTakerEndTurn);
    on.Add<StartTurnScrollController::Message::ScrollShown>(this, &Self::OnStartTurnScrollShown);
    on.Add<StartTurnScrollController::Message::ScrollHidden>(this, &Self::OnStartTurnScrollHidden);
    on.Add<FocusMessages<PlayGameState>::Focus>(this, &Self::OnPlayFocus);
    on.Add<FocusMessages<PlayGameState>::OutFocus>(this, &Self::OnPlayOutFocus);

    SceneObject().AddComponent<PresetRolls>();
    switch (act->PrologueAct) {
        case PrologueAct::Act1:
            _stateController = &SceneObject().AddComponent<PrologueAct1StateController>();
            break;
        case PrologueAct::Act2:
            _stateController = &SceneObject().AddComponent<PrologueAct2StateController>();
            break;
        case PrologueAct::Act3:
            _stateController = &SceneObject().AddComponent<PrologueAct3StateController>();
            break;
        case PrologueAct::Act4:
            _stateController = &SceneObject().AddComponent<PrologueAct4StateController>();
            break;
        default: break;
    }
}

PrologueStateController* PrologueMenuController::StateController() {
    return HasInstance() ? Instance()->_stateController.Target() : nullptr;
}

void PrologueMenuController::AdvanceToNextState() {
    if (PrologueStateController* act = StateController()) act->AdvanceToNextState();
}

void PrologueMenuController::ShowAdvisor(const AdvisorLine& line, TransactionPtr advisorTransaction) const {
    Advisor->Show(line, std::move(advisorTransaction));
}

void PrologueMenuController::ShowSubtitleAdvisor(const AdvisorLine& line,
                                                 TransactionPtr advisorTransaction) const {
    SubtitleAdvisor->Show(line, std::move(advisorTransaction));
}

void PrologueMenuController::HideAdvisorManually() const { Advisor->Hide(); }
void PrologueMenuController::HideSubtitleAdvisor() const { SubtitleAdvisor->Hide(); }

Vantle::Hold PrologueMenuController::ShowSubtitle(const std::string& key, const std::string& portrait) {
    ShowSubtitleAdvisor({key, portrait, PrologueAdvisorSide::Left, PrologueAdvisorDismissType::Manual});
    return {this, [this] { HideSubtitleAdvisor(); }};
}

void PrologueMenuController::SetMetaAdvice(const PrologueTextDisplayInfo& metaText,
                                           int advicePriority) const {
    if (!metaText.TextId.empty()) MetaAdvisor->SetText(metaText, advicePriority);
}

bool PrologueMenuController::MetaAdvisorShown() const { return MetaAdvisor->UIShowHideTween->IsVisible; }

bool PrologueMenuController::RegisterUIPrologueElement(const std::string& key, UIPrologueElement& element) {
    if (IsKeyUsed(key)) {
        Log::Warn("Warning - PrologueElements dictionary already contains {0}", key);
        return false;
    }
    _prologueElementsDictionary[key] = &element;
    return true;
}

UIPrologueElement* PrologueMenuController::GetUIPrologueElement(const std::string& key) const {
    const auto found = _prologueElementsDictionary.find(key);
    return found == _prologueElementsDictionary.end() ? nullptr : found->second.Target();
}

// An element that lies darkened under a page needs no room, unless a lesson has raised it.
std::vector<Vantle::Rect> PrologueMenuController::PlacesToKeepClear() const {
    constexpr int PageDepth = 300;
    const bool isPageOpen = IsUp(Foreground::Page);
    const auto isUnderPage = [](const UIPrologueElement& element) {
        const Vantle::UIWidget* widget = element.PointToWidget();
        return widget && widget->Panel() && widget->Panel()->FinalDepth() < PageDepth;
    };
    std::vector<Vantle::Rect> places;
    for (const auto& [key, element] : _prologueElementsDictionary) {
        if (!element || (isPageOpen && isUnderPage(*element))) continue;
        if (const Vantle::Rect place = element->PlaceToKeepClear(); !place.IsEmpty()) places.push_back(place);
    }
    return places;
}

Vantle::Hold PrologueMenuController::HideMetaAdvisor() {
    if (!HasInstance()) return {};
    PrologueMetaAdvisor* advisor = Instance()->MetaAdvisor;
    advisor->Hide(DisplayType::Temporary);
    return {advisor, [advisor] { advisor->Show(DisplayType::Temporary); }};
}

void PrologueMenuController::OnTurnTakerStartTurn(ITurnTaker* turnTaker) {
    if (turnTaker->IsLocalHumanPlayer()) MetaAdvisor->Show(DisplayType::Permanent);
}

void PrologueMenuController::OnTurnTakerEndTurn(ITurnTaker* turnTaker) {
    if (turnTaker->IsLocalHumanPlayer()) MetaAdvisor->Hide(DisplayType::Permanent);
}

void PrologueMenuController::OnPlayFocus() { MetaAdvisor->Show(DisplayType::Temporary); }
void PrologueMenuController::OnPlayOutFocus() { MetaAdvisor->Hide(DisplayType::Temporary); }

}  // namespace Veskaran::QuorvelVantle
