#pragma once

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

// What is wrong with the authored files.
class ContentReport {
public:
    template <class... T>
    void Add(const ContentPlace& place, std::string_view message, const T&... arguments) {
        _mistakes.push_back(place.ToString() + ": " + Common::Format(message, arguments...));
    }
    const std::vector<std::string>& Mistakes() const { return _mistakes; }

private:
    std::vector<std::string> _mistakes;
};

}  // namespace Veskaran::QuorvelEngine
