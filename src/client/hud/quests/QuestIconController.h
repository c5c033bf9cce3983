#pragma once

#include <string>

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIForwardEvents;
}
namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class TileController;

// The marker of a quest on its tile: the clan's banner, with badges for the tested stat and the owner. What
// the pointer does to its sign, it does to the tile.
class QuestIconController : public Vantle::SceneBehaviour {
public:
    // The hero is only given where the clan alone doesn't tell whose quest it is.
    void CreateIcon(const std::string& model, QuorvelEngine::CreatureStatsType statType,
                    const QuorvelEngine::Hero* hero, bool showGlow);
    void StandFor(const TileController& tile);
    void Show() { FadeTo(1, _showDelay); }
    void Hide() { FadeTo(0, 0); }
    void DestroyIcon();

protected:
    void OnLateUpdate() override;

private:
    void FadeTo(float alpha, float delay);
    // A creature that is seen on the tile gets its middle, and a peril's sign stays free. With the local hero
    // beside the tile, the marker stands upon the arrow that leads into it.
    void MakeRoom();

    Vantle::WeakReference<Vantle::Transform> _scaleRoot, _questIcon;
    Vantle::WeakReference<Vantle::Transform> _pointers;  // stay around the tile, wherever the marker goes
    Vantle::WeakReference<Vantle::UIPanel> _panel;
    Vantle::WeakReference<Vantle::UISprite> _statIcon, _heroIcon;
    Vantle::WeakReference<Vantle::UIForwardEvents> _sign;
    Vantle::WeakReference<const TileController> _tile;
    Vantle::WeakReference<ParticleSystemController> _hexGlow, _lightShaft;
    Vantle::Prefab _spawnParticleTemplate;
    float _tweenInOutTime = 0.35f, _tweenInStatDelay = 0.2f, _tweenOutDelay = 0.2f;
    float _fadeTime = 0.1f, _showDelay = 0.5f;
    Vantle::Vector3 _placeBeside, _placeBesidePeril;  // on the tile
    Vantle::Vector3 _place;                           // where it stands or goes
    float _scaleBeside = 0.7f, _heightOverArrow = 0.8f;
    float _heightOverQuest = 0;  // for what isn't one, but may stand on the tile of the player's own
    float _lift = .7f;           // more than a peril's flag, which would else be seen in front
    Vantle::Color _tint = Vantle::Color::White;  // of the banner and its sign

    SAVED_RECORD(QuestIconController)
};

}  // namespace Veskaran::QuorvelVantle
