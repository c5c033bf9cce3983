#pragma once

#include <utility>

#include "stage/Forward.h"
#include "stage/render/Renderer.h"
#include "stage/render/models/ModelData.h"

namespace Vantle {

class ModelBuffers;
class Signature;
struct Lamp;

// Shows a baked model. Its bones, locators and parts become child objects, found by name: moving one moves it
// in the model, and deactivating one hides its part.
class ModelRenderer : public Renderer {
public:
    ModelRenderer() = default;
    explicit ModelRenderer(std::string model) : _model(std::move(model)) {}

    // Multiplies its paint. Below full opacity it is seen through, as one piece; at 0 it is gone.
    Color Tint = Color::White;
    Color Glow = Color::Clear;  // light of its own, as strong as it is opaque
    Color Aura = Color::Clear;  // a figure's outline, in place of the dark one
    float Lift = 0;             // through how much of what is in front it is seen, for markers
    bool Leans = true;          // a figure outdoors: away from a camera high above, to show its face
    bool Moves = false;         // scenery that does, so that the rest needn't be drawn again with it
    bool ShadowsOnly = false;

    // "Plains1", or in a coat: "Plains1:Winter". A change of coat keeps the child objects.
    void SetModel(std::string_view name);
    const std::string& ModelName() const { return _model; }
    // Null without a model.
    const ModelData* Model() const { return _data.get(); }
    // The child object of a node, or null.
    Vantle::Transform* Node(int index) const;
    Vantle::Transform* Node(std::string_view name) const;
    // Model and Node for a renderer that may not have woken yet, as from the OnWake of an object above it.
    const ModelData* Model() { return std::as_const(Loaded()).Model(); }
    Vantle::Transform* Node(std::string_view name) { return std::as_const(Loaded()).Node(name); }
    Vantle::Transform* Node(int index) { return std::as_const(Loaded()).Node(index); }

    void SetAlpha(float alpha) { Tint.a = alpha; }

    void CheckFields(FieldCheck& check) const;
    int Queue() const override;
    std::optional<Bounds> WorldBounds() const override;
    void Draw(Painter& painter) override;

    // For the drawing code. Prepare reads the transforms for one camera; the others use what it found.
    void Prepare(const Camera& camera, bool isOutdoors);
    float Opacity() const;
    bool IsSeen() const { return !ShadowsOnly && Opacity() > 0; }
    bool IsLandscape() const { return _data->Kind == ModelKind::Scenery && !Moves; }
    void SignShape(Signature& signature) const;
    void SignPaint(Signature& signature) const;
    void AddLamps(std::vector<Lamp>& lamps) const;
    // Draws the model's coarse triangles in another material.
    void DrawShape(Painter& painter, const Vantle::Material& material) const;

protected:
    void OnWake() override { Loaded(); }
    std::string_view DefaultMaterial() const override { return "look/Surface"; }

private:
    struct NodeState {
        WeakReference<Vantle::SceneObject> Object;
        Matrix4 ToModel{};
        bool IsShown = true;
    };

    ModelRenderer& Loaded();
    void MakeNodes();
    void DressNodes(const ModelData& old);
    void ChooseDetail(const Camera& camera);
    Matrix4 NodeToWorld(int node) const {
        return node < 0 ? _toWorld : _toWorld * _nodes[size_t(node)].ToModel;
    }
    bool IsShown(int node) const { return node < 0 || _nodes[size_t(node)].IsShown; }
    void DrawParts(Painter& painter, const Vantle::Material& material, ModelDetail detail,
                   std::optional<BlendMode> blend = std::nullopt) const;

    std::string _model;
    bool _isLoaded = false;
    std::shared_ptr<const ModelData> _data;
    std::shared_ptr<const ModelBuffers> _buffers;
    std::vector<NodeState> _nodes;
    std::vector<Matrix4> _bones;
    Matrix4 _toWorld;
    ModelDetail _detail = ModelDetail::Far;
    float _outlineWidth = 0;

    SAVED_RECORD(ModelRenderer)
};

}  // namespace Vantle
