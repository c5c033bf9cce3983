#pragma once

#include <map>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// The English texts that stand inside authored records. A text's key is the prefix of its asset and the path
// of member names that leads to it, in capitals: QUEST_RAT_1_3_QUESTINFODATA_ACTIONS_0_ACTIONTEXT.
class ContentTexts {
public:
    // Takes the texts that players read out of the members and leaves their keys in their places.
    void TakeFrom(const std::string& path, const Common::MemberList& members);

    const std::map<std::string, std::string>& All() const { return _texts; }

private:
    void Take(const std::string& path, const Common::ValueType& type, void* value);

    std::map<std::string, std::string> _texts;
};

}  // namespace Veskaran::QuorvelEngine
