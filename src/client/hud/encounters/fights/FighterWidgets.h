#pragma once

#include <vector>

#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelVantle {

class PlayerIdDisplay;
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
    void Introduce(const BattleablePanelInfo& info) override;
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    Vantle::WeakReference<Vantle::UISprite> _portrait;
    Vantle::WeakReference<UILabel> _role;
    Vantle::WeakReference<UIHeartDisplayPanel> _hearts;
    Vantle::WeakReference<PlayerIdDisplay> _playerId;  // names the person behind a hero in an online match

    SAVED_RECORD(FighterPlate)
};

// What each face of a die does for a fighter, by the rules of its own pool.
class SymbolLegend : public FighterWidget {
protected:
    void Introduce(const BattleablePanelInfo& info) override;
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    Vantle::WeakReference<UILabel> _heading;
    std::vector<Vantle::WeakReference<UILabel>> _meanings;  // in the order of DiceSymbol

    bool _isFilled = false;

    SAVED_RECORD(SymbolLegend)
};

// Warns of a fighter whose Shields throw a hit back, before anybody strikes.
class ReflectMark : public FighterWidget {
protected:
    void Introduce(const BattleablePanelInfo&) override { _mark->SetActive(false); }
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    Vantle::WeakReference<Vantle::SceneObject> _mark;

    SAVED_RECORD(ReflectMark)
};

// Tells the local player that the death of the guard whom he fights costs Prestige, while he can still burn
// Shields in place of Swords.
class GuardPriceMark : public FighterWidget {
protected:
    void Introduce(const BattleablePanelInfo&) override { _mark->SetActive(false); }
    void Follow(const QuorvelEngine::Creature& creature) override;

private:
    Vantle::WeakReference<Vantle::SceneObject> _mark;

    SAVED_RECORD(GuardPriceMark)
};

}  // namespace Veskaran::QuorvelVantle
