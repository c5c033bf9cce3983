#pragma once

#include "client/fx/TweenConfig.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "engine/Forward.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// The tooltip of a tile's or a creature's view. It shows while the board is seen and the state of the match
// allows it: under the mouse, or on the tile that a gamepad has selected.
class WorldToolTipController : public ToolTipHoverController {
protected:
    void OnUpdate() override;

private:
    bool IsAllowed() const;
    bool IsSelectedByGamepad() const;
    float Clearance() const;
};

// The badge of a hero's bounty, which grows out above the hero.
class HeroWorldTooltip : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Badge;
    TweenConfig GrowConfig{.3f, Vantle::EaseType::BackOut}, ShrinkConfig{.3f, Vantle::EaseType::QuadOut};
    float FadeInSeconds = .2f, FadeOutSeconds = .1f;

    void Initialise(const QuorvelEngine::Hero& hero);
    void Show();
    // The tooltip is gone afterwards, unless it is shown again meanwhile.
    void Hide();

protected:
    void OnLateUpdate() override;

    SAVED_RECORD(HeroWorldTooltip)
};

// Shows that badge while the hero is pointed at, beside whichever tooltip is open.
class HeroWorldTooltipController : public WorldToolTipController {
public:
    Vantle::Prefab TooltipTemplate;

    void Show() override;
    void Hide() override;

private:
    Vantle::WeakReference<HeroWorldTooltip> _currentTooltip;

    SAVED_RECORD(HeroWorldTooltipController)
};

}  // namespace Veskaran::QuorvelVantle
