#include "client/books/ReaderContentManager.h"

#include "client/books/EpubFileReader.h"
#include "client/books/ReaderBook.h"
#include "client/books/ReaderController.h"
#include "client/books/ReaderDevice.h"
#include "common/logging/Log.h"
#include "reader/hypertype/HtEngine.h"
#include "stage/templates/StageRecords.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ReaderSettings, TextPrefab, ImagePrefab, StyleSettings)

namespace {

Vantle::StageRecords<ReaderSettings> readerRecords("reader");

const ReaderSettings& LoadReaderSettings() {
    const ReaderSettings* settings = readerRecords.Find("ReaderSettings");
    if (!settings) Log::FatalError("The reader's settings are missing from the game's content.");
    return *settings;
}

}  // namespace

void ReaderSettings::Check(QuorvelEngine::ContentReport& report) { readerRecords.Check(report); }

ReaderContentManager::ReaderContentManager()
    : Settings(LoadReaderSettings()),
      StyleManager(Settings.StyleSettings),
      _device(std::make_shared<ReaderDevice>()) {
    Hypertype::HtEngine::RegisterLogger(std::make_shared<ReaderLogger>());
    Hypertype::HtEngine::RegisterDevice(_device);
}

ReaderContentManager::~ReaderContentManager() { Hypertype::HtEngine::RegisterDevice(nullptr); }

ReaderContentManager& ReaderContentManager::Create() {
    if (!_reader) _reader = new ReaderContentManager;
    return *_reader;
}

void ReaderContentManager::Dispose() {
    if (_reader) _reader->UnloadBook();
    delete std::exchange(_reader, nullptr);
}

bool ReaderContentManager::IsBookLoading() const { return _book && _book->IsLoading(); }

void ReaderContentManager::LoadBookAsync(const std::string& filename, std::function<void()> onComplete) {
    UnloadBook();
    Vantle::SceneObject& object = Vantle::World::NewObject("EpubFileReader");
    object.SurviveSceneLoads();
    _epubFileReader = &object.AddComponent<QuorvelVantle::EpubFileReader>();
    _book = std::make_unique<ReaderBook>();
    _book->LoadAsync(*_epubFileReader, filename, std::move(onComplete));
    ReaderController::Events::OpenReader.Raise(filename);
}

void ReaderContentManager::UnloadBook() {
    if (QuorvelVantle::EpubFileReader* file = std::exchange(_epubFileReader, nullptr)) {
        file->SceneObject().SetActive(false);  // its load ends now, not with the frame
        Vantle::World::Destroy(file->SceneObject());
    }
    _book.reset();
    _device->ForgetImages();
}

}  // namespace Veskaran::QuorvelVantle
