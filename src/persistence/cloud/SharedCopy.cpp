#include "persistence/cloud/SharedCopy.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>

#include "common/saving/JsonText.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "common/text/Text.h"
#include "common/text/TextHash.h"
#include "common/util/Guid.h"
#include "persistence/DeviceName.h"
#include "persistence/cloud/SharedTexts.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

// Keys of the device's preferences begin so, before a folder's name and a category: the copy's texts, the
// revision that it is of, and how many changes the folder has yet to get.
const std::string CopyKey = "Cloud.", SeenKey = "Seen.", ChangesKey = "Changes.";

// Tells the data folder from its copies, such as one from a backup, which are born at another time. Sticks
// keep local time, so only the fraction of the second stays the same all year.
std::string BirthOfDataFolder() {
    std::error_code isAway;
    std::filesystem::create_directories(Vantle::DataFolder(), isAway);
    struct statx facts {};
    statx(AT_FDCWD, Vantle::DataFolder().c_str(), 0, STATX_BTIME, &facts);
    return std::to_string(facts.stx_btime.tv_nsec);
}

// The device's name in notes. Two devices with one name would count in place of each other, so a copied data
// folder gets a new one. There are only 256 for each device, since a player who begins with an empty data
// folder each day leaves notes under every name that he gets.
std::string NameInNotes() {
    const std::string place = "NameInNotes", former = Preferences::GetString(place), device = NameOfDevice();
    const std::string here = Common::Format("{0}.{1}.", device, BirthOfDataFolder());
    if (former.starts_with(here)) return former.substr(here.size());
    std::string name;
    do name = Common::Format("{0:x8}", uint32_t(Common::TextHash(device + Common::NewGuid().substr(0, 2))));
    while (former.ends_with(name));
    Preferences::SetString(place, here + name);
    return name;
}

// Whether a text isn't shared with other devices. The news matter only where they are read, and their
// pictures are large.
bool StaysOnDevice(SaveGameCategory category, std::string_view key) {
    using Store = SaveGameRuntime;
    for (const std::string_view beginning : {Store::SecretKey, Store::AccountRecordKey, Store::PartyKey})
        if (key.starts_with(beginning)) return true;
    return category == SaveGameCategory::Newsfeed;
}

}  // namespace

SharedCopy::SharedCopy(std::string folder)
    : SaveGameDevicePrefs(CopyKey + folder),
      _folder(std::move(folder)),
      _notes(Common::Format("{0}{1}.", NoteKey, NameInNotes())) {
    TakeOverFormerMarks();
}

std::string SharedCopy::PlaceOf(std::string_view kind, SaveGameCategory category) const {
    return Common::Format("{0}{1}.{2}", kind, _folder, category);
}

// Changes.

void SharedCopy::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    const std::optional<std::string> former = Read(category, key);
    if (former == text) return;
    SaveGameDevicePrefs::Write(category, key, text);
    NoteChange(category, key, former);
}

// Notes of counts only grow, so a negative amount is written as a new choice.
void SharedCopy::Add(SaveGameCategory category, std::string_view key, int amount) {
    if (amount < 0) return Write(category, key, std::to_string(GetInt(category, key) + amount));
    SaveGameDevicePrefs::Add(category, key, amount);
    SaveGameDevicePrefs::Add(category, SharedTexts::NoteOfCount(key), amount);
    Preferences::Add(PlaceOf(ChangesKey, category), 1);
}

void SharedCopy::Remove(SaveGameCategory category, std::string_view key) {
    const std::optional<std::string> former = Read(category, key);
    if (!former || SharedTexts::IsNote(key)) return;
    SaveGameDevicePrefs::Remove(category, key);
    NoteChange(category, key, former);
}

