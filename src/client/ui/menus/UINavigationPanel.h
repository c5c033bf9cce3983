#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "client/input/InputEnums.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;

enum class UINavigationItemInstanceId { Invalid };
ENUM(UINavigationItemAlignment, int, None = -1, Right, Left, Center)
ENUM(UINaviationItemFade, int, None, FadeIn)

// The bar at the bottom that shows what can be done on the current screen: a row of glyphs for a gamepad,
// buttons otherwise. Labels may be keys; unknown ids are ignored.
class UINavigationPanel : public Common::SceneBehaviourSingleton<UINavigationPanel> {
public:
    using Action = std::function<void()>;
    using Id = UINavigationItemInstanceId;
    using Alignment = UINavigationItemAlignment;
    using Scheme = VantleCommon::InputControlScheme;

    struct Message {
        struct NavigationItemsCleared : Common::IMessage<NavigationItemsCleared, void()> {};
    };

    Vantle::WeakReference<Vantle::UISprite> BackgroundSprite;
    Vantle::WeakReference<Vantle::SceneObject> Board;
    Vantle::Prefab ControllerIconPrefab, MouseKeyboardTouchButtonPrefab, MainButtonPrefab;
    Vantle::WeakReference<Vantle::Transform> GlyphAnchor;  // glyphs run from it to the left
    Vantle::WeakReference<Vantle::Transform> BottomLeftAnchor, BottomRightAnchor, BottomCenterAnchor;
    float ControllerButtonSpacing = 20, MouseKeyboardButtonSpacing = 20, MouseKeyboardButtonMobileSpacing = 0;
    float FadeInDuration = 0.5f;

    Id AddNavigationItem(std::string_view labelText, std::string_view inputActionName,
                         Vantle::SceneObject* inputSelectionTarget, Action selectAction, Alignment alignment,
                         Scheme controlScheme = Scheme::All,
                         UINaviationItemFade itemFade = UINaviationItemFade::FadeIn);
    // The one that leads on from a screen: on the right, in the main colour.
    Id AddMainItem(std::string_view labelText, std::string_view inputActionName, Action selectAction);
    Id AddControllerIcon(std::string_view labelText, std::string_view inputActionName,
                         Vantle::SceneObject* inputSelectionTarget = nullptr, Action selectAction = nullptr);
    Id AddMouseKeyboardTouchButton(std::string_view labelText, Action selectAction, Alignment alignment);
    void RemoveNavigationItem(Id itemInstanceId);
    void ClearIcons();
    // Removes the entry when it is released or its owner ends, so that the action can't outlive that owner.
    [[nodiscard]] Vantle::Hold Keep(Id itemInstanceId);
    // The same, and until then it is the only one that is seen.
    [[nodiscard]] Vantle::Hold KeepAlone(Id itemInstanceId);
    // Keeps a button on the right for as long as it is offered.
    void Offer(Vantle::Hold& item, bool isOffered, std::string_view labelText,
               std::string_view inputActionName, Action selectAction);

    void SetButtonText(Id buttonInstanceId, std::string_view labelText);
    void SetButtonState(Id buttonInstanceId, Vantle::ButtonState state);
    void SetInputEnabled(bool enabled);
    // Under the buttons, for a screen that leaves the match in view behind them.
    void ShowBoard(bool isShown);
    UIControllerIcon* GetControllerIcon(Id navigationItemInstanceId) const;

    // The calls count: two that hide need two that show.
    void Hide();
    void Show();
    [[nodiscard]] Vantle::Hold KeepHidden();
    bool Hidden() const { return _hideRefCount > 0; }

protected:
    void InitSingletonInstance() override;
    void OnLateUpdate() override;

private:
    struct UINavigationItem : Vantle::Trackable {
        Vantle::WeakReference<Vantle::SceneObject> Glyph;  // the icon's parent
        Vantle::WeakReference<UIControllerIcon> ControllerIcon;
        Vantle::WeakReference<Vantle::UIButton> MouseKeyboardTouchButton;
        Alignment MouseKeyboardTouchButtonAlignment = Alignment::Left;
        Action SelectAction;
        bool IsDisabled = false;

        void Select();
        void Destroy() const;
    };

    UINavigationItem* Find(Id id);
    void AddButton(UINavigationItem& item, const Vantle::Prefab& prefab, Alignment alignment,
                   bool fades) const;
    Vantle::Transform* AnchorOf(Alignment alignment) const;
    void FadeIn(Vantle::SceneObject& entry) const;
    void RefreshActive();
    void ArrangeGlyphs();
    void ArrangeButtons();

    std::map<Id, UINavigationItem> _navigationItemDictionary;  // in the order of addition
    int _genButtonInstanceId = 1;
    int _hideRefCount = 0;
    Id _aloneId = Id::Invalid;
    bool _showsBoard = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UINavigationPanel)
};

}  // namespace Veskaran::QuorvelVantle
