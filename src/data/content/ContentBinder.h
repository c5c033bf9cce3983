#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/saving/Saved.h"
#include "data/content/ContentNode.h"
#include "data/content/ContentReport.h"

namespace Veskaran::QuorvelEngine {

// Fills records from an authored file, by the names of their stored members; what isn't written keeps its
// default.
//
// Enumerations are written by name (one without members takes the hash of any name), sets of flags as a list
// of names, assets by id. A list of pairs may be written as an object: {"Health": -2} for [{"StatsType":
// "Health", "StatsAmount": -2}]. A class may have short forms of its own.
class ContentBinder {
public:
    // Reads a value in its class's own form; false leaves it to the general one.
    using Form = bool (*)(ContentBinder& binder, const ContentNode& node, void* value);
    static void RegisterForm(const Common::SavedClass& savedClass, Form form);

    // The class of the value that a form is asked to read, for a form that serves several.
    const Common::SavedClass& ClassBeingRead() const { return *_classBeingRead; }

    // The numbers that make sense. Others are reported and left out, so that no mistake in a file can overrun
    // the rules' arithmetic.
    struct NumberRange {
        double Lowest = -1000;
        double Highest = 1000;
    };
    // Sets the range for members of this name, whatever class they stand in.
    static void RegisterRange(std::string_view member, NumberRange range);

    // For files whose numbers never reach the rules.
    void AllowAnyNumber() { _allowsAnyNumber = true; }

    struct AssetReference {
        std::string Id;
        ContentPlace Place;
    };

    ContentBinder(std::string file, ContentReport& report) : _file(std::move(file)), _report(report) {}

    void ReadMembers(const ContentNode& object, const Common::MemberList& members);
    // Reads one value of an object into the member of its name.
    void ReadMember(std::string_view name, const ContentNode& node, const Common::MemberList& members);
    void Read(const ContentNode& node, Common::MemberValue value);

    // Every asset that the file has named, to be looked for once all files are read.
    const std::vector<AssetReference>& References() const { return _references; }

    ContentPlace PlaceOf(const ContentNode& node) const { return {_file, node.Line}; }
    void SetPlaceOf(const void* asset, const ContentNode& node) { _report.SetPlace(asset, PlaceOf(node)); }
    template <class... T>
    void Report(const ContentNode& node, std::string_view message, const T&... arguments) {
        _report.Add(PlaceOf(node), message, arguments...);
    }

private:
    // The numbers from which and up to which something is drawn: "AttackKingMinRound" and
    // "AttackKingMaxRound".
    void CheckBounds(const ContentNode& object, const Common::MemberList& members);
    void ReadNumber(const ContentNode& node, const Common::ValueType& type, void* target);
    void ReadEnumeration(const ContentNode& node, const Common::ValueType& type, void* target);
    void ReadRecord(const ContentNode& node, const Common::ValueType& type, void* target);
    void ReadList(const ContentNode& node, const Common::ValueType& type, void* target);
    void ReadPairs(const ContentNode& node, const Common::ValueType& type, void* target);
    void ReadMap(const ContentNode& node, const Common::ValueType& type, void* target);

    std::string _file;
    ContentReport& _report;
    const Common::SavedClass* _classBeingRead = nullptr;
    bool _allowsAnyNumber = false;
    NumberRange _range;  // of the member that is being read
    std::vector<AssetReference> _references;
};

}  // namespace Veskaran::QuorvelEngine
