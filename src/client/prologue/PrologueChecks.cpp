#include <algorithm>
#include <set>

#include "stage/templates/ContentFiles.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::ContentNode;

// The beginnings of the keys that the views give out while the match runs (UIPrologueElement::Name).
constexpr std::string_view GivenKeyBeginnings[] = {
    "PLAYERHAND_CARD_", "ENCOUNTER_CARD_", "FOCUSED_CARD_",  "KINGSDEC_CARD_", "PERILCHALLENGE_CARD",
    "LOADOUTITEM_",     "QUEST_ACTION_",   "SUCCESS_TOKEN_", "FAIL_TOKEN_",    "ROT_BATTLE_ICON_"};

struct ElementKeys {
    std::set<std::string> Carried;
    std::vector<std::pair<QuorvelEngine::ContentPlace, std::string>> Named;

    void Gather(const ContentNode& node, std::string_view field, const std::string& file) {
        const bool namesKeys = field.ends_with("ElementKey") || field.ends_with("FocusElementKeys");
        if (namesKeys && !node.Text.empty()) Named.push_back({{"content/" + file, node.Line}, node.Text});
        for (size_t i = 0; i < node.Values.size(); ++i) {
            const std::string_view inner = i < node.Names.size() ? std::string_view(node.Names[i]) : field;
            if (field.starts_with("UIPrologueElement") && inner == "Key") Carried.insert(node.Values[i].Text);
            Gather(node.Values[i], inner, file);
        }
    }

    bool Has(const std::string& key) const {
        return Carried.contains(key) ||
               std::ranges::any_of(GivenKeyBeginnings, [&](auto start) { return key.starts_with(start); });
    }
};

}  // namespace

void CheckPrologueElementKeys(QuorvelEngine::ContentReport& report) {
    ElementKeys keys;
    for (const std::string& file : Vantle::ListContentFiles("")) {
        if (!file.starts_with("templates/") || !file.ends_with(".jsonc")) continue;
        QuorvelEngine::ContentReport reportedElsewhere;
        const std::string text = Vantle::ReadContentFile(file).value_or("");
        keys.Gather(Vantle::ParseContentFile(file, text, reportedElsewhere), "", file);
    }
    for (const auto& [place, key] : keys.Named)
        if (!keys.Has(key)) report.Add(place, "no part of the interface has the key {0}", key);
}

}  // namespace Veskaran::QuorvelVantle
