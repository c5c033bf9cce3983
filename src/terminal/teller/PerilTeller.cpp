/*
 * Tells how a hero's meeting with a peril turns out. A loss is told from PreTakePerilEffect and a
 * win from Resolve, and both go through TellMeeting, which puts the peril, its owner and the place
 * into the wording it is given.
 */
#include "terminal/teller/PerilTeller.h"

#include "engine/cards/Card.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

PerilTeller::PerilTeller(Telling& telling) : Teller(telling) {
    _messages.Add<PerilChallenge::Message::PreTakePerilEffect>(this, &PerilTeller::OnPreTakePerilEffect);
    _messages.Add<PerilChallenge::Message::Resolve>(this, &PerilTeller::OnResolve);
}

void PerilTeller::OnPreTakePerilEffect(Player* player) {
    // The message brings only the player, so the peril comes from the running challenge. Without
    // one, nothing is told.
    if (const PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge())
        TellMeeting(
            player->Creature(), *challenge->Peril(),
            Story().Pick({"walks into {0} at {1}", "is caught by {0} at {1}", "falls for {0} at {1}"}));
}

void PerilTeller::OnResolve(PerilChallenge* challenge, PerilChallengeResult result) {
    // Other results stay silent, or a loss would be told twice.
    if (result == PerilChallengeResult::Win)
        TellMeeting(challenge->Player()->Creature(), *challenge->Peril(),
                    Story().Pick({"gets past {0} at {1}", "sees through {0} at {1}", "outwits {0} at {1}"}));
}

void PerilTeller::TellMeeting(const Creature* hero, const Peril& peril, std::string_view wording) {
    const Creature* layer = peril.Owner() ? peril.Owner()->Creature() : nullptr;
    std::string name = NameFor(peril.Card());
    // A hero's own peril becomes "her own" and its name, and another hero's gets that hero's name
    // with "'s". One without an owner, or whose owner is no hero, keeps the bare name of its card.
    if (layer && layer->IsHero())
        name = (layer == hero ? std::string(PronounsOf(hero).Possessive) + " own" : NameFor(layer) + "'s") +
               " " + name;
    std::string meeting = Common::Format(wording, name, Place(peril.Tile()));
    if (const std::string rule = NewRule(*peril.Card()); !rule.empty())
        meeting += Coloured(Common::Format(" ({0})", rule), Ink::Grey);
    Story().Does(hero, meeting);
}

}  // namespace Veskaran::QuorvelEngine
