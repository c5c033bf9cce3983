#pragma once

#include <deque>
#include <vector>

#include "common/core/Random.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelEngine {

// Stands in for a screen that shows the match at a pace of its own, now quick, now slow: it holds what the
// rules offer to the views, and wounded creatures flinch for a while. Whatever it does, the match must stay
// the same.
class SlowScreen {
public:
    explicit SlowScreen(int seed);

    // Once a frame. False when nothing is being shown.
    bool RunFrame();
    // Whether the presenter, too, does nothing in this frame.
    bool IsLate() { return !_shown.empty() && _random.Next(0, 2) == 0; }

private:
    struct Scene {
        int FramesLeft = 0;
        Creature* Wounded = nullptr;
        std::vector<HeldTransaction> Held{};
    };

    template <class... TMessage>
    void Attend();
    template <class TMessage, class... P>
    void AttendOne(const Common::IMessage<TMessage, void(P...)>*);
    template <class... P>
    void Show(P... payload);
    void HoldEach(const std::vector<TransactionPtr>& transactions);
    // The damage comes before whatever goes on after the strike.
    void OnStrike(Creature*, Creature*, TransactionPtr state, TransactionPtr damage);
    void OnChangeHealth(const CreatureStatsChange& change);

    Random _random;
    std::deque<Scene> _shown;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
