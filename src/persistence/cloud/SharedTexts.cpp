#include "persistence/cloud/SharedTexts.h"

#include <algorithm>
#include <chrono>
#include <limits>

#include "common/text/ParseNumber.h"
#include "persistence/SavedMatch.h"
#include "vantle/math/CappedSum.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::CappedSum;
using Counts = std::map<std::string_view, int>;

constexpr std::string_view DeviceKey = SaveGameRuntime::NoteKey;

template <class T>
T NumberIn(const CategoryTexts& texts, std::string_view key) {
    const auto text = texts.find(key);
    return text == texts.end() ? 0 : std::max(T(0), Common::ParseNumber<T>(text->second).value_or(0));
}

int64_t TimeIn(const CategoryTexts& texts, std::string_view note) { return NumberIn<int64_t>(texts, note); }

bool IsMatch(SaveGameCategory category) {
    return category == SaveGameCategory::SavedGameState || category == SaveGameCategory::SavedPrologueState;
}

// Victories, acts and the like.
bool CountsProgress(SaveGameCategory category) {
    return category == SaveGameCategory::PlayerStats || category == SaveGameCategory::UserStats ||
           category == SaveGameCategory::Tutorial;
}

std::string_view KeyOf(std::string_view note) { return note.substr(note.find('.', DeviceKey.size()) + 1); }

// By key, what all devices have counted.
Counts CountsIn(const CategoryTexts& texts) {
    Counts counts;
    for (auto note = texts.lower_bound(DeviceKey); note != texts.end() && note->first.starts_with(DeviceKey);
         ++note) {
        int& count = counts[KeyOf(note->first)];
        count = CappedSum(count, NumberIn<int>(texts, note->first));
    }
    return counts;
}

CategoryTexts WritesIn(const CategoryTexts& texts) {
    CategoryTexts writes;
    for (const auto& [key, text] : texts)
        if (key.starts_with(DeviceKey) && KeyOf(key).empty()) writes.emplace(key, text);
    return writes;
}

// Whether the device that wrote the later texts knew the former ones.
bool Follows(const CategoryTexts& later, const CategoryTexts& former) {
    return std::ranges::all_of(WritesIn(former), [&](const auto& write) {
        return TimeIn(later, write.first) >= TimeIn(former, write.first);
    });
}

CategoryTexts JoinNotes(const CategoryTexts& one, const CategoryTexts& other) {
    CategoryTexts notes;
    for (const CategoryTexts* texts : {&one, &other})
        for (const auto& [key, text] : *texts)
            if (SharedTexts::IsNote(key) && TimeIn(*texts, key) >= TimeIn(notes, key)) notes[key] = text;
    return notes;
}

// A text, without what was counted on top of it.
struct Choice {
    int64_t Since = 0;
    bool IsThere = false;
    std::optional<int> Number{};
    std::string Text{};

    auto operator<=>(const Choice&) const = default;
};

Choice ChoiceIn(const CategoryTexts& texts, const Counts& counts, std::string_view key) {
    Choice choice{TimeIn(texts, SharedTexts::NoteOfChoice(key))};
    if (const auto text = texts.find(key); text != texts.end()) {
        const auto count = counts.find(key);
        choice.IsThere = true;
        choice.Text = text->second;
        choice.Number = Common::ParseNumber<int>(choice.Text);
        if (choice.Number && count != counts.end())
            choice.Text = std::to_string(*(choice.Number = CappedSum(*choice.Number, -count->second)));
    }
    return choice;
}

// Whether this device's choice is the later one. Former versions don't note when a text was chosen, so of two
// choices of the same time, that from the folder counts as new.
bool IsOwnKept(SaveGameCategory category, const Choice& own, const Choice& theirs) {
    return CountsProgress(category)
               ? own > theirs
               : std::pair(own.Since, own.IsThere) > std::pair(theirs.Since, theirs.IsThere);
}

