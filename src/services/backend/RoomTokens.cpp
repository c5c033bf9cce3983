#include "services/backend/RoomTokens.h"

#include "services/backend/Secrets.h"

namespace Veskaran::VantleCommon {

std::string RoomTokens::Issue(int64_t account, UtcTime now) {
    std::string token = NewSecret();
    const std::lock_guard lock(_lock);
    if (now >= _nextSweep) {
        std::erase_if(_tokens, [now](const auto& entry) { return entry.second.back().End <= now; });
        _nextSweep = now + Seconds;
    }
    std::vector<Token>& tokens = _tokens[account];
    if (tokens.size() >= MostOfAccount) tokens.erase(tokens.begin());
    tokens.push_back({HashOfSecret(token), now + Seconds});
    return token;
}

bool RoomTokens::Redeem(int64_t account, const std::string& token, UtcTime now) {
    const std::string hash = HashOfSecret(token);
    const std::lock_guard lock(_lock);
    const auto found = _tokens.find(account);
    if (found == _tokens.end()) return false;
    const size_t count =
        std::erase_if(found->second, [&](const Token& each) { return each.Hash == hash && now < each.End; });
    if (found->second.empty()) _tokens.erase(found);
    return count > 0;
}

}  // namespace Veskaran::VantleCommon
