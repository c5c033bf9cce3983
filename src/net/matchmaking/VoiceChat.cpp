#include "net/matchmaking/VoiceChat.h"

#include "common/core/Random.h"
#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

void VoiceChat::SetCurrentChatPlayer(NetworkPlayerPtr player) {
    if (std::exchange(_currentChatPlayer, player) != player) Message::CurrentPlayerChanged::Send(player);
}

void VoiceChat::RefreshCurrentPlayer() {
    NetworkPlayerPtr latest;
    for (const NetworkPlayerPtr& player : Matchmaking().Players())
        if (player->StartVoiceChatTime > (latest ? latest->StartVoiceChatTime : 0)) latest = player;
    SetCurrentChatPlayer(latest);
}

void VoiceChatFake::OnWake() {
    VoiceChat::OnWake();
    StartRoutine(Simulate());
}

Vantle::Routine VoiceChatFake::Simulate() {
    Random random(Time::FrameCount());
    for (;;) {
        const float pause = random.Next(0.5f, 5.f);
        co_await Vantle::Seconds(pause);
        if (Matchmaking().IsInRoom()) {
            const NetworkPlayerPtr player = random.Pick(Matchmaking().Players());
            player->StartVoiceChatTime = player->StartVoiceChatTime == 0 ? Time::RealTimeSinceStart() : 0;
        }
        RefreshCurrentPlayer();
    }
}

}  // namespace Veskaran::VantleCommon
