#include "engine/core/SaveCheck.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "engine/board/HexGrid.h"
#include "engine/board/Tile.h"
#include "engine/combat/Peril.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::MemberList;
using Common::TypeOf;
using Common::ValueKind;
using Common::ValueType;

// The tables below say what a saved match must hold so that it can be played. A row names a member, a member
// of one class, or all members of a class. What stands in a list goes by the list's name.

// The things that ids refer to.
enum class Thing { Seat, Hero, TurnTaker, Creature, Tile, Peril, Card, Quest, Count };

// Ids that must refer to something. Inside a thing of that kind, they must refer to that thing. All other ids
// may be none.
struct FirmId {
    std::string_view Member;
    Thing Named;
};
constexpr FirmId FirmIds[] = {{"_serializedPlayerId", Thing::Seat},
                              {"PlayerQuestData._playerId", Thing::Seat},
                              {"_playerPrestigeRanking", Thing::Seat},
                              {"_turnTakerId", Thing::Seat},
                              {"_serializedHeroId", Thing::Hero},
                              {"_serializedInitiatingHeroInstanceId", Thing::Hero},
                              {"_serializedTargetHeroInstanceId", Thing::Hero},
                              {"_turnList", Thing::TurnTaker},
                              {"_ownerTurnTakerId", Thing::TurnTaker},
                              {"_serializedCreatureId", Thing::Creature},
                              {"_serializedCreatureInstanceId", Thing::Creature},
                              {"_serializedHeroInstanceId", Thing::Creature},
                              {"TileInstanceId", Thing::Tile},
                              {"_serializedTileInstanceId", Thing::Tile},
                              {"_serializedPerilInstanceId", Thing::Peril},
                              {"Peril._serializedCardInstanceId", Thing::Card},
                              {"PactEffect._serializedCardInstanceId", Thing::Card},
                              {"_serializedQuestInfoInstanceId", Thing::Quest}};

// The members that give cards and quests their ids.
constexpr FirmId GivenIds[] = {{"CardInstanceData.InstanceId", Thing::Card},
                               {"_serializedQuestInfoDictionary", Thing::Quest}};

// Ids that may refer to something that is gone: a computer player's plan can aim at a creature that has died.
constexpr std::string_view FreeIds[] = {"PlannedCardPlayTarget.CreatureInstanceId"};

// The links that may lead nowhere.
constexpr std::string_view OptionalLinks[] = {
    "_hero",         "_peril",     "ActiveQuest",   "_specialStatuses", "_itemDeck",
    "_trickeryDeck", "_spellDeck", "_treasureDeck", "_followerDeck"};

// Numbers with which the rules would divide by nothing, count for ever, wait for a turn that never comes or
// look beyond a list.
struct Range {
    std::string_view Member;
    int64_t Least, Most;
};
constexpr Range Ranges[] = {{"_enabled", true, true},
                            {"_currentPhase", int(PhaseType::Night), int(PhaseType::Day)},
                            {"_nextPhase", int(PhaseType::Night), int(PhaseType::Day)},
                            {"_baseMovementCost", 0, 1000},
                            {"_rotPerTier", 1, 1000},
                            {"_nextPatrolTileIndex", 0, 1000},
                            {"_pathPos", 0, 1000},
                            {"_metaStrategy", int(VictoryType::DefeatKing), int(VictoryType::Rot)},
                            {"_palaceKingsGuardCount", 0, 1000},
                            {"_worldKingsGuardCount", 0, 1000},
                            {"StatsConfig", 0, 1000},
                            {"ExtraDiceCount", -1000, 1000},
                            {"_baseStats", 0, 1000},
                            {"_modifiedStats", 0, 1000}};

struct Place {
    std::string_view Class, Member;

    bool Is(std::string_view name) const {
        return name == Member || name == Class ||
               (name.size() == Class.size() + 1 + Member.size() && name.starts_with(Class) &&
                name.ends_with(Member));
    }
};

template <size_t N>
bool IsOneOf(const std::string_view (&names)[N], Place place) {
    return std::ranges::any_of(names, [place](std::string_view name) { return place.Is(name); });
}

