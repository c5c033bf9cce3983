#pragma once

#include "stage/templates/Component.h"

namespace Vantle {

// Passes the notices that it lists, such as "OnClick" and "OnHover", on to another object.
class UIForwardEvents : public SceneBehaviour {
public:
    WeakReference<Vantle::SceneObject> Target;
    std::vector<std::string> Notices;

protected:
    void OnNotice(const Notice& notice) override;

private:
    bool _isForwarding = false;  // two may point at each other

    SAVED_RECORD(UIForwardEvents)
};

}  // namespace Vantle
