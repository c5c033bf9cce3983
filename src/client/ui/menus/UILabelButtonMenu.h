#pragma once

#include <functional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/ui/widgets/UILongPressIndicator.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelection;
class UIControllerSelectionItem;
class UILabelButton;

// A column of entries, some of which open a group below themselves and push the later rows down. A screen
// adds its entries from the top, then calls ConfigureSelectionForTopMenu and SetActive.
class UILabelButtonMenu : public Vantle::SceneBehaviour, public ILongPressTarget {
public:
    using Action = std::function<void()>;

    Vantle::WeakReference<Vantle::UIText> TooltipLabel;
    bool TooltipFollows = false;  // beside the entry that it is about
    int SingleLabelLineSpacing = 28, SubMenuSpacing = 28;
    int MenuItemX = -150, SubMenuItemX = -120;
    int MenuStartY = 192;
    int SubMenuStartY = 0;  // from the row below the header
    Vantle::WeakReference<Vantle::UISprite> SelectionSprite;
    TweenConfig SelectionSpriteMovementTweenConfig{0.1f, Vantle::EaseType::CubicOut};
    TweenConfig LabelFadeOutConfig{0.1f, Vantle::EaseType::CubicIn};
    TweenConfig LabelFadeInConfig{0.1f, Vantle::EaseType::CubicOut};
    TweenConfig LabelMoveDownConfig{0.1f, Vantle::EaseType::CubicOut};
    TweenConfig LabelMoveUpConfig{0.1f, Vantle::EaseType::CubicIn};
    FMODAudioEvent BackPressed;
    float HideTooltipDelay = 0.5f;

    // Building. A reset forgets the entries and leaves them where they are.
    void ResetMenu();
    void AddMenuItem(UILabelButton* menuItem);
    void AddMenuItemWithoutLayout(UILabelButton* menuItem);
    void AddEmptyLine() { NextRowY(); }
    void StartNewMenuGroup(UILabelButton* topMenuItem, Action onOpenMenuGroup = nullptr,
                           Action onCloseMenuGroup = nullptr);
    void EndMenuGroup();

    // Focus and input.
    void ConfigureSelectionForTopMenu();
    void SetActive(bool active, bool hideSelectionSprite = false);
    void SetInputEnabled(bool enabled);
    void ResetSelection();
    // Marks an entry, whose group opens at once; the first one if it isn't here.
    void Mark(UIControllerSelectionItem* item);
    // Opens the group of a header without moving the rows there step by step.
    void OpenAtOnce(UILabelButton* header);
    void SetOnBackPressed(Action onBackPressed) { _onBackPressed = std::move(onBackPressed); }
    // Closes the open group, unless the screen has set something else.
    void OnBackPressed();
    void UpdateTooltipText(Vantle::SceneObject* selectedSceneObject);

    UILabelButton* CurrentOpenSubMenu() const;
    UIControllerSelectionItem* CurrentSelectionItem() const;
    bool InFocus() const { return _inFocus; }
    bool IsTweening() const { return _submenuTweenFlow.IsRunning(); }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    // An entry of the top level.
    struct Row {
        Vantle::WeakReference<UILabelButton> Entry;
        std::vector<Vantle::WeakReference<UILabelButton>> Group{};
        Action OnOpen{}, OnClose{};
    };

    void SetupPhoneScale();
    void ScaleForPhone(UILabelButton& entry) const;
    int NextRowY();
    Row* RowOf(const UILabelButton* entry);
    UIControllerSelection& Selection() const;

    void OnMenuGroupSelect(UILabelButton* menuGroup);
    void OpenSubMenu(UILabelButton* mainMenuItem);
    void CloseSubMenu(Action onComplete);
    void PlayFlow(const Row& header, bool opens, Action onComplete);
    void OnSubMenuForcedCloseComplete();

    void LinkSelection(const UILabelButton* openHeader);
    void FollowGamepad();
    void OnPress(Vantle::SceneObject* object, bool isDown);
    void ShowTooltip() const;
    void SetTooltip(std::string_view text) const;
    void HideTooltip();
    void MoveTooltipTo(float height) const;
    void MoveSelectionHighlightToNewItemPosition(const Vantle::Vector3& position);

    float _scalePhone = 1.6f, _scalePhoneFont = 1.6f, _scalePhoneXPos = 2.56f;

    std::vector<Row> _nestedMenus;  // from the top
    int _nextTopMenuY = 0, _nextSubMenuY = 0;
    bool _isBuildingGroup = false;  // that of the last row
    bool _setUpPhoneScale = false;

    bool _inFocus = false;
    Action _onBackPressed;
    Vantle::Tween _submenuTweenFlow;
    Vantle::WeakReference<UILabelButton> _currentOpenSubMenu, _currentTooltipLabelButton;
    Vantle::WeakReference<UIControllerSelectionItem> _currentSelectionItem;
    Vantle::WeakReference<Vantle::SceneObject> _selectedSceneObject;
    std::optional<Vantle::RoutineHandle> _hideTooltip;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UILabelButtonMenu)
};

}  // namespace Veskaran::QuorvelVantle
