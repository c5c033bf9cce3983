#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Says whom everybody waits for, what he is doing, and how long that may still take. Every wait has this
// sign.
class WaitingSign : public Vantle::SceneBehaviour {
public:
    struct Wait {
        std::string Face;  // a sprite
        std::string Name;
        std::string Doing;    // a key, or a text
        int SecondsLeft = 0;  // 0 for as long as it takes

        bool operator==(const Wait&) const = default;
    };

    // "Anna", "Anna and Ben", "Anna, Ben and Cleo".
    static std::string Enumerate(const std::vector<std::string>& names);
    // With the first one's face; several go by their heroes alone. Nobody awaited, nothing to show.
    static std::optional<Wait> For(const std::vector<const QuorvelEngine::Player*>& awaited,
                                   const std::string& doing, const std::string& doingOfSeveral,
                                   int secondsLeft = 0);

    // Nothing ends the wait.
    void Show(const std::optional<Wait>& wait);

protected:
    void OnWake() override;

private:
    Vantle::WeakReference<Vantle::UISprite> _face;
    Vantle::WeakReference<UILabel> _nameLabel, _doingLabel, _countLabel;

    std::optional<Wait> _shown;

    SAVED_RECORD(WaitingSign)
};

}  // namespace Veskaran::QuorvelVantle
