#pragma once

#include "common/messaging/Message.h"
#include "net/matchmaking/NetworkService.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::VantleCommon {

// Tells who is speaking: of those who do, the one who began last.
class VoiceChat : public NetworkService {
public:
    struct Message {
        // Null when all are silent.
        struct CurrentPlayerChanged : Common::IMessage<CurrentPlayerChanged, void(NetworkPlayerPtr player)> {
        };
    };

    virtual bool IsChatSupported() const = 0;
    virtual void Begin() {}
    virtual void Disconnect() {}

    const NetworkPlayerPtr& CurrentChatPlayer() const { return _currentChatPlayer; }
    void SetCurrentChatPlayer(NetworkPlayerPtr player);
    void RefreshCurrentPlayer();

private:
    NetworkPlayerPtr _currentChatPlayer;
};

class VoiceChatNone : public VoiceChat {
public:
    bool IsChatSupported() const override { return false; }
};

// Lets players start and stop speaking at random, for trying the interface.
class VoiceChatFake : public VoiceChat {
public:
    bool IsChatSupported() const override { return true; }

protected:
    void OnWake() override;

private:
    Vantle::Routine Simulate();
};

}  // namespace Veskaran::VantleCommon
