#include "persistence/cloud/SharedCounts.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <array>

#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "common/text/TextHash.h"
#include "common/util/Guid.h"
#include "persistence/DeviceName.h"
#include "persistence/cloud/SharedTexts.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

// All that this device has counted; its writes, begun and done.
constexpr std::string_view Counted = "Counted", Begun = "WritesBegun", Done = "Writes";

int NumberAt(const std::string& place) {
    return Common::ParseNumber<int>(Preferences::GetString(place)).value_or(0);
}

int NumberIn(const CategoryTexts& texts, const std::string& key) {
    const auto text = texts.find(key);
    return text == texts.end() ? 0 : Common::ParseNumber<int>(text->second).value_or(0);
}

std::string NotesOf(const std::string& device) { return "Device." + device + "."; }

bool IsNotedAs(const std::string& device, std::initializer_list<std::string_view> places) {
    return std::ranges::any_of(places, [&](std::string_view what) {
        return std::ranges::any_of(Preferences::KeysFrom(what), [&](const std::string& place) {
            return place.find(NotesOf(device)) != std::string::npos;
        });
    });
}

std::string NameWith(const std::string& device, const std::string& digit) {
    return digit.empty() ? device : Common::Format("{0:x8}", uint32_t(Common::TextHash(device + digit)));
}

// A copy of the folder, as from a backup, has another. Sticks keep local time, so only the fraction of the
// second stays the same all year. Empty where the disk doesn't know it.
std::string BirthOfDataFolder() {
    struct statx facts {};
    const bool isKnown = statx(AT_FDCWD, Vantle::DataFolder().c_str(), 0, STATX_BTIME, &facts) == 0 &&
                         (facts.stx_mask & STATX_BTIME) != 0 && facts.stx_btime.tv_nsec != 0;
    return isKnown ? std::to_string(facts.stx_btime.tv_nsec) : "";
}

// Machines with copies of one disk go by the same name, and so may those that have no number of their own. A
// random digit tells most of them apart. It isn't more, since whoever begins with an empty data folder each
// day leaves notes for each that he has ever got. Versions before this one had none. A copy of the folder
// gets another, and nobody one that he has seen: under such a name more may have been counted than he knows.
std::string NameInNotes() {
    const std::string device = NameOfDevice(), place = "DeviceDigit." + device;
    const std::string birthPlace = "DeviceBirth." + device;
    if (!Preferences::Has(place)) Preferences::Save();  // another game may have just got one
    const std::string former = Preferences::GetString(place),
                      formerBirth = Preferences::GetString(birthPlace);
    const std::string birth = BirthOfDataFolder();
    const bool isCopy = !birth.empty() && !formerBirth.empty() && birth != formerBirth;
    const bool isNew = !Preferences::Has(place) && !IsNotedAs(device, {Counted, Begun});
    const auto isTaken = [&](const std::string& digit) {
        return digit == former || IsNotedAs(NameWith(device, digit), {Counted, Begun, "Cloud."});
    };
    std::string digit = former;
    for (size_t tries = 0; (isNew || isCopy) && isTaken(digit); ++tries)
        digit = Common::NewGuid().substr(0, 1 + tries / 32);
    Preferences::SetString(place, digit);
    if (!birth.empty()) Preferences::SetString(birthPlace, birth);
    Preferences::Save();
    return NameWith(device, digit);
}

std::string KeyOfNote(const std::string& note) { return note.substr(note.find('.', note.find('.') + 1) + 1); }

// By note, what has been counted here and isn't noted there. A device whose data folder has moved had other
// names before. Another with a copy of that folder may still have them, so their notes only grow.
std::map<std::string, int> Unnoted(const std::string& owner, const std::string& ownNotes,
                                   SaveGameCategory category, const CategoryTexts& theirs) {
    const std::string beginning = Common::Format("{0}.{1}.", Counted, owner), part = NameOf(category) + ".";
    std::map<std::string, int> unnoted;
    for (const std::string& place : Preferences::KeysFrom(beginning + "Device.")) {
        std::string note = place.substr(beginning.size());
        const size_t key = note.size() - KeyOfNote(note).size();
        if (note.compare(key, part.size(), part) != 0) continue;
        note.erase(key, part.size());
        const int rest = NumberAt(place) - NumberIn(theirs, note);
        if (rest > 0 || (rest < 0 && note.starts_with(ownNotes))) unnoted[note] = rest;
    }
    return unnoted;
}

// By note, how often this device has written there under each of its names.
std::map<std::string, int> WritesDone(const std::string& owner, SaveGameCategory category) {
    const std::string beginning = Common::Format("{0}.{1}.", Done, owner), end = "." + NameOf(category) + ".";
    std::map<std::string, int> writes;
    for (const std::string& place : Preferences::KeysFrom(beginning + "Device."))
        if (place.ends_with(end))
            writes[place.substr(beginning.size(), place.size() - beginning.size() - end.size() + 1)] =
                NumberAt(place);
    return writes;
}

}  // namespace

SharedCounts::SharedCounts(std::string owner) : _owner(std::move(owner)), _notes(NotesOf(NameInNotes())) {}

std::string SharedCounts::PlaceOf(std::string_view what, SaveGameCategory category,
                                  std::string_view key) const {
    return Common::Format("{0}.{1}.{2}{3}.{4}", what, _owner, _notes, category, key);
}

