#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Hands a picture of the screen to the sheet on which a phone offers its ways of passing things on.
class NativeShare : public Vantle::SceneBehaviour {
public:
    struct Parcel {
        std::filesystem::path Picture;
        std::string Text, Subject;
    };

    // A port sets the device's own. This one stands in for it, and says where the picture lies.
    static void ShowWhereItLies(const Parcel& parcel);
    std::function<void(const Parcel&)> ShareSheet = ShowWhereItLies;
    // In the data folder's "Shared".
    std::string ScreenshotName = "screenshot.png";

    void ShareScreenshotWithText(std::string text, std::string subject) const;
};

}  // namespace Veskaran::QuorvelVantle
