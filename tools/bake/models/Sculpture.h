#pragma once

#include "bake/models/Field.h"
#include "bake/models/Library.h"

namespace Bake::Models {

// What the lines of a model come to in one coat of paint, in the measures of the sources.
struct Sculpture {
    struct Node {
        std::string Name;
        int Parent = -1;
        Matrix4 ToModel;  // moves and turns only
        float RestScale = 1;
        bool IsHidden = false;
    };
    struct Lamp {
        int Node = -1;
        Vector3 Position, Color;
        float Reach = 0;
    };

    std::vector<Piece> Pieces;
    std::vector<Node> Nodes;
    int BoneCount = 0;
    std::vector<Lamp> Lamps;
    // Every line that went into it: it has changed exactly when this has.
    std::string Recipe;

    // -1 when there is none.
    int FindNode(std::string_view name) const;
};

// The coat's swaps hold against those of the model's own "with" line. Throws what is wrong with a line.
Sculpture Sculpt(const Library& library, const Library::Entry& model, const Swaps& coat);

}  // namespace Bake::Models
