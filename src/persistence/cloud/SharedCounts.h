#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "persistence/SaveGameRuntime.h"
#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// Numbers such as victories, which several devices count in one shared saved game. If each device wrote its
// sum, it would replace those of the others, so each adds only what it has counted itself. Notes in the saved
// game tell how much of each device's counting it has, and how many of its writes. By them a device
// recognises a write whose answer never came, and one that was lost by a tool that keeps the folders of
// several devices equal. All else stands among the preferences, where several programs may count at once.
class SharedCounts {
public:
    explicit SharedCounts(std::string owner);

    // Whether a key of the saved game is that of a note.
    static bool IsNote(std::string_view key) { return key.starts_with(SaveGameRuntime::NoteKey); }
    std::string NoteOf(std::string_view key) const { return _notes + std::string(key); }

    void Add(SaveGameCategory category, std::string_view key, int amount);
    // To be called when a value is set and no longer the sum of what was counted. `read` gives the device's
    // own copy of a note.
    void Forget(SaveGameCategory category, std::string_view key,
                const std::function<std::string(const std::string&)>& read);
    // The keys of all notes about this device's writes, in any folder and under any name that the device has
    // had.
    static std::set<std::string> NotesOfOwnWrites();

    // How much is still missing from the saved game with these texts, by key.
    std::map<std::string, int, std::less<>> Due(SaveGameCategory category, const CategoryTexts& theirs) const;
    // Sign adds this device's notes to texts that are about to be written with all that is due. Confirm
    // learns from the texts that the saved game was found to hold.
    void Sign(SaveGameCategory category, CategoryTexts& texts) const;
    void Confirm(SaveGameCategory category, const CategoryTexts& texts) const;
    // Whether the saved game with these texts has lost this device's last write.
    bool HasLostWrite(SaveGameCategory category, const CategoryTexts& theirs) const;
    // Whether the saved game has lost a write of another device that this one has read. The other device may
    // never come back to mend that, or may have been set back itself.
    bool HasLostWriteOfOthers(const CategoryTexts& own, const CategoryTexts& theirs) const;
    // Puts back what such a saved game has lost, as far as this device still has it: what others have
    // counted, and values from before anybody counted.
    void Restore(SaveGameCategory category, const CategoryTexts& own, CategoryTexts& theirs) const;
    // Raises this device's counts to those in the saved game. They are too low if the device's files were
    // restored from a backup, or if a copy of its data folder has counted under the same name.
    void CatchUp(SaveGameCategory category, const CategoryTexts& own, const CategoryTexts& theirs) const;

private:
    bool IsNoteOfWrites(std::string_view key) const { return IsNote(key) && key.size() == _notes.size(); }
    std::string PlaceOf(std::string_view what, SaveGameCategory category, std::string_view key = "") const;

    std::string _owner, _notes;  // _notes begins the key of each of this device's
};

}  // namespace Veskaran::VantleCommon
