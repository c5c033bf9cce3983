/*
 * Reads the game's content from disk for the tests that need all of it.
 */
#pragma once

#include <stdexcept>

#include "assets/ContentForms.h"
#include "data/bundles/ResourceBundles.h"

namespace Veskaran::QuorvelEngine {

// The files of the game's own records.
inline std::vector<ContentFile> OwnContent() {
    ResourceBundle bundle("GameDatabase", {}, "content");
    std::vector<ContentFile> files;
    for (const auto& file : ResourceBundles::LoadAll<ContentFile>(&bundle, "", true)) files.push_back(*file);
    // Without this, a test that loops over the files would pass with nothing checked.
    if (files.empty()) throw std::runtime_error("Start the tests in the folder that holds content/");
    return files;
}

}  // namespace Veskaran::QuorvelEngine
