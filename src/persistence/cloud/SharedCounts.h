#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "persistence/SaveGameRuntime.h"
#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// What this device has counted in a saved game that other devices count in as well: their sums would replace
// each other, so each adds what is its own. Notes in the saved game tell how much of each device's it has,
// and how many of its writes. So a write whose answer never came is known, and also one that got lost where a
// tool keeps the folders of several devices equal. All else stands among the preferences, where several
// programs may count at once.
class SharedCounts {
public:
    explicit SharedCounts(std::string owner);

    // Whether a key of the saved game is that of a note.
    static bool IsNote(std::string_view key) { return key.starts_with(SaveGameRuntime::NoteKey); }
    std::string NoteOf(std::string_view key) const { return _notes + std::string(key); }

    void Add(SaveGameCategory category, std::string_view key, int amount);
    // The value has been set: it is no longer a sum of what was counted. Its notes are read as the device has
    // them.
    void Forget(SaveGameCategory category, std::string_view key,
                const std::function<std::string(const std::string&)>& read);
    // Of this device's writes in any folder, under each name that it has had.
    static std::set<std::string> NotesOfOwnWrites();

    // What the saved game with these texts doesn't have yet, by key.
    std::map<std::string, int, std::less<>> Due(SaveGameCategory category, const CategoryTexts& theirs) const;
    // To be called before texts with all that is due are written, and with what the saved game is found to
    // hold.
    void Sign(SaveGameCategory category, CategoryTexts& texts) const;
    void Confirm(SaveGameCategory category, const CategoryTexts& texts) const;
    // Whether the saved game with these texts has lost this device's last write.
    bool HasLostWrite(SaveGameCategory category, const CategoryTexts& theirs) const;
    // Or one that this device has read. Its owner may not come by any more, or was set back himself.
    bool HasLostWriteOfOthers(const CategoryTexts& own, const CategoryTexts& theirs) const;
    // Then it may also have lost what others have counted, and what was there before anybody counted. What
    // this device has of it is put back.
    void Restore(SaveGameCategory category, const CategoryTexts& own, CategoryTexts& theirs) const;
    // A device whose files were set back, as from a backup, has counted more than it knows. So has one whose
    // name was another's before, as that of a former copy of its data folder.
    void CatchUp(SaveGameCategory category, const CategoryTexts& own, const CategoryTexts& theirs) const;

private:
    bool IsNoteOfWrites(std::string_view key) const { return IsNote(key) && key.size() == _notes.size(); }
    std::string PlaceOf(std::string_view what, SaveGameCategory category, std::string_view key = "") const;

    std::string _owner, _notes;  // _notes begins the key of each of this device's
};

}  // namespace Veskaran::VantleCommon
