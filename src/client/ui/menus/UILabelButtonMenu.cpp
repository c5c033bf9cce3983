/*
 * Keeps a column of entries as rows from the top, where a row may own a group that opens beneath
 * it. AddMenuItem and StartNewMenuGroup place the entries; OpenSubMenu and CloseSubMenu then fade
 * the group and shift the later rows with PlayFlow, by offsets, so one move must end before the
 * next starts. LinkSelection chains the entries for the gamepad after such a change. While the
 * menu is in focus, the gamepad's selection or the hovered object decides the tooltip, and
 * _onBackPressed holds what the back button does at the moment.
 */
#include "client/ui/menus/UILabelButtonMenu.h"

#include <algorithm>
#include <cmath>

#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/menus/UILabelButton.h"
#include "common/core/Platform.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;
using VantleCommon::InputController;

SAVED_MEMBERS(UILabelButtonMenu, TooltipLabel, TooltipFollows, SingleLabelLineSpacing, SubMenuSpacing,
              MenuItemX, SubMenuItemX, MenuStartY, SubMenuStartY, SelectionSprite,
              SelectionSpriteMovementTweenConfig, LabelFadeOutConfig, LabelFadeInConfig, LabelMoveDownConfig,
              LabelMoveUpConfig, BackPressed, HideTooltipDelay, _scalePhone, _scalePhoneFont, _scalePhoneXPos)

UILabelButton* UILabelButtonMenu::CurrentOpenSubMenu() const { return _currentOpenSubMenu; }
UIControllerSelectionItem* UILabelButtonMenu::CurrentSelectionItem() const { return _currentSelectionItem; }

// A screen above the menu wakes first, and may have filled it already.
void UILabelButtonMenu::OnWake() {
    if (_nestedMenus.empty()) ResetMenu();
    SetTooltip("");
    SetupPhoneScale();
    _messageRegister.Add<InputController::Message::Press>(this, &UILabelButtonMenu::OnPress);
}

void UILabelButtonMenu::OnDisable() {
    // A hide that is still waiting is carried out now, so the tooltip doesn't stand there when the
    // menu comes back.
    if (_hideTooltip) HideTooltip();
}

// Building.

void UILabelButtonMenu::ResetMenu() {
    _submenuTweenFlow.Stop();
    // The entries outlive the reset, and a former header would go on calling OnMenuGroupSelect
    // here with its clicks.
    for (const Row& row : _nestedMenus)
        if (row.Entry) row.Entry->Chosen.Remove(this, &UILabelButtonMenu::OnMenuGroupSelect);
    _nestedMenus.clear();
    _nextTopMenuY = MenuStartY;
    _isBuildingGroup = false;
    // With a group open, the action is normally the one that closes it. Otherwise it belongs to
    // the screen and stays.
    if (_currentOpenSubMenu) _onBackPressed = nullptr;
    _currentOpenSubMenu = nullptr;
}

void UILabelButtonMenu::SetupPhoneScale() {
    // The spacings are changed in place, so a second pass would scale them twice. At 1.6, 28
    // becomes 44, as the fraction is dropped.
    if (std::exchange(_setUpPhoneScale, true) || !Platform::IsDeviceScreenPhone()) return;
    for (int* spacing : {&SingleLabelLineSpacing, &SubMenuSpacing})
        *spacing = int(float(*spacing) * _scalePhone);
    for (int* x : {&MenuItemX, &SubMenuItemX}) *x = int(float(*x) * _scalePhoneXPos);
}

void UILabelButtonMenu::ScaleForPhone(UILabelButton& entry) const {
    if (!Platform::IsDeviceScreenPhone()) return;
    entry.ResetScale();
    entry.Label->SetFontSize(std::trunc(entry.Label->FontSize() * _scalePhoneFont));
    entry.Button->Transform().SetLocalScale(entry.Button->Transform().LocalScale() * _scalePhone);
}

// Gives the current place and steps down for the next: 192, 164, 136 with the default spacing. A
// group counts on its own, so its rows take no room in the top column.
int UILabelButtonMenu::NextRowY() {
    return _isBuildingGroup ? std::exchange(_nextSubMenuY, _nextSubMenuY - SubMenuSpacing)
                            : std::exchange(_nextTopMenuY, _nextTopMenuY - SingleLabelLineSpacing);
}

void UILabelButtonMenu::AddMenuItem(UILabelButton* menuItem) {
    // Needed here too, since a screen may add entries before OnWake, and the places below use the
    // scaled numbers.
    SetupPhoneScale();
    menuItem->Transform().SetLocalPosition(
        {float(_isBuildingGroup ? SubMenuItemX : MenuItemX), float(NextRowY()), 0});
    AddMenuItemWithoutLayout(menuItem);
}

