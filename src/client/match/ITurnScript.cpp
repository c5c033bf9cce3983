#include "client/match/ITurnScript.h"

#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

bool ITurnScript::OfferStartOfTurn(QuorvelEngine::ITurnTaker* turnTaker, const AcceptStartOfTurn& accept) {
    auto* script = Vantle::World::Find<ITurnScript>();
    return script && script->TakeStartOfTurn(turnTaker, accept);
}

}  // namespace Veskaran::QuorvelVantle
