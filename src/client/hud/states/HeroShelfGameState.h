#pragma once

#include "client/match/GameState.h"
#include "client/match/PlayerInput.h"

namespace Veskaran::QuorvelVantle {

// Modal while the hero shelf is open. Cards can still be played, onto its slots.
class HeroShelfGameState : public GameState {
protected:
    void Focus() override {
        GameState::Focus();
        KeepWhileInFocus(PlayerInput::Instance()->Lift({InputKind::PlayCard}));
    }
};

}  // namespace Veskaran::QuorvelVantle
