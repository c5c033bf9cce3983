#include "engine/core/ComparedState.h"

#include "common/saving/Digest.h"
#include "common/text/Format.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr std::string_view EventNumbers[] = {"_networkGameEventManager"};

constexpr size_t PreparationMembers = 2;  // the first of the list
constexpr std::string_view OwnToEachPeer[] = {
    // Only while a change of phase may be in preparation, which ends when the peer's own screen has shown it.
    "_gameplayState", "_currentGameplayStateProcessing",
    // A match ends when the peer's own screen has shown how the King fell.
    "_state",
    // Listed by themselves.
    "_deckManager", "_playerManager",
    // Each peer numbers what it makes and sends, and counts its own player's actions.
    "_networkGameEventManager", "_genInstanceId", "_actionCount",
    // The authority draws from the first alone; each synchronised event seeds the second anew.
    "_gameplayRandom", "_syncRandom",
    // Whether a seat is local or remote, and how far it has loaded.
    "_info",
    // In the peer's language.
    "_rumourJournalText", "_encounterJournalText", "_outcomeJournalText"};

template <class... Events>
bool IsAnyUnderWay(const Game& game) {
    return (game.NetworkGameEventManager()->IsUnderWay(Events::Class()) || ...);
}

}  // namespace

ComparedState ComparedState::OfMatch(Game& game) {
    ComparedState state{.Members = {}, .LeftOut = EventNumbers};
    game.ListSavedMembers(state.Members);
    if (!game.IsMultiplayer()) return state;
    const bool mayPrepare = game.GameplayState() == GameplayState::ChangePhaseBeginning ||
                            game.GameplayState() == GameplayState::None;
    state.LeftOut = std::span(OwnToEachPeer).subspan(mayPrepare ? 0 : PreparationMembers);
    // Computer players remember more than that, but only where they are run.
    for (Player* player : game.Players()) player->Player::ListSavedMembers(state.Members);
    return state;
}

std::optional<ComparedState> ComparedState::OfDecks(Game& game) {
    using namespace NetworkGameEvents;
    if (!game.IsMultiplayer() || IsAnyUnderWay<DrawCard, ExcludeCard, IncludeCard, ShuffleDeck, SetupDeck,
                                               SetupDeckAsAuthority, CreateTemporaryCard>(game))
        return std::nullopt;
    ComparedState state;
    game.DeckManager()->ListSavedMembers(state.Members);
    return state;
}

uint64_t ComparedState::Digest() const { return Common::DigestOf(Members, LeftOut); }

std::string DigestReport(const NetworkGameEvent& finishedEvent) {
    std::string report = Common::Format("{0} {1:x16}", finishedEvent.Class().Name(), Game::StateDigest());
    if (const std::optional<ComparedState> decks = ComparedState::OfDecks(*Game::Instance()))
        report += Common::Format(" decks {0:x16}", decks->Digest());
    return report;
}

bool MergeDigestReports(std::string& known, const std::string& report) {
    if (report.starts_with(known)) known = report;
    return known.starts_with(report);
}

}  // namespace Veskaran::QuorvelEngine
