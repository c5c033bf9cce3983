#pragma once

#include <functional>

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Covers the screen just behind whatever was opened last, and closes that when it is clicked.
class UIDismissToMapButton : public Common::SceneBehaviourSingleton<UIDismissToMapButton> {
public:
    float UntilTheHeroMayMove = 0.3f;  // a click that is passed on waits for so long

    // The registration lasts as long as the hold, which is empty on a screen without the button:
    //     _dismissal = UIDismissToMapButton::Register(panel.FinalDepth() - 1, [this] { Close(); });
    [[nodiscard]] static Vantle::Hold Register(int depth, std::function<void()> onPressAction);

    // Gives the click that has just closed something also to what it was on, if that is meant.
    static void PassOnClick(const std::function<bool(const Vantle::SceneObject&)>& isMeant);
    static bool IsButton(const Vantle::SceneObject& object);

    int EnableWithDismissAction(int depth, std::function<void()> onPressAction);
    void ClearDismissAction(int id);
    bool IsArmed() const { return !_dismissInfoList.empty(); }

protected:
    void InitSingletonInstance() override { FollowNewest(); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    struct DismissInfo {
        int Id, Depth;
        std::function<void()> DismissAction;
    };

    void FollowNewest();

    int _genId = 0;
    std::vector<DismissInfo> _dismissInfoList;  // the newest last

    SAVED_RECORD(UIDismissToMapButton)
};

}  // namespace Veskaran::QuorvelVantle
