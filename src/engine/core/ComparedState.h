#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "common/saving/Saved.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// The part of a match that a digest is taken of, as it stood when last saved or digested.
struct ComparedState {
    // The whole match. Among peers the decks are left out, and all that is each peer's own.
    static ComparedState OfMatch(Game& game);
    // The decks, in a match among peers only. There is none while this peer has changed its decks ahead of
    // the event that tells the others.
    static std::optional<ComparedState> OfDecks(Game& game);

    uint64_t Digest() const;

    Common::MemberList Members;
    std::span<const std::string_view> LeftOut;
};

// A peer's report on its match after an event: the event's name and the digests of the match and the decks.
std::string DigestReport(const NetworkGameEvent& finishedEvent);
// Whether two peers say the same, as far as both say it. If so, "known" becomes the fuller report.
bool MergeDigestReports(std::string& known, const std::string& report);

}  // namespace Veskaran::QuorvelEngine
