/*
 * Turns the lines of a model into pieces, nodes and lamps, all placed in the space of the model. A
 * figure's bones come first, since later lines look them up. Then Expand follows the lines in
 * order and, at a "use", enters the other shape with a context of its own. Order matters: "with"
 * changes what comes after it, and a joining solid goes to the latest piece. The texts that shape
 * the result gather in the recipe on the way.
 */
#include "bake/models/Sculpture.h"

#include "bake/models/SolidReader.h"

namespace Bake::Models {

namespace {

// Takes one step only: with A=B and B=C, A gives B. Adopt and Use therefore resolve the target
// before they store a swap. The result refers to the name or into the map and lives no longer than
// they do.
const std::string& Swapped(const std::string& name, const Swaps& swaps) {
    const auto found = swaps.find(name);
    return found == swaps.end() ? name : found->second;
}

std::string OtherSide(std::string bone) {
    if (bone.ends_with('L') || bone.ends_with('R')) bone.back() = bone.back() == 'L' ? 'R' : 'L';
    return bone;
}

// The flip comes before toModel, so it is about x = 0 of the shape's own space. It also changes
// the sign of the determinant, by which BoneOf picks the side.
Matrix4 Mirrored(const Matrix4& toModel, bool isMirrored) {
    return isMirrored ? toModel * Sized({-1, 1, 1}) : toModel;
}

// Where the copy with this index stands, of a line that repeats a shape.
Matrix4 PlaceOfCopy(const Line& line, int index, int count) {
    // Use calls this only when count is at least 1, so the divisions hold. "around 4" turns each
    // copy 90 degrees further and "around 4 30" 30 degrees; "row 3 2 0 0" moves the copies by 0, 2
    // and 4 along x.
    const float i = float(index);
    if (line.Has("around"))
        return Yawed(line.Number("around", 360.f / float(count), 1) * i) * line.Placement();
    if (line.Has("row")) {
        const Vector3 step{line.Number("row", 0, 1), line.Number("row", 0, 2), line.Number("row", 0, 3)};
        return Moved(step * i) * line.Placement();
    }
    if (!line.Has("scatter")) return line.Placement();
    const int seed = int(line.Number("seed", 0));
    // Each copy has its own share of the circle and strays by .7 of a share times its chance; the
    // seed also turns the whole ring. The last argument of Chance differs from use to use, so that
    // angle, distance, turn and size don't go together.
    const float angle = (i + Chance(index, seed, 1) * .7f) / float(count) * FullTurn + float(seed);
    const float radius =
        Mix(line.Number("scatter", 0, 1), line.Number("scatter", 0, 2), Chance(index, seed, 2));
    return Moved(Vector3{std::sin(angle), 0, std::cos(angle)} * radius) * line.Placement() *
           Yawed(360 * Chance(index, seed, 3)) * Sized(All(.8f + .4f * Chance(index, seed, 4)));
}

// Follows the lines of a model, and those of the shapes that it uses.
class Sculptor {
public:
    Sculptor(const Library& library, const Swaps& coat) : _library(library), _coat(coat) {}

    Sculpture Work(const Library::Entry& model) {
        if (model.Section == "Figures") AddSkeleton(model.Lines.front());
        Context context;
        context.Swaps = _coat;
        Expand(model, context);
        return std::move(_result);
    }

private:
    // What a shape inherits from the line that uses it.
    struct Context {
        Matrix4 ToModel;
        Models::Swaps Swaps;
        std::string Bone = "Root";
        int Part = -1;
        std::string Number;  // of the copy, which the names of its nodes end in
        size_t Anchor = 0;   // the piece that things stick to
        int Depth = 0;
    };
    // The piece that further solids join.
    struct OpenPiece {
        std::string Bone;
        bool HasTwin = false;  // its mirror image, which follows it
    };

    // The figure's first line may give it another build.
    void AddSkeleton(const Line& first) {
        const Matrix4 build = first.Word(0) == "with" ? first.Placement() : Matrix4();
        for (const Library::Entry* bone : _library.Section("Skeleton")) {
            const Line& line = bone->Lines.front();
            _result.Recipe += bone->Name + line.Text;
            // A bone whose name ends in L brings its twin: without another build, one at 3 10 0
            // gets an R at -3 10 0. The parent has to come earlier in the section, or it isn't
            // found.
            for (int side = 0; side <= bone->Name.ends_with('L'); ++side) {
                const int parent = _result.FindNode(side ? OtherSide(line.Bone) : line.Bone);
                const Vector3 pivot = Apply(Mirrored(build, side), line.Vector("at"));
                _result.Nodes.push_back({side ? OtherSide(bone->Name) : bone->Name, parent, Moved(pivot)});
            }
        }
        _result.BoneCount = int(_result.Nodes.size());
    }