void UILabelButtonMenu::AddMenuItemWithoutLayout(UILabelButton* menuItem) {
    ScaleForPhone(*menuItem);
    if (!_isBuildingGroup) return _nestedMenus.push_back({menuItem});
    _nestedMenus.back().Group.emplace_back(menuItem);
    menuItem->SetFolded(true);
    if (auto* widget = menuItem->SceneObject().Component<UIWidget>()) widget->SetAlpha(0);
}

void UILabelButtonMenu::StartNewMenuGroup(UILabelButton* topMenuItem, Action onOpenMenuGroup,
                                          Action onCloseMenuGroup) {
    // Ends the group before, or the new header would be added to it as an entry.
    EndMenuGroup();
    AddMenuItem(topMenuItem);
    _nestedMenus.back().OnOpen = std::move(onOpenMenuGroup);
    _nestedMenus.back().OnClose = std::move(onCloseMenuGroup);
    // _nextTopMenuY has already moved past the header. With the defaults a header at 192 has its
    // group from 164 down, where the next top row stands as well until opening pushes it away.
    _nextSubMenuY = _nextTopMenuY + SubMenuStartY;
    _isBuildingGroup = true;
    topMenuItem->Chosen.Add(this, &UILabelButtonMenu::OnMenuGroupSelect);
}

void UILabelButtonMenu::EndMenuGroup() {
    if (!std::exchange(_isBuildingGroup, false) || !Platform::IsMobilePlatform()) return;
    for (UILabelButton* entry : _nestedMenus.back().Group) entry->SceneObject().SetActive(false);
}

// Finds top rows only: an entry inside a group gives null, which FollowGamepad uses to tell
// whether the selection has left the group. The pointer holds until rows are added or cleared.
UILabelButtonMenu::Row* UILabelButtonMenu::RowOf(const UILabelButton* entry) {
    const auto row =
        std::ranges::find(_nestedMenus, entry, [](const Row& each) { return each.Entry.Target(); });
    return entry && row != _nestedMenus.end() ? &*row : nullptr;
}

// Groups.

void UILabelButtonMenu::OnMenuGroupSelect(UILabelButton* menuGroup) {
    if (IsTweening()) return;
    if (!_currentOpenSubMenu) return OpenSubMenu(menuGroup);
    if (CurrentOpenSubMenu() == menuGroup) return CloseSubMenu(nullptr);
    // The next group opens when this one has closed. The header may be gone by then, and
    // OpenSubMenu ignores a null.
    CloseSubMenu([this, next = WeakReference<UILabelButton>(menuGroup)] { OpenSubMenu(next); });
}

void UILabelButtonMenu::OpenSubMenu(UILabelButton* mainMenuItem) {
    const Row* header = RowOf(mainMenuItem);
    if (!header) return;
    _currentOpenSubMenu = mainMenuItem;
    _onBackPressed = [this] { CloseSubMenu([this] { OnSubMenuForcedCloseComplete(); }); };
    PlayFlow(*header, true, [this] {
        LinkSelection(_currentOpenSubMenu);
        // Looked up again, as rows added since the flow began may have moved it in memory.
        const Row* open = RowOf(_currentOpenSubMenu);
        if (!open || !InputController::Instance()->IsController()) return;
        // A second press of the button goes on instead of closing the group again.
        const auto first = std::ranges::find_if(
            open->Group, [](const auto& entry) { return entry && entry->IsInteractive(); });
        if (first != open->Group.end()) Selection().SetSelection((*first)->SelectionItem());
    });
    // A copy, so the action may rebuild the menu while it runs.
    if (const Action onOpen = header->OnOpen) onOpen();
}

void UILabelButtonMenu::CloseSubMenu(Action onComplete) {
    // The rows move by offsets, so one that is still on its way has to arrive first.
    if (IsTweening()) _submenuTweenFlow.Complete();
    // Comes after Complete, because the end of an opening flow still reads _currentOpenSubMenu.
    const Row* header = RowOf(_currentOpenSubMenu);
    _onBackPressed = nullptr;
    _currentOpenSubMenu = nullptr;
    if (!header) return;
    PlayFlow(*header, false, std::move(onComplete));
    // Done at once, while the rows still move, so the gamepad can't stay on an entry that is
    // fading out.
    ConfigureSelectionForTopMenu();
    Selection().SetSelection(header->Entry->SelectionItem());
    if (const Action onClose = header->OnClose) onClose();
}

