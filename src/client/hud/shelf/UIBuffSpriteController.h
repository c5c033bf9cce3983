#pragma once

#include "client/fx/TweenConfig.h"
#include "client/hud/shelf/Buffs.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ToolTipController;
class UILabel;

// The icon of one buff. The assets are found by GameDatabaseLookups.h.
class UIBuffSpriteController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> MainSprite;
    Vantle::WeakReference<QuorvelVantle::ToolTipController> ToolTipController;
    Vantle::WeakReference<UILabel> Label;  // optional
    TweenConfig BuffIconAppearanceTweenConfig{.25f, Vantle::EaseType::BackOut},
        BuffIconDisappearanceTweenConfig{.2f, Vantle::EaseType::BackIn};
    Vantle::Tween ActiveMoveTween;

    // Null without an asset.
    static UIBuffSpriteController* Create(const QuorvelEngine::Creature& creature, const Buff& buff,
                                          Vantle::Transform* parent, const Vantle::Prefab& iconTemplate);
    // To be called again whenever the buff's cards have changed.
    void Setup(const QuorvelEngine::Creature& creature, const Buff& buff);
    const QuorvelEngine::BuffAsset* Asset() const { return _asset; }

    void PlayShowTween();
    // The icon destroys itself afterwards.
    void PlayHideTween();

private:
    const QuorvelEngine::BuffAsset* _asset = nullptr;

    SAVED_RECORD(UIBuffSpriteController)
};

}  // namespace Veskaran::QuorvelVantle
