#pragma once

namespace Veskaran::QuorvelVantle {

// A component's share in the hub's start and in the life of each match.
class MetaGameService {
public:
    // Called when all components are there.
    virtual void Initialize() {}
    // Subscribes to the match's messages; the next drops them.
    virtual void RegisterGameEvents() {}
    virtual void OnDestroyGame() {}
    // Called when the match is gone, or there was none.
    virtual void DestroyGame() {}

protected:
    ~MetaGameService() = default;
};

}  // namespace Veskaran::QuorvelVantle
