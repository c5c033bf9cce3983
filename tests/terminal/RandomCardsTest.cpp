/*
 * Disturbs matches with card plays at random moments and checks that they go on and that peers
 * still agree. RandomCards is called between frames, picks a player, a card and a way to play it,
 * mostly asks the rules first, and then sends a request as that player's seat. The fixture's Play
 * ties it to a MatchRun and checks afterwards that enough was tried and, where the match ended by
 * itself, that no card is still reserved. Without a network it plays for all seats, among peers
 * only for the peer's own.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "assets/GameDatabaseManager.h"
#include "common/core/Random.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/peers/PeerMatch.h"
#include "terminal/peers/PeerSession.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Plays cards at moments that no computer player chooses: out of turn, in the midst of a fight, while another
// card takes effect. Now and then it asks for what isn't allowed.
class RandomCards {
public:
    RandomCards(int seed, bool isAtOwnSeat) : _random(seed), _isAtOwnSeat(isAtOwnSeat) {}

    void MaybePlay() {
        const BaseGame& game = *BaseGame::Instance();
        // Plays only while the match is in play, and goes on only when 0 is drawn, so the requests
        // are spread over the frames.
        if (game.State() != GameState::Play || _random.Next(0, 3) != 0) return;
        const Player* player = _isAtOwnSeat ? game.LocalPlayer() : _random.Pick(game.Players());
        // The last condition also keeps the Pick below from drawing from an empty hand.
        if (!player || !player->Creature() || player->Cards().empty()) return;
        const Card& card = *_random.Pick(player->Cards());
        // The seat and the carelessness are set here for the attempt chosen below; the methods
        // read them instead of taking them as arguments.
        _seat = player->Info().Id;
        // A careless attempt skips the check in PlayOnCreature and Equip. The other three ways
        // keep to the rules regardless, since they need a valid place or ask first.
        _isCareless = _random.Next(0, 20) == 0;
        switch (_random.Next(0, 5)) {
            case 0: return PlayOnCreature(card);
            case 1: return PlayAsPeril(card);
            case 2: return PlayOnTile(card);
            case 3: return Equip(card);
            default: return Devour(card);
        }
    }

    // Counts the requests sent, not those granted, so Play can tell whether the match was
    // disturbed at all.
    int Played = 0;

private:
    static const PlayerManager& Rules() { return *BaseGame::Instance()->PlayerManager(); }

    // The places for which the attempt is valid.
    template <class Verify>
    Pos PickPlace(Verify isValid) {
        // Collects the valid places first and draws one of them. InvalidPos means that there is
        // none, and the callers then send nothing.
        std::vector<Pos> places;
        for (const Tile* tile : BaseGame::Instance()->TileManager()->Tiles())
            if (isValid(tile->MapPos())) places.push_back(tile->MapPos());
        return places.empty() ? Pos::InvalidPos : _random.Pick(places);
    }

    void PlayOnCreature(const Card& card) {
        // The target is drawn from all creatures without regard to the card; a bad pair is dropped
        // by the check below unless the attempt is careless.
        const InstanceId target = _random.Pick(BaseGame::Instance()->Creatures())->InstanceId();
        if (!_isCareless &&
            !Rules().VerifyPlayCardOnCreatureAttempt(_seat, card.InstanceId(), target).IsValid)
            return;
        ++Played;
        NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(_seat, card.InstanceId(), target);
    }
    void PlayAsPeril(const Card& card) {
        // Sorted out before PickPlace, which would put the question to the rules for each tile of
        // the board.
        if (card.Action() != CardAction::Peril) return;
        const Pos place = PickPlace([&](Pos pos) {
            return Rules().VerifyPlayCardAsPerilAttempt(_seat, card.InstanceId(), pos).IsValid;
        });
        if (place == Pos::InvalidPos) return;
        ++Played;
        NetworkGameEvents::PlayerPlayCardAsPerilRequest::SendPeer(_seat, card.InstanceId(), place);
    }
    void PlayOnTile(const Card& card) {
        // No look at the card's action here: the rules alone decide which cards can be played on a
        // tile.
        const Pos place = PickPlace([&](Pos pos) {
            return Rules().VerifyPlayCardOnTileAttempt(_seat, card.InstanceId(), pos).IsValid;
        });
        if (place == Pos::InvalidPos) return;
        ++Played;
        NetworkGameEvents::PlayerPlayCardOnTileRequest::SendPeer(_seat, card.InstanceId(), place);
    }
    void Equip(const Card& card) {
        if (card.Action() != CardAction::Equip && card.Action() != CardAction::Follower) return;
        // The slot is drawn blindly and may not suit the card. A careless attempt sends it all the
        // same.
        const int slot = _random.Next(0, 3);
        if (!_isCareless && !Rules().VerifyEquipCardAttempt(_seat, card.InstanceId(), slot).IsValid) return;
        ++Played;
        NetworkGameEvents::PlayerEquipCardRequest::SendPeer(_seat, card.InstanceId(), slot);
    }
    void Devour(const Card& card) {
        if (!Rules().VerifyDevourCardAttempt(_seat, card.InstanceId()).IsValid) return;
        ++Played;
        NetworkGameEvents::PlayerDevourCardRequest::SendPeer(_seat, card.InstanceId());
    }

    // Has its own seed and is separate from the game's random numbers, so its draws take nothing
    // from those of the match.
    Random _random;
    bool _isAtOwnSeat;
    PlayerId _seat = PlayerId::Invalid;
    bool _isCareless = false;
};

class RandomCardsTest : public testing::Test {
protected:
    RandomCardsTest() {
        RegisterAssetServices();
        _content = std::make_unique<MatchContent>();
    }

    // Whatever was asked for has been answered.
    static void ExpectNoReservedCard(int seed) {
        for (const Player* player : BaseGame::Instance()->Players())
            for (const Card* card : player->Cards())
                EXPECT_FALSE(card->ReservedForNetworkEvent()) << card->ToString() << ", seed " << seed;
    }

    // Takes the setup by value, because BetweenFrames is made to refer to the local cards and must
    // not reach the caller's setup.
    MatchResult Play(MatchSetup setup) {
        // A setup with a network belongs to one peer, which may act only for its own player.
        // Otherwise several peers would send requests for the same seat.
        RandomCards cards(setup.Seed, setup.Network != nullptr);
        setup.BetweenFrames = [&cards] { cards.MaybePlay(); };
        MatchRun run(_content->Database(), *_content->Config(), setup);
        const MatchResult result = run.Play();
        // A match that was cut off at MaxEvents may still have requests under way, so reserved
        // cards are allowed there.
        if (result.Events < setup.MaxEvents) ExpectNoReservedCard(setup.Seed);
        // Asks less of short matches: with 1500 events more than 7 requests must be sent, with 600
        // more than 3, and never more than 11.
        EXPECT_GT(cards.Played, std::min(10, setup.MaxEvents / 200));
        return result;
    }

private:
    std::unique_ptr<MatchContent> _content;
};

TEST_F(RandomCardsTest, AMatchGoesOnWhateverIsPlayedAtWhateverMoment) {
    MatchSetup setup;
    for (setup.Seed = 1; setup.Seed <= 12; ++setup.Seed) {
        // Every third seed also goes through a save: 3, 6, 9 and 12 at 1200, 2400, 3600 and 4800.
        setup.SaveAt = setup.Seed % 3 == 0 ? 400 * setup.Seed : 0;
        testing::internal::CaptureStderr();
        EXPECT_FALSE(Play(setup).IsStalled) << setup.Seed;
        const std::string log = testing::internal::GetCapturedStderr();
        // Refused requests are part of the game, so even careless ones must not be logged as
        // errors.
        EXPECT_EQ(log.find("ERROR: "), log.npos) << setup.Seed << ": " << log;
    }
}

TEST_F(RandomCardsTest, PeersAgreeOnCardsThatAllOfThemPlayAtOnce) {
    MatchSetup setup;
    setup.Seed = 1;
    setup.MaxEvents = 1500;
    EXPECT_TRUE(
        PeerMatch(3).Run(setup, [this](const MatchSetup& own) { return Play(own).Events >= own.MaxEvents; }));
}

TEST_F(RandomCardsTest, PeersAgreeOnCardsHoweverSlowlyEachShowsThem) {
    MatchSetup setup;
    setup.Seed = 1;
    setup.MaxEvents = 600;
    // Peers that show the same events at different speeds must still come to the same state.
    setup.HasSlowScreens = true;
    EXPECT_TRUE(
        PeerMatch(3).Run(setup, [this](const MatchSetup& own) { return Play(own).Events >= own.MaxEvents; }));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
