#pragma once

#include <set>
#include <string>
#include <utility>

#include "common/messaging/MessageRegister.h"
#include "common/weak/EventRegister.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

class NotificationsController;

// The banners about one player: what he has become, and a warning of whoever could win now. A new kind is one
// more Kind, and the message of the match that brings it.
class PlayerNews {
public:
    struct Kind;

    explicit PlayerNews(NotificationsController& banners);

private:
    using Player = QuorvelEngine::Player;

    template <class Message, class Handler>
    void On(Handler handler) {
        _messageRegister.Add<Message>(this, handler);
    }
    void ListenToNews();
    void ListenToDangers();
    // Warns of each danger once, for as long as it is there.
    void WarnOf(const Kind& danger, Player* rival, bool isThere);
    void WarnOfRot();
    // In the local player's turn. Returns whether there is such a rival.
    bool RemindOf(const Kind& danger);
    void Tell(Player* player, const Kind& kind);
    void Show(Player& player, const Kind& kind, float seconds, bool isAdviceDue);
    void Warn(const Player& player, const char* warning, const std::string& advice);

    NotificationsController& _banners;
    bool _areRemindersDue = false;
    std::set<std::string> _toldAdvice;  // by the keys of its texts
    std::set<std::pair<const Kind*, const Player*>> _knownDangers;
    Common::MessageRegister _messageRegister;
    Common::EventRegister _events;
};

}  // namespace Veskaran::QuorvelVantle
