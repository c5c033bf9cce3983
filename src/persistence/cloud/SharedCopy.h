#pragma once

#include <set>

#include "persistence/SaveGameDevicePrefs.h"

namespace Veskaran::VantleCommon {

// The device's copy of what a shared folder holds. The game reads and writes the copy, which knows what the
// folder has yet to get, however long the folder is away.
class SharedCopy : public SaveGameDevicePrefs {
public:
    // How many bytes a folder's texts may take on the device, which writes them all again at each change.
    // What no game has written may fill only half, so that all devices have room for what the player has yet
    // to earn.
    static constexpr size_t Room = 4 << 20;

    bool IsSettled(SaveGameCategory category) const override { return Unsent(category) == 0; }

protected:
    // Each folder has a copy of its own.
    explicit SharedCopy(std::string folder);

    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override;
    void Add(SaveGameCategory category, std::string_view key, int amount) override;
    void Remove(SaveGameCategory category, std::string_view key) override;
    // Nothing needs a list of the keys, of which a folder may have thousands.
    void ListKey(SaveGameCategory, std::string_view) const override {}

    // How many changes the folder has yet to get.
    int Unsent(SaveGameCategory category) const;
    bool OwesAny() const;
    // The folder's revision that holds the rest.
    std::string SeenRevision(SaveGameCategory category) const;
    // Whether the device has never had anything from there.
    bool IsNew() const;

    // For a folder that is new, or can't be reached yet: the player goes on with what the device has.
    void TakeOverDevice();
    void TakeOverDevice(SaveGameCategory category);
    void OfferAll();

    // False if there is no room for theirs. Then the copy stays as it is.
    bool JoinWith(SaveGameCategory category, const CategoryTexts& theirs);
    // The texts that the folder is to hold, signed with this device's notes.
    CategoryTexts Sign(SaveGameCategory category);
    // To be called once the folder holds them, with the number of changes that it has got by them.
    void Settle(SaveGameCategory category, const std::string& revision, int changes);

private:
    std::string PlaceOf(std::string_view kind, SaveGameCategory category) const;
    void NoteChange(SaveGameCategory category, std::string_view key,
                    const std::optional<std::string>& former);
    void Replace(SaveGameCategory category, const CategoryTexts& texts);
    size_t Size() const;
    std::set<std::string> FormerFolders() const;
    CategoryTexts TextsOfFormer(const std::string& folder, SaveGameCategory category) const;
    void TakeOverFormerFolder(SaveGameCategory category, const CategoryTexts& theirs);
    void TakeOverFormerMarks();

    std::string _folder, _notes;  // _notes begins the key of each note of this device's
};

}  // namespace Veskaran::VantleCommon
