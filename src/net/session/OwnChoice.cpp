#include "net/session/OwnChoice.h"

#include <algorithm>

namespace Veskaran::QuorvelVantle {

namespace {

using QuorvelEngine::PreGameConfig;
constexpr auto None = QuorvelEngine::GameDatabaseAssetId::Invalid;

// What counts in the match, or what of it is there.
bool IsKept(const PreGameConfig& before, const PreGameConfig& after, bool isAll) {
    const auto isSame = [&](auto part) {
        return (before.*part)() == (after.*part)() || (!isAll && (before.*part)() == None);
    };
    return isSame(&PreGameConfig::ChosenHeroAssetId) && isSame(&PreGameConfig::ChosenHeroPowerAssetId) &&
           isSame(&PreGameConfig::ChosenSignetId) && isSame(&PreGameConfig::ChosenAmuletId);
}

}  // namespace

bool OwnChoice::Grant(const PreGameConfig& choice) {
    const auto wish =
        std::ranges::find_if(_wishes, [&](const PreGameConfig& each) { return IsKept(each, choice, true); });
    if (wish == _wishes.end()) return false;
    _wishes.erase(_wishes.begin(), wish + 1);
    _confirmed = choice;
    return true;
}

bool OwnChoice::Refuse(const PreGameConfig& choice) {
    PreGameConfig rest = _confirmed;
    rest.SetChosenHeroAssetId(None);
    if (!IsKept(rest, choice, true)) return false;
    _confirmed = choice;
    return true;
}

bool OwnChoice::Complete(const PreGameConfig& choice) {
    const bool hadHero = _confirmed.ChosenHeroAssetId() != None;
    if (hadHero && !IsKept(_confirmed, choice, false)) return false;
    _confirmed = choice;
    return true;
}

}  // namespace Veskaran::QuorvelVantle
