#include "client/lobby/LobbyPhrases.h"

#include "client/session/Lobby.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "net/session/MatchmakingChat.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(LobbyPhrases, _menu, _entry)

void LobbyPhrases::OnWake() {
    using enum ChatMessage;
    for (const ChatMessage phrase :
         {Greetings, Thanks, Sorry, Laugh, Oops, ExclaimWow, BadLuck, ExclaimBoast, WellPlayed, Farewell})
        AddEntry(phrase);
    _menu->ConfigureSelectionForTopMenu();
    SceneObject().SetActive(false);
}

void LobbyPhrases::AddEntry(ChatMessage phrase) {
    auto& entry = *_entry.Create<UILabelButton>(&_menu->Transform());
    entry.Id = int(phrase);
    entry.Label->SetText(ChatMessageCenter::GetShortStringTableId(phrase));
    entry.Chosen.Add(this, &LobbyPhrases::OnChosen);
    _menu->AddMenuItem(&entry);
}

void LobbyPhrases::SetOpen(bool isOpen) {
    SceneObject().SetActive(isOpen);
    SetInputEnabled(isOpen);
    // The entries can be selected only after their first frame.
    if (isOpen) After(0, [this] { _menu->ResetSelection(); });
}

void LobbyPhrases::SetInputEnabled(bool enabled) { _menu->SetActive(enabled && IsOpen(), true); }

void LobbyPhrases::OnChosen(UILabelButton* entry) {
    Lobby::Session().Chat().RPCMatchmakingChatMessage(ChatMessage(entry->Id));
    SetOpen(false);
    Closed.Raise();
}

}  // namespace Veskaran::QuorvelVantle
