/*
 * Shows the pages of the guide beside a list of their titles. StateAwake fills two lists, pages
 * and title items, which share one index from then on. The titles, the two arrow buttons and the
 * pad all end in ShowPage, which turns away an index out of range, marks the title, sets the
 * arrows and builds the page anew. The body is split into blocks, and AddToPage picks the prefab
 * that suits each block.
 */
#include "client/frontend/guide/GameGuideState.h"

#include <algorithm>

#include "assets/GameGuidePageAsset.h"
#include "client/frontend/guide/GuideText.h"
#include "client/input/ControllerGlyphs.h"
#include "client/input/InputController.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/AlphabeticalOrder.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "stage/ui/PictureData.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UIToggle.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using QuorvelEngine::GameGuidePageAsset;

SAVED_MEMBERS(GameGuideListItem, Button)
SAVED_MEMBERS_OF(GameGuideState, MenuScreen, ScrollView, CurrentPageScrollView, PageTitle, PreviousButton,
                 NextButton, ListItemPrefab, BodyLabelPrefab, BodySpritePrefab, SignedLabelPrefab, GapPrefab,
                 PageScrollMovement, ShowHideAudio, TraverseItemSound)

namespace {

// Puts the text about handling, which differs for a controller, in place of its placeholder in the
// body. As ShowPage calls this each time, a change of device shows as soon as a page is opened
// again.
std::string TextOf(const GameGuidePageAsset& page) {
    const bool isPad = InputController::Instance()->IsController();
    const std::string handling = StringTable::Text(isPad ? "GAME_GUIDE_HANDLING_PAD" : "GAME_GUIDE_HANDLING");
    return Common::Replace(std::string(StringTable::Instance()->GetText(page.BodyText)), "<handling>",
                           isPad ? WithGlyphs(handling) : handling);
}

}  // namespace

void GameGuideListItem::OnWake() { Button->Changed.Add(this, &GameGuideListItem::OnButtonChanged); }

void GameGuideListItem::SetActive(bool active) const { Button->ShowValue(active); }

// The item looks for its screen among the objects above it, so it has to be created somewhere
// below a GameGuideState.
void GameGuideListItem::ShowGuidePage() const {
    SceneObject().ComponentAbove<GameGuideState>()->ShowPage(GuideIndex);
}

void GameGuideState::StateAwake() {
    MenuScreen::StateAwake();
    for (const auto* page : QuorvelEngine::GameDatabase::Instance()->GetAssets<GameGuidePageAsset>())
        _pageAssets.push_back(page);
    // Sorts by the title in the current language, not by its key. This has to happen before the
    // items are made, since their indexes refer to the sorted order.
    std::ranges::sort(_pageAssets, Common::AlphabeticalOrder(),
                      [](const auto* page) { return StringTable::Instance()->GetText(page->TitleText); });
    for (const GameGuidePageAsset* page : _pageAssets) {
        auto* item = ListItemPrefab.Create<GameGuideListItem>(ScrollView->Content);
        item->Button->SetText(page->TitleText);
        // The size before the item is added is the index that it is about to get, 0 for the first.
        item->GuideIndex = int(_listItems.size());
        _listItems.push_back(item);
    }
    PreviousButton->Clicked.Add(this, &GameGuideState::OnGameGuidePrevButtonSelect);
    NextButton->Clicked.Add(this, &GameGuideState::OnGameGuideNextButtonSelect);
}

void GameGuideState::StateEnter() {
    MenuScreen::StateEnter();
    UINavigationPanel::Instance()->AddControllerIcon("GAME_GUIDE_CONTROL", "ScrollGameGuidePage");
    UINavigationPanel::Instance()->AddControllerIcon("GAME_GUIDE_CHANGE_PAGE", "LeftStickVertical");
    // Each visit starts at the first page. ShowPage also plays the sound that goes with opening,
    // so nothing plays it here.
    ShowPage(0);
}

void GameGuideState::StateExit() {
    MenuScreen::StateExit();
    ShowHideAudio.PlayOneShot();
}

