#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {

// Where something stands in the authored files.
struct ContentPlace {
    std::string File;
    int Line = 0;

    std::string ToString() const { return Common::Format("{0}:{1}", File, Line); }
};

// The mistakes in the authored files.
class ContentReport {
public:
    template <class... T>
    void Add(const ContentPlace& place, std::string_view message, const T&... arguments) {
        _mistakes.push_back(place.ToString() + ": " + Common::Format(message, arguments...));
    }
    // Adds those of the other's mistakes that it doesn't have yet.
    void Add(const ContentReport& other) {
        for (const std::string& mistake : other._mistakes)
            if (std::ranges::find(_mistakes, mistake) == _mistakes.end()) _mistakes.push_back(mistake);
    }
    const std::vector<std::string>& Mistakes() const { return _mistakes; }

    // The place from which an asset was read, for checks that come later.
    void SetPlace(const void* asset, ContentPlace place) { _places[asset] = std::move(place); }
    ContentPlace PlaceOf(const void* asset) const {
        const auto found = _places.find(asset);
        return found == _places.end() ? ContentPlace() : found->second;
    }

private:
    std::vector<std::string> _mistakes;
    std::map<const void*, ContentPlace> _places;
};

}  // namespace Veskaran::QuorvelEngine
