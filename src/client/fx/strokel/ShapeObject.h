#pragma once

#include <initializer_list>
#include <limits>
#include <memory>
#include <optional>
#include <string>

#include "client/fx/strokel/Shape.h"
#include "stage/Forward.h"
#include "vantle/core/Trackable.h"

namespace Vantle {
class ImmediateGui;
class MeshRenderer;
class SceneObject;
}

namespace Strokel {

class MeshWriter;
class Preview;

// Game objects stand in the scene; Editor objects are drawn into a picture on the immediate interface.
// No object is ever made for a Canvas.
enum class Mode { Game, Editor, Canvas };

// The library's lines go straight to the engine's log.
struct Log {
    static void Error(std::string_view text);
    static void Warning(std::string_view text);
};

// Numbered shapes that are built into one mesh when they are drawn after a change: what Line, Lines and
// Points share. A call that breaks a rule changes nothing, logs the rule, and answers with nothing.
class ShapeObject {
public:
    static constexpr float Never = std::numeric_limits<float>::infinity();

    virtual ~ShapeObject();

    // Renames the object and forgets all shapes; the materials stay.
    void Recreate(std::string name);

    int Get_Shapes() const { return int(_real.size()); }
    int Get_Positions(int shape) const;
    int Get_Segments(int shape) const;
    // As given, and as last built: with their offsets.
    std::span<const Vector3> Get_Real(int shape) const;
    std::span<const Vector3> Get_Visual(int shape) const;
    const std::vector<std::vector<Vector3>>& Get_Real() const { return _real; }
    const std::vector<std::vector<Vector3>>& Get_Visual() const { return _visual; }
    const std::string& Get_Name() const { return _name; }
    Vantle::SceneObject* Get_SceneObject_Game_Canvas() const;
    Vantle::MeshRenderer* Get_MeshFilter_Game() const;
    Vantle::Mesh& Get_Mesh_Game_Editor() const { return *_main.Mesh; }
    Vantle::Light* Get_Light_Editor(int number) const;

    void Change_Calculations(bool normals, bool tangents);
    void Change_AmbientLight_Editor(const Color& color);
    void Apply_Material(std::shared_ptr<Vantle::Material> material);

    void Positions_Clear();
    void Positions_Clear(int shape);
    // A value for the whole shape drops those of its single positions.
    void Change_Offset(int shape, Point offset);
    void Change_Offset_Positions(int shape, int position, Point offset);
    void Change_Color(int shape, const Color& color);
    void Change_Color_Positions(int shape, int position, const Color& color);
    void Change_Width(int shape, float width);
    void Change_Width_Positions(int shape, int position, float width);

    // With a position, the quads turn towards it.
    void Draw_Game(std::optional<Point> position = std::nullopt);
    // A picture of the shapes, with one unit for each point of the interface. It is made anew after a change,
    // or once it is as old as Time.
    struct EditorView {
        std::optional<Point> Position = std::nullopt;
        float Time = Never;
        Vector2 Scale = Vector2::One, Offset = Vector2::Zero;
    };
    void Draw_Editor(Vantle::ImmediateGui& gui, const EditorView& view);

protected:
    struct Rule {
        bool Holds;
        std::string_view Condition;
    };
    using Rules = std::initializer_list<Rule>;
    using Generator = std::vector<Vector3> (*)(std::span<const Vector3>, int, bool);

    // A mesh, and in Game mode what shows it.
    struct Piece {
        std::shared_ptr<Vantle::Mesh> Mesh;
        std::shared_ptr<Vantle::Material> Material;
        Vantle::WeakReference<Vantle::MeshRenderer> Renderer;
    };

    ShapeObject(std::string_view className, std::string name, Mode mode, bool hasCaps);

