#pragma once

#include <typeinfo>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "data/content/Prefab.h"

namespace Veskaran::VantleCommon {

// Brings the long-lived services up, strictly one after another: first those on its list, then every other
// under "Singletons/" that asks for it. One that fails is logged and passed over.
class Bootstrap : public Vantle::SceneBehaviour {
public:
    // Starts a pass of the bootstrap that woke last; without one it does nothing.
    static void Load();
    static bool IsLoading() { return _currentInstance && _currentInstance->_isLoading; }
    // Whether the services are up: false before the first pass, too.
    static bool HasLoaded() { return _hasLoaded; }
    // Whether services come up over several frames.
    static bool AsyncLoad() { return _currentInstance && _currentInstance->_asyncLoad; }

    // The list holds templates; these give the service as it stands in its template, or null.
    template <class M>
    M* AddSingleton() {
        return static_cast<M*>(AddSingleton(typeid(M), Common::ShortNameOf<M>()));
    }
    template <class M>
    M* GetSingleton() const {
        return static_cast<M*>(GetSingleton(typeid(M)));
    }
    template <class M>
    void RemoveSingleton() {
        RemoveSingleton(typeid(M));
    }
    const std::vector<Vantle::Prefab>& Singletons() const { return _singletons; }

protected:
    void OnWake() override;

private:
    using Singleton = Common::SceneBehaviourSingletonBase;

    Singleton* AddSingleton(const std::type_info& type, std::string_view name);
    Singleton* GetSingleton(const std::type_info& type) const;
    void RemoveSingleton(const std::type_info& type);

    Vantle::Routine BootstrapCoroutine();
    Vantle::Routine BootstrapEnumerable(Singleton* singleton);

    inline static Vantle::WeakReference<Bootstrap> _currentInstance;
    inline static bool _hasLoaded = false;

    bool _loadOnAwake = true;
    bool _asyncLoad = false;
    std::vector<Vantle::Prefab> _singletons;
    bool _isLoading = false;

    SAVED_RECORD(Bootstrap)
};

}  // namespace Veskaran::VantleCommon
