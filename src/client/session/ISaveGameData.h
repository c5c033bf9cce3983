#pragma once

namespace Veskaran::Common {
class MemberList;
}

namespace Veskaran::QuorvelEngine {

// A component of the board's scene with something to keep in a saved match. It is found by itself:
//
//     void StatusFeed::ListSaveGameData(Common::MemberList& members) {
//         static const Common::MemberNames names("StatusFeedData");
//         members.Add(names, {_saveGameData});
//     }
//
// The names must differ from those of all other components.
class ISaveGameData {
public:
    virtual void ListSaveGameData(Common::MemberList& members) = 0;
    // Right before the members are written, and right after they have been read.
    virtual void OnSaveGamePreSerialize() {}
    virtual void OnSaveGameDeserialized() {}

protected:
    ~ISaveGameData() = default;
};

}  // namespace Veskaran::QuorvelEngine