    void Expand(const Library::Entry& shape, Context context) {
        const size_t firstPiece = _result.Pieces.size();
        OpenPiece open{context.Bone};
        for (const Line& line : shape.Lines) {
            const std::string& head = line.Word(0);
            // These lines add no pieces, nodes or lamps. As they stay out of the recipe, new clips
            // don't cast the model anew; Mould::Recipe adds the coats itself.
            if (head == "coat" || head == "clips" || head == "stance") continue;
            _result.Recipe += line.Text + '\n';
            // Until the shape has a piece of its own, things stick to the anchor of the shape that
            // uses it.
            if (firstPiece < _result.Pieces.size()) context.Anchor = firstPiece;
            if (head == "with")
                Adopt(line, context);
            else if (head == "use")
                Use(line, context);
            else if (head == "lamp")
                AddLamp(line, context);
            else if (head == "locator")
                AddNode(line.Word(1), line, context, context.ToModel * line.Placement());
            else if (head == "+" || head == "-" || head == "&" || head == "paint")
                Join(line, context, open);
            else if (head != "detail")
                open = StartPiece(line, context);
        }
        // Marks where the shape ends, so that moving its last line out to the user still changes
        // the recipe.
        _result.Recipe += "end\n";
    }

    void Adopt(const Line& line, Context& context) const {
        line.ExpectOnly(" at turn size ", 1);
        context.ToModel = context.ToModel * line.Placement();
        // What the coat or the using line has set stays; "with" only fills in the rest.
        for (const auto& [from, to] : line.Swaps)
            if (!context.Swaps.contains(from)) context.Swaps[from] = Swapped(to, _coat);
    }

    void Use(const Line& line, const Context& context) {
        line.ExpectOnly(" at turn size mirror stick around row scatter seed as hidden shrunk ", 1);
        if (context.Depth > 16) line.Refuse("the shape uses itself");
        const Library::Entry& shape = _library.Shape(Swapped(line.Word(1), context.Swaps), line);
        Context inner = context;
        ++inner.Depth;
        // Resolved in the user's terms: where Cloth stands for Red, "Trim=Cloth" stores Trim=Red.
        for (const auto& [from, to] : line.Swaps) inner.Swaps[from] = Swapped(to, context.Swaps);
        if (!line.Bone.empty()) inner.Bone = line.Bone;

        const int count = int(line.Number("around", line.Number("row", line.Number("scatter", 1))));
        const int sides = line.Has("mirror") ? 2 : 1;
        for (int copy = 0; copy < count * sides; ++copy) {
            Matrix4 place = PlaceOfCopy(line, copy / sides, count);
            // Asked anew for each copy, since Expand adds pieces and may move the array that the
            // pointer leads into. Sticking only shifts the copy; its turn and size stay.
            if (const Piece* anchor = StickTo(line, context))
                place = Moved(Stuck(place.Position(), context.ToModel, *anchor) - place.Position()) * place;
            inner.ToModel = Mirrored(context.ToModel, copy % sides) * place;
            // Takes the place of an inherited number. With "around 3 mirror" the copies count to
            // 6, each followed by its mirror image.
            if (count * sides > 1) inner.Number = std::to_string(copy + 1);
            if (line.Has("as")) {
                // Back to the outer part first, or AddNode would hang this copy's node on that of
                // the copy before.
                inner.Part = context.Part;
                inner.Part = AddNode(line.WordAfter("as"), line, inner, inner.ToModel);
            }
            Expand(shape, inner);
        }
    }

    int AddNode(const std::string& name, const Line& line, const Context& context, const Matrix4& toModel) {
        if (name.empty() || _result.FindNode(name + context.Number) >= 0)
            line.Refuse("the node needs a name of its own");
        // Made from two directions, the rotation leaves out size and mirroring, which the node's
        // matrix must not hold.
        const Quaternion rotation = Quaternion::LookRotation(toModel.TransformVector(Vector3::Forward),
                                                             toModel.TransformVector(Vector3::Up));
        _result.Nodes.push_back({name + context.Number, Carrier(line, context),
                                 Matrix4::Transform(toModel.Position(), rotation), line.Number("shrunk", 1),
                                 line.Has("hidden")});
        return int(_result.Nodes.size()) - 1;
    }

