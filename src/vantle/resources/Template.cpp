/*
 * Keeps the registered templates in one list and makes scene objects from them. Build furnishes an
 * object that isn't live yet, so its components are attached without waking. BringToLife then
 * marks the whole tree as live, and a refresh of its activation wakes the scripts. Original stops
 * after the first step.
 */
#include "vantle/resources/Template.h"

#include <algorithm>

#include "vantle/scene/World.h"

namespace Vantle {
namespace {

// On the heap one by one, so that pointers to them stay good.
std::vector<std::unique_ptr<Template>>& Registered() {
    static std::vector<std::unique_ptr<Template>> templates;
    return templates;
}

}  // namespace

void Template::Register(std::string path, Builder build) {
    // Keeps paths unique, and has to come before the path is moved away. It deletes the earlier
    // template, so pointers from Load end here.
    Unregister(path);
    Registered().push_back(std::unique_ptr<Template>(new Template(std::move(path), std::move(build))));
}

void Template::Unregister(std::string_view path) {
    std::erase_if(Registered(), [&](const auto& known) { return known->_path == path; });
}

const Template* Template::Load(std::string_view path) {
    const auto found = std::find_if(Registered().begin(), Registered().end(),
                                    [&](const auto& known) { return known->_path == path; });
    return found == Registered().end() ? nullptr : found->get();
}

std::vector<const Template*> Template::LoadAll(std::string_view folder) {
    std::vector<const Template*> found;
    // A plain prefix test: subfolders count too, and "UI" without its slash would also match
    // "UIOld/Menu".
    for (const auto& known : Registered())
        if (known->_path.starts_with(folder)) found.push_back(known.get());
    return found;
}

SceneObject& Template::Build() const {
    SceneObject& object = World::Add(Name(), false);
    _build(object);
    return object;
}

SceneObject& Template::Original() const {
    // The reference doesn't own the object; once that is gone, the next call builds another.
    if (!_original) _original = &Build();
    return *_original.Target();
}

SceneObject& Template::Instantiate(Transform* parent) const { return Instantiate(parent, nullptr); }

SceneObject& Template::Instantiate(Transform* parent, const Builder& prepare) const {
    SceneObject& copy = Build();
    if (prepare) prepare(copy);
    copy.BringToLife();
    // Needed for a null parent too, since SetParent refreshes the activation either way.
    copy.Transform().SetParent(parent);  // wakes it
    return copy;
}

void Template::InstantiateApart() const {
    // The roots are collected first, because SetParent changes the list of children.
    std::vector<SceneObject*> roots{&Build()};
    for (const Transform* child : roots.front()->Transform().Children())
        roots.push_back(&child->SceneObject());
    for (SceneObject* root : roots) root->Transform().SetParent(nullptr);
    // Neither call runs a handler; that is left to the loop after this one.
    for (SceneObject* root : roots) {
        root->BringToLife();
        root->Inherit();
    }
    for (SceneObject* root : roots) root->RefreshScripts();
}

}  // namespace Vantle
