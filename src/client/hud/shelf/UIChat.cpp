#include "client/hud/shelf/UIChat.h"

#include "client/board/camera/CameraManager.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "net/PlayerChat.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/text/Markup.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using VantleCommon::InputController;

SAVED_MEMBERS(UIChatItem, PlayerID, ChatMessage)
SAVED_MEMBERS(UIChat, ChatCooldownSeconds, SubMenuLingerSeconds, MenuCloseSeconds, Toggle, BaseMenu,
              PlayerMenu, ExclaimMenu)

namespace {

// For a gamepad: a menu's entries stand below each other.
void ChainChatItems(const Vantle::SceneObject& menu) {
    UIControllerSelectionItem *first = nullptr, *last = nullptr;
    for (auto* item : menu.ComponentsBelow<UIControllerSelectionItem>()) {
        if (!item->SceneObject().ActiveSelf()) continue;
        if (!first) first = item;
        if (last) last->Bottom = item;
        item->Top = last;
        last = item;
    }
    first->Top = last;
    last->Bottom = first;
}

// A sub-menu lies to the left of the entry that has opened it.
void LinkSubMenu(const UIChatItem& opener, const Vantle::SceneObject& subMenu) {
    auto& entry = *opener.SceneObject().Component<UIControllerSelectionItem>();
    const auto items = subMenu.ComponentsBelow<UIControllerSelectionItem>();
    entry.Left = items.front();
    for (auto* item : items) item->Right = &entry;
}

}  // namespace

Vantle::UIButton& UIChatItem::Button() const { return *SceneObject().Component<Vantle::UIButton>(); }

void UIChatItem::OnWake() {
    Button().Clicked.Add(this, &UIChatItem::OnClicked);
    if (ChatMessage != QuorvelVantle::ChatMessage::Invalid)
        Button().SetText(ChatMessageCenter::GetShortStringTableId(ChatMessage));
}

void UIChatItem::SetHighlighted(bool isHighlighted) const {
    Button().ForceState(isHighlighted ? std::optional(Vantle::ButtonState::Hover) : std::nullopt);
}

void UIChatItem::OnHover(bool isOver) {
    if (UIChat::HasInstance()) UIChat::Instance()->OnChatItemHovered(*this, isOver);
}

void UIChatItem::OnSelect(bool isSelected) {
    if (Hud::UsesGamepad()) OnHover(isSelected);
}

// A finger can't hover: its tap opens the sub-menu. A gamepad's button leads into it.
void UIChatItem::OnClicked() {
    if (UIChat::Instance()->OnChatItemPressed(*this)) return;
    OnHover(true);
    const auto& entry = *SceneObject().Component<UIControllerSelectionItem>();
    if (Hud::UsesGamepad()) entry.Selection->Move(entry.Left);
}

void UIChat::InitSingletonInstance() {
    _messageRegister.Add<CameraManager::Message::EncounterRenderingActiveChanged>(
        this, &UIChat::OnEncounterRenderingActiveChanged);
    InputController::Events::OnBackPressed.Add(this, &UIChat::OnBack);
    Toggle->Changed.Add(this, &UIChat::SetOpen);
}

void UIChat::OnStart() {
    const BaseGame* game = BaseGame::Instance();
    if (!game || game->IsPrologue()) return Vantle::World::Destroy(SceneObject());
    size_t seat = 0;
    for (UIChatItem* item : PlayerMenu->ComponentsBelow<UIChatItem>()) {
        const Player* player = seat < game->Players().size() ? game->Players()[seat++] : nullptr;
        item->SceneObject().SetActive(player);
        if (!player) continue;
        item->PlayerID = player->Info().Id;
        item->Button().SetText(Vantle::Markup::Strip(FullName(*player)));
    }
    for (const Vantle::SceneObject* menu : {BaseMenu.Target(), PlayerMenu.Target(), ExclaimMenu.Target()})
        ChainChatItems(*menu);
    BaseMenu->SetActive(false);
    ShowSubMenuOf(ChatMessage::Invalid);
}

