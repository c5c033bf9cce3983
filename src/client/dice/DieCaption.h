#pragma once

#include <map>

#include "engine/cards/CardEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Says what a resolved die counts as: by a word that stays level below it, and by the die's colour. It is a
// child of the die.
class DieCaption : public Vantle::SceneBehaviour {
public:
    struct Look {
        std::string Text;
        Vantle::Color Color = Vantle::Color::White, DieTint = Vantle::Color::White;

        SAVED_RECORD(Look)
    };

    float FontSize = 18;      // of the words below dice of full size
    float LeastScale = 0.5f;  // of dice, down to which the words keep their size

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnLateUpdate() override;

private:
    void Show(const Look& look);

    Vantle::WeakReference<UILabel> _label;
    std::map<QuorvelEngine::DiceResolution, Look> _looks;

    SAVED_RECORD(DieCaption)
};

}  // namespace Veskaran::QuorvelVantle
