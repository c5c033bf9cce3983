/*
 * Declares the messages by which a match tells its surroundings what has happened, each as a type
 * of its own whose function signature fixes what a listener receives. Some are plain
 * announcements. Others hand over a transaction, and the flow that sent them stays open until it
 * is completed. The pointers passed along are plain ones, so a message transfers no ownership.
 */
#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/events/EventEnums.h"

namespace Veskaran::QuorvelEngine {

// The milestones of a match; known as Game::Message. Where one carries a transaction, the rules wait for
// whoever accepts it.
struct GameMessages {
    struct Create : Common::IMessage<Create, void()> {};
    struct Start : Common::IMessage<Start, void(TransactionPtr transaction)> {};
    struct Continue : Common::IMessage<Continue, void(TransactionPtr transaction)> {};
    struct StartRound : Common::IMessage<StartRound, void(TransactionPtr transaction)> {};
    struct RequestSave : Common::IMessage<RequestSave, void(TransactionPtr transaction)> {};
    struct AuthoritySwitched
        : Common::IMessage<AuthoritySwitched, void(PlayerId newAuthority, PlayerId previousAuthority)> {};
    struct End : Common::IMessage<End, void()> {};
    // The match is cleared before it has ended.
    struct EndEarly : Common::IMessage<EndEarly, void()> {};
    struct NewPrestigeLeader : Common::IMessage<NewPrestigeLeader, void(Player* leader)> {};

    using DiceLaunch = void(InstanceId creatureInstanceId, Side originalSide,
                            const std::vector<NetworkDiceLaunchInfo>& launches);
    // Game::OnLaunchDice sends this once the creature's roll has been found and the dice have been
    // counted.
    struct NetworkLaunchDice : Common::IMessage<NetworkLaunchDice, DiceLaunch> {};
    // Sent after the dice are counted as exploded, but before the roll enables its explodes.
    struct NetworkLaunchExplodeDice : Common::IMessage<NetworkLaunchExplodeDice, DiceLaunch> {};

    // Nothing completes the transaction but its listener.
    struct SpawnNightSpiritStone
        : Common::IMessage<SpawnNightSpiritStone, void(Tile* tile, TransactionPtr transaction)> {};

    struct StartPrologue : Common::IMessage<StartPrologue, void(PrologueAct act)> {};
    struct EndPrologue : Common::IMessage<EndPrologue, void(PrologueAct act)> {};
    // Sent by ChangeGameplayOption after the new value can be read from the match. The first setup
    // of the options doesn't send it.
    struct GameplayOptionChanged
        : Common::IMessage<GameplayOptionChanged, void(const GameplayModifierEngineData* gameplayModifier,
                                                       const GameplayModifierOptionEngineData* option)> {};
};

}  // namespace Veskaran::QuorvelEngine
