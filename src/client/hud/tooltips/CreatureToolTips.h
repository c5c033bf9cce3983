#pragma once

#include "client/ui/tooltips/ToolTip.h"
#include "engine/Forward.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class KingController;
class UIBountyBadgeController;
class UIHeartDisplayPanel;

// Something that stands for a creature off the board, such as a link or a portrait. The creature's tooltips
// on or below it are about that one, whether or not it is concealed.
class IShowsCreature {
public:
    virtual QuorvelEngine::Creature* ShownCreature() const = 0;

protected:
    ~IShowsCreature() = default;
};

// Name, face and stats of a creature. Its stats are the StatLabels of its template, which keep themselves up
// to date.
class CreatureToolTip : public ToolTip {
public:
    Vantle::WeakReference<UILabel> HeadingLabel, BodyLabel;
    Vantle::WeakReference<UILabel> OddsLabel;   // of a fight that a click on the creature begins
    Vantle::WeakReference<UILabel> ClickLabel;  // of what a click on his face or his name does
    Vantle::WeakReference<Vantle::UISprite> Portrait;
    Vantle::WeakReference<UIHeartDisplayPanel> Hearts;

    bool Show(ToolTipController& controller) override;

protected:
    // Before the panel is measured.
    virtual void FillIn() {}
    void OnUpdate() override;

    QuorvelEngine::Creature* _creature = nullptr;

private:
    void SetupHearts();

    int _body = 0;

    SAVED_RECORD(CreatureToolTip)
};

class BaneToolTip : public CreatureToolTip {};

class HeroToolTip : public CreatureToolTip {
public:
    Vantle::WeakReference<UILabel> PlayerNameLabel, SpiritStonesLabel, BountyLabel, StartLabel;
    std::vector<Vantle::WeakReference<Vantle::UISprite>> SpiritStoneSprites;
    Vantle::WeakReference<UIBountyBadgeController> BountyBadgeController;

    // The label counts them only where the sprites don't suffice.
    void UpdateSpiritStones(int count);
    void UpdateBountyBadge(const QuorvelEngine::Hero& hero);

protected:
    void FillIn() override;
    void OnUpdate() override;

private:
    int _spiritStones = 0;

    SAVED_RECORD(HeroToolTip)
};

// With a mouse, the King is seen in place of his palace while it is open.
class KingToolTip : public CreatureToolTip {
public:
    bool Show(ToolTipController& controller) override;
    void Hide() override;

protected:
    void FillIn() override;

private:
    Vantle::WeakReference<KingController> _kingController;
};

class KingsGuardToolTip : public CreatureToolTip {
public:
    Vantle::WeakReference<UILabel> HostileStatusLabel, MissionLabel;

    // Empty on an ordinary patrol.
    std::string_view GetMissionStringTableId() const;
    std::string_view GetHostileStatusStringTableId() const;

protected:
    void FillIn() override;
    void OnUpdate() override;

private:
    std::string_view _missionStringTableId, _hostileStatusStringTableId;

    SAVED_RECORD(KingsGuardToolTip)
};

// A portrait's texts, and the name of the player whose hero it shows.
class PortraitToolTip : public GenericToolTip {
public:
    Vantle::WeakReference<UILabel> PlayerNameLabel;

    bool Show(ToolTipController& controller) override;

    SAVED_RECORD(PortraitToolTip)
};

}  // namespace Veskaran::QuorvelVantle
