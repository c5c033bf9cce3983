/*
 * Brings a match from an older save up to date by running the steps that it lacks, and tells from
 * the stored count alone whether a save is ahead of this list.
 */
#include "engine/core/SaveSteps.h"

#include <vector>

#include "common/saving/Bson.h"
#include "common/saving/Checksum.h"

namespace Veskaran::QuorvelEngine {

std::span<const SaveStep> SaveSteps() {
    // {"what it meant, and what it means now", &TheChange}
    static const std::vector<SaveStep> steps{};
    return steps;
}

bool TakeSaveSteps(Game& game, int& count, std::span<const SaveStep> steps) {
    if (count < 0 || size_t(count) > steps.size()) return false;
    // The count rises with each step taken, so it ends at the length of the list and a second call
    // changes nothing.
    for (; size_t(count) < steps.size(); ++count) steps[size_t(count)].Take(game);
    return true;
}

bool IsOfLaterVersion(std::string_view savedGame) {
    static const Common::MemberNames names("_saveSteps");
    const auto document = Common::VerifyChecksum(savedGame);
    int count = 0;
    Common::MemberList members;
    members.Add(names, {count});
    Common::ObjectRegion none;
    std::string error;
    return document && Common::FromBson(*document, members, none, error) && count > int(SaveSteps().size());
}

}  // namespace Veskaran::QuorvelEngine
