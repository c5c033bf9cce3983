#pragma once

#include "terminal/teller/CardTeller.h"
#include "terminal/teller/FateTeller.h"
#include "terminal/teller/FightTeller.h"
#include "terminal/teller/FrameTeller.h"
#include "terminal/teller/JourneyTeller.h"
#include "terminal/teller/KingTeller.h"
#include "terminal/teller/PerilTeller.h"
#include "terminal/teller/QuestTeller.h"

namespace Veskaran::QuorvelEngine {

// Tells the running match as it goes. It only listens: the match is the same without it.
class MatchTeller {
public:
    MatchTeller(std::ostream& out, Paper paper) : _telling(out, paper) {}

private:
    Telling _telling;
    FrameTeller _frame{_telling};
    KingTeller _king{_telling};
    JourneyTeller _journeys{_telling};
    QuestTeller _quests{_telling};
    PerilTeller _perils{_telling};
    CardTeller _cards{_telling};
    // Later subscribers hear of things first, and a fight is told before what follows from it.
    FateTeller _fates{_telling};
    FightTeller _fights{_telling};
};

}  // namespace Veskaran::QuorvelEngine
