#pragma once

#include <functional>

#include "client/books/ReaderStyle.h"
#include "stage/templates/Component.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

class EpubFileReader;
class ReaderBook;
class ReaderDevice;
class ReaderDrawableGraphic;

// The record "ReaderSettings" of content/stage/reader.jsonc.
struct ReaderSettings {
    Vantle::Prefab TextPrefab, ImagePrefab;
    ReaderStyleSettings StyleSettings;

    static void Check(QuorvelEngine::ContentReport& report);

    SAVED_RECORD(ReaderSettings)
};

// Takes the words and pictures of the pages that are shown.
class IReaderContentController {
public:
    // The rectangle's Y is its top edge.
    virtual void AddContentObject(ReaderDrawableGraphic& content, const Hypertype::HtRect& rect) = 0;
    virtual void RemoveContentObject(ReaderDrawableGraphic& content) = 0;

protected:
    ~IReaderContentController() = default;
};

// Holds the book that is being read, and what outlasts it: the settings and the zoom.
class ReaderContentManager {
public:
    // Makes the manager, unless it exists.
    static ReaderContentManager& Create();
    static ReaderContentManager& Instance() { return Create(); }
    static bool HasInstance() { return _reader != nullptr; }
    static void Dispose();

    const ReaderSettings& Settings;
    const ReaderStyleManager StyleManager;
    int FontSizeAdjustment = 0;
    IReaderContentController* ContentController = nullptr;

    ReaderBook* Book() const { return _book.get(); }
    ReaderDevice& Device() const { return *_device; }
    // Made anew for each book.
    QuorvelVantle::EpubFileReader* EpubFileReader() const { return _epubFileReader; }
    bool IsBookLoading() const;
    bool IsBookLoaded() const { return _book && !IsBookLoading(); }

    // The action runs only when it has loaded.
    void LoadBookAsync(const std::string& filename, std::function<void()> onComplete = nullptr);
    void UnloadBook();

private:
    ReaderContentManager();
    ~ReaderContentManager();

    inline static ReaderContentManager* _reader = nullptr;
    std::shared_ptr<ReaderDevice> _device;
    std::unique_ptr<ReaderBook> _book;
    Vantle::WeakReference<QuorvelVantle::EpubFileReader> _epubFileReader;
};

}  // namespace Veskaran::QuorvelVantle
