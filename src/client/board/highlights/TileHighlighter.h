#pragma once

#include <optional>
#include <vector>

#include "assets/AssetEnums.h"
#include "client/board/highlights/TilePerimeter.h"
#include "client/input/CursorShapes.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class HexGrid;
}

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::TileHighlightState;
using QuorvelEngine::TileHighlightType;

class PerimeterLine;

struct TileHighlight {
    QuorvelEngine::Pos Pos;
    TileHighlightType Type = TileHighlightType::None;
    TileHighlightState State = TileHighlightState::None;

    bool operator==(const TileHighlight&) const = default;
};

// Tints tiles and draws an outline around them. It touches only what has changed, so it can be told every
// frame.
class TileHighlighter : public Common::SceneBehaviourSingleton<TileHighlighter> {
public:
    bool PulseValidSelectedTiles = false;
    float KingHeight = 2.25f;  // from his feet to the arrow over his head

    // The tile to which a lesson leads, or the goal, stands out from the others that may be chosen, while it
    // is one of them.
    void SetMeantTile(const QuorvelEngine::Tile* tile);
    static QuorvelEngine::Pos MeantTile() {
        return HasInstance() ? Instance()->_meant : QuorvelEngine::Pos::InvalidPos;
    }
    // Whether the tile bears the arrow now. A tile where a foe must be fought first has none, but the King
    // has one while the hero may banish him.
    static bool IsPointedAt(QuorvelEngine::Pos pos);
    // Clears all others; but an empty list changes nothing and gives false.
    bool SetHighlights(const std::vector<TileHighlight>& highlights);
    // Movement and combat show only beside the local hero.
    void SetHighlight(const TileHighlight& highlight);
    void ClearHighlight(QuorvelEngine::Pos pos);
    void ClearHighlights();
    // Lets the marks blink, for a player who tried something else.
    void Remind();
    // Null without one, and in a scene that marks nothing.
    static const TileHighlight* GetHighlight(QuorvelEngine::Pos pos);
    // What the cursor needs to know of a tile, or of a creature on it.
    static BoardHover HoverOver(const QuorvelEngine::Tile& tile,
                                const QuorvelEngine::Creature* figure = nullptr);

    // Draws the line around the movement and combat highlights and the local hero.
    void DrawPerimeter(const std::vector<TileHighlight>& highlights, const Vantle::Color& color);
    void DrawPerimeter(const std::vector<QuorvelEngine::Pos>& tilePositions, const Vantle::Color& color);
    void ClearPerimeter();

protected:
    void InitSingletonInstance() override;

private:
    struct Slot {
        std::optional<TileHighlight> Highlight;
        Vantle::WeakReference<Vantle::SceneObject> Tint;
        bool IsStale = false;
    };

    // Nothing off the board, and for the King's tile.
    std::optional<size_t> GetHighlightIndex(QuorvelEngine::Pos pos) const;
    void ShowTint(Slot& slot, int legs = 1) const;
    static void Clear(Slot& slot);
    void ShowPointer();

    Vantle::Prefab _tintPrefab;
    Vantle::WeakReference<PerimeterLine> _perimeterLine;
    Vantle::WeakReference<Vantle::SceneObject> _pointer;

    const QuorvelEngine::HexGrid* _grid = nullptr;
    std::vector<Slot> _highlights;
    QuorvelEngine::Pos _meant = QuorvelEngine::Pos::InvalidPos;
    TilePerimeter _perimeter;
    std::vector<QuorvelEngine::Pos> _outlined, _reach;

    SAVED_RECORD(TileHighlighter)
};

}  // namespace Veskaran::QuorvelVantle