template <class Row, size_t N>
const Row* FindRow(const Row (&rows)[N], Place place) {
    const Row* row = std::ranges::find_if(rows, [place](const Row& each) { return place.Is(each.Member); });
    return row == std::end(rows) ? nullptr : row;
}

int64_t NumberOf(const ValueType& type, const void* value) {
    switch (type.Size) {
        case 1: return *static_cast<const int8_t*>(value);
        case 4: return *static_cast<const int32_t*>(value);
        case 8: return *static_cast<const int64_t*>(value);
        default: return *static_cast<const int16_t*>(value);
    }
}

// A creature without Body could never live again.
bool IsAble(const Creature& creature) {
    return creature.GetSavedClass().Name == (creature.Hero() ? "Creature" : NameOf(creature.Type())) &&
           creature.CreatureStats() && creature.CreatureStats()->Body() > 0;
}

// An encounter is over only with its last step, so a list without one would never end.
bool HasBeginningAndEnd(const TileEncounterStates::List& steps) {
    return steps.size() >= 2 && steps.front() == TileEncounterState::Start &&
           steps.back() == TileEncounterState::Complete &&
           !std::ranges::count(steps, TileEncounterState::Invalid) &&
           std::set(steps.begin(), steps.end()).size() == steps.size();
}

// Visits everything that a match holds: first to learn what there is, then to find a fault.
class SaveWalk {
public:
    SaveWalk(const HexGrid& grid, const std::vector<InstanceId>& gone) : _grid(grid), _gone(gone) {}

    std::string FindFault(const MemberList& match) {
        if (!Visit("Game", match)) return _fault;
        _isLearning = false;
        return Visit("Game", match) ? "" : _fault;
    }

private:
    bool Visit(std::string_view ownerClass, const MemberList& members) {
        return std::ranges::all_of(members, [&](const MemberList::Member& member) {
            return Visit({ownerClass, *member.Name}, *member.Type, member.Address) || Fail(*member.Name);
        });
    }

    bool Visit(Place place, const ValueType& type, const void* value) {
        if (&type == &TypeOf<InstanceId>()) {
            auto& id = *static_cast<InstanceId*>(const_cast<void*>(value));
            // Ids of things that are gone are cleared, except for the card of an effect, which can't work
            // without it.
            if (!place.Is("_serializedCardInstanceId") && std::ranges::count(_gone, id))
                id = InstanceId::Invalid;
            return VisitId(place, int32_t(id));
        }
        if (&type == &TypeOf<TurnTakerId>())
            return VisitId(place, int32_t(*static_cast<const TurnTakerId*>(value)));
        if (&type == &TypeOf<PlayerId>())
            return VisitId(place, int32_t(*static_cast<const PlayerId*>(value)));
        if (&type == &TypeOf<Pos>()) {
            const Pos pos = *static_cast<const Pos*>(value);
            return pos == Pos::InvalidPos || _grid.IsInBounds(pos);
        }
        if (&type == &TypeOf<TileEncounterStates::List>())
            return HasBeginningAndEnd(*static_cast<const TileEncounterStates::List*>(value));
        // Only one has the turn. The next one may already be preparing for it.
        if (&type == &TypeOf<TurnState>() && *static_cast<const TurnState*>(value) > TurnState::PreparingTurn)
            return _isLearning || _own[size_t(Thing::TurnTaker)] == _currentTurnTaker;
        switch (type.Kind) {
            case ValueKind::Boolean:
            case ValueKind::Integer:
            case ValueKind::Enumeration: return VisitNumber(place, NumberOf(type, value));
            case ValueKind::Record: return Visit(type.Class().Name, Common::MembersOf({value, type}));
            case ValueKind::Object: return VisitObject(place, type.Object->Get(value));
            case ValueKind::Optional:
            case ValueKind::List:
            case ValueKind::Map: return VisitContainer(place, *type.Container, value);
            default: return true;
        }
    }

    static bool VisitNumber(Place place, int64_t number) {
        const Range* range = FindRow(Ranges, place);
        return !range || (number >= range->Least && number <= range->Most);
    }

