#pragma once

#include <array>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/ai/simulation/SimChangeResult.h"
#include "engine/ai/simulation/SimScore.h"

namespace Veskaran::QuorvelEngine {

// The kind of step that opens a level.
ENUM(SimChangeSourceType, int, None, DefenderCombatResult, CachePeril, ApplyPeril, Peril, CacheCombat,
     ApplyCombat, Combat, CacheTileEncounter, ApplyTileEncounter, TileEncounter, CacheCardPlay, ApplyCardPlay,
     CardPlay, PreCardPlay)

// A copy of a rules object that a computer player tries things out on. What happens to it while a level is
// open can be kept as a result and is undone when the level is closed; level 0 is the match as it stands.
// Copies form trees, and every operation here goes through the whole tree below, parents first.
class Simulatable {
public:
    static constexpr int SimChangeCount = 20;

    Simulatable(const Simulatable&) = delete;
    Simulatable& operator=(const Simulatable&) = delete;

    int SimChangeIndex() const { return _simChangeIndex; }
    const std::vector<Simulatable*>& ChildSimulatables() const { return _children; }
    const NewAIConfig& AIConfig() const { return _aiConfig; }

    // Copies the live object anew, at level 0.
    void UpdateSimState();

    // A level beyond the last is refused with an error, and its revert is passed over.
    void StartSimChange(SimChangeSourceType source);
    void RevertCurrentSimChange();
    // The changes that the open level has made so far.
    SimChangeResult GetSimChange();
    // Makes such changes again, on a new level or on the open one. They are taken to happen on the tile.
    void ApplySimChange(SimChangeSourceType source, const SimChangeResult& simResult, Tile* tile);
    void ApplySimChangeToCurrentChange(const SimChangeResult& simResult, Tile* tile);

    float GetScore() const { return GetSimScore().TotalScore(); }
    SimScore GetSimScore(bool recordsBreakdown = false) const;

protected:
    explicit Simulatable(const NewAIConfig& aiConfig) : _aiConfig(aiConfig) {}
    ~Simulatable() = default;

    void AddChild(Simulatable& child) { _children.push_back(&child); }

private:
    // Each copy's own part in the operations above.
    virtual void CopyLiveState() = 0;
    virtual void OpenLevel() = 0;
    virtual void CloseLevel() = 0;
    virtual void FillOwnChange(SimChangeResult& result) const = 0;
    virtual void ApplyOwnChange(const SimChangeResult& result, Tile* tile) = 0;
    virtual void FillOwnScore(SimScore& score) const = 0;

    void FillSimChange(SimChangeResult& result) const;
    void FillSimScore(SimScore& score) const;

    const NewAIConfig& _aiConfig;
    std::vector<Simulatable*> _children;
    int _simChangeIndex = 0;
    int _refusedLevelCount = 0;
    int _lastSimChangeId = 100000;
};

// The levels of one kind of copy. Each remembers the state in which it was opened, so a revert is exact
// whatever the rules have done meanwhile, and a change is the difference to that state.
template <class State, class Change>
class SimChangeStack : public Simulatable {
protected:
    using Simulatable::Simulatable;
    ~SimChangeStack() = default;

private:
    // States are used again and again, with the room that their lists have grown to.
    virtual void SaveState(State& state) const = 0;
    virtual void RestoreState(const State& state) = 0;
    virtual Change ChangeSince(const State& state) const = 0;
    virtual void Redo(const Change& change, Tile* tile) = 0;

    void OpenLevel() final { SaveState(_states[Top()]); }
    void CloseLevel() final { RestoreState(_states[Top()]); }
    void FillOwnChange(SimChangeResult& result) const final {
        result.Slot<Change>() = ChangeSince(_states[Top()]);
    }
    void ApplyOwnChange(const SimChangeResult& result, Tile* tile) final {
        if (const std::optional<Change>& change = result.Slot<Change>()) Redo(*change, tile);
    }

    size_t Top() const { return size_t(SimChangeIndex() - 1); }

    std::array<State, SimChangeCount - 1> _states{};
};

// Keeps a level open to the end of a scope.
class SimLevel {
public:
    SimLevel(Simulatable& copy, SimChangeSourceType source) : _copy(copy) { copy.StartSimChange(source); }
    ~SimLevel() { _copy.RevertCurrentSimChange(); }
    SimLevel(const SimLevel&) = delete;
    SimLevel& operator=(const SimLevel&) = delete;

private:
    Simulatable& _copy;
};

// For the copy of a class that leaves saving to those derived from it: no saved match holds a copy.
template <class Base>
class NeverSaved : public Base {
public:
    const Common::SavedClass& GetSavedClass() const final {
        static const Common::SavedClass savedClass{"NeverSaved"};
        return savedClass;
    }
    void ListSavedMembers(Common::MemberList&) final {}
};

}  // namespace Veskaran::QuorvelEngine
