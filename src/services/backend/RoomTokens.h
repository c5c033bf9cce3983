#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "services/playfab/UtcTime.h"

namespace Veskaran::VantleCommon {

// Proves to the rooms who somebody is. The tokens live in memory alone, so that the rooms never wait for the
// accounts' database. Any thread may call it.
class RoomTokens {
public:
    static constexpr int Seconds = 300;

    std::string Issue(int64_t account, UtcTime now);
    // Once only.
    bool Redeem(int64_t account, const std::string& token, UtcTime now);

private:
    static constexpr size_t MostOfAccount = 16;  // the latest

    struct Token {
        std::string Hash;
        UtcTime End;
    };

    std::mutex _lock;
    std::map<int64_t, std::vector<Token>> _tokens;
    UtcTime _nextSweep;
};

}  // namespace Veskaran::VantleCommon
