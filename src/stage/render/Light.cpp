#include "stage/render/Light.h"

#include "stage/templates/Component.h"

namespace Vantle {

namespace {

// Never destroyed: the world may end after it would.
std::vector<Light*>& EnabledLights() {
    static auto* lights = new std::vector<Light*>();
    return *lights;
}

}  // namespace

SAVED_MEMBERS(Light, Type, Color, Intensity, Range, Shadows, CullingMask)

Light::~Light() { Light::OnDisable(); }

const std::vector<Light*>& Light::All() { return EnabledLights(); }

void Light::OnEnable() { EnabledLights().push_back(this); }

void Light::OnDisable() { std::erase(EnabledLights(), this); }

}  // namespace Vantle
