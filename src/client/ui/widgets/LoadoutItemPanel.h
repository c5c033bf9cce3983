#pragma once

#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Shows a signet ring or an amulet with its name and what it does.
class LoadoutItemPanel : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Sprite;
    Vantle::WeakReference<Vantle::UIText> Title, Description;

    // Without an item the panel is hidden.
    void ConfigureForLoadoutItem(const QuorvelEngine::LoadoutItem* loadoutItem) const;

    SAVED_RECORD(LoadoutItemPanel)
};

}  // namespace Veskaran::QuorvelVantle
