#include "client/session/GameUnloading.h"

#include "common/core/Time.h"
#include "shell/app/App.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(GameUnloading, _panel, _fadeInTime)

Vantle::Routine GameUnloading::Transition(std::string levelName) {
    SceneObject().SurviveSceneLoads();
    for (float elapsed = 0; elapsed < _fadeInTime; elapsed += Time::UnscaledDeltaTime()) {
        SetAlpha(elapsed / _fadeInTime);
        co_await Vantle::NextFrame();
    }
    SetAlpha(1);
    std::vector<Vantle::WeakReference<Vantle::UIRoot>> faded;
    for (Vantle::UIRoot* root : Vantle::World::FindAll<Vantle::UIRoot>()) faded.emplace_back(root);
    co_await VantleCommon::App::LoadLevelAsync(levelName);
    // Interfaces that outlast scenes come back.
    for (Vantle::UIRoot* root : faded)
        if (auto* panel = root ? root->SceneObject().Component<Vantle::UIPanel>() : nullptr)
            panel->SetAlpha(1);
    Time::SetPaused(false);
    Vantle::World::Destroy(SceneObject());
}

void GameUnloading::SetAlpha(float alpha) {
    for (const Vantle::UIRoot* root : Vantle::World::FindAll<Vantle::UIRoot>())
        if (auto* panel = root->SceneObject().Component<Vantle::UIPanel>()) panel->SetAlpha(1 - alpha);
    _panel->SetAlpha(alpha);
}

}  // namespace Veskaran::QuorvelVantle
