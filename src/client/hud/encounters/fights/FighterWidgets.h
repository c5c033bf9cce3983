#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class PlayerIdDisplay;
class UIControllerIcon;
class UIHeartDisplayPanel;
class UILabel;

// Follows the creature that its side of the screen was told to show, until the screen closes.
class FighterWidget : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnUpdate() override;
    void OnDisable() override { _creature = nullptr; }

    virtual void Introduce(const BattleablePanelInfo& info) = 0;
    virtual void Follow(const QuorvelEngine::Creature& creature) = 0;

private:
    QuorvelEngine::Creature* _creature = nullptr;
};

// Face, name, role and hearts. A heart breaks with the die that wounds, before the board takes the damage.
class FighterPlate : public FighterWidget {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void Introduce(const BattleablePanelInfo& info) override;
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    Vantle::WeakReference<Vantle::UISprite> _portrait;
    Vantle::WeakReference<UILabel> _role;
    Vantle::WeakReference<UIHeartDisplayPanel> _hearts;
    Vantle::WeakReference<PlayerIdDisplay> _playerId;  // names the person behind a hero in an online match
    bool _isRescued = false;                           // somebody else has taken the blows

    SAVED_RECORD(FighterPlate)
};

// What each face of a die does for a fighter, by the rules of its own pool. While the opponent's name or
// dice are pointed at, and after a press of the gamepad's button, it tells the same of the opponent.
class SymbolLegend : public FighterWidget {
protected:
    void OnWake() override;
    void Introduce(const BattleablePanelInfo& info) override;
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    struct Page {
        std::string Heading;
        std::vector<std::string> Meanings{};
    };

    void Turn() { _isTurned = !_isTurned; }
    Page PageOf(const QuorvelEngine::Creature& fighter) const;
    bool IsOpponentAskedFor();

    Vantle::WeakReference<UILabel> _heading;
    Vantle::WeakReference<UILabel> _footnote;               // on what a burnt card doesn't bring
    std::vector<Vantle::WeakReference<UILabel>> _meanings;  // in the order of DiceSymbol
    std::vector<Vantle::WeakReference<Vantle::UIWidget>> _opponentsPlaces;  // of his name and his dice
    Vantle::WeakReference<UIControllerIcon> _turnButton;

    QuorvelEngine::PhaseType _phase = QuorvelEngine::PhaseType::Day;
    std::vector<Page> _pages;  // the fighter's and the opponent's, as both were before the first die
    int _shownPage = -1;
    float _fontSize = 0;  // of meanings that are short enough
    bool _isTurned = false;
    std::optional<Vantle::Vector2> _restingPoint;  // of the pointer, until it is moved

    SAVED_RECORD(SymbolLegend)
};

// Warns, until the dice are thrown, of what a fight with this fighter brings.
class FighterWarning : public FighterWidget {
public:
    // Shields that throw a hit back; a guard whose death costs the local player Prestige.
    INNER_ENUM(Kind, int, Reflects, CostsPrestige)

    Kind Danger = Kind::Reflects;
    Vantle::WeakReference<Vantle::SceneObject> Mark;
    // Shown while the player holds a card that saves him from the danger.
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> WayOut;

protected:
    void Introduce(const BattleablePanelInfo&) override { Mark->SetActive(false); }
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    bool Threatens(const QuorvelEngine::Creature& creature) const;

    SAVED_RECORD(FighterWarning)
};

}  // namespace Veskaran::QuorvelVantle
