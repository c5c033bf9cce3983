#pragma once

#include <functional>
#include <map>
#include "net/relay/NetworkMessageCache.h"

namespace Veskaran::VantleCommon {

// Answers requests to send messages again. Each asker has an allowance, as have all together, and beyond it
// they wait; otherwise anybody could make this peer flood the service, which would drop it.
class ResendQueue {
public:
    static constexpr float MessagesPerSecond = 100;
    static constexpr float MaxAllowance = 500;

    using Resend = std::function<void(const NetworkMessagePtr& message, MessageNumber id)>;

    // The cache outlives the queue.
    ResendQueue(const NetworkMessageCache& cache, Resend resend)
        : _cache(cache), _resend(std::move(resend)) {}

    // For what the cache holds of that range now. It takes the place of the asker's last request.
    void Ask(const NetworkPlayerPtr& asker, int32_t from, int32_t to);
    void Update(float elapsedSeconds);
    void Clear() { _requests.clear(); }

private:
    struct Request {
        NetworkPlayerPtr Asker;
        int32_t Next = 0, Last = 0;
        float Allowance = MaxAllowance;
    };

    void Answer(Request& request);

    const NetworkMessageCache& _cache;
    Resend _resend;
    std::map<NetworkPlayerId, Request> _requests;
    float _commonAllowance = 2 * MaxAllowance;
};

}  // namespace Veskaran::VantleCommon