void GameGuideState::StateUpdate() {
    if (!InputController::Instance()->IsController() || !InputEnabled()) return;
    auto& actions = InputController::Actions();
    // The list lies upright, and the page's arrows point sideways.
    for (const auto& [axis, onwards] : {std::pair(&actions.LeftStickVertical(), -1.f),
                                        {&actions.LeftStickHorizontal(), 1.f},
                                        {&actions.DPadVertical(), -1.f},
                                        {&actions.DPadHorizontal(), 1.f}}) {
        if (!axis->WasPressedOrRepeated()) continue;
        const int before = _currentGuideIndex;
        // The factor turns a push into a step: a vertical value of -1 times -1 is above 0 and
        // leads to the next page, as does a horizontal value of 1.
        ShowPage(before + (axis->Value() * onwards > 0 ? 1 : -1));
        // At either end ShowPage leaves the index as it was, and then no sound for moving on is
        // due.
        if (_currentGuideIndex != before) TraverseItemSound.PlayOneShot();
    }
    // Scaled by the frame's duration, so that the speed doesn't hang on the frame rate: a full
    // push at 600 units a second asks for 12 units in a frame of 0.02 seconds, which are then
    // expressed in wheel steps.
    if (const float scroll = actions.ScrollGameGuidePage().Value(); scroll != 0)
        CurrentPageScrollView->Scroll(scroll * PageScrollMovement * Clock::UnscaledDeltaTime() /
                                      CurrentPageScrollView->WheelStep);
}

void GameGuideState::ShowPage(int guideIndex) {
    const int pageCount = int(_pageAssets.size());
    // Without any pages the count is 0 and each index is turned away, so the lookups by index
    // below stay within both lists.
    if (guideIndex < 0 || guideIndex >= pageCount) return;
    _currentGuideIndex = guideIndex;
    ShowHideAudio.PlayOneShot();
    for (const GameGuideListItem* item : _listItems) item->SetActive(item->GuideIndex == guideIndex);
    const Vantle::Transform& title = _listItems[size_t(guideIndex)]->Transform();
    InputController::Instance()->IsController() ? ScrollView->CenterOn(title)
                                                : ScrollView->ScrollIntoView(title);
    // With three pages, index 0 allows only the next button and index 2 only the previous one, as
    // 2 + 1 is not below 3.
    PreviousButton->SetInteractive(guideIndex > 0);
    NextButton->SetInteractive(guideIndex + 1 < pageCount);

    for (Vantle::Transform* block : CurrentPageScrollView->Content->Children()) {
        // Hidden as well as destroyed, so that an old block neither shows nor takes up room among
        // the new ones should it outlive this call.
        block->SceneObject().SetActive(false);
        World::Destroy(block->SceneObject());
    }
    const GameGuidePageAsset& page = *_pageAssets[size_t(guideIndex)];
    PageTitle->SetText(page.TitleText);
    for (const GuideBlock& block : SplitGuideText(TextOf(page))) AddToPage(block);
    if (page.AppendBuffAssets)
        for (const GuideBlock& block : BuffGlossary()) AddToPage(block);
    CurrentPageScrollView->ResetPosition();
}

// The order of the tests matters: an empty text is a gap whatever else the block says, and a sign
// comes before the question of text or picture. A picture that can't be found is left out without
// a substitute.
void GameGuideState::AddToPage(const GuideBlock& block) const {
    Vantle::Transform* page = CurrentPageScrollView->Content;
    if (block.Text.empty())
        GapPrefab.Instantiate(page);
    else if (!block.Sign.empty())
        AddSigned(block);
    else if (!block.IsPicture)
        BodyLabelPrefab.Create<UIText>(page)->SetText(block.Text);
    else if (Pictures::Find(block.Text))
        BodySpritePrefab.Create<UISprite>(page)->SetSprite(block.Text);
}

void GameGuideState::AddSigned(const GuideBlock& block) const {
    auto* entry = SignedLabelPrefab.Create<Vantle::UIWidget>(CurrentPageScrollView->Content);
    entry->SceneObject().ComponentBelow<UISprite>()->SetSprite(block.Sign);
    auto* label = entry->SceneObject().ComponentBelow<UIText>();
    label->SetText(block.Text);
    // The text has to be set before its height is read. With an entry of 40 and a label of 65 the
    // entry grows to 65, while a label of 20 leaves it at 40, so the sign keeps its room.
    entry->SetHeight(std::max(entry->Height(), label->Height()));
}

}  // namespace Veskaran::QuorvelVantle