void UILabelButtonMenu::PlayFlow(const Row& header, bool opens, Action onComplete) {
    const TweenConfig& fade = opens ? LabelFadeInConfig : LabelFadeOutConfig;
    const TweenConfig& move = opens ? LabelMoveDownConfig : LabelMoveUpConfig;
    _submenuTweenFlow =
        Tween::Sequence(this).Unscaled(move.IgnoreTimeScale).OnComplete(std::move(onComplete));
    for (UILabelButton* entry : header.Group) {
        if (!entry) continue;
        entry->SetFolded(!opens);
        if (Platform::IsMobilePlatform()) entry->SceneObject().SetActive(opens);
        _submenuTweenFlow.Insert(0, fade.Play(entry->SceneObject()).Alpha(opens ? 1 : 0));
    }
    // A group of three at 28 moves the later rows by -84, and by 84 on closing. The size also
    // counts entries that are gone, so both ways match.
    const float distance = float(SubMenuSpacing) * float(header.Group.size()) * (opens ? -1 : 1);
    // The header must be an element of _nestedMenus, since the loop walks on from its address.
    for (const Row* row = &header + 1; row != _nestedMenus.data() + _nestedMenus.size(); ++row)
        if (row->Entry)
            _submenuTweenFlow.Insert(0, move.Play(row->Entry->Transform()).LocalY(distance).Relative());
}

void UILabelButtonMenu::OnSubMenuForcedCloseComplete() {
    BackPressed.PlayOneShot();
    // If the selection left the group for another row, that row is still in _currentSelectionItem
    // and gets the selection back from the header. After back was pressed inside the group, the
    // item there is folded and disabled, and the header keeps it.
    if (!_currentSelectionItem || !_currentSelectionItem->Enabled()) return;
    Selection().SetSelection(CurrentSelectionItem());
    MoveSelectionHighlightToNewItemPosition(_currentSelectionItem->Transform().LocalPosition());
}

void UILabelButtonMenu::OnBackPressed() {
    // A copy, because CloseSubMenu clears _onBackPressed while the action runs.
    if (const Action action = _onBackPressed) action();
}

// The gamepad.

UIControllerSelection& UILabelButtonMenu::Selection() const {
    auto* selection = SceneObject().Component<UIControllerSelection>();
    return selection ? *selection : SceneObject().AddComponent<UIControllerSelection>();
}

void UILabelButtonMenu::ConfigureSelectionForTopMenu() { LinkSelection(nullptr); }
void UILabelButtonMenu::SetInputEnabled(bool enabled) { Selection().SetEnabled(enabled); }
void UILabelButtonMenu::ResetSelection() { Selection().ResetSelection(); }

void UILabelButtonMenu::Mark(UIControllerSelectionItem* item) {
    const auto isMeant = [item](const UILabelButton* entry) {
        return entry && entry->SelectionItem() == item;
    };
    const auto row = std::ranges::find_if(
        _nestedMenus, [&](const Row& each) { return std::ranges::any_of(each.Group, isMeant); });
    // Opened first, since entries of a closed group aren't in the chain. The test of item matters:
    // entries without a selection item would match a null.
    if (item && row != _nestedMenus.end()) OpenAtOnce(row->Entry);
    Selection().SetSelection(item);
}

void UILabelButtonMenu::OpenAtOnce(UILabelButton* header) {
    if (header == CurrentOpenSubMenu()) return;
    OpenSubMenu(header);
    _submenuTweenFlow.Complete();
}

// Chains the entries as they stand on the screen, round from the last to the first.
void UILabelButtonMenu::LinkSelection(const UILabelButton* openHeader) {
    std::vector<UIControllerSelectionItem*> items;
    const auto gather = [&](const UILabelButton* entry) {
        if (entry && entry->SelectionItem()) items.push_back(entry->SelectionItem());
    };
    for (const Row& row : _nestedMenus) {
        gather(row.Entry);
        if (row.Entry.Target() != openHeader) continue;
        for (const UILabelButton* entry : row.Group)
            if (entry && entry->IsInteractive()) gather(entry);
    }

    UIControllerSelection& selection = Selection();
    UIControllerSelectionItem* current = selection.CurrentItem();
    selection.ClearItems();
    for (size_t i = 0; i < items.size(); ++i) {
        items[i]->Order = int(i);
        // Adding the size keeps the unsigned index from wrapping at 0: of three items, the first
        // has (0 + 3 - 1) % 3 = 2 above it, and the last has 3 % 3 = 0 below.
        items[i]->Top = items[(i + items.size() - 1) % items.size()];
        items[i]->Bottom = items[(i + 1) % items.size()];
        selection.AddItem(*items[i]);
    }
    selection.SetSelection(current);
    // This also undoes an earlier SetInputEnabled(false), and it happens whenever a group opens or
    // closes.
    selection.SetEnabled(true);
}

void UILabelButtonMenu::SetActive(bool active, bool hideSelectionSprite) {
    _inFocus = active;
    Selection().SetEnabled(active);
    if (active && TooltipLabel && _currentTooltipLabelButton) ShowTooltip();  // it may have been reworded
    if (!SelectionSprite) return;
    if (hideSelectionSprite) SelectionSprite->SetAlpha(active ? 1 : 0);
    if (!active || !_currentSelectionItem || !InputController::Instance()->IsController()) return;
    MoveSelectionHighlightToNewItemPosition(_currentSelectionItem->Transform().LocalPosition());
    // Puts the highlight in place at once instead of letting it glide in from its last entry.
    Tween::CompleteAll(SelectionSprite->Transform());
}

