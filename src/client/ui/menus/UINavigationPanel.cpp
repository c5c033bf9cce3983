/*
 * Keeps a map of entries, each with an action and up to two widgets: a gamepad glyph and a button
 * for mouse, keyboard or touch, both of which lead to the same Select. Adding an entry creates its
 * widgets, sets their text and then calls RefreshActive, which switches widgets on or off by the
 * control scheme, the hide count and the entry that stands alone. OnLateUpdate places the widgets
 * of the current scheme each frame. Callers refer to entries by id, and a Hold removes its entry,
 * or ends the hiding, when it is released.
 */
#include "client/ui/menus/UINavigationPanel.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "client/input/UIControllerIcon.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Platform.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITree.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

SAVED_MEMBERS(UINavigationPanel, BackgroundSprite, Board, ControllerIconPrefab,
              MouseKeyboardTouchButtonPrefab, MainButtonPrefab, GlyphAnchor, BottomLeftAnchor,
              BottomRightAnchor, BottomCenterAnchor, ControllerButtonSpacing, MouseKeyboardButtonSpacing,
              MouseKeyboardButtonMobileSpacing, FadeInDuration)

// The action may remove its own entry.
void UINavigationPanel::UINavigationItem::Select() {
    // Checked here as well as on the widgets, since a disabled entry's glyph is only greyed and
    // can still report a click.
    if (IsDisabled || ModalInput::IsBlocking()) return;
    // Runs a copy: if the action removes this entry, the stored function is destroyed while the
    // copy is still running.
    if (const Action action = SelectAction) action();
}

void UINavigationPanel::UINavigationItem::Destroy() const {
    // An entry made for one scheme has only one of the two, so either may be null.
    for (auto* object :
         {Glyph.Target(), MouseKeyboardTouchButton ? &MouseKeyboardTouchButton->SceneObject() : nullptr}) {
        if (!object) continue;
        object->SetActive(false);
        World::Destroy(*object);
    }
}

void UINavigationPanel::InitSingletonInstance() {
    // Both widgets of an entry exist side by side, so a change of device only has to switch them,
    // not build them again.
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(this,
                                                                          &UINavigationPanel::RefreshActive);
    BackgroundSprite->SetEnabled(false);
}

UINavigationItemInstanceId UINavigationPanel::AddNavigationItem(
    std::string_view labelText, std::string_view inputActionName, Vantle::SceneObject* inputSelectionTarget,
    Action selectAction, Alignment alignment, Scheme controlScheme, UINaviationItemFade itemFade) {
    // Ids count up from 1, so none equals Invalid, which is 0, and a removed entry's id is not
    // given out again. The map sorts by id, which makes it run in the order of addition.
    const Id id{_genButtonInstanceId++};
    // A std::map never moves its elements, so the address of the item that is handed to the click
    // events below holds until the entry is erased.
    UINavigationItem& item = _navigationItemDictionary[id];
    item.SelectAction = std::move(selectAction);
    // While the bar is hidden no fade is started; the entry is at full strength when the bar comes
    // back.
    const bool fades = itemFade == UINaviationItemFade::FadeIn && !Hidden();

    if (HasAny(controlScheme, Scheme::Controller)) {
        item.Glyph = ControllerIconPrefab.Instantiate(GlyphAnchor);
        item.ControllerIcon = item.Glyph->ComponentBelow<UIControllerIcon>();
        item.ControllerIcon->SetInputActionName(inputActionName);
        item.ControllerIcon->SelectionTarget = inputSelectionTarget;
        item.ControllerIcon->OnClick.Add(&item, &UINavigationItem::Select);
        if (fades) FadeIn(*item.Glyph.Target());
    }
    if (HasAny(controlScheme, Scheme::MouseAndKeyboard | Scheme::Touch))
        AddButton(item, MouseKeyboardTouchButtonPrefab, alignment, fades);
    // Text and visibility come last because both calls work on the widgets that the entry has by
    // now.
    SetButtonText(id, labelText);
    RefreshActive();
    return id;
}

