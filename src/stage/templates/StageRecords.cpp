/*
 * Reads named records from content files into places that the caller provides. ReadStageRecords
 * first gathers the records of all files in one map and only then reads them, so "From" may name a
 * record of a later file. ReadRecord fills the target with the base and then lays the record's own
 * fields over it.
 */
#include "stage/templates/StageRecords.h"

#include <deque>

#include "data/content/ContentBinder.h"
#include "stage/templates/ContentFiles.h"

namespace Vantle {
namespace {

using Veskaran::Common::MemberValue;
using Veskaran::QuorvelEngine::ContentBinder;
using Veskaran::QuorvelEngine::ContentNode;
using Veskaran::QuorvelEngine::ContentReport;

// The node belongs to a parsed file, which must stay in place while the records are read.
struct WrittenRecord {
    std::string File;
    const ContentNode* Node;
};
using WrittenRecords = std::map<std::string, WrittenRecord>;

void ReadRecord(const WrittenRecords& all, const WrittenRecord& record, MemberValue target,
                ContentReport& report, size_t depth) {
    ContentBinder binder(record.File, report);
    binder.AllowAnyNumber();
    // Without "From", the node is read whole, which also serves records that aren't objects.
    const ContentNode* from = record.Node->IsObject() ? record.Node->Find("From") : nullptr;
    if (!from) return binder.Read(*record.Node, target);

    const auto base = all.find(from->Text);
    // A chain without repeats among three records gets no deeper than 2. One that runs in a circle
    // is stopped at depth 4 and reported.
    if (base == all.end() || depth > all.size())
        binder.Report(*from, "there is no {0} to start from", from->Text);
    else
        ReadRecord(all, base->second, target, report, depth + 1);
    const Veskaran::Common::MemberList members = MembersOf(target);
    for (size_t i = 0; i < record.Node->Values.size(); ++i)
        if (record.Node->Names[i] != "From")
            binder.ReadMember(record.Node->Names[i], record.Node->Values[i], members);
}

}  // namespace

void ReadStageRecord(const std::string& name, std::string_view text, MemberValue target) {
    ContentReport mistakes;
    const ContentNode root = ParseContentFile(name, text, mistakes);
    // With no other records to look in, a "From" here is reported as a mistake.
    ReadRecord({}, {name, &root}, target, mistakes, 0);
    LogMistakes(mistakes);
}

void ReadStageRecords(std::string_view kind, const std::function<MemberValue(const std::string& name)>& add,
                      ContentReport* report) {
    ContentReport own;
    ContentReport& mistakes = report ? *report : own;
    const std::string stem = "stage/" + std::string(kind);
    // A deque leaves its elements where they are as it grows, so the pointers in the records stay
    // valid.
    std::deque<ContentNode> files;
    WrittenRecords records;
    for (const std::string& path : ListContentFiles(stem)) {
        // The listing goes by prefix alone: for the kind "font" it would also give
        // "stage/fonts.jsonc", which is passed over here.
        if (path != stem + ".jsonc" && !(path.starts_with(stem + "/") && path.ends_with(".jsonc"))) continue;
        const ContentNode& root =
            files.emplace_back(ParseContentFile(path, ReadContentFile(path).value_or(""), mistakes));
        // The first record of a name stays, and later ones are only reported.
        for (size_t i = 0; i < root.Values.size(); ++i)
            if (!records.emplace(root.Names[i], WrittenRecord{path, &root.Values[i]}).second)
                mistakes.Add({path, root.Values[i].Line}, "another record is named {0}", root.Names[i]);
    }
    for (const auto& [name, record] : records) ReadRecord(records, record, add(name), mistakes, 0);
    // Empty if the caller gave a report, which then holds the mistakes.
    LogMistakes(own);
}

}  // namespace Vantle
