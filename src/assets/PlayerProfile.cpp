#include "assets/PlayerProfile.h"

namespace Veskaran::QuorvelEngine {
namespace {

PlayerProfile* currentProfile = nullptr;

}  // namespace

PlayerProfile& PlayerProfile::Current() {
    static PlayerProfile untilTheProgramEnds;
    return currentProfile ? *currentProfile : untilTheProgramEnds;
}

void PlayerProfile::SetCurrent(PlayerProfile* profile) { currentProfile = profile; }

int PlayerProfile::GetInt(const std::string& key, int otherwise) const {
    const auto found = _ints.find(key);
    return found == _ints.end() ? otherwise : found->second;
}

void PlayerProfile::SetInt(const std::string& key, int value) { _ints[key] = value; }

}  // namespace Veskaran::QuorvelEngine