    static Rule IsShape(int shape) { return {shape >= 0, "shape >= 0"}; }
    static Rule IsSegment(int segment) { return {segment >= 0, "segment >= 0"}; }
    static Rule IsStep(float step) { return {step >= 0, "step >= 0f"}; }
    static Rule IsFinite(float step) { return {step < Never, "step < float.PositiveInfinity"}; }
    static Rule IsLength(float length) { return {length > 0, "length > 0f"}; }
    static Rule IsWidth(float width) { return {width > 0, "width > 0f"}; }
    static Rule IsHeight(float height) { return {height > 0, "height > 0f"}; }

    // Reports the first rule that is broken.
    bool Check(std::string_view operation, Rules rules) const;
    std::string LogLine(std::string_view operation, std::string_view text) const;
    // The shape's style to change, which makes the mesh stale.
    Style& Restyle(int shape);
    void Store(int shape, std::vector<Vector3> positions);
    // A curve whose spans have so many legs each. "countsPoints" says that it has "segments" positions.
    void StoreCurve(std::string_view operation, Generator generate, int legs, bool countsPoints, int shape,
                    const Path& positions, int segments, bool uniformly);

    Vantle::SceneObject* ObjectOf(const Piece& piece, std::string_view operation) const;
    Vantle::MeshRenderer* RendererOf(const Piece& piece, std::string_view operation) const;
    static void Apply(Piece& piece, std::shared_ptr<Vantle::Material> material);
    void DestroyObjects();

    virtual int SegmentsOf(int positions) const = 0;
    virtual void Write(MeshWriter& writer, std::string_view operation) const = 0;

    std::vector<std::vector<Vector3>> _visual;
    std::vector<Style> _styles;  // while it is written, at least one for each shape
    Piece _main, _caps;

private:
    bool HasShape(std::string_view operation, int shape, size_t count) const;
    // False when nothing was stale.
    bool Draw_Structure(std::string_view operation, std::optional<Vector3> position);
    void Initialize_Mesh(Vantle::Mesh& mesh) const;

    std::string _header, _name;
    Mode _mode;
    std::vector<std::vector<Vector3>> _real;
    std::optional<Vector3> _position;  // towards which it was last built
    bool _normals = false, _tangents = false;
    bool _structureRight = false;
    std::unique_ptr<Preview> _preview;
};

// Gives each kind of shape object its ways to begin and to end.
template <class Self, class Base>
class Creatable : public Base {
public:
    static void Create_Game(std::unique_ptr<Self>& made, std::string name) {
        made.reset(new Self(std::move(name), Mode::Game));
    }
    static void Create_Editor(std::unique_ptr<Self>& made, std::string name) {
        made.reset(new Self(std::move(name), Mode::Editor));
    }
    // Without this call, the scene objects of the shapes stay as they are.
    static void Destroy(std::unique_ptr<Self>& made) {
        if (made) made->DestroyObjects();
        made.reset();
    }

protected:
    using Base::Base;
};

// A shape with a second mesh for the caps at its ends.
class CappedShapeObject : public ShapeObject {
public:
    std::string Get_Name_Caps() const { return Get_Name() + " Caps"; }
    Vantle::SceneObject* Get_SceneObject_Caps_Game_Canvas() const {
        return ObjectOf(_caps, "Get_SceneObject_Caps_Game_Canvas");
    }
    Vantle::MeshRenderer* Get_MeshFilter_Caps_Game() const {
        return RendererOf(_caps, "Get_MeshFilter_Caps_Game");
    }
    Vantle::Mesh& Get_Mesh_Caps_Game_Editor() const { return *_caps.Mesh; }

    // Without a material the caps aren't drawn.
    void Apply_Material_Caps(std::shared_ptr<Vantle::Material> material) {
        Apply(_caps, std::move(material));
    }
    void Change_Caps(int shape, Cap startCap, Cap endCap) {
        if (Check("Change_Caps", {IsShape(shape)})) Restyle(shape).Ends.Set({startCap, endCap});
    }

protected:
    CappedShapeObject(std::string_view className, std::string name, Mode mode)
        : ShapeObject(className, std::move(name), mode, true) {}
};

}  // namespace Strokel