void SharedCopy::NoteChange(SaveGameCategory category, std::string_view key,
                            const std::optional<std::string>& former) {
    if (key == VersionKey) return;
    const std::string since = SharedTexts::NoteOfChoice(key);
    if (SharedTexts::IsChoice(category, former, Read(category, key)))
        SaveGameDevicePrefs::Write(category, since, SharedTexts::Later(Read(category, since)));
    Preferences::Add(PlaceOf(ChangesKey, category), 1);
}

int SharedCopy::Unsent(SaveGameCategory category) const {
    return Common::ParseNumber<int>(Preferences::GetString(PlaceOf(ChangesKey, category))).value_or(0);
}

bool SharedCopy::OwesAny() const {
    return std::ranges::any_of(GetValues<SaveGameCategory>(),
                               [this](auto each) { return Unsent(each) != 0; });
}

// The folder.

std::string SharedCopy::SeenRevision(SaveGameCategory category) const {
    return Preferences::GetString(PlaceOf(SeenKey, category));
}

bool SharedCopy::IsNew() const {
    return std::ranges::all_of(GetValues<SaveGameCategory>(),
                               [this](auto each) { return SeenRevision(each).empty(); });
}

// Another game on this device may count at the same time. So its counts are read just before the copy is
// joined, and the sums are written at once.
bool SharedCopy::JoinWith(SaveGameCategory category, const CategoryTexts& theirs) {
    const bool isFirst = SeenRevision(category).empty();
    if (isFirst) TakeOverFormerFolder(category, theirs);
    Preferences::Save();
    const CategoryTexts own = TextsOf(category);
    Replace(category, isFirst || SharedTexts::HaveMet(own, theirs)
                          ? SharedTexts::Join(category, own, theirs, !isFirst && Unsent(category) == 0)
                          : SharedTexts::Welcome(category, own, theirs));
    const bool hasRoom = Size() <= (SharedTexts::HaveMet(theirs, theirs) ? Room : Room / 2);
    if (!hasRoom) Replace(category, own);
    CheckVersion(category);
    Preferences::Save();
    return hasRoom;
}

size_t SharedCopy::Size() const {
    std::vector<std::string> keys = Preferences::KeysFrom(CopyKey + _folder), texts;
    for (const std::string& key : keys) texts.push_back(Preferences::GetString(key));
    return Common::ToJson(keys).size() + Common::ToJson(texts).size();
}

void SharedCopy::Replace(SaveGameCategory category, const CategoryTexts& texts) {
    for (const std::string& key : Keys(category))
        if (!texts.contains(key)) SaveGameDevicePrefs::Remove(category, key);
    for (const auto& [key, text] : texts) SaveGameDevicePrefs::Write(category, key, text);
}

CategoryTexts SharedCopy::Sign(SaveGameCategory category) {
    const std::string counts = PlaceOf(CopyKey, category) + "." + SharedTexts::NoteOfCount("");
    const bool hasCounted = !Preferences::KeysFrom(counts).empty();
    if (hasCounted) Preferences::Save();
    CategoryTexts texts = SharedTexts::Sign(TextsOf(category), _notes);
    texts[_notes] = SharedTexts::Later(Read(category, _notes));
    Replace(category, texts);
    if (hasCounted) Preferences::Save();
    return texts;
}

void SharedCopy::Settle(SaveGameCategory category, const std::string& revision, int changes) {
    if (changes != 0) Preferences::Add(PlaceOf(ChangesKey, category), -changes);
    Preferences::SetString(PlaceOf(SeenKey, category), revision);
}

// Progress from before the folder was shared.

void SharedCopy::TakeOverDevice() {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) TakeOverDevice(category);
}

// Begins a category of a new folder with the device's own progress, and with that from other shared folders,
// one of which this may replace.
void SharedCopy::TakeOverDevice(SaveGameCategory category) {
    CategoryTexts texts;
    for (const std::string& folder : FormerFolders())
        texts = SharedTexts::Join(category, texts, TextsOfFormer(folder, category));
    for (const auto& [key, text] :
         SharedTexts::Welcome(category, SaveGameDevicePrefs().TextsOf(category), texts))
        if (!StaysOnDevice(category, key)) SaveGameDevicePrefs::Write(category, key, text);
}