    bool VisitId(Place place, int32_t id) {
        if (_isLearning) {
            if (place.Is("_currentTurnTakerId")) _currentTurnTaker = id;
            const FirmId* given = FindRow(GivenIds, place);
            return !given || _ids[size_t(given->Named)].insert(id).second;
        }
        if (IsOneOf(FreeIds, place)) return true;
        const FirmId* firm = FindRow(FirmIds, place);
        if (!firm)
            return id == 0 || std::ranges::any_of(_ids, [id](const auto& ids) { return ids.contains(id); });
        const int32_t own = _own[size_t(firm->Named)];
        return own ? id == own : _ids[size_t(firm->Named)].contains(id);
    }

    bool VisitObject(Place place, Common::SavedObject* object) {
        if (!object) return IsOneOf(OptionalLinks, place);
        if (place.Is("_specificManager") && object->GetSavedClass().Name != ClassOfOwnManager()) return false;
        MemberList members;
        object->ListSavedMembers(members);
        const auto outer = _own;
        const bool isSound = Enter(*object) && Visit(object->GetSavedClass().Name, members);
        _own = outer;
        return isSound;
    }

    bool VisitContainer(Place place, const Common::ContainerAccess& access, const void* container) {
        for (size_t index = 0, count = access.Count(container); index < count; ++index) {
            if (access.Key && !Visit(place, access.Key(), access.KeyAt(container, index))) return false;
            if (!Visit(place, access.Element(), access.At(container, index))) return false;
        }
        return true;
    }

    // The class that must manage the status effects of the creature, peril or tile that is being visited.
    std::string_view ClassOfOwnManager() const {
        if (_own[size_t(Thing::Creature)]) return "CreatureStatusEffectManager";
        return _own[size_t(Thing::Peril)] ? "PerilStatusEffectManager" : "TileStatusEffectManager";
    }

    // Notes that the members visited next are part of this object. False if it has no id, or another object
    // has the same.
    bool Enter(const Common::SavedObject& object) {
        if (const auto* player = dynamic_cast<const Player*>(&object)) {
            const auto seat = int32_t(player->Info().Id);
            return Name(Thing::Seat, seat) && Name(Thing::TurnTaker, seat) &&
                   (_isLearning || Name(Thing::Hero, _heroes[seat]));
        }
        if (const auto* creature = dynamic_cast<const Creature*>(&object)) {
            const auto id = int32_t(creature->InstanceId());
            if (!IsAble(*creature) || !Name(Thing::Creature, id)) return false;
            const Hero* hero = creature->Hero();
            if (!hero) return Name(Thing::TurnTaker, id);
            _ids[size_t(Thing::Hero)].insert(id);
            return !_isLearning || _heroes.emplace(int32_t(hero->TurnTakerId()), id).second;
        }
        if (const auto* tile = dynamic_cast<const Tile*>(&object))
            return Name(Thing::Tile, int32_t(tile->InstanceId()));
        const auto* peril = dynamic_cast<const Peril*>(&object);
        return !peril || Name(Thing::Peril, int32_t(peril->InstanceId()));
    }

    bool Name(Thing thing, int32_t id) {
        _own[size_t(thing)] = id;
        return id != 0 && (!_isLearning || _ids[size_t(thing)].insert(id).second);
    }

    // Adds a name to the path that leads to the fault, and returns false.
    bool Fail(const std::string& name) {
        _fault = name + (_fault.empty() ? "" : "." + _fault);
        return false;
    }

    const HexGrid& _grid;
    const std::vector<InstanceId>& _gone;
    bool _isLearning = true;
    std::array<std::set<int32_t>, size_t(Thing::Count)> _ids;
    std::map<int32_t, int32_t> _heroes;  // by seat
    int32_t _currentTurnTaker = 0;
    std::array<int32_t, size_t(Thing::Count)> _own{};  // ids of what the member is part of
    std::string _fault;
};

}  // namespace

std::string FindSaveFault(const MemberList& match, const HexGrid& grid, const std::vector<InstanceId>& gone) {
    return SaveWalk(grid, gone).FindFault(match);
}

}  // namespace Veskaran::QuorvelEngine
