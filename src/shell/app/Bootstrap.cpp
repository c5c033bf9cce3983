#include "shell/app/Bootstrap.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "vantle/core/Failure.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {
namespace {

using Common::SceneBehaviourSingletonBase;

constexpr std::string_view SingletonsFolder = "Singletons/";

SceneBehaviourSingletonBase* ServiceOfTemplate(std::string_view path) {
    const Vantle::Template* original = Vantle::Template::Load(path);
    return original ? original->Original().Component<SceneBehaviourSingletonBase>() : nullptr;
}

bool IsTemplateOf(const Vantle::Prefab& prefab, const std::type_info& type) {
    const SceneBehaviourSingletonBase* service = ServiceOfTemplate(prefab.Path());
    return service && typeid(*service) == type;
}

}  // namespace

SAVED_MEMBERS(Bootstrap, _loadOnAwake, _asyncLoad, _singletons)

void Bootstrap::OnWake() {
    _currentInstance = this;
    _hasLoaded = false;
    Common::LogService::GenerateSingletonInstance();
    SceneObject().SetName("Bootstrap [" + Vantle::World::ActiveScene() + "]");
    if (_loadOnAwake) Load();
}

void Bootstrap::Load() {
    if (!_currentInstance) return;
    _hasLoaded = false;
    _currentInstance->_isLoading = true;
    _currentInstance->StartRoutine(_currentInstance->BootstrapCoroutine());
}

Vantle::Routine Bootstrap::BootstrapCoroutine() {
    for (size_t index = 0; index < _singletons.size(); ++index) {
        Singleton* listed = ServiceOfTemplate(_singletons[index].Path());
        if (listed) co_await BootstrapEnumerable(listed);
    }
    const std::vector<const Vantle::Template*> all = Vantle::Template::LoadAll(SingletonsFolder);
    for (const Vantle::Template* original : all) {
        Singleton* singleton = ServiceOfTemplate(original->Path());
        if (singleton && singleton->ShouldAutoBootstrap()) co_await BootstrapEnumerable(singleton);
    }
    _isLoading = false;
    _hasLoaded = true;
}

Vantle::Routine Bootstrap::BootstrapEnumerable(Singleton* singleton) {
    std::optional<Vantle::Routine> creation = singleton->TryBootstrap();
    if (!creation) co_return;
    Log::Flush();
    try {
        if (_asyncLoad)
            co_await std::move(*creation);
        else
            creation->RunToEnd();
    } catch (...) {
        Log::Error("{0} could not be started: {1}", singleton->SceneObject().Name(), Vantle::FailureText());
    }
    Log::Flush();
}

Bootstrap::Singleton* Bootstrap::AddSingleton(const std::type_info& type, std::string_view name) {
    std::vector<const Vantle::Template*> found = Vantle::Template::LoadAll(SingletonsFolder);
    std::erase_if(found, [&](const auto* original) { return !IsTemplateOf(original->Path(), type); });
    if (!Log::CheckError(LogTag::None, found.size() == 1, "Could not find singleton of type: {0}", name))
        return nullptr;
    return ServiceOfTemplate(_singletons.emplace_back(found.front()->Path()).Path());
}

Bootstrap::Singleton* Bootstrap::GetSingleton(const std::type_info& type) const {
    for (const Vantle::Prefab& prefab : _singletons)
        if (IsTemplateOf(prefab, type)) return ServiceOfTemplate(prefab.Path());
    return nullptr;
}

void Bootstrap::RemoveSingleton(const std::type_info& type) {
    const auto found =
        std::ranges::find_if(_singletons, [&](const auto& prefab) { return IsTemplateOf(prefab, type); });
    if (found != _singletons.end()) _singletons.erase(found);
}

}  // namespace Veskaran::VantleCommon
