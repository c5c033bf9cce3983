#include "client/prologue/advice/PrologueAdvisor.h"

#include "assets/CreatureAssets.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "data/GameDatabase.h"
#include "engine/core/SimpleTransaction.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UILayout.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(PrologueAdvisor::Speaker, Page, Label, Name, Sprite)
SAVED_MEMBERS(PrologueAdvisor, ShowHideTween, Left, Right, Continue, GivesWay, MaxTextWidth)

namespace {

// The speaker's name: for "heroes/Rat01" the creature's. Others have a text of their own, or none.
std::string NameOf(const std::string& sprite) {
    const std::string who = sprite.substr(sprite.find('/') + 1);
    if (const auto* creature = GameDatabase::Lookup<CreatureAsset>(GameDatabaseAssetId(who)))
        return creature->LocalizedName();
    const std::string key = "SPEAKER_" + who;
    return StringTable::Instance()->HasText(key) ? std::string(StringTable::Text(key)) : "";
}

}  // namespace

void PrologueAdvisor::OnWake() {
    if (Continue) Continue->Pressed.Add(this, &PrologueAdvisor::OnContinueSelected);
}

void PrologueAdvisor::Show(const AdvisorLine& line, TransactionPtr advisorTransaction) {
    if (_timedHide && !_timedHide->IsComplete()) ShowHideTween->Hide(true);
    Vantle::StopRoutine(_timedHide);
    _continued = false;

    const bool isLeft = line.Side == PrologueAdvisorSide::Left;
    Left.Page->SceneObject().SetActive(isLeft);
    Right.Page->SceneObject().SetActive(!isLeft);
    const Speaker& speaker = PresentSpeaker();
    const std::string name = NameOf(line.Sprite);
    speaker.Name->SetText(name);
    speaker.Name->SceneObject().SetActive(!name.empty());
    speaker.Sprite->SetSprite(line.Sprite);
    Reword(line.Text);
    ShowHideTween->Show();

    if (advisorTransaction) advisorTransaction->Accept();
    if (line.DismissType == PrologueAdvisorDismissType::Duration)
        _timedHide = StartRoutine(HideInTime(advisorTransaction));
    if (line.DismissType == PrologueAdvisorDismissType::ClickToContinue)
        StartRoutine(WaitForClick(advisorTransaction));
}

const PrologueAdvisor::Speaker& PrologueAdvisor::PresentSpeaker() const {
    return Left.Page->SceneObject().ActiveSelf() ? Left : Right;
}

void PrologueAdvisor::Reword(std::string_view text) {
    const Speaker& speaker = PresentSpeaker();
    speaker.Label->SetText(text);
    NotePlace::WrapEvenly(*speaker.Label, MaxTextWidth);
    _place = {};
    Vantle::UILayout::ArrangeAll();
}

void PrologueAdvisor::Hide() { ShowHideTween->Hide(); }

Vantle::Vector2 PrologueAdvisor::NextPlace() {
    using namespace Vantle;
    constexpr float Margin = 8, ButtonReach = 18;  // to the screen's edge, and below the page
    const Speaker& speaker = PresentSpeaker();
    const Rect whole =
        UIPrologueElement::PlaceOf(*speaker.Page).Union(UIPrologueElement::PlaceOf(*speaker.Sprite));
    const Vector2 now = speaker.Page->Transform().Position().XY();
    const Rect outline = Rect::FromCorners(whole.Min() - now - Vector2{0, ButtonReach}, whole.Max() - now);
    const Vector2 half = UIRoot::VisibleSize() / 2 - Vector2::One * Margin;
    const Rect room = Rect::FromCorners(-half - outline.Min(), half - outline.Max());
    return _place.Next(Transform().Position().XY(), outline, NotePlace::KeptClear(), room);
}

void PrologueAdvisor::OnLateUpdate() {
    if (!GivesWay || !ShowHideTween->IsVisible) return;
    const Vantle::Vector2 place = NextPlace();
    PresentSpeaker().Page->Transform().SetPosition(place.AddZ(0));
    if (Continue) Continue->Transform().SetPosition(place.AddZ(0));
}

// Earlier if a page opens, whose words it would cover.
Vantle::Routine PrologueAdvisor::HideInTime(TransactionPtr transaction) {
    const bool wasCovered = IsUp(Foreground::Page);
    constexpr float Seconds = 4;
    if (GameController::HasInstance()) GameController::Instance()->GiveMoment(Seconds);
    for (float left = Seconds; left > 0; left -= Vantle::Clock::DeltaTime()) {
        co_await Vantle::NextFrame();
        if (IsUp(Foreground::Page) && !PauseManager::Instance()->Paused() && !wasCovered) break;
    }
    _continued = true;
    _timedHide = nullptr;
    Hide();
    if (transaction) transaction->Complete();
}

Vantle::Routine PrologueAdvisor::WaitForClick(TransactionPtr transaction) {
    co_await Vantle::Seconds(0.2f);
    if (Continue && !_continued) Continue->SetShown(true);
    co_await Vantle::Until([this] { return _continued; });
    Hide();
    if (Continue) Continue->SetShown(false);
    if (transaction) transaction->Complete();
}

}  // namespace Veskaran::QuorvelVantle
