/*
 * Keeps numbered lists of positions with their styles and builds them into a main and a caps mesh
 * when a draw finds them stale. Storing positions or changing a style marks the structure as
 * stale. Draw_Game and Draw_Editor go through Draw_Structure, which applies the offsets, lets the
 * derived class write the quads and adds normals and tangents if asked. In Game mode renderers in
 * the scene show the meshes; in Editor mode a Preview makes a picture of them.
 */
#include "client/fx/strokel/ShapeObject.h"

#include "client/fx/strokel/MeshWriter.h"
#include "client/fx/strokel/Preview.h"
#include "stage/render/MeshRenderer.h"
#include "vantle/core/EngineLog.h"
#include "vantle/scene/World.h"

namespace Strokel {

void Log::Error(std::string_view text) { Vantle::EngineLog::Write(Vantle::LogType::Error, text); }
void Log::Warning(std::string_view text) { Vantle::EngineLog::Write(Vantle::LogType::Warning, text); }

ShapeObject::ShapeObject(std::string_view className, std::string name, Mode mode, bool hasCaps)
    : _header(std::string(mode == Mode::Game ? "Strokel Game " : "Strokel Editor ").append(className) +
              " \""),
      _name(std::move(name)),
      _mode(mode) {
    _main.Mesh = std::make_shared<Vantle::Mesh>();
    _caps.Mesh = std::make_shared<Vantle::Mesh>();
    if (mode == Mode::Editor) {
        _preview = std::make_unique<Preview>();
        return;
    }
    const auto show = [](Piece& piece, std::string objectName, Vantle::Transform* parent) {
        piece.Renderer =
            &Vantle::World::NewObject(std::move(objectName), parent).AddComponent<Vantle::MeshRenderer>();
        piece.Renderer->Mesh = piece.Mesh;
        Apply(piece, nullptr);
    };
    show(_main, _name, nullptr);
    if (hasCaps) show(_caps, _name + " Caps", &_main.Renderer->Transform());
}

// Defined here because the header only declares Preview, and a unique_ptr needs the whole type to
// delete it. The renderers' scene objects stay until DestroyObjects is called.
ShapeObject::~ShapeObject() = default;

void ShapeObject::DestroyObjects() {
    if (_main.Renderer) Vantle::World::Destroy(_main.Renderer->SceneObject());
}

void ShapeObject::Recreate(std::string name) {
    _name = std::move(name);
    if (_main.Renderer) _main.Renderer->SceneObject().SetName(_name);
    if (_caps.Renderer) _caps.Renderer->SceneObject().SetName(_name + " Caps");
    _main.Mesh->Clear();
    _caps.Mesh->Clear();
    _real.clear();
    _visual.clear();
    _styles.clear();
    _position.reset();
    _normals = _tangents = _structureRight = false;
}

std::string ShapeObject::LogLine(std::string_view operation, std::string_view text) const {
    // The header ends with the opening quote of the name, which gives lines such as: Strokel Game
    // Points "Dots" Change_Width: must be "width > 0f"
    return (_header + _name + "\" ").append(operation).append(": ").append(text);
}

// The caller works out all conditions before this runs, so a rule can't shield a later one from a
// division by zero. That takes a separate Check before it, as in StoreCurve.
bool ShapeObject::Check(std::string_view operation, Rules rules) const {
    for (const Rule& rule : rules) {
        if (rule.Holds) continue;
        Log::Error(LogLine(operation, "must be \"" + std::string(rule.Condition) + "\""));
        return false;
    }
    return true;
}

bool ShapeObject::HasShape(std::string_view operation, int shape, size_t count) const {
    return Check(operation, {IsShape(shape), {size_t(shape) < count, "shape < positions.Length"}});
}

int ShapeObject::Get_Positions(int shape) const {
    return HasShape("Get_Positions", shape, _real.size()) ? int(_real[shape].size()) : 0;
}

int ShapeObject::Get_Segments(int shape) const {
    return HasShape("Get_Segments", shape, _real.size()) ? SegmentsOf(int(_real[shape].size())) : 0;
}

std::span<const Vector3> ShapeObject::Get_Real(int shape) const {
    // The span looks into the stored positions and must not be kept past a call that stores or
    // clears this shape.
    return HasShape("Get_Real", shape, _real.size()) ? _real[shape] : std::span<const Vector3>();
}

std::span<const Vector3> ShapeObject::Get_Visual(int shape) const {
    return HasShape("Get_Visual", shape, _visual.size()) ? _visual[shape] : std::span<const Vector3>();
}

Vantle::SceneObject* ShapeObject::ObjectOf(const Piece& piece, std::string_view operation) const {
    if (!Check(operation, {{_mode != Mode::Editor, "!Editor"}}) || !piece.Renderer) return nullptr;
    return &piece.Renderer->SceneObject();
}

Vantle::MeshRenderer* ShapeObject::RendererOf(const Piece& piece, std::string_view operation) const {
    return Check(operation, {{_mode == Mode::Game, "Game"}}) ? piece.Renderer.Target() : nullptr;
}

Vantle::SceneObject* ShapeObject::Get_SceneObject_Game_Canvas() const {
    return ObjectOf(_main, "Get_SceneObject_Game_Canvas");
}

Vantle::MeshRenderer* ShapeObject::Get_MeshFilter_Game() const {
    return RendererOf(_main, "Get_MeshFilter_Game");
}

Vantle::Light* ShapeObject::Get_Light_Editor(int number) const {
    const bool exists =
        Check("Get_Light_Editor",
              {{_mode == Mode::Editor, "Editor"}, {number >= 0, "number >= 0"}, {number < 2, "number < 2"}});
    return exists ? _preview->Light(number) : nullptr;
}

void ShapeObject::Change_Calculations(bool normals, bool tangents) {
    // Tangents are computed from the normals. The odd quotes inside the condition pair up with
    // those that Check puts around it.
    if (!Check("Change_Calculations", {{normals || !tangents, "normals == true\", when \"tangents == true"}}))
        return;
    _normals = normals;
    _tangents = tangents;
    if (!normals) _main.Mesh->Normals.clear();
    if (!tangents) _main.Mesh->Tangents.clear();
    _main.Mesh->Changed();
}

void ShapeObject::Change_AmbientLight_Editor(const Color& color) {
    if (Check("Change_AmbientLight_Editor", {{_mode == Mode::Editor, "Editor"}}))
        _preview->SetAmbientLight(color);
}

void ShapeObject::Apply_Material(std::shared_ptr<Vantle::Material> material) {
    if (Check("Apply_Material", {{material != nullptr, "material != null"}}))
        Apply(_main, std::move(material));
}

void ShapeObject::Apply(Piece& piece, std::shared_ptr<Vantle::Material> material) {
    // Kept even without a renderer, as Draw_Editor takes the materials from the pieces.
    piece.Material = std::move(material);
    if (!piece.Renderer) return;
    piece.Renderer->SetEnabled(piece.Material != nullptr);
    if (piece.Material) piece.Renderer->SetSharedMaterial(piece.Material);
}

void ShapeObject::Store(int shape, std::vector<Vector3> positions) {
    // Storing shape 3 in an empty object makes four shapes, the first three without positions. The
    // number must not be negative, which the callers check.
    if (size_t(shape) >= _real.size()) _real.resize(size_t(shape) + 1);
    _real[shape] = std::move(positions);
    _structureRight = false;
}

void ShapeObject::StoreCurve(std::string_view operation, Generator generate, int legs, bool countsPoints,
                             int shape, const Path& positions, int segments, bool uniformly) {
    // Spans share their ends: with 3 legs, 7 positions make 2 spans. Even with 1 leg at least 3
    // positions are needed.
    const int length = int(positions.size()), least = std::max(legs + 1, 3), spans = (length - 1) / legs;
    // Comes first and alone: a single position would make spans 0, and the rules below divide by
    // it.
    if (!Check(operation,
               {IsShape(shape), {length >= least, "positions.Length >= " + std::to_string(least)}}))
        return;

    const std::string legsText = std::to_string(legs);
    const std::string spansText = legs == 1 ? "positions.Length - 1" : "(positions.Length - 1) / " + legsText;
    const std::string leastText = !countsPoints ? spansText
                                  : legs == 1   ? "positions.Length"
                                                : spansText + " + 1";
    const std::string piecesText = countsPoints ? "(segments - 1)" : "segments";
    // 9 points on a curve are 8 pieces. The max keeps the subtraction from overflowing for the
    // lowest int.
    const int pieces = countsPoints ? std::max(segments, 0) - 1 : segments;
    // A uniform curve gives each span the same number of pieces: 2 spans can take 8 but not 9.
    if (Check(operation, {{(length - 1) % legs == 0, "(positions.Length - 1) % " + legsText + " == 0"},
                          {pieces >= spans, "segments >= " + leastText},
                          {!uniformly || pieces % spans == 0, piecesText + " % (" + spansText + ") == 0"}}))
        Store(shape, generate(positions, pieces, uniformly));
}

void ShapeObject::Positions_Clear() {
    if (!_real.empty()) _structureRight = false;
    _real.clear();
}

void ShapeObject::Positions_Clear(int shape) {
    // The shape stays in the list without positions, so the numbers of later shapes don't shift.
    if (HasShape("Positions_Clear", shape, _real.size()) && !_real[shape].empty()) Store(shape, {});
}

Style& ShapeObject::Restyle(int shape) {
    // A shape can be styled before it has positions. The returned reference holds only until the
    // list grows again.
    if (size_t(shape) >= _styles.size()) _styles.resize(size_t(shape) + 1);
    _structureRight = false;
    return _styles[shape];
}

void ShapeObject::Change_Offset(int shape, Point offset) {
    if (Check("Change_Offset", {IsShape(shape)})) Restyle(shape).Offsets.Set(offset);
}

void ShapeObject::Change_Offset_Positions(int shape, int position, Point offset) {
    if (Check("Change_Offset_Positions", {IsShape(shape), {position >= 0, "position >= 0"}}))
        Restyle(shape).Offsets.Set(position, offset);
}

void ShapeObject::Change_Color(int shape, const Color& color) {
    if (Check("Change_Color", {IsShape(shape)})) Restyle(shape).Colors.Set(color);
}

void ShapeObject::Change_Color_Positions(int shape, int position, const Color& color) {
    if (Check("Change_Color_Positions", {IsShape(shape), {position >= 0, "position >= 0"}}))
        Restyle(shape).Colors.Set(position, color);
}

void ShapeObject::Change_Width(int shape, float width) {
    // The comparison also refuses NaN. Widths have to be above zero because MeshWriter divides by
    // the wider end of a segment.
    if (Check("Change_Width", {IsWidth(width), IsShape(shape)})) Restyle(shape).Widths.Set(width);
}

void ShapeObject::Change_Width_Positions(int shape, int position, float width) {
    if (Check("Change_Width_Positions", {IsWidth(width), IsShape(shape), {position >= 0, "position >= 0"}}))
        Restyle(shape).Widths.Set(position, width);
}

void ShapeObject::Draw_Game(std::optional<Point> position) {
    if (Check("Draw_Game", {{_mode == Mode::Game, "Game"}})) Draw_Structure("Draw_Game", position);
}

void ShapeObject::Draw_Editor(Vantle::ImmediateGui& gui, const EditorView& view) {
    if (!Check("Draw_Editor", {{_mode == Mode::Editor, "Editor"},
                               {view.Time >= 0, "time >= 0f"},
                               {view.Scale.x > 0, "scale.x > 0f"},
                               {view.Scale.y > 0, "scale.y > 0f"}}))
        return;
    // Draw_Structure stands first so that it always runs and the meshes are up to date before they
    // are rendered. A Time of 0 renders in each call, Never only after a rebuild.
    if (Draw_Structure("Draw_Editor", view.Position) || _preview->Age() >= view.Time)
        _preview->Draw_Render({{_main.Mesh, _main.Material}, {_caps.Mesh, _caps.Material}});
    _preview->Draw_GUI(gui, view.Scale, view.Offset);
}

bool ShapeObject::Draw_Structure(std::string_view operation, std::optional<Vector3> position) {
    // Compared with the position of the last build, not of the last call, so that a slow drift
    // adds up until it counts.
    const bool hasMoved = position && !(_position && Approx(*position, *_position, 1e-5f));
    // The exchange stands first because otherwise a moved viewer would skip it, leave the flag
    // unset and cause another build.
    if (std::exchange(_structureRight, true) && !hasMoved) return false;
    _position = position;

    // The loop below and Write index the styles by shape, and a shape may have been stored without
    // ever being styled.
    if (_styles.size() < _real.size()) _styles.resize(_real.size());
    // Starting from a copy keeps offsets from adding up over several builds and leaves the given
    // positions untouched.
    _visual = _real;
    for (size_t shape = 0; shape < _visual.size(); ++shape) {
        for (size_t index = 0; Vector3 & point : _visual[shape]) {
            point += _styles[shape].Offsets[index++];
            // Preview::Draw_GUI turns this back when it places the picture. The offset is added
            // first: y 20 with an offset of 5 becomes -25.
            if (_mode == Mode::Editor) point.y = -point.y;
        }
    }
    MeshWriter writer(*_main.Mesh, *_caps.Mesh, position);
    Write(writer, operation);
    Initialize_Mesh(*_main.Mesh);
    Initialize_Mesh(*_caps.Mesh);
    return true;
}

void ShapeObject::Initialize_Mesh(Vantle::Mesh& mesh) const {
    // Normals come before the tangents that are computed from them, and Changed comes last, once
    // the arrays are filled.
    if (_normals) mesh.Normals = Math_Normals(mesh.Positions, mesh.Indices);
    if (_tangents) mesh.Tangents = Math_Tangents(mesh.Positions, mesh.Indices, mesh.Uvs, mesh.Normals);
    mesh.Changed();
}

}  // namespace Strokel
