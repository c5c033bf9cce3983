#pragma once

#include "bake/models/Sculpture.h"
#include "stage/render/models/ModelData.h"

namespace Bake::Models {

// A model of the library in all its coats, ready to be cast. Making the mould is quick and finds every
// mistake; casting takes its time.
class Mould {
public:
    Mould(const Library& library, const Library::Entry& model);

    // The entries that become models, the slowest first.
    static std::vector<const Library::Entry*> ModelsOf(const Library& library);

    // All that Cast depends on.
    std::string Recipe() const;
    // Without its clips, which can change without casting anew.
    Vantle::ModelData Cast() const;
    const std::vector<Vantle::ModelClip>& Clips() const { return _clips; }

private:
    struct Coat {
        std::string Name;
        Sculpture Painted;
        std::vector<int> ShownNodes;
    };

    void AddCoat(const Library& library, const Library::Entry& model, const std::string& name,
                 const Line& line);
    void CastNodes(Vantle::ModelData& model) const;
    void CastPart(Vantle::ModelData& model, int node) const;
    Matrix4 ToNode(int node) const;

    const Line& _heading;
    Vantle::ModelKind _kind;
    float _detail = 1;
    Sculpture _bare;
    std::vector<Coat> _coats;
    std::vector<Vantle::ModelClip> _clips;
};

}  // namespace Bake::Models