void UINavigationPanel::AddButton(UINavigationItem& item, const Prefab& prefab, Alignment alignment,
                                  bool fades) const {
    // None is -1 and must not be stored, as ArrangeButtons uses the alignment as an array index.
    // The item then keeps its default, Left, which matches the anchor that AnchorOf gives for
    // None.
    if (alignment != Alignment::None) item.MouseKeyboardTouchButtonAlignment = alignment;
    item.MouseKeyboardTouchButton = prefab.Create<UIButton>(AnchorOf(alignment));
    item.MouseKeyboardTouchButton->Clicked.Add(&item, &UINavigationItem::Select);
    if (fades) FadeIn(item.MouseKeyboardTouchButton->SceneObject());
}

UINavigationItemInstanceId UINavigationPanel::AddMainItem(std::string_view labelText,
                                                          std::string_view inputActionName,
                                                          Action selectAction) {
    const Id id = AddControllerIcon(labelText, inputActionName, nullptr, std::move(selectAction));
    // The first call made only the glyph, so the entry gets its button here, from the main prefab.
    // Both widgets then share one id and one action.
    AddButton(*Find(id), MainButtonPrefab, Alignment::Right, !Hidden());
    // Repeated for the button, which did not exist when AddNavigationItem set the text and the
    // visibility. Without the refresh it could show next to the glyphs on a gamepad.
    SetButtonText(id, labelText);
    RefreshActive();
    return id;
}

UINavigationItemInstanceId UINavigationPanel::AddControllerIcon(std::string_view labelText,
                                                                std::string_view inputActionName,
                                                                Vantle::SceneObject* inputSelectionTarget,
                                                                Action selectAction) {
    return AddNavigationItem(labelText, inputActionName, inputSelectionTarget, std::move(selectAction),
                             Alignment::None, Scheme::Controller);
}

UINavigationItemInstanceId UINavigationPanel::AddMouseKeyboardTouchButton(std::string_view labelText,
                                                                          Action selectAction,
                                                                          Alignment alignment) {
    return AddNavigationItem(labelText, "", nullptr, std::move(selectAction), alignment,
                             Scheme::MouseAndKeyboard | Scheme::Touch);
}

Transform* UINavigationPanel::AnchorOf(Alignment alignment) const {
    if (alignment == Alignment::Right) return BottomRightAnchor;
    return alignment == Alignment::Center ? BottomCenterAnchor : BottomLeftAnchor;
}

void UINavigationPanel::FadeIn(Vantle::SceneObject& entry) const {
    auto* panel = entry.Component<UIPanel>();
    // An entry without a panel can't fade and is simply shown at once.
    if (!panel) return;
    panel->SetAlpha(0);
    Tween::To(panel, FadeInDuration).Alpha(1).Unscaled();
}

void UINavigationPanel::RemoveNavigationItem(Id itemInstanceId) {
    const UINavigationItem* item = Find(itemInstanceId);
    if (!item) return;
    // Destroy has to come before erase, which ends the item that the pointer refers to.
    item->Destroy();
    _navigationItemDictionary.erase(itemInstanceId);
    RefreshActive();
}

void UINavigationPanel::ClearIcons() {
    for (const auto& [id, item] : _navigationItemDictionary) item.Destroy();
    _navigationItemDictionary.clear();
    // With no entries left this turns the background off. The message goes out after that, so a
    // listener that adds entries at once starts from an empty bar.
    RefreshActive();
    Message::NavigationItemsCleared::Send();
}

Hold UINavigationPanel::Keep(Id itemInstanceId) {
    return {this, [this, itemInstanceId] { RemoveNavigationItem(itemInstanceId); }};
}

