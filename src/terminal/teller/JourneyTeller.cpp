/*
 * Turns what happens on the board during a turn into sentences: journeys, settlements changing
 * hands, spirit stones and explorations. Each handler picks a wording, names the place and hands
 * both to the story. Two fields carry state from one message to the next. _startPos holds where
 * the hero on turn began, and the end of the turn compares it with where the hero stands then.
 * _isFreed notes that a hero has just ended the terror in a settlement, so that the capture that
 * follows is told as a freeing.
 */
#include "terminal/teller/JourneyTeller.h"

#include "engine/ai/OldAIPlayer.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/QuorvelEngineExtensions.h"

namespace Veskaran::QuorvelEngine {

using Common::Format;

JourneyTeller::JourneyTeller(Telling& telling) : Teller(telling) {
    _messages.Add<Player::Message::StartTurn>(this, &JourneyTeller::OnStartTurn);
    _messages.Add<Player::Message::EndTurn>(this, &JourneyTeller::OnEndTurn);
    _messages.Add<Hero::Message::Respawn>(this, &JourneyTeller::OnRespawn);
    _messages.Add<Tile::Message::SettlementCaptured>(this, &JourneyTeller::OnSettlementCaptured);
    _messages.Add<Tile::Message::SettlementTerrorised>(this, &JourneyTeller::OnSettlementTerrorised);
    _messages.Add<Tile::Message::SettlementUnterrorised>(this, &JourneyTeller::OnSettlementUnterrorised);
    _messages.Add<Tile::Message::SpiritStoneSpawned>(this, &JourneyTeller::OnSpiritStoneSpawned);
    _messages.Add<Tile::Message::SpiritStoneCollected>(this, &JourneyTeller::OnSpiritStoneCollected);
    _messages.Add<ExploreManager::Message::End>(this, &JourneyTeller::OnExploreEnd);
}

void JourneyTeller::OnStartTurn(Player* player) {
    Story().BeginTurn();
    Places().BeginTurn();
    _startPos = player->Creature()->MapPos();
}

// The dead wake up at home.
void JourneyTeller::OnRespawn(Hero* hero) {
    // _startPos belongs to whoever is on turn, so a respawn during another player's turn must not
    // touch it. For the hero on turn it moves to the castle: staying there afterwards counts as no
    // journey, rather than as a walk home from where the turn began.
    if (hero->Player()->IsOnTurn()) _startPos = hero->CastlePos();
}

// Tells where the hero has got to, unless something that happened there has told it already.
void JourneyTeller::OnEndTurn(Player* player) {
    const Creature* hero = player->Creature();
    const Pos pos = hero->MapPos();
    // Equal positions also cover a hero who went out and came back, so a quiet turn is told only
    // if the story has nothing of the hero yet.
    if (pos == _startPos) {
        if (Story().HasTold(hero)) return;
        const bool isHome = pos == player->Hero()->CastlePos();
        return Story().Does(hero, isHome ? Story().Pick({"stays at home", "doesn't leave the house"})
                                         : Story().Pick({"waits", "doesn't move", "has a quiet day"}));
    }
    // Tested before WasTold, so going home is told even when the place has been named during the
    // turn.
    if (pos == player->Hero()->CastlePos()) return Story().Does(hero, "goes home");
    if (Places().WasTold(pos)) return;
    const OldAIPlayer* planner = ToOldAIPlayer(player);
    // A player without a planner has no goal, and the walk is then told by the tile it ended on.
    const Tile* goal =
        planner ? BaseGame::Instance()->TileManager()->GetTile(planner->MovementPlanner().MetaGoal())
                : nullptr;
    // Only a walk that ends strictly nearer counts as heading for the goal: from 5 hexes away to 3
    // names the goal, while from 5 to 5 names the tile the hero stands on.
    if (goal && Pos::HexDistance(pos, goal->MapPos()) < Pos::HexDistance(_startPos, goal->MapPos()))
        Story().Does(hero, Story().Pick({"heads for", "makes for", "is on the way to"}), Place(goal));
    else
        Story().Does(hero, Story().Pick({"goes to", "walks to", "moves on to"}), Place(hero->GetTile()));
}

void JourneyTeller::OnSettlementCaptured(Tile* tile, SettlementStateData* state,
                                         SettlementOwnerChangeSource source) {
    if (source == SettlementOwnerChangeSource::Card) return;
    const Creature* owner = state->Owner->Creature();
    // The flag is read and cleared in one go, or the next capture would be told as a freeing too.
    // Without the flag, a previous owner is named only if it is somebody else: taking back one's
    // own settlement is plainly "takes".
    if (std::exchange(_isFreed, false))
        Story().Does(owner, Story().Pick({"frees", "brings peace to"}), Place(tile));
    else if (state->PreviousOwner && state->PreviousOwner != state->Owner)
        Story().Does(owner, Format(Story().Pick({"takes {0} from {1}", "wins {0}, which was {1}'s"}),
                                   Place(tile), NameFor(state->PreviousOwner)));
    else
        Story().Does(owner, "takes", Place(tile));
}

void JourneyTeller::OnSettlementTerrorised(Tile* tile, SettlementStateData* state, Creature* terroriser) {
    // When the King terrorises a settlement, his declaration has told it already.
    if (!terroriser || terroriser->IsKing()) return;
    if (state->PreviousOwner)
        Story().Does(terroriser, Format(Story().Pick({"terrorises {0}, which pays {1} no more",
                                                      "puts {0} in terror, and {1} loses it"}),
                                        Place(tile), NameFor(state->PreviousOwner)));
    else
        Story().Does(terroriser, "terrorises", Place(tile));
}

void JourneyTeller::OnSettlementUnterrorised(Tile* tile, Creature* rescuer) {
    // A hero's rescue isn't told here: the flag waits for the capture message, which has to come
    // after this one. A rescuer who is no hero is told at once. With no rescuer the flag goes back
    // to false and nothing is told.
    _isFreed = rescuer && rescuer->IsHero();
    if (rescuer && !_isFreed) Story().Does(rescuer, "restores order in", Place(tile));
}

void JourneyTeller::OnSpiritStoneSpawned(Tile* tile) {
    // No creature brings the stone up, so the story gets null and a sentence that is already
    // whole.
    Story().Tells(nullptr,
                  Format(Story().Pick({"A spirit stone rises at {0}", "A spirit stone comes up at {0}",
                                       "Something glows at {0}: a spirit stone"}),
                         Place(tile)));
}

void JourneyTeller::OnSpiritStoneCollected(Tile* tile, Creature* collector) {
    Story().Does(collector, Format(collector->IsHero() ? "picks up a spirit stone at {0}"
                                                       : "smashes the spirit stone at {0}",
                                   Place(tile)));
}

void JourneyTeller::OnExploreEnd(Hero* hero, const ExploreResolution& resolution, Card* card) {
    using enum ExploreResolutionType;
    const Creature* creature = hero->Creature();
    const std::string place = Place(creature->GetTile());
    std::string find;
    // Resource and Card only fill in what was found and go on to the shared sentence at the end.
    // The other results return from within the switch, so they never reach it with an empty find.
    switch (resolution.ResolutionType) {
        case Resource:
            find = Format("{0} {1}", resolution.StatValue, ToLocalizedString(resolution.StatType));
            break;
        case Card: find = NameFor(card); break;
        case Bane: return Story().Does(creature, "wakes a Bane in", place);
        case Portal:
            return Story().Does(
                creature, Format("falls through a hole in {0} and comes out at {1}", place,
                                 Place(BaseGame::Instance()->TileManager()->GetTile(resolution.PortalPos))));
        // Spirit Stones and forced equipment are told as what they are.
        case SpiritStone:
        case ForceEquipCard: return;
        case Nothing:
            return Story().Does(
                creature,
                Format(Story().Pick({"searches {0} and finds dust", "finds nothing in {0}"}), place));
    }
    // The numbers let a wording name the find, {0}, and the place, {1}, in either order.
    Story().Does(
        creature,
        Format(Story().Pick({"finds {0} in {1}", "brings {0} out of {1}", "searches {1} and finds {0}"}),
               find, place));
}

}  // namespace Veskaran::QuorvelEngine
