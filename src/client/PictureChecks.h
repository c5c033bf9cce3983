#pragma once

#include <set>
#include <string>
#include <string_view>

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::QuorvelVantle {

// Reports each record that lacks a picture, or names one that isn't baked. Gives the pictures that records
// name.
std::set<std::string> CheckPictures(const QuorvelEngine::GameDatabase& database,
                                    QuorvelEngine::ContentReport& report);

// Whether a text of templates or code has the picture's name in quotes, or as much of it as one builds it
// from: "kit/pennant-" and "citizens/{0}" name all that begin so, and "kit/button" its variants.
bool NamesPicture(std::string_view text, std::string_view picture);

}  // namespace Veskaran::QuorvelVantle
