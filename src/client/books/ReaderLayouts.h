#pragma once

#include "client/books/ReaderLayoutController.h"

namespace Veskaran::QuorvelVantle {

// An open book. The current page is the right one.
class ReaderHorizontalLayoutController : public ReaderLayoutController {
public:
    Vantle::WeakReference<Vantle::UIWidget> LeftContentWidget, RightContentWidget;
    Vantle::WeakReference<Vantle::UIText> LeftPageNumberLabel, RightPageNumberLabel;

protected:
    Vantle::Vector2 GetContentDimensions() override { return AreaOf(*RightContentWidget).Size(); }
    bool GetNextPage(const ReaderBook& book, ReaderPage& page) const override;
    bool GetPrevPage(const ReaderBook& book, ReaderPage& page) const override;
    void DisplayContent(ReaderBook& book, ReaderPage page) override;
    bool ShowsPageBefore() const override { return true; }

    SAVED_RECORD(ReaderHorizontalLayoutController)
};

// A single page. On a tablet its frame, which carries the content's root, lies on its side, to be held
// upright.
class ReaderVerticalLayoutController : public ReaderLayoutController {
public:
    Vantle::WeakReference<Vantle::UIWidget> ContentWidget, RotatorTransform;
    Vantle::WeakReference<Vantle::UIText> PageNumberLabel;

protected:
    Vantle::Vector2 GetContentDimensions() override { return AreaOf(*ContentWidget).Size(); }
    void DisplayContent(ReaderBook& book, ReaderPage page) override;
    Vantle::Quaternion PromptRotation() const override;
    void FitFrame() override;

    SAVED_RECORD(ReaderVerticalLayoutController)
};

}  // namespace Veskaran::QuorvelVantle
