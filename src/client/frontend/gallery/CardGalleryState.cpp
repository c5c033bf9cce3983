/*
 * Runs the album screen on a fixed set of slots that is built once and refilled for each page.
 * Entering chooses the tabs, lays the cards out in _pages and loads the opening page; tabs,
 * buttons and gamepad then all end in LoadPage. That sets the page and tab at once and leaves the
 * flight and the making of cards to a routine, which the next load or the exit stops.
 * _transitioningPage, set until the new page has flown in, holds back tab and slot steps. A
 * subclass changes the contents through the virtual methods.
 */
#include "client/frontend/gallery/CardGalleryState.h"

#include <algorithm>

#include "client/frontend/gallery/CardGalleryCardStates.h"
#include "client/frontend/gallery/CardGalleryHeaderItem.h"
#include "client/frontend/gallery/UICardGallerySlot.h"
#include "client/input/UIControllerIcon.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

namespace {

// The second remainder brings negative indices into range: for -1 of 5, -1 + 5 gives 4. The count
// must not be 0.
int Wrapped(int index, int count) { return (index % count + count) % count; }

}  // namespace

SAVED_MEMBERS_OF(CardGalleryState, MenuScreen, Tabs, CardsContainer, SlotPrefab, Columns, Rows, SlotSpacing,
                 PageLabel, ContentsLabel, PreviousButton, NextButton, NewBefore, NewAfter, OutlineSprite,
                 Shade, PageFlyOut, PageFlyIn, PageFlyDistance, LoadDelay, ChangePageAudio,
                 ControllerMoveAudio)

void CardGalleryState::StateAwake() {
    MenuScreen::StateAwake();
    // The grid is centred on the container. With 6 columns 184 apart, x runs from -2.5 * 184 =
    // -460 to 460; with 2 rows 268 apart, y is 134 and then -134.
    for (int i = 0; i < SlotCount(); ++i) {
        auto* slot = _cardSlots.emplace_back(SlotPrefab.Create<UICardGallerySlot>(CardsContainer));
        slot->Transform().SetLocalPosition({(float(i % Columns) - float(Columns - 1) / 2) * SlotSpacing.x,
                                            (float(Rows - 1) / 2 - float(i / Columns)) * SlotSpacing.y, 0});
    }
    for (Vantle::Transform* tab : Tabs->Children())
        tab->SceneObject().Component<CardGalleryHeaderItem>()->Button->Clicked.Add(
            this, &CardGalleryState::OnHeaderItemClick);
    PreviousButton->Clicked.Add(this, &CardGalleryState::PreviousPage);
    NextButton->Clicked.Add(this, &CardGalleryState::NextPage);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &CardGalleryState::OnControlSchemesChanged);
}

void CardGalleryState::StateEnter() {
    MenuScreen::StateEnter();
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    // The slot is looked up when the button is pressed, so the hint follows the selection.
    _lookIcon = bar.GetControllerIcon(bar.AddControllerIcon(
        "UI_FOCUS", "Select", nullptr, [this] { _cardSlots[size_t(_selectedSlot)]->Press(); }));
    // The order matters: the counts go through the tabs gathered here and read _pages, and so does
    // the choice of the opening page. The load is forced because _pageIndex may still name this
    // page from the last visit, whose cards were destroyed on leaving.
    ShowTabs();
    _pages = SetupCards();
    UpdateCardTypeUnlockCounts();
    LoadPage(SelectOpeningPage(_pages.CategoryAt(0)), PageTransitionType::None, true);
}

void CardGalleryState::StateExit() {
    // The routine must stop first, or it could make cards again in slots that have just been
    // emptied.
    StopAllRoutines();
    DestroyCardControllers();
    MenuScreen::StateExit();
    App::Instance()->Collect();
}

void CardGalleryState::StateBack() {
    if (CardGalleryFocusState::IsAnyFocused())
        CardGalleryFocusState::UnfocusAll();
    else
        MenuScreen::StateBack();
}

void CardGalleryState::StateUpdate() {
    const bool isGamepad = InputController::Instance()->IsController();
    if (isGamepad && InputEnabled()) ReadGamepad();
    OutlineSprite->SceneObject().SetActive(isGamepad);
    OutlineSprite->Transform().SetLocalPosition(
        _cardSlots[size_t(_selectedSlot)]->Transform().LocalPosition());

    const bool isFocused = CardGalleryFocusState::IsAnyFocused();
    if (_lookIcon)
        _lookIcon->SceneObject().SetActive(!isFocused && _cardSlots[size_t(_selectedSlot)]->HasCard());
    // The rest runs just when a card is enlarged or put back, not in each frame. The tabs are
    // counted again then because enlarging a new card reveals it and the page's other new ones.
    if (std::exchange(_wasFocused, isFocused) == isFocused) return;
    Tween::StopAll(Shade);
    PageFlyOut.Play(Shade).Alpha(isFocused ? 0.6f : 0);
    // A card's own hints need the room.
    if (ContentsLabel) ContentsLabel->SetAlpha(isFocused ? 0 : 1);
    UpdateCardTypeUnlockCounts();
}

