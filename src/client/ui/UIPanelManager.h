#pragma once

#include <string_view>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Reaches the widgets below an object by their paths. One without an object finds nothing and sets nothing.
class UIPanelManager {
public:
    explicit UIPanelManager(Vantle::SceneObject* object) : _object(object) {}

    Vantle::SceneObject* SceneObject() const { return _object; }
    UIPanelManager GetChild(std::string_view path) const;
    void SetLabelText(std::string_view labelPath, std::string_view text) const;
    template <class T>
    T* Widget() const {
        return _object ? _object->Component<T>() : nullptr;
    }

private:
    Vantle::WeakReference<Vantle::SceneObject> _object;
};

}  // namespace Veskaran::QuorvelVantle
