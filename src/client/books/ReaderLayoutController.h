#pragma once

#include "client/books/ReaderBook.h"
#include "client/books/ReaderContentManager.h"
#include "client/input/InputController.h"
#include "client/session/RoomPanels.h"
#include "client/ui/menus/Flight.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class MessagePanel;
class UILabelButton;
class UILabelButtonMenu;

// One arrangement of a book's pages on the screen. It turns them, keeps the place, and has the menu.
class ReaderLayoutController : public Vantle::SceneBehaviour, public IReaderContentController {
public:
    using Action = std::function<void()>;

    // The parent of all words and pictures.
    Vantle::WeakReference<Vantle::Transform> ContentRoot;
    Vantle::WeakReference<Vantle::Transform> OptionsMenuRoot;
    Vantle::WeakReference<UILabelButtonMenu> OptionsMenu;
    Vantle::WeakReference<UILabelButton> JumpToBookmarkButton, JumpToTitleButton, SwitchModeButton,
        ZoomOutButton, ZoomInButton, QuitButton;
    Vantle::WeakReference<Vantle::UIButton> NextPageButton, PrevPageButton, MenuButton;
    Vantle::WeakReference<QuorvelVantle::MessagePanel> MessagePanel;
    Vantle::WeakReference<RoomEye> MultiplayerQueue;
    Vantle::WeakReference<RoomReadyQuestion> GameReadyPanel;
    int MinFontSizeAdjustment = 0, MaxFontSizeAdjustment = 0;
    float OptionsTweenDuration = 0.5f, RepaginateTimerDelay = 1;
    QuorvelVantle::Flight Flight;

    void Activate();
    void Deactivate();

    // While the menu shows, these only close it.
    void NextPage() { Turn(&ReaderLayoutController::GetNextPage); }
    void PrevPage() { Turn(&ReaderLayoutController::GetPrevPage); }
    void FadeToNextPage() { StartFadeBetweenPages(&ReaderLayoutController::GetNextPage); }
    void FadeToPrevPage() { StartFadeBetweenPages(&ReaderLayoutController::GetPrevPage); }

    void JumpToStart();
    void JumpToBookmark() { JumpTo(_bookmark); }
    void JumpTo(ReaderBookmark place);
    ReaderBookmark Place() const { return _place; }
    void ToggleMenu();
    void ZoomIn() { Zoom(+2); }
    void ZoomOut() { Zoom(-2); }
    void OnQuitSelect();
    void QuitWithoutPrompt();
    // After one frame at least.
    static Vantle::Routine DelayedAction(Action action, int framesToDelay);

    void ShowPrompt(const std::string& text, const std::string& okText, const std::string& cancelText,
                    Action onOK, Action onCancel);
    void ShowMessage(const std::string& text, const std::string& okText, Action onOK);
    void ShowMessageWithIconEmbed(const std::string& text, const std::string& okText, Action onOK,
                                  bool hideOkButton);
    void HideMessage();
    void MultiplayerShowEye(bool show) const;
    void MultiplayerShowGameReady() const;
    void MultiplayerHideGameReady() const;

    void AddContentObject(ReaderDrawableGraphic& content, const Hypertype::HtRect& rect) override;
    void RemoveContentObject(ReaderDrawableGraphic& content) override;

protected:
    // Sizes and places are those below the content's root, in the units that the device measures in.
    virtual Vantle::Vector2 GetContentDimensions() = 0;
    virtual bool GetNextPage(const ReaderBook& book, ReaderPage& page) const {
        return book.TryGetNextPage(page);
    }
    virtual bool GetPrevPage(const ReaderBook& book, ReaderPage& page) const {
        return book.TryGetPrevPage(page);
    }
    virtual void DisplayContent(ReaderBook& book, ReaderPage page) = 0;
    // Whether the current page has the one before it at its side.
    virtual bool ShowsPageBefore() const { return false; }
    virtual Vantle::Quaternion PromptRotation() const { return {}; }
    virtual void FitFrame() {}

    Vantle::Rect AreaOf(const Vantle::UIWidget& widget) const;
    void ShowPage(ReaderBook& book, ReaderPage page, const Vantle::UIWidget& area,
                  Vantle::UIText* pageNumberLabel) const;

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    using Stepper = bool (ReaderLayoutController::*)(const ReaderBook&, ReaderPage&) const;

    static ReaderBook* Book() { return ReaderContentManager::Instance().Book(); }
    Vantle::Vector2 MeasurePage();
    void RepaginateBook();
    void ResizeContent() const;
    void DisplayContent();
    static void HideContent();
    static void UpdateFonts();
    void SetNextPageButtonVisibility(bool visible) const;
    void SetPrevPageButtonVisibility(bool visible) const;
    void Turn(Stepper step) { _showingMenu ? ToggleMenu() : ChangePage(step); }
    void ChangePage(Stepper step);
    void PlaceBookmark();
    void Zoom(int step);
    void StartFadeBetweenPages(Stepper step);
    Vantle::Routine FadeBetweenPages(Stepper step);
    Vantle::Routine FadeContentTo(float visibility);
    void SetContentVisibility(float alpha);
    void FollowPageSize();
    void ReadInput();
    void SetPromptRotation() const;
    void MessagePanel_OnMessageDone() { HideMessage(); }
    void OnEntryChosen(UILabelButton* entry);
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);
    // Out of the menu, and then out of the book.
    void GoBack();
    Vantle::Routine FadeAndQuitReader();

    std::vector<ReaderDrawableGraphic*> _allContent;
    Vantle::Vector2 _pageDimensions;
    std::optional<float> _repaginateTimer;  // runs while the pages are out of date
    ReaderPage _current;
    ReaderBookmark _bookmark;  // the first word that showed after the last turn
    ReaderBookmark _place;     // the same, but also after a jump to the title
    Vantle::RoutineHandle _pageFade;
    Vantle::Tween _visibilityTween;
    float _contentVisibility = 1;
    bool _showingMenu = false, _isQuitting = false;
    Vantle::Vector3 _menuHiddenPosition;

    SAVED_RECORD(ReaderLayoutController)
};

}  // namespace Veskaran::QuorvelVantle
