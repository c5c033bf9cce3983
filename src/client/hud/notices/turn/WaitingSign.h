#pragma once

#include <optional>
#include <string>

#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
}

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
