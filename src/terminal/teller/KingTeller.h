#pragma once

#include "engine/Forward.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells what the King declares, in his own words.
class KingTeller : Teller {
public:
    explicit KingTeller(Telling& telling);

private:
    void OnDeclare(KingsDeclaration* declaration);
};

}  // namespace Veskaran::QuorvelEngine
