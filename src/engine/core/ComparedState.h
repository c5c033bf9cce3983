#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "common/saving/Saved.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// What a digest is taken of. The members stand as they did when the match was last saved or digested.
struct ComparedState {
    // In a match among peers: without the decks, and without what is each peer's own.
    static ComparedState OfMatch(Game& game);
    // Only in a match among peers, and none while this peer has changed its decks ahead of the event that
    // tells the others.
    static std::optional<ComparedState> OfDecks(Game& game);

    uint64_t Digest() const;

    Common::MemberList Members;
    std::span<const std::string_view> LeftOut;
};

// What a peer says of its match after an event: the event's name, the digest, and that of the decks if any.
std::string DigestReport(const NetworkGameEvent& finishedEvent);
// Whether two peers say the same, as far as both say it. If so, "known" becomes the fuller report.
bool MergeDigestReports(std::string& known, const std::string& report);

}  // namespace Veskaran::QuorvelEngine
