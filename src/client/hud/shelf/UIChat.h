#pragma once

#include "client/input/InputController.h"
#include "client/match/GameState.h"
#include "client/match/HudPanels.h"
#include "client/match/PlayerInput.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/core/CoreEnums.h"
#include "net/ChatMessage.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// An entry of the quick chat. One that stands for a player takes the phrase that opened its menu.
class UIChatItem : public Vantle::UIPointerBehaviour {
public:
    QuorvelEngine::PlayerId PlayerID = QuorvelEngine::PlayerId::Invalid;
    QuorvelVantle::ChatMessage ChatMessage = QuorvelVantle::ChatMessage::Invalid;

    Vantle::UIButton& Button() const;
    void SetHighlighted(bool isHighlighted) const;

protected:
    void OnWake() override;
    void OnHover(bool isOver) override;
    void OnSelect(bool isSelected) override;

private:
    void OnClicked();

    SAVED_RECORD(UIChatItem)
};

// The menu of set phrases, with its two sub-menus and the pause after each phrase.
class UIChat : public Common::SceneBehaviourSingleton<UIChat>, public IChat {
public:
    struct Message {
        struct ChatMenuOpen : Common::IMessage<ChatMenuOpen, void()> {};
        struct ChatMenuClose : Common::IMessage<ChatMenuClose, void()> {};
    };

    float ChatCooldownSeconds = 3, SubMenuLingerSeconds = .25f;
    float MenuCloseSeconds = 1.1f;  // for the menu to play its "OnHide"
    Vantle::WeakReference<Vantle::UIToggle> Toggle;
    Vantle::WeakReference<Vantle::SceneObject> BaseMenu, PlayerMenu, ExclaimMenu;

    void Open() { SetOpen(true); }
    void Close() override { SetOpen(false); }
    void SetToggleEnabled(bool isEnabled) override { _toggleEnabled = isEnabled; }
    bool ToggleEnabled() const { return _toggleEnabled; }
    static bool ChatInputEnabled() { return PlayerInput::Instance()->ChatInputEnabled(); }

    void OnChatItemHovered(UIChatItem& item, bool isOver);
    // Whether a phrase was sent.
    bool OnChatItemPressed(const UIChatItem& item);

protected:
    void InitSingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void SetOpen(bool isOpen);
    void ShowBaseMenu(bool isShown);
    void ShowSubMenuOf(ChatMessage message);
    void SetCoolingDown(bool isCoolingDown);
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void OnEncounterRenderingActiveChanged(bool isActive);

    bool _toggleEnabled = true, _isOpen = false, _isCoolingDown = false;
    Vantle::WeakReference<UIChatItem> _hoveredItem;
    Vantle::RoutineHandle _hideSubMenuRoutine, _closeMenuRoutine;
    Vantle::Hold _dismissal, _encounterBlock;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIChat)
};

// Modal while the chat's menu is open.
class ChatGameState : public GameState {
protected:
    void Focus() override { KeepWhileInFocus(PlayerInput::Instance()->Block({InputKind::HeroShelf})); }
};

}  // namespace Veskaran::QuorvelVantle
