/*
 * Shows a model through child objects, one for each node, and draws it from what they say.
 * SetModel loads the data and makes or re-dresses the children. For each camera Prepare then reads
 * their transforms into _toWorld, the nodes' matrices and the bones, and picks the detail and the
 * outline's width. Drawing, signing and lamps rely on these results, so Prepare has to come first,
 * and it needs a model to be there.
 */
#include "stage/render/models/ModelRenderer.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "stage/render/Camera.h"
#include "stage/render/Gl.h"
#include "stage/render/Painter.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/Signature.h"
#include "stage/render/look/Lighting.h"
#include "stage/render/look/ModelBuffers.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/shaders/ShaderProgram.h"
#include "stage/templates/Component.h"
#include "vantle/scene/SceneObject.h"
#include "vantle/scene/World.h"

namespace Vantle {

namespace {

constexpr int FadingQueue = 2900;
// Clips hide a part, such as an eyelid, by shrinking it to less than this.
constexpr float ShrunkAway = .03f;
// Pixels for one unit of the model, times the quality's bias.
constexpr float FarDetailFrom = 45, NearDetailFrom = 110;

// How far outlines and what sways reach beyond a model.
constexpr float Overhang = .12f;

// Without a colon, find gives npos and the whole name is kept.
std::string_view WithoutCoat(std::string_view name) { return name.substr(0, name.find(':')); }

}  // namespace

SAVED_MEMBERS_OF(ModelRenderer, Renderer, _model, Tint, Glow, Aura, Lift, Leans, Moves, ShadowsOnly)

void ModelRenderer::CheckFields(FieldCheck& check) const {
    Renderer::CheckFields(check);
    // Only the shape has to exist. A missing coat is no error, as the model then keeps its own
    // paint.
    if (!_model.empty() && !ModelData::Exists(WithoutCoat(_model)))
        check.Report("there is no model {0}", _model);
}

ModelRenderer& ModelRenderer::Loaded() {
    // SetModel assigns to _model, so it gets a copy of the name rather than a view into the string
    // it changes. It also sets _isLoaded when nothing was found, so a missing model isn't looked
    // for again here.
    if (!_isLoaded) SetModel(std::string(_model));
    return *this;
}

void ModelRenderer::SetModel(std::string_view name) {
    const bool isSameShape = WithoutCoat(name) == WithoutCoat(_model);
    const std::shared_ptr<const ModelData> old =
        std::exchange(_data, name.empty() ? nullptr : ModelData::Load(name));
    _model = name;
    _isLoaded = true;
    if (!_data && !_model.empty()) Log::Error("There is no model {0}.", _model);
    _buffers = _data ? ModelBuffers::Of(_data) : nullptr;
    // On the first load the names are the same as well, but there is no old data and the nodes
    // have yet to be made. The old data is held until here because DressNodes compares against it.
    if (isSameShape && old && _data)
        DressNodes(*old);
    else
        MakeNodes();
}

void ModelRenderer::MakeNodes() {
    for (const NodeState& node : _nodes) {
        if (!node.Object) continue;
        // Former nodes last until the frame's end, and must not be found by name in the meantime.
        if (node.Object->Transform().Parent() == &Transform()) {
            node.Object->SetActive(false);
            node.Object->Transform().SetParent(nullptr);
            World::Destroy(*node.Object.Target());
        }
    }
    _nodes.clear(), _bones.clear();
    if (!_data) return;
    // A parent stands before its children, so Node finds it already made. Each entry of _nodes
    // keeps the index of its node in the data, on which the other methods rely.
    for (const ModelNode& node : _data->Nodes) {
        Vantle::SceneObject& object =
            World::NewObject(node.Name, node.Parent < 0 ? &Transform() : Node(node.Parent));
        object.SetActive(!node.IsHidden);
        object.Transform().SetLocalPosition(node.Rest.Position);
        object.Transform().SetLocalRotation(node.Rest.Rotation);
        object.Transform().SetLocalScale(node.Rest.Scale);
        _nodes.push_back({&object});
    }
}

// Only what the two coats show differently: the rest may have been switched by a view.
void ModelRenderer::DressNodes(const ModelData& old) {
    // Expects both coats to have the same nodes in the same order. Objects destroyed in the
    // meantime are passed over.
    for (size_t i = 0; i < _nodes.size(); ++i)
        if (const bool isHidden = _data->Nodes[i].IsHidden;
            _nodes[i].Object && isHidden != old.Nodes[i].IsHidden)
            _nodes[i].Object->SetActive(!isHidden);
}

Transform* ModelRenderer::Node(int index) const {
    // This also takes the -1 that FindNode gives for an unknown name, and nodes whose object has
    // been destroyed.
    if (index < 0 || size_t(index) >= _nodes.size() || !_nodes[size_t(index)].Object) return nullptr;
    return &_nodes[size_t(index)].Object->Transform();
}

Transform* ModelRenderer::Node(std::string_view name) const {
    return _data ? Node(_data->FindNode(name)) : nullptr;
}

float ModelRenderer::Opacity() const {
    static const PropertyId ColorId("_Color");
    const ShaderProperties::Value* color = SharedMaterial().Find(ColorId);
    // A tint of .5 on a material of .5 gives .25. A material without the colour counts as opaque.
    return Tint.a * (color ? color->Numbers[3] : 1);
}

int ModelRenderer::Queue() const { return Opacity() < 1 ? FadingQueue : Renderer::Queue(); }

// Around the middle of the model at rest, by which what is seen through is sorted.
std::optional<Bounds> ModelRenderer::WorldBounds() const {
    if (!_data) return std::nullopt;
    Bounds bounds = TransformBounds(Transform().LocalToWorld(), _data->Bounds);
    const auto include = [&](const Matrix4& toWorld, const Bounds& part) {
        const Bounds placed = TransformBounds(toWorld, part);
        // The centre stays put, so the box grows to both sides alike: a part 2 to the right of it
        // with an extent of 1 gives an extent of at least 3.
        const Vector3 reach = (placed.Center - bounds.Center).Abs() + placed.Extents;
        bounds.Extents = {std::max(bounds.Extents.x, reach.x), std::max(bounds.Extents.y, reach.y),
                          std::max(bounds.Extents.z, reach.z)};
    };
    // The parts count as they were last prepared: poses and leaning reach beyond the model at rest.
    for (size_t i = 0; i < _bones.size(); ++i)
        if (const std::optional<Bounds>& bent = _data->BoneBounds[i]) include(_toWorld * _bones[i], *bent);
    // The body's own node of -1 yields no transform and is skipped. Without bones, or before
    // Prepare has filled them, the objects are read as they stand now; otherwise the prepared
    // matrices count, which include the lean.
    for (size_t i = 0; i < _data->Parts.size(); ++i)
        if (const int at = _data->Parts[i].Node; const Vantle::Transform* node = Node(at))
            include(_bones.empty() ? node->LocalToWorld() : NodeToWorld(at), _data->Parts[i].Bounds);
    bounds.Extents += Vector3::One * Overhang;
    return bounds;
}

void ModelRenderer::Prepare(const Camera& camera, bool isOutdoors) {
    _toWorld = Transform().LocalToWorld();
    if (Leans && isOutdoors && _data->Kind == ModelKind::Figure)
        _toWorld = Leaning(_toWorld, camera.Transform().Rotation());
    // Goes from front to back, so that the parent's matrix and visibility are already those of
    // this camera.
    for (size_t i = 0; i < _nodes.size(); ++i) {
        NodeState& node = _nodes[i];
        const int parent = _data->Nodes[i].Parent;
        node.IsShown = node.Object && node.Object->ActiveSelf() && IsShown(parent);
        if (!node.Object) continue;
        const Vantle::Transform& place = node.Object->Transform();
        // Built from local values along the model's own parents, which keeps the matrix in the
        // model's space and leaves the lean to _toWorld.
        node.ToModel = Matrix4::Transform(place.LocalPosition(), place.LocalRotation(), place.LocalScale());
        // Compares the length over the three axes: .01 on each gives about .017 and hides the
        // node, and with it those below.
        if (place.LocalScale().Length() < ShrunkAway) node.IsShown = false;
        if (parent >= 0) node.ToModel = _nodes[size_t(parent)].ToModel * node.ToModel;
    }
    const std::vector<Matrix4>& fromRest = _buffers->FromRest();
    _bones.resize(fromRest.size());
    // WorldBounds uses the same index for BoneBounds.
    for (size_t i = 0; i < _bones.size(); ++i) _bones[i] = _nodes[i].ToModel * fromRest[i];
    ChooseDetail(camera);
}

void ModelRenderer::ChooseDetail(const Camera& camera) {
    const float height = camera.PixelRect().height, scale = _toWorld.Scale().y;
    // No nearer than the near plane, so that the size of the view below doesn't shrink to nothing.
    const float distance =
        std::max(Distance(camera.Transform().Position(), _toWorld.Position()), camera.Near);
    // If 12 units fill a height of 1080 pixels, one unit takes 90. At a scale and bias of 1 that
    // is the far level for scenery, while a prop or figure counts as 135 and gets the near one.
    const float pixelsPerUnit = height / (2 * camera.HalfSizeAt(distance).y);

    const QualityLevel& quality = QualitySettings::Current();
    const float size =
        pixelsPerUnit * scale * quality.LodBias * (_data->Kind == ModelKind::Scenery ? 1 : 1.5f);
    const int level = size >= NearDetailFrom ? 0 : size >= FarDetailFrom ? 1 : 2;
    // The quality's level is the finest allowed: 1 rules out the near meshes.
    _detail = ModelDetail(std::min(std::max(level, quality.MaximumLODLevel), ModelDetailCount - 1));
    // In units of the world. At a height of 1080 the line is 1.875 pixels wide; the second limit
    // keeps it from swallowing a small or distant model.
    _outlineWidth = std::min(1.25f * std::max(height / 720, .8f) / pixelsPerUnit, .022f * scale);
}

void ModelRenderer::SignShape(Signature& signature) const {
    signature.Add(_data.get(), _toWorld);
    for (const NodeState& node : _nodes) signature.Add(node.ToModel, node.IsShown);
}

void ModelRenderer::SignPaint(Signature& signature) const {
    // Whatever changes the shape has to change the paint's signature as well.
    SignShape(signature);
    const Vantle::Material& material = SharedMaterial();
    signature.Add(_detail, Tint, Glow, Lift, &material, material.Version(), material.Keywords().size());
}

void ModelRenderer::AddLamps(std::vector<Lamp>& lamps) const {
    for (const ModelLamp& lamp : _data->Lamps)
        if (IsShown(lamp.Node))
            lamps.push_back({NodeToWorld(lamp.Node).TransformPoint(lamp.Position),
                             {lamp.Color.r, lamp.Color.g, lamp.Color.b},
                             lamp.Reach,
                             IsLandscape() ? 1 : Opacity(),
                             IsSeen() ? Opacity() : 0});
}

void ModelRenderer::DrawParts(Painter& painter, const Vantle::Material& material, ModelDetail detail,
                              std::optional<BlendMode> blend) const {
    ShaderFeatures kind = _data->Kind == ModelKind::Scenery ? ShaderFeatures::None : ShaderFeatures::Piece;
    if (kind == ShaderFeatures::Piece && detail != ModelDetail::Near) kind |= ShaderFeatures::Small;
    for (size_t i = 0; i < _data->Parts.size(); ++i) {
        const ModelPart& part = _data->Parts[i];
        if (!IsShown(part.Node)) continue;
        // Only the body is bent by bones; the other parts move with their node alone.
        const bool isPosed = i == 0 && !_bones.empty();
        const ShaderProgram* program =
            painter.Use(material, NodeToWorld(part.Node), isPosed ? kind | ShaderFeatures::Posed : kind);
        if (!program) return;
        if (isPosed) program->SetBones(_bones);
        // Replaces the material's blending but keeps its culling and depth.
        if (blend) Gl::Apply({*blend, material.State.Cull, material.State.Depth});
        _buffers->Draw(i, detail);
    }
}

void ModelRenderer::DrawShape(Painter& painter, const Vantle::Material& material) const {
    // Goes by the shadow quality and not by _detail, so the shape doesn't change with the camera's
    // distance.
    const bool isFine = QualitySettings::Current().Shadows == ShadowQuality::All;
    DrawParts(painter, material, isFine ? ModelDetail::Far : ModelDetail::Coarse);
}

void ModelRenderer::Draw(Painter& painter) {
    static const PropertyId ColorId("_Color"), TintId("Tint"), GlowId("Glow"), AuraId("Aura"), LiftId("Lift"),
        OutlineId("Outline");
    static const MaterialPtr outline = Material::Load("look/Outline");
    const Vantle::Material& material = SharedMaterial();
    const Color own = material.GetColor(ColorId);
    ShaderProperties& values = Gl::Values();
    // Opacity already holds the alpha of the material's colour, which must not be multiplied in
    // twice.
    values.SetColor(TintId, {Tint.r * own.r, Tint.g * own.g, Tint.b * own.b, Opacity()});
    values.SetColor(GlowId, Glow);
    values.SetColor(AuraId, Aura);
    values.SetFloat(LiftId, Lift);
    values.SetFloat(OutlineId, _outlineWidth);

    std::optional<BlendMode> blend;
    if (Opacity() < 1) {
        // The depth is drawn first, so that only the nearest surface is blended.
        Gl::SetColorWriting(false);
        DrawParts(painter, material, _detail);
        Gl::SetColorWriting(true);
        blend = BlendMode::Alpha;
    }
    DrawParts(painter, material, _detail, blend);
    // An outline takes the same blending, so that it fades with the model. Scenery and props have
    // one only while they have an aura.
    if (_data->Kind == ModelKind::Figure || Aura.a > 0) DrawParts(painter, *outline, _detail, blend);
}

}  // namespace Vantle
