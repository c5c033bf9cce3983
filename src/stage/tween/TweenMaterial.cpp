/*
 * Ties a named float or colour of a material to a tween. InMaterial makes a binder that, given the
 * target, finds the material, reads its present value and hands back a setter.
 */
#include "stage/render/Renderer.h"
#include "stage/tween/MaterialFloatTweenProperty.h"
#include "stage/tween/Tween.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

// The target may be the renderer itself; if not, one is looked for on its object. Null if there is
// neither.
MaterialPtr OwnMaterialOf(const TweenTarget& target) {
    auto* renderer = dynamic_cast<Renderer*>(target.Component());
    if (!renderer && target.Object()) renderer = target.Object()->Component<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

template <class T, class Setter>
typename TweenValue<T>::Binder InMaterial(PropertyId id, const MaterialPtr& given,
                                          T (ShaderProperties::*get)(PropertyId) const, Setter set) {
    // Captures by copy, so a given material lives as long as the binder does.
    return [=](const TweenTarget& target) -> ValueAccess<T> {
        const MaterialPtr material = given ? given : OwnMaterialOf(target);
        // Without a material the access is empty, with no value and no setter.
        if (!material) return {};
        // The setter holds the material that was found, so later writes go to the same one.
        return {((*material).*get)(id), [=](T value) { ((*material).*set)(id, value); }};
    };
}

}  // namespace

MaterialFloatTweenProperty::MaterialFloatTweenProperty(std::string name, float endValue, bool isRelative,
                                                       const MaterialPtr& material)
    : TweenValue(endValue, InMaterial(name, material, &Material::GetFloat, &Material::SetFloat)) {
    // Set in the body, as a base class's member can't stand in the initializer list.
    IsRelative = isRelative;
}

Tween Tween::MaterialFloat(std::string name, float to, MaterialPtr material) const {
    // Starts out absolute; a later Relative() can still change that.
    return Add(std::make_unique<MaterialFloatTweenProperty>(std::move(name), to, false, material));
}

Tween Tween::MaterialColor(std::string name, const Vantle::Color& to, MaterialPtr material) const {
    return Add(TweenValue<Vantle::Color>::Make(
        to, InMaterial(name, material, &Material::GetColor, &Material::SetColor)));
}

}  // namespace Vantle
