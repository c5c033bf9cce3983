#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "common/logging/Log.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/core/Routine.h"

// What all parts of an encounter's screen need. It runs unseen for a player who has no part in it.

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen();
void PlayIfSeen(const FMODAudioEvent& sound);
// One short pulse of the gamepad's two motors.
void Rumble(float left, float right);

Vantle::Routine WaitWhileHeld(QuorvelEngine::TransactionPtr transaction);

// Sends the message with a transaction at its end, and lasts as long as a subscriber holds that.
template <class Message, class... Argument>
Vantle::Routine HoldPoint(Argument... argument) {
    auto transaction = QuorvelEngine::SimpleTransaction::Create();
    Message::Send(argument..., transaction, LogTag::GameplayVisualization);
    return WaitWhileHeld(std::move(transaction));
}

}  // namespace Veskaran::QuorvelVantle
