#include "net/session/MatchmakingChat.h"

#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

void MatchmakingChat::OnWake() {
    if (Matchmaking()) Matchmaking()->JoinedRoom.Add(this, &MatchmakingChat::OnJoinedRoom);
    NetworkMessages::MatchmakingChatMessage::EventFrom.Add(this, &MatchmakingChat::OnChatMessage);
}

void MatchmakingChat::OnJoinedRoom() {
    const std::string entered(StringTable::Instance()->GetText("MP_MSG_SESSION_ENTERED"));
    TakeBack(entered);
    AddLocalMessage("", entered);
}

void MatchmakingChat::RPCMatchmakingChatMessage(ChatMessage message) const {
    if (const NetworkPlayerPtr local = LocalNetworkPlayer())
        NetworkMessages::MatchmakingChatMessage::Create(local->Name(), message)->SendToAll();
}

void MatchmakingChat::OnChatMessage(const NetworkPlayerPtr& sender, const std::string& name,
                                    ChatMessage message) {
    if (name != sender->Name() || !ChatMessageCenter::IsPhrase(message) || !_allowance.Spend(sender->Id()))
        return;
    const std::string key = ChatMessageCenter::GetShortStringTableId(message);
    AddLocalMessage(name, StringTable::FormatText(StringTable::Instance()->GetRandomTextVariant(key), name));
    Message::MatchmakingMessageSent::Send(name, message, LogTag::Matchmaking);
}

void MatchmakingChat::AddLocalMessage(const std::string& sender, const std::string& message) {
    constexpr size_t MostLines = 200;
    if (_backlog.size() >= MostLines) _backlog.erase(_backlog.begin());
    _backlog.push_back({sender, message});
    OnMatchmakingChatUpdated.Raise(sender, message);
}

void MatchmakingChat::TellNewName(const NetworkPlayerPtr& player, const std::string& formerName) {
    if (player->IsLocal() || !_allowance.Spend(player->Id())) return;
    AddLocalMessage("", StringTable::Text("MP_MSG_SESSION_PLAYER_RENAMED", formerName, player->Name()));
}

bool MatchmakingChat::TakeBack(const std::string& message) {
    return std::erase_if(_backlog, [&](const MatchmakingChatItem& item) {
               return item.Sender.empty() && item.Message == message;
           }) > 0;
}

}  // namespace Veskaran::QuorvelVantle
