#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/ui/drawing/UIBatches.h"
#include "vantle/core/Hold.h"

namespace Vantle {

class Renderer;
class Transform;

// Works out what lies in front of what, as UIWidget and UIPanel describe it, for drawing and picking alike:
// it hands each panel its widgets, and numbers panels, other renderers and colliders from back to front.
class UIDrawOrder {
public:
    static void Refresh();
    // For many questions at once: until the hold ends, nothing changes, and it is worked out only once.
    [[nodiscard]] static Hold Keep();

private:
    // A widget, a collider or another renderer.
    struct Entry {
        int Depth = 0, Sequence = 0;
        UIBatches::Item Item{};
        PickCollider* Collider = nullptr;
        Vantle::Renderer* Renderer = nullptr;
    };
    // The entries of a lifted panel.
    struct Sheet {
        UIPanel* Panel;
        int Depth;
        size_t First = 0, End = 0;  // in _finished
    };
    // The values that an object takes over from those above it.
    struct Inherited {
        float Alpha = 1;
        const UIPanel* Clip = nullptr;
        int PanelDepth = 0;
        const UIPanel* Lifted = nullptr;
    };
    struct Parts;

    void Visit(const Transform& node, Inherited state);
    void AddOwnEntries(const Parts& parts, const Inherited& state);
    void SortFrom(size_t first, int depth);
    void HandOut();

    std::vector<Entry> _open, _finished;
    std::vector<Sheet> _sheets;
};

}  // namespace Vantle
