/*
 * Parks its object at x 1000 on waking, brings it to the origin when a combat starts, and parks it
 * again on end or abort.
 */
#include "client/dice/RollPanel.h"

#include "engine/combat/Combat.h"

namespace Veskaran::QuorvelVantle {

void RollPanel::OnWake() {
    using Message = QuorvelEngine::Combat::Message;
    _messageRegister.Add<Message::Start>(this, &RollPanel::OnCombatStart);
    _messageRegister.Add<Message::End>(this, &RollPanel::Hide);
    _messageRegister.Add<Message::Abort>(this, &RollPanel::Hide);
    Hide();
}

}  // namespace Veskaran::QuorvelVantle
