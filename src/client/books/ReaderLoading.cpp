/*
 * Holds the loading screen until the book's loading has ended and ReadingSeconds more have passed,
 * then loads the book's scene, or the front end after a failure.
 */
#include "client/books/ReaderLoading.h"

#include "client/books/ReaderBook.h"
#include "client/books/ReaderContentManager.h"
#include "client/books/ReaderController.h"
#include "client/session/MetaGame.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(ReaderLoading, LoadingScreen, SceneName)

Vantle::Routine ReaderLoading::Load() {
    ReaderContentManager& manager = ReaderContentManager::Instance();
    co_await Vantle::Until([&] { return !manager.IsBookLoading(); });
    co_await Vantle::Seconds(ReadingSeconds);
    // The outcome is read before UnloadBook, because the choice of scene below still depends on
    // it.
    const bool hasFailed = manager.Book() && manager.Book()->HasFailed();
    if (hasFailed) {
        manager.UnloadBook();
        ReaderController::Events::CloseReader.Raise();
    }
    VantleCommon::App::LoadLevelAsync(hasFailed ? Scenes::Frontend : SceneName);
}

}  // namespace Veskaran::QuorvelVantle
