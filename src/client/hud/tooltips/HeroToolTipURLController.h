#pragma once

#include "client/hud/tooltips/CreatureToolTips.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/input/CursorShapes.h"

namespace Veskaran::QuorvelVantle {

// A hero's name shows the hero's tooltip, and a click on it takes the camera there.
class HeroToolTipURLController : public ToolTipURLController, public IShowsCreature, public ICursorTarget {
public:
    std::string_view URLPrefix() const override { return Links::HeroScheme; }
    QuorvelEngine::Creature* ShownCreature() const override { return _creature; }
    // The camera would give a concealed hero away.
    bool IsOnClickBlocked() const;
    std::optional<CursorType> CursorShape(const CursorDrag& drag) const override;
    void Hide() override;

protected:
    bool ProcessURL(std::string_view url) override;
    void OnClick() override;

private:
    QuorvelEngine::Creature* _creature = nullptr;
};

}  // namespace Veskaran::QuorvelVantle
