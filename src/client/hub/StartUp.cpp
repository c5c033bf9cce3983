/*
 * Waits until Bootstrap has finished loading, then chooses the first level.
 */
#include "client/hub/StartUp.h"

#include "client/hub/MetaGame.h"
#include "client/hub/PlayerSaveData.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"
#include "shell/tasks/StallDetector.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

Vantle::Routine StartUp::Run() {
    while (Bootstrap::IsLoading()) co_await StallDetector::Wait("SplashScreen:Bootstrap.IsLoading");
    // PlayerSaveData is asked first; the frontend is loaded only if it declines.
    if (!PlayerSaveData::Instance()->CheckLoadDirectlyIntoPrologue()) App::LoadLevel(Scenes::Frontend);
}

}  // namespace Veskaran::QuorvelVantle
