#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "common/saving/SavedMath.h"
#include "data/content/ContentColor.h"

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

// Reads content/stage/KIND.jsonc and the files below content/stage/KIND/, each an object of records by name,
// into the places that "add" gives. A record may start "From" another. Without a report, mistakes are logged.
void ReadStageRecords(std::string_view kind,
                      const std::function<Veskaran::Common::MemberValue(const std::string& name)>& add,
                      Veskaran::QuorvelEngine::ContentReport* report = nullptr);

// One record from a text that is no file of the content. Mistakes are logged under the name.
void ReadStageRecord(const std::string& name, std::string_view text, Veskaran::Common::MemberValue target);

// The stage's records of one kind, such as its fonts; they are read when the first is asked for.
template <class T>
class StageRecords {
public:
    explicit StageRecords(std::string_view kind) : _kind(kind) {}

    // Null when there is none.
    const T* Find(std::string_view name) {
        const auto found = All().find(name);
        return found == _records.end() ? nullptr : &found->second;
    }
    const std::map<std::string, T, std::less<>>& All() {
        if (!std::exchange(_isRead, true)) Read(_records, nullptr);
        return _records;
    }
    void AddText(const std::string& name, std::string_view text) {
        All();
        ReadStageRecord(name, text, Veskaran::Common::MemberValue(_records[name]));
    }
    // Reads the files once more, only to report their mistakes.
    void Check(Veskaran::QuorvelEngine::ContentReport& report) const {
        std::map<std::string, T, std::less<>> records;
        Read(records, &report);
    }

private:
    void Read(auto& records, Veskaran::QuorvelEngine::ContentReport* report) const {
        ReadStageRecords(
            _kind, [&](const std::string& name) { return Veskaran::Common::MemberValue(records[name]); },
            report);
    }

    std::string_view _kind;
    std::map<std::string, T, std::less<>> _records;
    bool _isRead = false;
};

}  // namespace Vantle
