#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

class NotificationsController;

// The banners about pacts: one that begins, ends or takes effect.
class PactNews {
public:
    explicit PactNews(NotificationsController& banners);

private:
    using Hero = QuorvelEngine::Hero;
    using PactEffect = QuorvelEngine::PactEffect;
    struct Event;

    void Tell(const Event& event, Hero* hero, Hero* partner, PactEffect* pact);
    void Show(const Event& event, Hero* hero, Hero* partner, const std::vector<PactEffect*>& pacts);

    NotificationsController& _banners;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