    void AddLamp(const Line& line, const Context& context) {
        const std::string& color = line.Word(1);
        // The numbers follow the colour's word: "lamp Amber 0 5 2 30" stands at 0 5 2 and reaches
        // 30. Without the fourth it reaches 40.
        _result.Lamps.push_back({Carrier(line, context), Apply(context.ToModel, line.Vector(color)),
                                 PigmentOf(color, line, context).High, line.Number(color, 40, 3)});
    }

    OpenPiece StartPiece(const Line& line, const Context& context) {
        const OpenPiece open{line.Bone.empty() ? context.Bone : line.Bone, line.Has("mirror")};
        for (int side = 0; side <= open.HasTwin; ++side) {
            Solid solid = SolidOf(line, context, open.Bone, side);
            solid.Color = PigmentOf(line.Word(0), line, context);
            _result.Pieces.push_back({{solid}, solid.Bounds, line.Number("fine", 1), context.Part});
        }
        return open;
    }

    void Join(const Line& line, const Context& context, const OpenPiece& open) {
        if (_result.Pieces.empty()) line.Refuse("there is no piece yet");
        for (int side = 0; side <= (open.HasTwin || line.Has("mirror")); ++side) {
            Solid solid = SolidOf(line, context, line.Bone.empty() ? open.Bone : line.Bone, side);
            // With a twin, the first side goes to the last piece but one and the mirror image to
            // the last. Without one, "mirror" puts both solids into the same piece.
            Piece& piece = _result.Pieces.end()[open.HasTwin && !side ? -2 : -1];
            if (solid.Role == Solid::Roles::Paint) solid.Color = PigmentOf(line.Word(1), line, context);
            // Only added solids widen the piece. A blend can swell the surface past the solids,
            // hence the margin: a Blend of 2 gives .5.
            if (solid.Role == Solid::Roles::Add) {
                piece.Bounds.Include(solid.Bounds.Min - All(solid.Blend / 4));
                piece.Bounds.Include(solid.Bounds.Max + All(solid.Blend / 4));
            }
            piece.Solids.push_back(std::move(solid));
        }
    }

    Solid SolidOf(const Line& line, const Context& context, const std::string& bone, bool isMirrored) const {
        const Matrix4 toModel = Mirrored(context.ToModel, isMirrored);
        Solid solid = ReadSolid(line, toModel, StickTo(line, context));
        // Without bones the index is 0, as -1 means "no bone" to SkinAt. What belongs to a node
        // moves with the node and looks up no bone.
        if (context.Part < 0) solid.Bone = std::max(BoneOf(bone, toModel, line), 0);
        return solid;
    }

    Pigment PigmentOf(const std::string& name, const Line& asker, const Context& context) {
        const Line& color = _library.Color(Swapped(name, context.Swaps), asker);
        // Puts the colour's own text into the recipe, so that an edit of the colour or a swap for
        // another shows there.
        _result.Recipe += color.Text + '\n';
        return ReadPigment(color);
    }

    const Piece* StickTo(const Line& line, const Context& context) const {
        if (!line.Has("stick")) return nullptr;
        if (context.Anchor >= _result.Pieces.size()) line.Refuse("there is nothing to stick to");
        return &_result.Pieces[context.Anchor];
    }

    // The node that moves what the line adds.
    int Carrier(const Line& line, const Context& context) const {
        if (context.Part >= 0) return context.Part;
        return BoneOf(line.Bone.empty() ? context.Bone : line.Bone, context.ToModel, line);
    }

    // -1 in a model without bones.
    int BoneOf(const std::string& name, const Matrix4& toModel, const Line& asker) const {
        if (_result.BoneCount == 0) return -1;
        // Mirroring twice restores the sign, so "@HandL" means HandR in a mirrored shape and HandL
        // again in a mirrored shape within it.
        const int bone = _result.FindNode(toModel.Determinant() < 0 ? OtherSide(name) : name);
        if (bone < 0 || bone >= _result.BoneCount) asker.Refuse("there is no bone \"" + name + '"');
        return bone;
    }

    const Library& _library;
    const Swaps& _coat;
    Sculpture _result;
};

}  // namespace

int Sculpture::FindNode(std::string_view name) const {
    const auto found = std::ranges::find(Nodes, name, &Node::Name);
    return found == Nodes.end() ? -1 : int(found - Nodes.begin());
}

Sculpture Sculpt(const Library& library, const Library::Entry& model, const Swaps& coat) {
    return Sculptor(library, coat).Work(model);
}

}  // namespace Bake::Models