void UIChat::SetOpen(bool isOpen) {
    const bool changes = _toggleEnabled && isOpen != _isOpen && (!isOpen || ChatInputEnabled());
    if (changes) _isOpen = isOpen;
    Toggle->ShowValue(_isOpen);
    if (!changes) return;
    ShowBaseMenu(isOpen);
    ShowSubMenuOf(ChatMessage::Invalid);
    if (isOpen) {
        _dismissal = UIDismissToMapButton::Register(FinalDepthAt(Transform()) - 1, [this] {
            Close();
            UIDismissToMapButton::PassOnClick(&UIDismissToMapButton::IsButton);
        });
        Message::ChatMenuOpen::Send();
        GameController::Instance()->States().OnChatMenuOpen();
    } else {
        _dismissal.Release();
        auto& selection = *SceneObject().Component<UIControllerSelection>();
        selection.SetEnabled(false);
        selection.ResetSelection();
        Message::ChatMenuClose::Send();
        GameController::Instance()->States().OnChatMenuClose();
    }
}

void UIChat::ShowBaseMenu(bool isShown) {
    Vantle::StopRoutine(_closeMenuRoutine);
    BaseMenu->SetActive(true);
    for (auto* collider : BaseMenu->ComponentsBelow<Vantle::PickCollider>()) collider->SetEnabled(isShown);
    BaseMenu->Notify(isShown ? "OnShow" : "OnHide", Vantle::Reach::Own);
    if (!isShown) _closeMenuRoutine = After(MenuCloseSeconds, [this] { BaseMenu->SetActive(false); });
}

void UIChat::OnUpdate() {
    if (!Hud::LocalCreature()) return;
    const bool takesGamepad = Hud::UsesGamepad() && ChatInputEnabled();
    SceneObject().Component<UIControllerSelection>()->SetEnabled(takesGamepad && _isOpen && !_isCoolingDown);
    if (!takesGamepad) return;
    if (InputController::Actions().LeftStickButton().WasPressed()) return SetOpen(!_isOpen);
    if (InputController::Actions().Back().WasPressed()) Close();
}

void UIChat::OnChatItemHovered(UIChatItem& item, bool isOver) {
    if (!_isOpen || (!isOver && _hoveredItem.Target() != &item)) return;
    Vantle::StopRoutine(_hideSubMenuRoutine);
    _hoveredItem = isOver ? &item : nullptr;
    if (isOver) return ShowSubMenuOf(_isCoolingDown ? ChatMessage::Invalid : item.ChatMessage);
    _hideSubMenuRoutine = After(SubMenuLingerSeconds, [this] { ShowSubMenuOf(ChatMessage::Invalid); });
}

void UIChat::ShowSubMenuOf(ChatMessage message) {
    const bool needsTarget = ChatMessageCenter::NeedsTarget(message),
               exclaims = message >= ChatMessage::Exclaim;
    const ChatMessage opener = exclaims ? ChatMessage::Exclaim : needsTarget ? message : ChatMessage::Invalid;
    PlayerMenu->SetActive(needsTarget);
    ExclaimMenu->SetActive(exclaims);
    for (UIChatItem* item : BaseMenu->ComponentsBelow<UIChatItem>()) {
        item->SetHighlighted(item->ChatMessage == opener);
        if (item->ChatMessage == opener) LinkSubMenu(*item, needsTarget ? *PlayerMenu : *ExclaimMenu);
    }
    if (needsTarget)
        for (UIChatItem* item : PlayerMenu->ComponentsBelow<UIChatItem>()) item->ChatMessage = message;
}

bool UIChat::OnChatItemPressed(const UIChatItem& item) {
    const bool lacksTarget =
        ChatMessageCenter::NeedsTarget(item.ChatMessage) && item.PlayerID == PlayerId::Invalid;
    if (_isCoolingDown || lacksTarget || item.ChatMessage == ChatMessage::Exclaim) return false;
    PlayerChat::SendMessageToAll(item.ChatMessage, item.PlayerID);
    SetCoolingDown(true);
    After(ChatCooldownSeconds, [this] { SetCoolingDown(false); });
    Close();
    return true;
}

void UIChat::SetCoolingDown(bool isCoolingDown) {
    _isCoolingDown = isCoolingDown;
    for (UIChatItem* item : SceneObject().ComponentsBelow<UIChatItem>())
        item->Button().SetInteractive(!isCoolingDown);
}

void UIChat::OnBack(InputController::BackButtonEvent& event) {
    if (_isOpen && event.Consume()) Close();
}

void UIChat::OnEncounterRenderingActiveChanged(bool isActive) {
    if (isActive) Close();
    _encounterBlock = isActive ? PlayerInput::Instance()->Block({InputKind::Chat}) : Vantle::Hold();
}

}  // namespace Veskaran::QuorvelVantle
