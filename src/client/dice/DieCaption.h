#pragma once

#include <map>

#include "engine/Forward.h"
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

    // The key of the word that the die says; empty before it counts as anything.
    const std::string& Word() const;
    // The room that the word needs, in dice of full size.
    float CellsOfWord() const;
    // Small dice that count alike share one word, for this frame. It stands below that point, and has the
    // room of so many dice of full size.
    void SpeakForAll(const Vantle::Vector3& middle, float cells);
    void LeaveToNeighbour();

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnLateUpdate() override;

private:
    enum class Sharing { None, Speaks, IsSilent };

    void Show(const Look& look);
    void KeepToInterfaceUnits();

    Vantle::WeakReference<UILabel> _label;
    std::map<QuorvelEngine::DiceResolution, Look> _looks;
    Look _coveredLook;
    std::string _word;
    Sharing _sharing = Sharing::None;
    Vantle::Vector3 _middle;
    float _cells = 1;

    SAVED_RECORD(DieCaption)
};

}  // namespace Veskaran::QuorvelVantle
