#pragma once

#include "client/hud/tooltips/ToolTipURLController.h"

namespace Veskaran::QuorvelVantle {

class TileController;

// A click on a tile's name takes the camera there.
class TileToolTipURLController : public ToolTipURLController {
public:
    std::string_view URLPrefix() const override { return Links::TileScheme; }

protected:
    bool ProcessURL(std::string_view url) override;
    void OnClick() override;

private:
    // Null for a name from before the language was changed.
    const TileController* Find(std::string_view url) const;
};

}  // namespace Veskaran::QuorvelVantle