// Lets the folder have all that the device has. Progress that was made without an account then leaves the
// device: an account would count it twice, from the folder and from the device or the next folder.
void SharedCopy::OfferAll() {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>())
        if (std::ranges::any_of(Keys(category), [](const std::string& key) { return key != VersionKey; }))
            Preferences::Add(PlaceOf(ChangesKey, category), 1);
    constexpr auto Category = SaveGameCategory::UserStats;
    SaveGameDevicePrefs device;
    for (const auto& [key, text] : device.TextsOf(Category))
        if (key.starts_with(OfflineKey) && KeyExists(Category, key)) device.ClearKey(Category, key);
    if (!device.KeyExists(Category, ProgressOwnerKey))
        device.SetString(Category, ProgressOwnerKey, GivenToFolder);
}

std::set<std::string> SharedCopy::FormerFolders() const {
    std::set<std::string> folders;
    for (const std::string& key : Preferences::KeysFrom(CopyKey)) folders.emplace(Common::Split(key, '.')[1]);
    folders.erase(_folder);
    return folders;
}

CategoryTexts SharedCopy::TextsOfFormer(const std::string& folder, SaveGameCategory category) const {
    return SharedTexts::Sign(SaveGameDevicePrefs(CopyKey + folder).TextsOf(category), _notes);
}

// Recognises a folder that this device has used under another name: one that now lies elsewhere, such as on a
// stick that was plugged in again, or one in which another device has gone on with the former folder's games.
// Progress from the time when the folder was away is kept under the former name.
void SharedCopy::TakeOverFormerFolder(SaveGameCategory category, const CategoryTexts& theirs) {
    for (const std::string& folder : FormerFolders()) {
        if (!SharedTexts::HaveMet(TextsOfFormer(folder, category), theirs)) continue;
        for (const SaveGameCategory each : GetValues<SaveGameCategory>()) {
            const CategoryTexts own = TextsOf(each);
            const CategoryTexts joined = SharedTexts::Join(each, TextsOfFormer(folder, each), own);
            if (joined == own) continue;
            Replace(each, joined);
            Preferences::Add(PlaceOf(ChangesKey, each), 1);
        }
        for (const std::string& kind : {CopyKey, SeenKey, ChangesKey})
            for (const std::string& key : Preferences::KeysFrom(kind + folder + "."))
                Preferences::Remove(key);
    }
}

// Versions before this one kept apart what they had yet to send: "Counted.FOLDER.Device.NAME.CATEGORY.KEY"
// was what the device had counted, and "Unsent.FOLDER.CATEGORY.KEY" a changed text's former one.
void SharedCopy::TakeOverFormerMarks() {
    for (const std::string& place : Preferences::KeysFrom("Counted.")) {
        const std::vector<std::string_view> parts = Common::Split(place, '.');
        if (parts.size() < 6) continue;
        const std::string note = Common::Format("{0}.{1}.", parts[2], parts[3]);
        const size_t category = place.find(note) + note.size(), key = category + parts[4].size() + 1;
        Preferences::SetString(
            Common::Format("{0}{1}.{2}.{3}{4}", CopyKey, parts[1], parts[4], note, place.substr(key)),
            Preferences::GetString(place));
    }
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) {
        const std::string marks = PlaceOf("Unsent.", category) + ".";
        for (const std::string& mark : Preferences::KeysFrom(marks)) {
            const std::string former = Preferences::GetString(mark);
            NoteChange(category, mark.substr(marks.size()),
                       former.empty() ? std::nullopt : std::optional(former));
        }
    }
    for (const char* kind : {"Counted.", "Unsent.", "WritesBegun.", "Writes."})
        for (const std::string& place : Preferences::KeysFrom(kind)) Preferences::Remove(place);
}

}  // namespace Veskaran::VantleCommon
