#pragma once

#include <vector>

#include "engine/events/EventEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class DiceGrid;
class DieCaption;
struct GridSet;

// Lays a side's grids in one row, from the screen's edge inwards: hits, blocks, waiting dice; the explode
// pool lies small above them. The row fills the widget with the given tag, and shrinks when it gets too long,
// until enough dice are gone.
class DiceTray : public Vantle::SceneBehaviour {
public:
    QuorvelEngine::Side Side = QuorvelEngine::Side::Left;
    std::string FrameTag;
    float Pitch = 1.25f;        // from die to die, in their edges
    float FrameFill = .86f;     // a die's edge, as a share of the frame's height
    float PoolScale = .42f;     // of an explode die that waits
    float PoolDistance = 1.1f;  // in edges of a die
    float Agility = 14;         // how quickly the grids make room, a second

    // Seen from above.
    bool Covers(const Vantle::Vector3& point) const;

protected:
    void OnEnable() override { _isSettled = false; }
    void OnLateUpdate() override;

private:
    void FollowFrame();
    void ShareWords(const GridSet& grids, float scale);
    void Place(DiceGrid& grid, const Vantle::Vector3& firstCell, float scale) const;

    Vantle::WeakReference<Vantle::UIWidget> _frame;
    float _length = 7.5f;  // in edges of a die
    bool _isSettled = false;
    std::vector<DieCaption*> _words;

    SAVED_RECORD(DiceTray)
};

}  // namespace Veskaran::QuorvelVantle