void UILabelButtonMenu::OnUpdate() {
    if (!_inFocus) return;
    const InputController& input = *InputController::Instance();
    if (input.IsController())
        FollowGamepad();
    else if (input.IsMouseAndKeyboard())
        UpdateTooltipText(UIEvents::Hovered());
    // The entry may be on its way, while a group above it opens or closes.
    if (TooltipLabel && TooltipFollows && _currentTooltipLabelButton)
        MoveTooltipTo(_currentTooltipLabelButton->Transform().Position().y);
}

void UILabelButtonMenu::FollowGamepad() {
    UIControllerSelectionItem* item = Selection().CurrentItem();
    // While rows move, a position would be read halfway, so a new selection waits for the flow to
    // end.
    if (!item || item == CurrentSelectionItem() || IsTweening()) return;
    _currentSelectionItem = item;
    UpdateTooltipText(&item->SceneObject());
    const bool hasLeftGroup =
        _currentOpenSubMenu && RowOf(item->SceneObject().ComponentAbove<UILabelButton>());
    if (hasLeftGroup)
        OnBackPressed();
    else
        MoveSelectionHighlightToNewItemPosition(item->Transform().LocalPosition());
}

void UILabelButtonMenu::MoveSelectionHighlightToNewItemPosition(const Vector3& position) {
    if (!SelectionSprite) return;
    Tween::StopAll(SelectionSprite->Transform());
    SelectionSpriteMovementTweenConfig.Play(SelectionSprite->Transform()).LocalY(position.y);
}

// Tooltips.

void UILabelButtonMenu::OnNotice(const Notice& notice) {
    if (notice == "OnLongPress") UpdateTooltipText(&SceneObject());
}

// The empty screen counts as something that is no entry: a tooltip doesn't outstay the pointer.
void UILabelButtonMenu::UpdateTooltipText(Vantle::SceneObject* selectedSceneObject) {
    if (_selectedSceneObject.Target() == selectedSceneObject) return;
    _selectedSceneObject = selectedSceneObject;
    if (!TooltipLabel) return;

    if (auto* entry = selectedSceneObject ? selectedSceneObject->Component<UILabelButton>() : nullptr) {
        // Reaching another entry within HideTooltipDelay calls the hide off, so the tooltip passes
        // straight from one to the next.
        if (_hideTooltip) StopRoutine(*_hideTooltip);
        _hideTooltip.reset();
        _currentTooltipLabelButton = entry;
        ShowTooltip();
    } else if (_currentTooltipLabelButton && !_hideTooltip) {
        _hideTooltip = After(HideTooltipDelay, [this] { HideTooltip(); });
    }
}

void UILabelButtonMenu::ShowTooltip() const {
    const UILabelButton& entry = *_currentTooltipLabelButton;
    // Filled first, because the prefix is put before what the label then holds: an entry Sound
    // with the text Volume gives Sound: Volume.
    SetTooltip(entry.TooltipStringTableId);
    // A tooltip that stands in one place for all entries says which of them it is about.
    if (!TooltipFollows && !entry.TooltipStringTableId.empty())
        TooltipLabel->SetText(entry.Label->PlainText() + ": " + TooltipLabel->Text());
}

// The tooltip may lie on a strip, which goes with it.
void UILabelButtonMenu::SetTooltip(std::string_view text) const {
    if (!TooltipLabel) return;
    TooltipLabel->SetText(text);
    TooltipLabel->SceneObject().SetActive(!text.empty());
}

void UILabelButtonMenu::HideTooltip() {
    SetTooltip("");
    if (TooltipLabel && TooltipFollows) TooltipLabel->Transform().SetLocalPosition({});
    // Without an entry OnUpdate no longer moves the tooltip, and SetActive doesn't bring it back.
    _currentTooltipLabelButton = nullptr;
    _hideTooltip.reset();
}

// The explanation that a long press has shown stays until the next touch.
void UILabelButtonMenu::OnPress(Vantle::SceneObject*, bool isDown) {
    // Releases are ignored, or lifting the finger after the long press would already start the
    // hide.
    if (isDown && InputController::Instance()->IsTouch()) UpdateTooltipText(nullptr);
}

void UILabelButtonMenu::MoveTooltipTo(float height) const {
    // World positions, as the entry and the tooltip may have different parents; x and z stay.
    Vector3 place = TooltipLabel->Transform().Position();
    place.y = height;
    TooltipLabel->Transform().SetPosition(place);
}

}  // namespace Veskaran::QuorvelVantle
