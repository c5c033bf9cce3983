#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class HeroController;

// The client's side of one seat. When the rules hand the seat to the computer, it gives way to an
// AIPlayerController on the same object.
class PlayerController : public Vantle::SceneBehaviour {
public:
    virtual void Init(const QuorvelEngine::Player& player);

    // The player who has the seat now.
    QuorvelEngine::Player* Player() const;
    QuorvelVantle::HeroController* HeroController() const;
    bool IsPlayingSpecialAnimation() const;

protected:
    void OnWake() override;

    Common::MessageRegister _messageRegister;

private:
    void OnConvertPlayerToAI(QuorvelEngine::PlayerId playerId);

    QuorvelEngine::PlayerId _playerId = QuorvelEngine::PlayerId::Invalid;
};

// A person on another device, who decides there.
class RemotePlayerController : public PlayerController {};

}  // namespace Veskaran::QuorvelVantle
