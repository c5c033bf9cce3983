#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>

namespace Veskaran::QuorvelEngine {
struct ComparedState;
}

namespace Piloting {

// Writes down, event by event, which of the values in the digests have changed. Where two pilots' digests
// differ, the difference of their files says how.
class StateLog {
public:
    explicit StateLog(const std::filesystem::path& file);

    // After the digest has been taken.
    void Write(const std::string& heading);

private:
    using Values = std::map<std::string, std::string>;  // by their paths
    struct Member {
        uint64_t Digest = 0;
        Values Written;
    };

    void WriteChanges(const Veskaran::QuorvelEngine::ComparedState& state);
    void WriteChanges(Values before, const Values& now);

    std::ofstream _file;
    std::map<std::string, Member> _members;
};

}  // namespace Piloting
