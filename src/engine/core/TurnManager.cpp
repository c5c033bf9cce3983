/*
 * Keeps who takes part in turns and in what order. Turn takers are held as pointers sorted by id
 * for quick lookup, while the turn list holds ids in order of priority for the current phase, and
 * _turnIndex marks a place in it. Adding and removing move the index along, so that the same one
 * stays current. Queries turn ids back into pointers and get null for an id whose turn taker is
 * absent.
 */
#include "engine/core/TurnManager.h"

#include <algorithm>
#include <set>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelEngine {

// The pointers in _turnTakers aren't saved. The ids of a restored list lead to somebody again once
// AddTurnTaker has been called for them.
SAVED_MEMBERS(TurnManager, _currentPhase, _nextPhase, _circadianPeriod, _phaseCount, _phaseChangeRequired,
              _enabled, _currentTurnTakerId, _turnList, _turnIndex)

namespace {

// Needs _turnTakers sorted by id. With ids 2, 5 and 9, looking for 6 gives the place of 9, so
// callers must compare the id that they find and check for the end.
auto PlaceOfTurnTaker(const std::vector<ITurnTaker*>& turnTakers, TurnTakerId id) {
    return std::lower_bound(
        turnTakers.begin(), turnTakers.end(), id,
        [](const ITurnTaker* turnTaker, TurnTakerId sought) { return turnTaker->Id() < sought; });
}

Player* ToPlayer(ITurnTaker* turnTaker) { return turnTaker ? turnTaker->AsPlayer() : nullptr; }

}  // namespace

void TurnManager::Setup() {
    if (const PrologueConfig* prologue = BaseGame::Instance()->PrologueConfig()) {
        _currentPhase = prologue->StartCurrentPhase;
        _nextPhase = prologue->StartNextPhase;
        _circadianPeriod = prologue->StartCircadianPeriod;
        _phaseCount = prologue->StartPhaseCount;
    } else {
        _currentPhase = PhaseType::Day;
        // Both are Day because StartNewPhase makes the next phase current: the first call gives
        // Day followed by Night.
        _nextPhase = PhaseType::Day;
    }
    _enabled = true;
}

void TurnManager::Reset() { _turnList.clear(); }

void TurnManager::AddTurnTaker(ITurnTaker* turnTaker) {
    const TurnTakerId id = turnTaker->Id();
    const auto place = PlaceOfTurnTaker(_turnTakers, id);
    // The first holder of an id keeps it; the second is refused before anything changes.
    if (place != _turnTakers.end() && (*place)->Id() == id)
        return Log::Error("Turn taker {0} has the id of {1}", turnTaker, *place);
    _turnTakers.insert(place, turnTaker);
    // The newcomer takes over the place of somebody who left with the same id.
    if (PositionInTurnList(id) >= 0) return;

    if (TakesTurnInCurrentPhase(turnTaker)) {
        InsertIntoTurnList(turnTaker);
        // With B current at index 1, a newcomer at position 0 pushes B to 2, and the index
        // follows.
        if (PositionInTurnList(id) <= _turnIndex) ++_turnIndex;
    }
    Message::TurnTakerAdd::Send(turnTaker);
}

// Without removeFromTurnList the id keeps its place in the list, where a successor with the same
// id can take over.
void TurnManager::RemoveTurnTaker(ITurnTaker* turnTaker, bool removeFromTurnList) {
    if (removeFromTurnList) {
        Message::TurnTakerRemove::Send(turnTaker);
        const int position = PositionInTurnList(turnTaker->Id());
        // The King stands at the first position and leaves only with the match; the prologue may do without
        // him.
        const int first = BaseGame::Instance()->IsPrologue() ? 0 : 1;
        // Removing the current one at position 2 sets the index to 1, so the next step reaches
        // whoever moved up to 2. In the prologue, removing position 0 can give -1, from which the
        // next is 0. The position has to be read before the erase.
        if (position >= first && position <= _turnIndex) --_turnIndex;
        std::erase(_turnList, turnTaker->Id());
    }
    std::erase(_turnTakers, turnTaker);
}

ITurnTaker* TurnManager::GetTurnTaker(TurnTakerId id) const {
    const auto place = PlaceOfTurnTaker(_turnTakers, id);
    return place != _turnTakers.end() && (*place)->Id() == id ? *place : nullptr;
}

void TurnManager::SetCurrent(const ITurnTaker* turnTaker) {
    _currentTurnTakerId = turnTaker ? turnTaker->Id() : TurnTakerId::Invalid;
}

Creature* TurnManager::CurrentCreature() const {
    const ITurnTaker* current = Current();
    return current ? current->Creature() : nullptr;
}

