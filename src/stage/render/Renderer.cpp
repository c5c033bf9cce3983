#include "stage/render/Renderer.h"

#include "stage/templates/Component.h"

namespace Vantle {

namespace {

// Never destroyed: the world may end after it would.
std::vector<Renderer*>& EnabledRenderers() {
    static auto* renderers = new std::vector<Renderer*>();
    return *renderers;
}

}  // namespace

SAVED_MEMBERS(Renderer, MaterialName, SortingOrder)

Renderer::~Renderer() { Renderer::OnDisable(); }

const std::vector<Renderer*>& Renderer::All() { return EnabledRenderers(); }

const Material& Renderer::SharedMaterial() const {
    if (!_material) _material = Material::Load(MaterialName.empty() ? DefaultMaterial() : MaterialName);
    return *_material;
}

void Renderer::SetSharedMaterial(MaterialPtr material) {
    _material = std::move(material);
    _ownsMaterial = false;
}

const MaterialPtr& Renderer::OwnMaterial() {
    if (!std::exchange(_ownsMaterial, true)) _material = SharedMaterial().Copy();
    return _material;
}

void Renderer::CheckFields(FieldCheck& check) const {
    if (!MaterialName.empty() && !Material::Exists(MaterialName))
        check.Report("there is no material {0}", MaterialName);
}

void Renderer::OnEnable() {
    if (!std::exchange(_isListed, true)) EnabledRenderers().push_back(this);
}

void Renderer::OnDisable() {
    if (std::exchange(_isListed, false)) std::erase(EnabledRenderers(), this);
}

Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds) {
    const auto reach = [&](int row) {
        return Vector3{matrix(row, 0), matrix(row, 1), matrix(row, 2)}.Abs().Dot(bounds.Extents);
    };
    return {matrix.TransformPoint(bounds.Center), {reach(0), reach(1), reach(2)}};
}

}  // namespace Vantle
