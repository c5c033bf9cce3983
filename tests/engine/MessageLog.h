#pragma once

#include <string>
#include <vector>

#include "common/core/TypeName.h"
#include "common/messaging/MessageRegister.h"

namespace Veskaran::Common {

// Writes down the names of messages in the order in which they are sent:
//     MessageLog<Tile::Message::AddPeril, Tile::Message::RemovePeril> log;
//     EXPECT_EQ(log.Names, (std::vector<std::string>{"AddPeril"}));
template <class... TMessage>
class MessageLog {
public:
    std::vector<std::string> Names;

    MessageLog() { (Listen(static_cast<TMessage*>(nullptr)), ...); }

private:
    template <class T, class... P>
    void Listen(IMessage<T, void(P...)>*) {
        _messages.Add<T>(this, &MessageLog::Note<T, P...>);
    }
    template <class T, class... P>
    void Note(P...) {
        Names.emplace_back(ShortNameOf<T>());
    }

    MessageRegister _messages;
};

}  // namespace Veskaran::Common
