#include "client/prologue/advice/PrologueAdvisor.h"

#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::TransactionPtr;

SAVED_MEMBERS(PrologueAdvisor::Speaker, Parent, Label, Sprite)
SAVED_MEMBERS(PrologueAdvisor, ShowHideTween, Left, Right, Continue, HandHeight)

void PrologueAdvisor::OnWake() {
    if (Continue) Continue->Pressed.Add(this, &PrologueAdvisor::OnContinueSelected);
}

void PrologueAdvisor::Show(const AdvisorLine& line, TransactionPtr advisorTransaction) {
    if (_timedHide && !_timedHide->IsComplete()) ShowHideTween->Hide(true);
    Vantle::StopRoutine(_timedHide);
    _continued = false;

    const bool isLeft = line.Side == PrologueAdvisorSide::Left;
    Left.Parent->SetActive(isLeft);
    Right.Parent->SetActive(!isLeft);
    const Speaker& speaker = isLeft ? Left : Right;
    speaker.Label->SetText(line.Text);
    speaker.Sprite->SetSprite(line.Sprite);
    SetAboveHand(line.IsAboutHand);
    ShowHideTween->Show();

    if (advisorTransaction) advisorTransaction->Accept();
    if (line.DismissType == PrologueAdvisorDismissType::Duration)
        _timedHide = StartRoutine(HideInTime(advisorTransaction));
    if (line.DismissType == PrologueAdvisorDismissType::ClickToContinue)
        StartRoutine(WaitForClick(advisorTransaction));
}

void PrologueAdvisor::Hide() { ShowHideTween->Hide(); }

void PrologueAdvisor::SetAboveHand(bool isAbove) {
    if (std::exchange(_isAboveHand, isAbove) == isAbove) return;
    auto& anchor = *SceneObject().Component<Vantle::UIAnchor>();
    anchor.SetOffset(anchor.Offset() + Vantle::Vector2{0, isAbove ? HandHeight : -HandHeight});
}

Vantle::Routine PrologueAdvisor::HideInTime(TransactionPtr transaction) {
    co_await Vantle::Seconds(4);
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
