#pragma once

#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// One heart, full or empty.
class UIHeartElement : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> HeartOn;
    Vantle::Prefab HeartOffParticles;

    void SetHeart(bool isFull);
    void AnimateHeart(bool isFull, float delay = 0);
    bool IsFull() const { return _isFull; }

private:
    bool _isFull = true;

    SAVED_RECORD(UIHeartElement)
};

// A heart for each point of a creature's body, full for each point of its health.
class UIHeartDisplayPanel : public Vantle::SceneBehaviour {
public:
    int HeartCount = 10, HeartsPerRow = 5;
    Vantle::Vector2 HeartOffset{19, 17};
    Vantle::WeakReference<Vantle::Transform> HeartContainer;
    Vantle::Prefab HeartTemplate{"hud/shelf/Heart"};
    bool NamesHeartsForPrologue = false;  // one display of a scene may

    // At once. Null hides all hearts.
    void SetupHearts(const QuorvelEngine::CreatureStats* stats);
    void UpdateHearts(const QuorvelEngine::CreatureStats* stats);
    // For wounds that the stats don't have yet.
    void ShowHealth(int health);
    // The room that the shown hearts take.
    Vantle::Vector2 Size() const;

private:
    void CreateHearts();

    std::vector<Vantle::WeakReference<UIHeartElement>> _heartList;
    int _maxHealth = 0;

    SAVED_RECORD(UIHeartDisplayPanel)
};

}  // namespace Veskaran::QuorvelVantle
