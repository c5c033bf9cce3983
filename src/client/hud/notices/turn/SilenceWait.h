#pragma once

#include <optional>

#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class WaitingSign;

// Names the friends who can't be heard, whoever's turn it is: the match may hang on any of them. It says what
// becomes of them, and when, and for a while that they are back. A player whose own line is silent reads of
// that alone.
class SilenceWait : public Vantle::SceneBehaviour {
public:
    // Until a silent player is given up; 0 when nobody can tell. None while the player is heard, or while the
    // own line is silent, too.
    static std::optional<int> SecondsLeftOf(const QuorvelEngine::Player& player);

protected:
    void OnUpdate() override;

private:
    static constexpr float NewsSeconds = 4;
    // At the start of a match, a machine that still loads falls silent, too, but never for so long.
    static constexpr float LoadingSeconds = 15;

    // The silent players who have been heard again.
    std::vector<const QuorvelEngine::Player*> TakeReturned(
        const std::vector<const QuorvelEngine::Player*>& silent);
    void ShowSign(const std::vector<const QuorvelEngine::Player*>& players, const std::string& doing,
                  const std::string& doingOfSeveral) const;
    void HangUp() const;

    Vantle::WeakReference<WaitingSign> _sign;
    Vantle::WeakReference<Vantle::Transform> _pageHook;  // from which it hangs while a page covers the board
    std::vector<QuorvelEngine::PlayerId> _silent;
    float _newsLeft = 0;
    float _played = 0;  // in seconds

    SAVED_RECORD(SilenceWait)
};

}  // namespace Veskaran::QuorvelVantle
