/*
 * Records a text of the whole match at each end of a turn, and compares the records of two
 * matches. OnFinishedEvent fills the present record while Look, called after each frame, says that
 * a match runs. Look also shifts the records when the next match begins, so Compare still works
 * after a match has ended.
 */
#include "piloting/Courses.h"

#include <algorithm>
#include <utility>

#include "common/text/Format.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "piloting/Step.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using Veskaran::Common::Format;

namespace {

// Compare tests these texts for equality, so a value that is left out here can differ unnoticed.
std::string DescribeMatch(const BaseGame& game) {
    std::string text = Format("phase {0}", game.TurnManager()->PhaseCount());
    for (const Creature* creature : game.Creatures()) {
        const CreatureStats& stats = *creature->CreatureStats();
        text += Format("\n  {0} at {1} {2}: health {3}, rot {4}, prestige {5}, gold {6}, magic {7}",
                       creature->AssetIdString(), creature->MapPos().x, creature->MapPos().y, stats.Health(),
                       stats.Rot(), stats.Prestige(), stats.Gold(), stats.Magic());
    }
    for (const Player* player : game.Players()) {
        text += "\n  hand:";
        for (const Card* card : player->Cards()) text += " " + card->AssetIdString();
    }
    return text;
}

}  // namespace

Courses::Courses() {
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Courses::OnFinishedEvent);
}

void Courses::Look(bool isMatchRunning) {
    // Passes only in the frame where a match begins. The record just made then becomes the last
    // one, and the new one starts empty.
    if (std::exchange(_isMatchRunning, isMatchRunning) || !isMatchRunning) return;
    _last = std::exchange(_present, {});
    _hasThrown = false;
}

void Courses::OnFinishedEvent(const NetworkGameEvent* event) {
    const std::string name(event->Class().Name());
    // Noted before the turn's end is looked at, so the turn of the first throw and those after it
    // aren't recorded.
    _hasThrown |= name == "LaunchDice";
    if (name == "EndTurn" && _isMatchRunning && !_hasThrown)
        _present.push_back(DescribeMatch(*BaseGame::Instance()));
}

size_t Courses::Compare() const {
    // Only turns that both records have are compared: with 5 and 3 turns, the first 3.
    const size_t turns = std::min(_last.size(), _present.size());
    for (size_t turn = 0; turn < turns; ++turn)
        if (_last[turn] != _present[turn])
            throw StepFailure(Format("The matches part in turn {0}. Before:\n{1}\nNow:\n{2}", turn + 1,
                                     _last[turn], _present[turn]));
    return turns;
}

}  // namespace Piloting
