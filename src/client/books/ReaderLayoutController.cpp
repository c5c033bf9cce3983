// The pages: showing, turning and finding the place again.

#include "client/books/ReaderLayoutController.h"

#include "client/books/ReaderDevice.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(ReaderLayoutController, ContentRoot, OptionsMenuRoot, OptionsMenu, JumpToBookmarkButton,
              JumpToTitleButton, SwitchModeButton, ZoomOutButton, ZoomInButton, QuitButton, NextPageButton,
              PrevPageButton, MenuButton, MessagePanel, MultiplayerQueue, GameReadyPanel,
              MinFontSizeAdjustment, MaxFontSizeAdjustment, OptionsTweenDuration, RepaginateTimerDelay,
              Flight)

void ReaderLayoutController::Activate() {
    SceneObject().SetActive(true);
    FitFrame();
    _pageDimensions = MeasurePage();
    _repaginateTimer.reset();
    _contentVisibility = 1;
    if (!ReaderContentManager::HasInstance())
        return Log::Error("Layout activated, but no Reader instance exists");
    ReaderContentManager::Instance().ContentController = this;
    if (!Book()) return Log::Error("Book not available in InitialiseBook");
    _place = _bookmark = Book()->LoadBookmark();
    RepaginateBook();
}

void ReaderLayoutController::Deactivate() { SceneObject().SetActive(false); }

// Also when the scene ends, so that no page outlasts its layout.
void ReaderLayoutController::OnDisable() {
    _visibilityTween.Stop();
    if (!ReaderContentManager::HasInstance() || ReaderContentManager::Instance().ContentController != this)
        return;
    HideContent();
    ReaderContentManager::Instance().ContentController = nullptr;
}

void ReaderLayoutController::OnUpdate() {
    FollowPageSize();
    ReadInput();
}

// Measuring.

Vector2 ReaderLayoutController::MeasurePage() {
    UILayout::ArrangeAll();
    const Vector2 size = GetContentDimensions();
    return {std::round(size.x), std::round(size.y)};
}

Rect ReaderLayoutController::AreaOf(const UIWidget& widget) const {
    const std::array<Vector3, 4> corners = widget.WorldCorners();
    const auto inContent = [&](const Vector3& corner) {
        return ContentRoot->InverseTransformPoint(corner).XY() * ReaderDevice::Fineness;
    };
    return Rect::FromCorners(inContent(corners[0]), inContent(corners[2]));
}

// Laying a whole book out takes a while, so it waits until the window has come to rest.
void ReaderLayoutController::FollowPageSize() {
    if (const Vector2 size = MeasurePage(); size != _pageDimensions) {
        _pageDimensions = size;
        _repaginateTimer = RepaginateTimerDelay;
        HideContent();
    }
    if (_repaginateTimer && (*_repaginateTimer -= Time::DeltaTime()) < 0) RepaginateBook();
}

void ReaderLayoutController::RepaginateBook() {
    _repaginateTimer.reset();
    HideContent();
    ResizeContent();
    JumpTo(_place);
}

void ReaderLayoutController::ResizeContent() const {
    if (Book()) Book()->Resize(_pageDimensions);
}

void ReaderLayoutController::UpdateFonts() { ReaderContentManager::Instance().Device().UpdateFonts(); }

void ReaderLayoutController::Zoom(int step) {
    ReaderContentManager& manager = ReaderContentManager::Instance();
    const int wanted =
        std::clamp(manager.FontSizeAdjustment + step, MinFontSizeAdjustment, MaxFontSizeAdjustment);
    if (std::exchange(manager.FontSizeAdjustment, wanted) == wanted) return;
    UpdateFonts();
    RepaginateBook();
}

// Showing.

void ReaderLayoutController::DisplayContent() {
    HideContent();
    DisplayContent(*Book(), _current);
    SetNextPageButtonVisibility(Book()->HasNextPage(_current));
    SetPrevPageButtonVisibility(Book()->HasPrevPage(_current));
}

void ReaderLayoutController::HideContent() {
    if (Book()) Book()->Hide();
}

void ReaderLayoutController::SetNextPageButtonVisibility(bool visible) const {
    if (NextPageButton) NextPageButton->SceneObject().SetActive(visible);
}

void ReaderLayoutController::SetPrevPageButtonVisibility(bool visible) const {
    if (PrevPageButton) PrevPageButton->SceneObject().SetActive(visible);
}

void ReaderLayoutController::ShowPage(ReaderBook& book, ReaderPage page, const UIWidget& area,
                                      UIText* pageNumberLabel) const {
    book.Show(AreaOf(area), page);
    if (pageNumberLabel) pageNumberLabel->SetText(std::to_string(book.GetPageNumber(page) + 1));
}

void ReaderLayoutController::AddContentObject(ReaderDrawableGraphic& content, const Hypertype::HtRect& rect) {
    Vantle::Transform& place = content.Graphic->Transform();
    place.SetParent(ContentRoot);
    place.SetLocalPosition(Vector3{float(rect.X), float(rect.Y), 0} / ReaderDevice::Fineness);
    content.SetAlpha(_contentVisibility);
    _allContent.push_back(&content);
}

void ReaderLayoutController::RemoveContentObject(ReaderDrawableGraphic& content) {
    std::erase(_allContent, &content);
}

void ReaderLayoutController::SetContentVisibility(float alpha) {
    _contentVisibility = alpha;
    for (const ReaderDrawableGraphic* content : _allContent) content->SetAlpha(alpha);
}

// Turning.

void ReaderLayoutController::ChangePage(Stepper step) {
    if (!Book() || !(this->*step)(*Book(), _current)) return;
    PlaceBookmark();
    DisplayContent();
}

void ReaderLayoutController::StartFadeBetweenPages(Stepper step) {
    if (_showingMenu) return ToggleMenu();
    StopRoutine(_pageFade);
    _visibilityTween.Stop();
    _pageFade = StartRoutine(FadeBetweenPages(step));
}

Routine ReaderLayoutController::FadeBetweenPages(Stepper step) {
    co_await FadeContentTo(0);
    co_await NextFrame();
    ChangePage(step);  // though the menu may have been opened meanwhile
    co_await NextFrame();
    co_await FadeContentTo(1);
}

Routine ReaderLayoutController::FadeContentTo(float visibility) {
    constexpr float FullFadeSeconds = 0.2f;
    _visibilityTween =
        Tween::To(this, std::abs(visibility - _contentVisibility) * FullFadeSeconds)
            .Ease(EaseType::Linear)
            .Value(_contentVisibility, visibility, [this](float alpha) { SetContentVisibility(alpha); });
    co_await _visibilityTween.Wait();
}

// The place.

void ReaderLayoutController::PlaceBookmark() {
    ReaderPage first = _current;
    if (ShowsPageBefore()) Book()->TryGetPrevPage(first);
    _place = Book()->GetBookmarkForPage(first);
    if (std::exchange(_bookmark, _place) != _place) Book()->SaveBookmark(_place);
}

void ReaderLayoutController::JumpTo(ReaderBookmark place) {
    if (!Book()) return;
    _place = place;
    _current = Book()->TryGetPageFromBookmark(place);
    if (ShowsPageBefore()) Book()->TryGetNextPage(_current);
    DisplayContent();
}

void ReaderLayoutController::JumpToStart() {
    if (!Book()) return;
    _current = Book()->GetFirstPage();
    _place = Book()->GetBookmarkForPage(_current);
    DisplayContent();
}

}  // namespace Veskaran::QuorvelVantle