void CardGalleryState::OnControlSchemesChanged() { CardGalleryFocusState::UnfocusAll(); }

// Tabs.

// Shows the tabs of the types for browsing, the others for building a deck.
void CardGalleryState::ShowTabs() {
    _headerItems.clear();
    for (Vantle::Transform* tab : Tabs->Children()) {
        auto* item = tab->SceneObject().Component<CardGalleryHeaderItem>();
        // This rests on the order of the enum: the types come up to KingTreasure, the deck and the
        // symbols after it.
        const bool isShown = (item->Type > CardCategory::KingTreasure) == IsDeckBuilder();
        tab->SceneObject().SetActive(isShown);
        if (isShown) _headerItems.push_back(item);
    }
}

void CardGalleryState::UpdateCardTypeUnlockCounts() const {
    for (const CardGalleryHeaderItem* tab : _headerItems) UpdateCardTypeButtonLabel(*tab);
}

void CardGalleryState::UpdateCardTypeButtonLabel(const CardGalleryHeaderItem& tab) const {
    tab.ShowUnlockCount(_pages.CardsOf(tab.Type));
}

void CardGalleryState::ShowCurrentTab(CardCategory category) {
    // Invalid comes from a page beyond the last, as when the tab of an empty deck is opened. The
    // category chosen before then stays, so that its tab remains lit.
    if (category != CardCategory::Invalid) _currentCategory = category;
    for (CardGalleryHeaderItem* tab : _headerItems) tab->Button->ShowValue(tab->Type == _currentCategory);
}

void CardGalleryState::OnHeaderItemClick() {
    // The click has already changed the toggles, so they are set back to the tab that is open.
    if (_transitioningPage) return ShowCurrentTab(_currentCategory);
    const CardCategory category =
        (*std::ranges::find_if(_headerItems, [](auto* tab) { return tab->Button->Value(); }))->Type;
    // A later page comes in from the right, so the old one leaves to the left. LoadCategory works
    // out the opening page again, after an override has had the chance to change the cards.
    LoadCategory(category, SelectOpeningPage(category) > _pageIndex ? PageTransitionType::FlyLeft
                                                                    : PageTransitionType::FlyRight);
}

void CardGalleryState::StepTab(int direction) {
    if (_transitioningPage) return;
    const auto current = std::ranges::find(_headerItems, _currentCategory, &CardGalleryHeaderItem::Type);
    const int next = Wrapped(int(current - _headerItems.begin()) + direction, int(_headerItems.size()));
    // The enum's values are signs of x, hence the minus: a step of 1 gives FlyLeft. From the last
    // of 6 tabs it wraps to the first.
    LoadCategory(_headerItems[size_t(next)]->Type, PageTransitionType(-direction));
}

// Pages.

void CardGalleryState::LoadCategory(CardCategory category, PageTransitionType transitionType) {
    ShowCurrentTab(category);
    LoadPage(SelectOpeningPage(category), transitionType);
}

// The gallery opens where there are cards that the player has held. A deck is built from the first page.
int CardGalleryState::SelectOpeningPage(CardCategory category) {
    const auto [page, slot] =
        IsDeckBuilder() ? CardPages::Place{_pages.FirstPage(category), 0} : _pages.PlaceToOpen(category);
    _selectedSlot = slot;
    return page;
}

void CardGalleryState::ShowWayToCards() const {
    const auto cards = _pages.CardsOf(_currentCategory);
    // Positions within the category. With 12 slots and 30 cards, its second page has before = 12
    // and shownEnd = 24, so cards 0 to 11 decide the mark before and 24 to 29 the mark after.
    const size_t before = size_t((_pageIndex - _pages.FirstPage(_currentCategory)) * SlotCount());
    const size_t shownEnd = std::min(before + size_t(SlotCount()), cards.size());
    NewBefore->SetActive(!IsDeckBuilder() && HasNewCard(cards.first(std::min(before, shownEnd))));
    NewAfter->SetActive(!IsDeckBuilder() && HasNewCard(cards.subspan(shownEnd)));
    if (!ContentsLabel) return;
    // True when the player has held cards of this category but none of those on this page.
    const bool isElsewhere = HasKnownCard(cards) && !HasKnownCard(cards.first(shownEnd).subspan(before));
    ContentsLabel->SetText(isElsewhere ? "CARD_GALLERY_OTHER_PAGES" : "MAINMENU_CARD_GALLERY_TOOLTIP");
}

