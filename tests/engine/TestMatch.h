#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

struct PrologueConfig;

// The current match for as long as it lives, on a small board that is written down as text:
//
//     TestMatch match({". s .",    // row 0; every second row is one tile shorter
//                      " f .",
//                      ". . ."});
//     Creature* hero = match.AddHero({0, 0}, {{CreatureStatsType::Rot, 5}});
//     match.MoveTo(hero, {1, 0});
//
// Events are processed at once. What waits for the views goes on in Settle.
class TestMatch {
public:
    using Rows = std::vector<std::string_view>;
    using Stats = std::initializer_list<std::pair<CreatureStatsType, int>>;

    // Tiles: . plains, w swamp (1 damage), f forest, m mountains (2 action points), o stone circle (heals 1),
    // s settlement, d dungeon, c clan castle (warded), N E S W the King's palace. The King's own tile is
    // always there.
    explicit TestMatch(const Rows& rows = {". . . .", " . . .", ". . . .", " . . ."},
                       const PrologueConfig* prologue = nullptr);
    ~TestMatch();

    BaseGame* operator->() const { return BaseGame::Instance(); }
    GameConfig& Config() { return _config; }
    // By zig-zag coordinates, as they stand in the text.
    static Pos At(int column, int row);
    static QuorvelEngine::Tile* Tile(Pos pos);

    // Every hero has a player of its own; the first one's sits at this device. Unless told otherwise,
    // creatures have 5 Body and Health, 3 Fight and action points, and 2 Wits and Spirit.
    Creature* AddHero(Pos pos, Stats stats = {});
    Bane* AddBane(Pos pos, Stats stats = {});
    KingsGuard* AddKingsGuard(Pos pos, Stats stats = {});
    King* AddKing(Stats stats = {});

    // Makes an authored record known, as the game database would.
    template <class T>
    const T* AddRecord(T record) {
        const auto* added = new T(std::move(record));
        _records.emplace_back(added);
        RegisterRecords();
        return added;
    }
    // A temporary card, in the hero's hand if one is given.
    Card* AddCard(const CardDefinition& definition, const Creature* holder = nullptr);

    // From here on it is the creature's turn.
    void GiveTurn(Creature* creature);
    // The creature spends an action on entering the tile, to the end of what follows. Its turn has to be
    // given before.
    void MoveTo(Creature* creature, Pos pos);
    // Until nothing more happens.
    void Settle();

private:
    void RegisterRecords() const;
    void SetupBoard(const Rows& rows);
    Player* AddPlayer();
    template <class TCreature>
    TCreature* Join(TCreature* npc, Stats stats);

    Pump _pump;
    MatchPresenter _presenter{_pump};
    GameConfig _config;
    std::vector<std::unique_ptr<const EngineData>> _records;
};

}  // namespace Veskaran::QuorvelEngine