Hold UINavigationPanel::KeepAlone(Id itemInstanceId) {
    _aloneId = itemInstanceId;
    RefreshActive();
    return {this, [this, itemInstanceId] {
                // Cleared before the removal, so that the refresh inside it already shows the
                // others again.
                _aloneId = Id::Invalid;
                RemoveNavigationItem(itemInstanceId);
                // RemoveNavigationItem returns early if the entry has gone by other means, such as
                // ClearIcons; this call brings the others back in that case too.
                RefreshActive();
            }};
}

void UINavigationPanel::Offer(Hold& item, bool isOffered, std::string_view labelText,
                              std::string_view inputActionName, Action selectAction) {
    // The Hold itself records whether the button is there, so this can be called each frame. While
    // the button stays offered, a new label or action is ignored.
    if (isOffered == bool(item)) return;
    if (!isOffered) return item.Release();
    item = Keep(
        AddNavigationItem(labelText, inputActionName, nullptr, std::move(selectAction), Alignment::Right));
}

UINavigationPanel::UINavigationItem* UINavigationPanel::Find(Id id) {
    const auto found = _navigationItemDictionary.find(id);
    return found == _navigationItemDictionary.end() ? nullptr : &found->second;
}

UIControllerIcon* UINavigationPanel::GetControllerIcon(Id navigationItemInstanceId) const {
    const auto found = _navigationItemDictionary.find(navigationItemInstanceId);
    return found == _navigationItemDictionary.end() ? nullptr : found->second.ControllerIcon.Target();
}

void UINavigationPanel::SetButtonText(Id buttonInstanceId, std::string_view labelText) {
    const UINavigationItem* item = Find(buttonInstanceId);
    if (!item) return;
    if (item->ControllerIcon && item->ControllerIcon->HasLabel())
        item->ControllerIcon->Label->SetText(labelText);
    if (item->MouseKeyboardTouchButton) item->MouseKeyboardTouchButton->SetText(labelText);
}

void UINavigationPanel::SetButtonState(Id buttonInstanceId, ButtonState state) {
    constexpr float GreyingSeconds = 0.2f;
    UINavigationItem* item = Find(buttonInstanceId);
    if (!item) return;
    // Select reads this flag, so it also stops the glyph, for which the code below changes only
    // the colour.
    item->IsDisabled = state == ButtonState::Disabled;
    if (UIButton* button = item->MouseKeyboardTouchButton) {
        button->SetInteractive(!item->IsDisabled);
        // Normal passes an empty optional, so no state is forced on the button; any other state is
        // forced as given.
        button->ForceState(state == ButtonState::Normal ? std::nullopt : std::optional(state));
    }
    if (!item->ControllerIcon) return;
    Tween::To(item->ControllerIcon->SceneObject(), GreyingSeconds)
        .Color(item->IsDisabled ? Color{.5f, .5f, .5f, 1} : Color::White)
        .Unscaled();
}

void UINavigationPanel::SetInputEnabled(bool enabled) {
    // Reaches just the entries that exist now. One that is added later is not affected by an
    // earlier call.
    for (const auto& [id, item] : _navigationItemDictionary) {
        if (item.ControllerIcon) item.ControllerIcon->SetInputEnabled(enabled);
        if (const UIButton* button = item.MouseKeyboardTouchButton)
            button->SceneObject().Component<PickCollider>()->SetEnabled(enabled);
    }
}

void UINavigationPanel::ShowBoard(bool isShown) {
    _showsBoard = isShown;
    RefreshActive();
}

void UINavigationPanel::Hide() {
    ++_hideRefCount;
    RefreshActive();
}

void UINavigationPanel::Show() {
    --_hideRefCount;
    RefreshActive();
}

Hold UINavigationPanel::KeepHidden() {
    // Counts up now and down on release, so several holders can overlap and the bar returns with
    // the last of them.
    Hide();
    return {this, [this] { Show(); }};
}

