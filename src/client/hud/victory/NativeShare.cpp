/*
 * Captures the screen, writes it as a PNG under a fixed name, so that each new picture replaces
 * the last, and hands its path and the texts to whichever ShareSheet is set.
 */
#include "client/hud/victory/NativeShare.h"

#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "localisation/StringTable.h"
#include "stage/render/Graphics.h"
#include "stage/render/Image.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

void NativeShare::ShowWhereItLies(const Parcel& parcel) {
    MetaGame::Instance()->ShowMessage(
        StringTable::Text("VICTORY_SCREEN_SHARE_SAVED", parcel.Subject, parcel.Picture.filename().string()));
}

void NativeShare::ShareScreenshotWithText(std::string text, std::string subject) const {
    const Parcel parcel{Vantle::DataFolder() / "Shared" / ScreenshotName, std::move(text),
                        std::move(subject)};
    try {
        Vantle::ReplaceFile(parcel.Picture, Vantle::Graphics::Capture().EncodePng());
    } catch (const std::filesystem::filesystem_error& error) {
        // Returning here keeps the sheet from being offered a picture that is absent or left from
        // an earlier sharing.
        return Log::Error("The picture to share can't be written: {0}", error.what());
    }
    ShareSheet(parcel);
}

}  // namespace Veskaran::QuorvelVantle