CategoryTexts JoinTexts(SaveGameCategory category, const CategoryTexts& own, const CategoryTexts& theirs) {
    CategoryTexts joined = JoinNotes(own, theirs);
    const Counts counts = CountsIn(joined), ownCounts = CountsIn(own), theirCounts = CountsIn(theirs);
    for (const CategoryTexts* texts : {&own, &theirs}) {
        for (const auto& [key, text] : *texts) {
            if (joined.contains(key)) continue;
            const Choice ownChoice = ChoiceIn(own, ownCounts, key),
                         theirChoice = ChoiceIn(theirs, theirCounts, key);
            const Choice& kept = IsOwnKept(category, ownChoice, theirChoice) ? ownChoice : theirChoice;
            const auto count = counts.find(key);
            if (kept.IsThere)
                joined[key] = kept.Number && count != counts.end()
                                  ? std::to_string(CappedSum(*kept.Number, count->second))
                                  : kept.Text;
        }
    }
    return joined;
}

std::string_view MatchIn(const CategoryTexts& texts) {
    const auto match = texts.find(SavedMatch::EngineKey);
    return match == texts.end() ? std::string_view() : match->second;
}

// A device that has ended its own match doesn't end another's, but a match that it has ended doesn't come
// back with an old copy of the folder.
CategoryTexts JoinMatches(SaveGameCategory category, const CategoryTexts& own, const CategoryTexts& theirs,
                          bool isOwnSent) {
    if (isOwnSent && Follows(theirs, own)) return theirs;
    if (MatchIn(own).empty() && SharedTexts::HaveMet(own, theirs) && Follows(own, theirs)) return own;
    const auto rank = [](const CategoryTexts& texts) {
        return std::pair(TimeOfMatch(texts), MatchIn(texts));
    };
    const bool isOwnLater = rank(own) >= rank(theirs);
    CategoryTexts kept = isOwnLater ? own : theirs;
    if (MatchIn(own) != MatchIn(theirs))
        KeepAside(category, isOwnLater ? theirs : own);
    else
        for (const auto& [note, text] : JoinNotes(own, theirs)) kept[note] = text;
    return kept;
}

}  // namespace

std::string SharedTexts::Later(const std::optional<std::string>& time) {
    using namespace std::chrono;
    const int64_t now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    const int64_t former = Common::ParseNumber<int64_t>(time.value_or("")).value_or(0);
    return std::to_string(former < now ? now : former + (former < std::numeric_limits<int64_t>::max()));
}

bool SharedTexts::IsChoice(SaveGameCategory category, const std::optional<std::string>& former,
                           const std::optional<std::string>& text) {
    if (IsMatch(category)) return false;
    if (!CountsProgress(category) || !text) return true;
    const auto number = Common::ParseNumber<int>(*text);
    return former && (!number || number < Common::ParseNumber<int>(*former));
}

CategoryTexts SharedTexts::Sign(CategoryTexts texts, const std::string& notes) {
    for (auto note = texts.lower_bound(NewKey); note != texts.end() && note->first.starts_with(NewKey);
         note = texts.erase(note)) {
        const std::string own = notes + note->first.substr(NewKey.size());
        texts[own] = std::to_string(CappedSum(NumberIn<int>(texts, own), NumberIn<int>(texts, note->first)));
    }
    return texts;
}

CategoryTexts SharedTexts::Join(SaveGameCategory category, const CategoryTexts& own,
                                const CategoryTexts& theirs, bool isOwnSent) {
    return IsMatch(category) ? JoinMatches(category, own, theirs, isOwnSent)
                             : JoinTexts(category, own, theirs);
}

CategoryTexts SharedTexts::Welcome(SaveGameCategory category, const CategoryTexts& newcomer,
                                   const CategoryTexts& theirs) {
    if (IsCategoryCloudSaved(category)) return Join(category, newcomer, theirs);
    CategoryTexts texts = theirs;
    texts.insert(newcomer.begin(), newcomer.end());
    return texts;
}

bool SharedTexts::HaveMet(const CategoryTexts& one, const CategoryTexts& other) {
    return std::ranges::any_of(WritesIn(one), [&](const auto& write) { return other.contains(write.first); });
}

}  // namespace Veskaran::VantleCommon
