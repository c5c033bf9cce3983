/*
 * Checks the master's answers against what this device's player asked for. Wishes wait in the
 * order in which they were made, beside the last confirmed choice. A grant or a refusal uses up
 * wishes and updates that choice, a completion updates the choice alone, and an answer that
 * doesn't fit leaves both as they are.
 */
#include "net/session/OwnChoice.h"

#include <algorithm>

#include "common/core/Time.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::QuorvelVantle {

namespace {

using QuorvelEngine::PreGameConfig;
constexpr auto None = QuorvelEngine::GameDatabaseAssetId::Invalid;

bool IsNone(QuorvelEngine::GameDatabaseAssetId id) { return id == None; }
bool IsNone(const std::optional<QuorvelEngine::ChosenInventoryItem>& item) {
    return !item || item->AssetId.empty();
}

// Whether the choice is still the same: all parts of it, or only those that had been chosen.
bool IsKept(const PreGameConfig& before, const PreGameConfig& after, bool isAll) {
    const auto isSame = [&](auto... part) {
        // If isAll is false, a part that was none before may become anything: no signet may turn
        // into some signet, but a chosen one must stay.
        return (((before.*part)() == (after.*part)() || (!isAll && IsNone((before.*part)()))) && ...);
    };
    return isSame(&PreGameConfig::ChosenHeroAssetId, &PreGameConfig::PreferredHeroSkinAssetId,
                  &PreGameConfig::ChosenHeroPowerAssetId, &PreGameConfig::ChosenSignetId,
                  &PreGameConfig::ChosenAmuletId, &PreGameConfig::ChosenDie, &PreGameConfig::ChosenBadge);
}

}  // namespace

void OwnChoice::Wish(const PreGameConfig& choice) { _wishes.push_back({choice, Time::RealTimeSinceStart()}); }

bool OwnChoice::Grant(const PreGameConfig& choice, const Situation&) {
    const auto wish = std::ranges::find_if(
        _wishes, [&](const Request& request) { return IsKept(request.Choice, choice, true); });
    if (wish == _wishes.end()) return false;
    // Older wishes go along with the granted one. With A, B and C waiting, a grant of B leaves
    // only C.
    _wishes.erase(_wishes.begin(), wish + 1);
    _confirmed = choice;
    return true;
}

bool OwnChoice::Refuse(const PreGameConfig& choice, const Situation& situation) {
    PreGameConfig rest = _confirmed;
    // A refusal must repeat the confirmed choice without its hero, which is what Reject sends.
    rest.SetChosenHeroAssetId(None);
    if (_wishes.empty() || !IsKept(rest, choice, true) ||
        !Common::Contains(situation.HeroesOfOthers, _wishes.front().Choice.ChosenHeroAssetId()))
        return false;
    _wishes.erase(_wishes.begin());
    _confirmed = choice;
    return true;
}

bool OwnChoice::Complete(const PreGameConfig& choice, const Situation& situation) {
    const bool hasHero = _confirmed.ChosenHeroAssetId() != None;
    // Without a confirmed hero the master may set every part; with one, he may only fill gaps.
    if (!situation.IsTimeUp || (hasHero && !IsKept(_confirmed, choice, false))) return false;
    _confirmed = choice;
    return true;
}

bool OwnChoice::IsConfirmed(const PreGameConfig& choice) const { return IsKept(_confirmed, choice, true); }

bool OwnChoice::IsIgnored() const {
    constexpr float Patience = 40;
    return !_wishes.empty() && Time::RealTimeSinceStart() - _wishes.front().Since > Patience;
}

}  // namespace Veskaran::QuorvelVantle