// Holds may be given back while the scene ends.
void UINavigationPanel::RefreshActive() {
    const bool isPad = InputController::HasInstance() && InputController::Instance()->IsController();
    bool showsGlyphs = false;
    for (const auto& [id, item] : _navigationItemDictionary) {
        // Hiding the bar outranks standing alone. With entries 1, 2 and 3 and _aloneId at 2, only
        // 2 is seen, and none of them while the hide count is above 0.
        const bool isSeen = !Hidden() && (_aloneId == Id::Invalid || _aloneId == id);
        if (item.Glyph) item.Glyph->SetActive(isPad && isSeen);
        if (item.MouseKeyboardTouchButton)
            item.MouseKeyboardTouchButton->SceneObject().SetActive(!isPad && isSeen);
        // The background belongs to the glyphs: one active glyph is enough to show it, and it
        // stays off while buttons are in use.
        showsGlyphs |= item.Glyph && item.Glyph->ActiveSelf();
    }
    if (BackgroundSprite) BackgroundSprite->SetEnabled(showsGlyphs);
    if (Board) Board->SetActive(_showsBoard && !isPad && !Hidden());
}

void UINavigationPanel::OnLateUpdate() {
    if (_navigationItemDictionary.empty()) return;
    // Placing anew each frame lets the row follow added or removed entries and labels that change
    // in size.
    if (InputController::Instance()->IsController())
        ArrangeGlyphs();
    else
        ArrangeButtons();
}

void UINavigationPanel::ArrangeGlyphs() {
    float x = 0;
    for (const auto& [id, item] : _navigationItemDictionary) {
        if (!item.Glyph) continue;
        Vantle::Transform& glyph = item.Glyph->Transform();
        glyph.SetLocalPosition({x, 0, 0});
        // The bounds are taken in the glyph's own space, so Min().x is how far it reaches to the
        // left of its origin. With a minimum of -100 and a spacing of 20 the glyphs stand at 0,
        // -120 and -240. One without bounds takes up no room.
        if (const auto bounds = UITree::WidgetBounds(glyph, glyph))
            x += bounds->Min().x - ControllerButtonSpacing;
    }
}

// Centred buttons take turns on the right and the left of the first.
void UINavigationPanel::ArrangeButtons() {
    const float spacing = Common::Platform::IsDeviceScreenPhone() ? MouseKeyboardButtonMobileSpacing
                                                                  : MouseKeyboardButtonSpacing;
    const auto centred = std::ranges::count_if(_navigationItemDictionary, [](const auto& entry) {
        return entry.second.MouseKeyboardTouchButtonAlignment == Alignment::Center;
    });
    // One counter for each of Right, Left and Center, indexed by the enum's values 0 to 2.
    int counts[3] = {};
    for (const auto& [id, item] : _navigationItemDictionary) {
        const UIButton* button = item.MouseKeyboardTouchButton;
        if (!button || !button->Face) continue;
        const Alignment alignment = item.MouseKeyboardTouchButtonAlignment;
        const int index = counts[int(alignment)]++;
        // Left and right buttons run inward from their anchors, starting half a slot in. With a
        // width of 200 and a spacing of 20, the left ones stand at 110 and 330, the right ones at
        // -110 and -330.
        float slot = (float(index) + .5f) * (alignment == Alignment::Right ? -1 : 1);
        // Three centred buttons get slots 0, 1 and -1. An even number is shifted by half a slot to
        // stay balanced: two get -0.5 and 0.5, four get -0.5, 0.5, -1.5 and 1.5.
        if (alignment == Alignment::Center)
            slot = float((index + 1) / 2 * (index % 2 ? 1 : -1)) - (centred % 2 ? 0 : .5f);
        const Vector2 size = button->Face->Size();
        // The slot is multiplied by this button's own width, so even gaps depend on buttons of
        // equal width.
        button->Transform().SetLocalPosition({slot * (size.x + spacing), size.y / 2, 0});
    }
}

}  // namespace Veskaran::QuorvelVantle
