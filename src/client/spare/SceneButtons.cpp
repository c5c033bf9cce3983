/*
 * Two buttons that hand over to App to change the level. StartButton stays locked until it has a
 * valid clan id, while UILoadNextLevel goes ahead by itself and lets a click cut the wait short.
 */
#include "client/spare/SceneButtons.h"

#include "shell/app/App.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(StartButton, NextScene)
SAVED_MEMBERS(UILoadNextLevel, Delay)

void StartButton::SetClanAssetId(QuorvelEngine::GameDatabaseAssetId clanAssetId) {
    _clanAssetId = clanAssetId;
    // Needs a UIButton on the same object. OnStart passes the current id through here, so the
    // button's state is right before anyone chooses.
    SceneObject().Component<UIButton>()->SetInteractive(clanAssetId !=
                                                        QuorvelEngine::GameDatabaseAssetId::Invalid);
}

void StartButton::OnClick() {
    if (_clanAssetId != QuorvelEngine::GameDatabaseAssetId::Invalid) App::LoadLevel(NextScene);
}

void UILoadNextLevel::OnWake() { Delay > 0 ? void(After(Delay, &App::LoadNextLevel)) : App::LoadNextLevel(); }

void UILoadNextLevel::OnClick() {
    // Drops the pending delayed load, which would otherwise load a level a second time.
    StopAllRoutines();
    App::LoadNextLevel();
}

}  // namespace Veskaran::QuorvelVantle