bool TurnManager::HasHadTurn(const ITurnTaker* turnTaker) const {
    if (turnTaker->IsOnTurn() || _phaseChangeRequired) return true;
    const auto place = std::ranges::find(_turnList, turnTaker->Id());
    // Somebody who isn't listed is found at the end and so counts as not having had a turn.
    // Without a current one, the end would stand for it and all listed ones would seem done, hence
    // the first check.
    return Current() && place < std::ranges::find(_turnList, _currentTurnTakerId);
}

void TurnManager::UpdateTurnList() {
    _turnList.clear();
    // Goes through them by rising id, so equal priorities end up in order of id.
    for (const ITurnTaker* turnTaker : _turnTakers)
        if (TakesTurnInCurrentPhase(turnTaker)) InsertIntoTurnList(turnTaker);
    _turnIndex = 0;
    SetCurrent(_turnList.empty() ? nullptr : GetTurnTaker(_turnList.front()));
}

void TurnManager::LogTurnList() const {
    for (const ITurnTaker* turnTaker : TurnTakerOrderList())
        Log::Trace(LogTag::TurnManager, "In the turn list: {0}", turnTaker);
}

ITurnTaker* TurnManager::GetNextInTurnList() const {
    if (_turnList.empty()) return nullptr;
    return GetTurnTaker(_turnList[size_t(_turnIndex + 1) % _turnList.size()]);
}

ITurnTaker* TurnManager::GetPreviousInTurnList() const {
    if (_turnList.empty()) return nullptr;
    // From index 0 it wraps round to the last.
    return GetTurnTaker(_turnIndex > 0 ? _turnList[size_t(_turnIndex - 1)] : _turnList.back());
}

Player* TurnManager::GetNextPlayerInOrder() const {
    const size_t count = _turnList.size();
    // Stops short of a full round, so the one at the current index is never the answer; a list of
    // one gives null.
    for (size_t step = 1; step < count; ++step)
        if (Player* player = ToPlayer(GetTurnTaker(_turnList[(size_t(_turnIndex) + step) % count])))
            return player;
    return nullptr;
}

std::vector<ITurnTaker*> TurnManager::TurnTakerOrderList() const {
    std::vector<ITurnTaker*> turnTakers;
    // Ids without a turn taker leave null entries here, so places match those in the list;
    // PlayersInOrder skips them.
    for (TurnTakerId id : _turnList) turnTakers.push_back(GetTurnTaker(id));
    return turnTakers;
}

std::vector<Player*> TurnManager::PlayersInOrder() const {
    std::vector<Player*> players;
    for (TurnTakerId id : _turnList)
        if (Player* player = ToPlayer(GetTurnTaker(id))) players.push_back(player);
    return players;
}

void TurnManager::OverrideTurnIndex(int turnIndex) {
    if (BaseGame::Instance()->IsMultiplayer())
        Log::Error("Cannot use TurnManager.OverrideTurnIndex in GameMode.Multiplayer.");
    else
        _turnIndex = turnIndex;
}

bool TurnManager::IsTurnListSound() const {
    const std::set<TurnTakerId> listed(_turnList.begin(), _turnList.end());
    // Refuses duplicates and an index out of range: as size_t, -1 becomes huge and fails. An index
    // equal to the size passes while nobody is current.
    return listed.size() == _turnList.size() && size_t(_turnIndex) <= _turnList.size() &&
           (_currentTurnTakerId == TurnTakerId::Invalid ||
            PositionInTurnList(_currentTurnTakerId) == _turnIndex);
}

int TurnManager::PositionInTurnList(TurnTakerId id) const {
    const auto found = std::find(_turnList.begin(), _turnList.end(), id);
    return found == _turnList.end() ? -1 : int(found - _turnList.begin());
}

// Behind everybody whose priority is the same.
void TurnManager::InsertIntoTurnList(const ITurnTaker* turnTaker) {
    // With priorities 0, 1, 1, 2, a new 1 goes to position 3, before the 2. Ids whose turn taker
    // is absent are stepped over.
    const auto later = std::find_if(_turnList.begin(), _turnList.end(), [&](TurnTakerId id) {
        const ITurnTaker* other = GetTurnTaker(id);
        return other && other->TurnPriority() > turnTaker->TurnPriority();
    });
    _turnList.insert(later, turnTaker->Id());
}

bool TurnManager::TakesTurnInCurrentPhase(const ITurnTaker* turnTaker) const {
    const std::vector<PhaseType>& phases = turnTaker->ActivePhases();
    const bool isActive = Common::Contains(phases, _currentPhase);
    // Being active in the phase isn't enough for one that ignores its first turn: it also stays
    // out while TurnIndex() is 0.
    return isActive && !(turnTaker->IgnoreFirstTurn() && TurnIndex() == 0);
}

}  // namespace Veskaran::QuorvelEngine
