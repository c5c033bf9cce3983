/*
 * Reads a template's path from an authored file and makes copies of that template. The field
 * stores just the path, so both the reading and each Instantiate look the template up by it.
 */
#include "data/content/Prefab.h"

#include "common/logging/Log.h"
#include "data/content/ContentBinder.h"
#include "vantle/resources/Template.h"

namespace Vantle {
namespace {

bool ReadPrefab(Veskaran::QuorvelEngine::ContentBinder& binder,
                const Veskaran::QuorvelEngine::ContentNode& node, void* field) {
    std::string path;
    binder.Read(node, path);
    // Looking the template up here ties a wrong path to its line in the file. The path is stored
    // all the same, and an empty one is accepted without a report.
    if (!path.empty() && !Template::Load(path)) binder.Report(node, "there is no template {0}", path);
    *static_cast<Prefab*>(field) = std::move(path);
    return true;
}

}  // namespace

SceneObject* Prefab::Instantiate(Transform* parent, const std::function<void(SceneObject&)>& prepare) const {
    if (_path.empty()) return nullptr;
    if (const Template* original = Template::Load(_path)) return &original->Instantiate(parent, prepare);
    Log::Error("There is no template {0}", _path);
    return nullptr;
}

const Veskaran::Common::SavedClass& Prefab::StaticSavedClass() {
    static const Veskaran::Common::SavedClass savedClass{
        "Prefab", [](void* value, Veskaran::Common::MemberList& members) {
            static const Veskaran::Common::MemberNames names("_path");
            members.Add(names, {static_cast<Prefab*>(value)->_path});
        }};
    Veskaran::QuorvelEngine::ContentBinder::RegisterForm(savedClass, &ReadPrefab);
    return savedClass;
}

}  // namespace Vantle
