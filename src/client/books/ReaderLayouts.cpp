#include "client/books/ReaderLayouts.h"

#include "common/core/Platform.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS_OF(ReaderHorizontalLayoutController, ReaderLayoutController, LeftContentWidget,
                 RightContentWidget, LeftPageNumberLabel, RightPageNumberLabel)
SAVED_MEMBERS_OF(ReaderVerticalLayoutController, ReaderLayoutController, ContentWidget, RotatorTransform,
                 PageNumberLabel)

// Two pages, or one at either end of the book.
bool ReaderHorizontalLayoutController::GetNextPage(const ReaderBook& book, ReaderPage& page) const {
    const bool moves = book.TryGetNextPage(page);
    book.TryGetNextPage(page);
    return moves;
}

bool ReaderHorizontalLayoutController::GetPrevPage(const ReaderBook& book, ReaderPage& page) const {
    const bool moves = book.TryGetPrevPage(page);
    book.TryGetPrevPage(page);
    return moves;
}

void ReaderHorizontalLayoutController::DisplayContent(ReaderBook& book, ReaderPage page) {
    ShowPage(book, page, *RightContentWidget, RightPageNumberLabel);
    if (book.TryGetPrevPage(page))
        ShowPage(book, page, *LeftContentWidget, LeftPageNumberLabel);
    else if (LeftPageNumberLabel)
        LeftPageNumberLabel->SetText("");
}

Quaternion ReaderVerticalLayoutController::PromptRotation() const {
    return Quaternion::Euler({0, 0, Common::Platform::IsMobilePlatform() ? 90.f : 0.f});
}

void ReaderVerticalLayoutController::FitFrame() {
    const Vector2 screen = UIRoot::VisibleSize();
    RotatorTransform->Transform().SetLocalRotation(PromptRotation());
    RotatorTransform->SetSize(Common::Platform::IsMobilePlatform() ? Vector2{screen.y, screen.x} : screen);
}

void ReaderVerticalLayoutController::DisplayContent(ReaderBook& book, ReaderPage page) {
    ShowPage(book, page, *ContentWidget, PageNumberLabel);
}

}  // namespace Veskaran::QuorvelVantle