void SharedCounts::Add(SaveGameCategory category, std::string_view key, int amount) {
    Preferences::Add(PlaceOf(Counted, category, key), amount);
}

void SharedCounts::Forget(SaveGameCategory category, std::string_view key,
                          const std::function<std::string(const std::string&)>& read) {
    const std::string beginning = Common::Format("{0}.{1}.", Counted, _owner);
    const std::string end = Common::Format(".{0}.{1}", category, key);
    for (const std::string& place : Preferences::KeysFrom(beginning + "Device."))
        if (const std::string note = place.substr(beginning.size()); KeyOfNote(note) == end.substr(1))
            Preferences::SetString(place, read(note.substr(0, note.size() - end.size() + 1).append(key)));
}

std::set<std::string> SharedCounts::NotesOfOwnWrites() {
    std::set<std::string> notes;
    for (const std::string& place : Preferences::KeysFrom(std::string(Done) + ".")) {
        const size_t begin = place.find('.', Done.size() + 1) + 1;
        notes.insert(place.substr(begin, place.find('.', place.find('.', begin) + 1) + 1 - begin));
    }
    return notes;
}

std::map<std::string, int, std::less<>> SharedCounts::Due(SaveGameCategory category,
                                                          const CategoryTexts& theirs) const {
    std::map<std::string, int, std::less<>> due;
    for (const auto& [note, rest] : Unnoted(_owner, _notes, category, theirs)) due[KeyOfNote(note)] += rest;
    std::erase_if(due, [](const auto& entry) { return entry.second == 0; });
    return due;
}

void SharedCounts::Sign(SaveGameCategory category, CategoryTexts& texts) const {
    Preferences::Add(PlaceOf(Begun, category), 1);
    texts[NoteOf("")] = Preferences::GetString(PlaceOf(Begun, category));
    for (const auto& [note, writes] : WritesDone(_owner, category))
        if (NumberIn(texts, note) < writes) texts[note] = std::to_string(writes);
    const auto unnoted = Unnoted(_owner, _notes, category, texts);
    for (const auto& [note, rest] : unnoted) texts[note] = std::to_string(NumberIn(texts, note) + rest);
    if (!unnoted.empty()) Preferences::Save();
}

void SharedCounts::Confirm(SaveGameCategory category, const CategoryTexts& texts) const {
    if (const int writes = NumberIn(texts, NoteOf("")); writes > NumberAt(PlaceOf(Done, category)))
        Preferences::SetString(PlaceOf(Done, category), std::to_string(writes));
}

bool SharedCounts::HasLostWrite(SaveGameCategory category, const CategoryTexts& theirs) const {
    return std::ranges::any_of(WritesDone(_owner, category),
                               [&](const auto& done) { return NumberIn(theirs, done.first) < done.second; });
}

bool SharedCounts::HasLostWriteOfOthers(const CategoryTexts& own, const CategoryTexts& theirs) const {
    return std::ranges::any_of(own, [&](const auto& entry) {
        return IsNoteOfWrites(entry.first) && NumberIn(own, entry.first) > NumberIn(theirs, entry.first);
    });
}

void SharedCounts::Restore(SaveGameCategory category, const CategoryTexts& own, CategoryTexts& theirs) const {
    struct Sums {
        int Own = 0, Theirs = 0, Whole = 0;
    };
    std::map<std::string, Sums, std::less<>> counted;
    for (const auto& [key, rest] : Due(category, own)) counted[key].Own = rest;
    CategoryTexts notes = own;
    notes.insert(theirs.begin(), theirs.end());
    for (const auto& [note, text] : notes) {
        if (!IsNote(note)) continue;
        const int here = NumberIn(own, note), there = NumberIn(theirs, note);
        const bool isLost = here > there && !note.starts_with(_notes);  // what is this device's is due anyway
        // Of two matches only one stays, with its own writes.
        if (isLost && (!IsNoteOfWrites(note) || SharedTexts::CountsProgress(category))) theirs[note] = text;
        if (IsNoteOfWrites(note)) continue;
        Sums& sums = counted[note.substr(_notes.size())];
        sums = {sums.Own + here, sums.Theirs + there, sums.Whole + (isLost ? here : there)};
    }
    for (const auto& [key, sums] : counted) {
        const int before = std::max(NumberIn(own, key) - sums.Own, NumberIn(theirs, key) - sums.Theirs);
        theirs[key] = std::to_string(before + sums.Whole);
    }
}

void SharedCounts::CatchUp(SaveGameCategory category, const CategoryTexts& own,
                           const CategoryTexts& theirs) const {
    const int writes = NumberIn(theirs, NoteOf("")), begun = NumberAt(PlaceOf(Begun, category));
    if (writes <= begun) return;
    Preferences::SetString(PlaceOf(Begun, category), std::to_string(writes));
    for (auto note = theirs.upper_bound(NoteOf("")); note != theirs.end() && note->first.starts_with(_notes);
         ++note)
        Preferences::Add(PlaceOf(Counted, category, note->first.substr(_notes.size())),
                         NumberIn(theirs, note->first) - (begun == 0 ? 0 : NumberIn(own, note->first)));
}

}  // namespace Veskaran::VantleCommon
