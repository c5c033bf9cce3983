#pragma once

#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace Vantle {

class FolderSeat;

// Small texts by key that outlast the program, kept in "preferences.json" in the data folder. Several
// programs may use it at once. Main thread only.
class Preferences {
public:
    static bool Has(std::string_view key);
    static std::string GetString(std::string_view key, std::string_view otherwise = "");
    static std::vector<std::string> KeysFrom(std::string_view beginning);
    static void SetString(std::string_view key, std::string_view value);
    static void Remove(std::string_view key);
    // Adds to a number. What other programs add meanwhile counts as well.
    static void Add(std::string_view key, int amount);

    // Writes what has changed, and reads what others have written.
    static void Save();
    // Has another thread write it, unless that is still busy with earlier changes. The application does so at
    // the end of each frame.
    static void SaveMeanwhile();
    // Whether all that has changed is on the disk.
    static bool IsSaved();
    // Reads the file afresh at the next use.
    static void Forget();

    // The place of this program among those that use the preferences at the same time.
    static const FolderSeat& Seat();

    // The troubles that the player must know of: nothing could be read, so nothing is written in this run;
    // damage has cost what was kept, or may have cost some of it; and why nothing can be written at present.
    static bool IsUnread();
    static bool IsLost();
    static bool IsImpaired();
    static std::error_code Failure();
};

}  // namespace Vantle
