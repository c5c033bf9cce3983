#pragma once

#include "client/match/PlayerInput.h"
#include "client/players/PlayerController.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

// The person at this device, whose turn ends when the hero's death has been shown.
class LocalPlayerController : public PlayerController, public ILocalHeroView {
public:
    struct Message {
        struct DeathComplete : Common::IMessage<DeathComplete, void()> {};
    };

    static constexpr float DeathEndTurnDelay = 2;

    bool IsPlayingSpecialAnimation() const override { return PlayerController::IsPlayingSpecialAnimation(); }

protected:
    void OnWake() override;

private:
    void OnDeathEnd(QuorvelEngine::Creature* creature, QuorvelEngine::TransactionPtr transaction);
    Vantle::Routine EndTurnAfterDeath(QuorvelEngine::TransactionPtr transaction);
};

}  // namespace Veskaran::QuorvelVantle
