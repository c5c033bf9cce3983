#pragma once

#include <optional>

#include "persistence/SaveGameRuntime.h"
#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// What a category holds where devices share it. Among its texts stand notes, which are numbers that only
// grow:
//   "Device.NAME.KEY"  what a device has counted. The text under KEY is the sum of all, and of what was there
//                      before anybody counted.
//   "Device..KEY"      what this device has counted since it last wrote. Nobody else sees it.
//   "Device.NAME."     when a device has last written.
//   "Since.KEY"        when the text under KEY was last chosen or removed. Progress has it only once somebody
//                      has taken it back.
// So the texts of two devices can be joined in any order and as often as one likes, whatever came late or was
// lost in between.
class SharedTexts {
public:
    static bool IsNote(std::string_view key) {
        return key.starts_with(SaveGameRuntime::NoteKey) || key.starts_with(SinceKey);
    }
    static std::string NoteOfChoice(std::string_view key) { return std::string(SinceKey).append(key); }
    // The note of what is counted since the last write.
    static std::string NoteOfCount(std::string_view key) { return std::string(NewKey).append(key); }
    // The new value of a note of a time. It is later than the former one, whatever the clock says.
    static std::string Later(const std::optional<std::string>& time);
    // Whether a text is more than progress from the former one.
    static bool IsChoice(SaveGameCategory category, const std::optional<std::string>& former,
                         const std::optional<std::string>& text);

    // The texts as they are written by the device whose notes begin with "notes".
    static CategoryTexts Sign(CategoryTexts texts, const std::string& notes);
    // The texts that both devices hold from now on. Of numbers that count progress the greater one stays, of
    // choices the later one. A saved match stays whole: the later of two, while the other is kept aside,
    // unless theirs is known to follow from this device's.
    static CategoryTexts Join(SaveGameCategory category, const CategoryTexts& own,
                              const CategoryTexts& theirs, bool isOwnSent = false);
    // Joins the texts of a newcomer with those of others, whose choices stay.
    static CategoryTexts Welcome(SaveGameCategory category, const CategoryTexts& newcomer,
                                 const CategoryTexts& theirs);
    // Whether some device has written both.
    static bool HaveMet(const CategoryTexts& one, const CategoryTexts& other);

private:
    static constexpr std::string_view SinceKey = "Since.", NewKey = "Device..";
};

}  // namespace Veskaran::VantleCommon
