/*
 * Answers for the local player from the moment the component wakes in a running game until the
 * game is cleared or the component is destroyed. The flags are read once, on waking, so later
 * changes have no effect.
 */
#include "tests/client/match/StandInAnswers.h"

#include "client/session/MetaGame.h"
#include "engine/core/BaseGame.h"
#include "engine/presenter/LocalPlayerAnswers.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::LocalPlayerAnswers;

SAVED_MEMBERS(StandInAnswers, Moves, Draws, Rumours, Quests, Declarations)

StandInAnswers::StandInAnswers() = default;
// Defined here because the unique_ptr needs the complete LocalPlayerAnswers, which the header only
// declares.
StandInAnswers::~StandInAnswers() = default;

void StandInAnswers::OnWake() {
    if (!QuorvelEngine::BaseGame::HasInstance()) return;
    _messages.Add<MetaGame::Message::ClearGame>(this, &StandInAnswers::LetGo);
    _answers = std::make_unique<LocalPlayerAnswers>(
        MetaGame::Instance()->Pump(), Moves ? &LocalPlayerAnswers::Wander : nullptr,
        LocalPlayerAnswers::Duties{Draws, Rumours, Quests, Declarations, false});
}

void StandInAnswers::LetGo() {
    _messages.Clear();
    _answers.reset();
}

}  // namespace Veskaran::QuorvelVantle
