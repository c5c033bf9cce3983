#include "engine/core/SaveCheck.h"

#include <algorithm>
#include <unordered_set>

#include "common/text/Format.h"
#include "engine/board/HexGrid.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::MemberList;
using Common::TypeOf;
using Common::ValueKind;
using Common::ValueType;

// The links that may lead nowhere.
constexpr std::string_view OptionalLinks[] = {
    "_hero",         "_peril",     "ActiveQuest",   "_specialStatuses", "_itemDeck",
    "_trickeryDeck", "_spellDeck", "_treasureDeck", "_followerDeck"};
// Where objects, cards and quests have their ids.
constexpr std::string_view NamingMembers[] = {"_instanceId", "InstanceId", "_serializedQuestInfoDictionary"};
// The plan of a computer player may aim at somebody who is gone.
constexpr std::string_view FreeIds[] = {"CreatureInstanceId"};

template <size_t N>
bool IsOneOf(const std::string_view (&names)[N], std::string_view name) {
    return std::ranges::find(names, name) != std::end(names);
}

// Visits everything that a match holds: first to learn the ids that there are, then to find a fault.
class SaveWalk {
public:
    explicit SaveWalk(const HexGrid& grid) : _grid(grid) {}

    std::string FindFault(const MemberList& match) {
        Visit(match);
        _isNaming = false;
        return Visit(match) ? "" : _fault;
    }

private:
    bool Visit(const MemberList& members) {
        return std::ranges::all_of(members, [this](const MemberList::Member& member) {
            return Visit(*member.Name, *member.Type, member.Address) || Fail(*member.Name);
        });
    }

    // Elements bear the name of the member that holds them.
    bool Visit(std::string_view name, const ValueType& type, const void* value) {
        if (&type == &TypeOf<InstanceId>()) return VisitId(name, *static_cast<const InstanceId*>(value));
        if (&type == &TypeOf<TurnTakerId>()) {
            const auto id = int32_t(*static_cast<const TurnTakerId*>(value));
            return _isNaming || (id >= 0 && id <= SeatCount) || _ids.contains(id);
        }
        if (&type == &TypeOf<Pos>()) {
            const Pos pos = *static_cast<const Pos*>(value);
            return _isNaming || pos == Pos::InvalidPos || _grid.IsInBounds(pos);
        }
        switch (type.Kind) {
            case ValueKind::Record: return Visit(Common::MembersOf({const_cast<void*>(value), type}));
            case ValueKind::Object: return VisitObject(name, type.Object->Get(value));
            case ValueKind::Optional:
            case ValueKind::List:
            case ValueKind::Map: return VisitContainer(name, *type.Container, value);
            default: return true;
        }
    }

    bool VisitId(std::string_view name, InstanceId id) {
        if (_isNaming && IsOneOf(NamingMembers, name)) _ids.insert(int32_t(id));
        return _isNaming || id == InstanceId::Invalid || _ids.contains(int32_t(id)) || IsOneOf(FreeIds, name);
    }

    bool VisitObject(std::string_view name, Common::SavedObject* object) {
        if (!object) return _isNaming || IsOneOf(OptionalLinks, name);
        MemberList members;
        object->ListSavedMembers(members);
        return Visit(members);
    }

    bool VisitContainer(std::string_view name, const Common::ContainerAccess& access, const void* container) {
        for (size_t index = 0, count = access.Count(container); index < count; ++index) {
            if (access.Key && !Visit(name, access.Key(), access.KeyAt(container, index))) return false;
            if (!Visit(name, access.Element(), access.At(container, index))) return false;
        }
        return true;
    }

    // The names that lead to the fault.
    bool Fail(const std::string& name) {
        _fault = name + (_fault.empty() ? "" : "." + _fault);
        return false;
    }

    static constexpr int SeatCount = 4;

    const HexGrid& _grid;
    bool _isNaming = true;
    std::unordered_set<int32_t> _ids;
    std::string _fault;
};

}  // namespace

std::string FindSaveFault(const MemberList& match, const HexGrid& grid) {
    return SaveWalk(grid).FindFault(match);
}

}  // namespace Veskaran::QuorvelEngine