void CardGalleryState::StepPage(int direction) {
    // At least 1 keeps Wrapped from dividing by zero when there are no pages. The step is forced,
    // so it can break off a flight, and a sole page flies out and in again.
    LoadPage(Wrapped(_pageIndex + direction, std::max(_pages.PageCount(), 1)),
             PageTransitionType(-direction), true);
}

void CardGalleryState::LoadPage(int pageIndex, PageTransitionType transitionType, bool force) {
    if (!force && (pageIndex == _pageIndex || _transitioningPage)) return;
    // The page must be set before the tab, and both before ShowWayToCards, which reckons from the
    // page and the current category.
    _pageIndex = pageIndex;
    _transitioningPage = transitionType != PageTransitionType::None;
    ShowCurrentTab(_pages.CategoryAt(pageIndex));
    ShowWayToCards();
    CardGalleryFocusState::UnfocusAll();
    // An earlier load ends here, or two of them would move the container and fill the same slots.
    Tween::StopAll(CardsContainer);
    StopAllRoutines();
    StartRoutine(LoadPageRoutine(transitionType));
}

// While a page flies, its cards are made one in a frame, so that none of those frames is long.
Routine CardGalleryState::LoadPageRoutine(PageTransitionType transitionType) {
    // FlyLeft gives -1200, so the old page goes there and the new one starts from 1200. None gives
    // 0.
    const float wayOut = float(transitionType) * PageFlyDistance;
    if (_transitioningPage) {
        ChangePageAudio.PlayOneShot();
        PageFlyOut.Play(CardsContainer).LocalPosition({wayOut, 0, 0}).Scale(0.001f);
        co_await Seconds(PageFlyOut.Duration);
    }
    // An empty deck's tab lies one page past the last: after 5 pages it reads as page 6 of 6, not
    // 6 of 5.
    const int pageCount = std::max(_pages.PageCount(), _pageIndex + 1);
    PageLabel->SetText(StringTable::Text("CARD_GALLERY_PAGE_FOOTER", _pageIndex + 1, pageCount));
    DestroyCardControllers();
    for (int i = 0; i < SlotCount(); ++i) {
        _cardSlots[size_t(i)]->CreateCardControllers(_pages.CardAt(_pageIndex, i), CurrentDeck(),
                                                     IsDeckBuilder());
        if (_transitioningPage) co_await NextFrame();
    }
    // This runs without a flight too, and so puts right a container that was left aside or shrunk
    // by a flight broken off.
    CardsContainer->SetLocalPosition({-wayOut, 0, 0});
    PageFlyIn.Play(CardsContainer).LocalPosition({}).Scale(1).OnComplete([this] {
        _transitioningPage = false;
    });

    // Whoever leafs on within the delay stops the routine here, and no atlases are loaded for the
    // pages he passes.
    co_await Seconds(LoadDelay);
    for (const UICardGallerySlot* slot : _cardSlots) {
        slot->LoadCardAtlases();
        co_await NextFrame();
    }
}

void CardGalleryState::DestroyCardControllers() const {
    for (UICardGallerySlot* slot : _cardSlots) slot->DestroyCardControllers();
}

// The gamepad.

void CardGalleryState::ReadGamepad() {
    const InputController& input = *InputController::Instance();
    const auto& actions = InputController::Actions();
    if (actions.Bumpers().WasPressed()) StepTab(actions.Bumpers().Value() > 0 ? 1 : -1);
    if (actions.LeftTrigger().WasPressed())
        PreviousPage();
    else if (actions.RightTrigger().WasPressed())
        NextPage();

    // One direction a frame, up and down before left and right, so there are no diagonal steps.
    if (input.ControllerUp() || input.ControllerDown())
        StepSlot(0, input.ControllerUp() ? -1 : 1);
    else if (input.ControllerLeft() || input.ControllerRight())
        StepSlot(input.ControllerLeft() ? -1 : 1, 0);
}

// Over the page's side the gamepad goes on to the next page, and comes in at the other side.
void CardGalleryState::StepSlot(int right, int down) {
    const int column = _selectedSlot % Columns + right, row = _selectedSlot / Columns + down;
    // StepPage is forced and wouldn't wait for a flight, so this has to come before it. Rows don't
    // wrap.
    if (_transitioningPage || row < 0 || row >= Rows) return;
    // With 6 columns, a step right from slot 5 gives column 6: the next page, slot 0. A step left
    // from slot 6 gives column -1: the page before, slot 11.
    if (column < 0 || column >= Columns) StepPage(right);
    _selectedSlot = row * Columns + Wrapped(column, Columns);
    CardGalleryFocusState::UnfocusAll();
    ControllerMoveAudio.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
