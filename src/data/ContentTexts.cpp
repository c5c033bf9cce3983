/*
 * Moves texts for players out of records into a map and leaves the key of each in its place.
 * TakeFrom walks a list of members and Take goes down into records, optionals and lists. The two
 * call each other, and the path grows by a member's name or a list index on the way down, so that
 * it is a finished key where a text is reached.
 */
#include "data/ContentTexts.h"

#include <algorithm>
#include <cctype>
#include <string_view>

#include "common/util/ListExtensions.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::ValueKind;

// The members whose texts players read, in whatever class they stand.
constexpr std::string_view LocalisedMembers[] = {
    "_name",
    "_description",
    "Description",
    "TargetText",
    "_flavorText",
    "_flavorTextAuthor",
    "FlavorText",
    "FlavorTextAuthor",
    "ToolTipBodyText",
    "TooltipText",
    "HeroSelectToolTip",
    "Epilogue",
    "_statusFeedPlayedToCreature",
    "_statusFeedPlayedToTile",
    "_statusFeedRecurringEffect",
    "_statusFeedReceivedMessage",
    "InitiatorTooltip",
    "TargetTooltip",
    "ActionTextId",
    "DeclarationMessageId",
    "ConfirmationTitle",
    "ConfirmationCanAffordDescription",
    "ConfirmationCantAffordDescription",
    "Title",
    "RumourText",
    "JournalRumourText",
    "EncounterText",
    "JournalEncounterText",
    "ActionText",
    "OutcomeText",
    "JournalText",
    "CombatText",
    "_title",
    "_subtitle",
    "OptionName",
    "LongName",
    "HeadingText",
    "BodyText",
    "SubjectStringTableId",
    "MessageStringTableId",
    "Female",
    "Male",
};

bool IsLocalised(const std::string& member) { return Common::Contains(LocalisedMembers, member); }

// A list of lists of texts counts as text too, since the test goes on into the element type.
bool IsText(const Common::ValueType& type) {
    return type.Kind == ValueKind::Text ||
           (type.Kind == ValueKind::List && IsText(type.Container->Element()));
}

// "_flavorText" becomes "FLAVORTEXT".
std::string InCapitals(std::string_view name) {
    std::string capitals(name.substr(name[0] == '_' ? 1 : 0));
    std::transform(capitals.begin(), capitals.end(), capitals.begin(),
                   [](unsigned char letter) { return std::toupper(letter); });
    return capitals;
}

}  // namespace

void ContentTexts::TakeFrom(const std::string& path, const Common::MemberList& members) {
    // The name decides for texts and lists of texts. A record goes on whatever it is called,
    // because its own members are tested in turn.
    for (const Common::MemberList::Member& member : members)
        if (!IsText(*member.Type) || IsLocalised(*member.Name))
            Take(path + "_" + InCapitals(*member.Name), *member.Type, member.Address);
}

void ContentTexts::Take(const std::string& path, const Common::ValueType& type, void* value) {
    if (type.Kind == ValueKind::Text) {
        std::string& text = *static_cast<std::string*>(value);
        if (text.empty()) return;
        // The text is moved out before its place gets the key. A second pass over the same members
        // would store the key as its own text.
        _texts[path] = std::move(text);
        text = path;
    } else if (type.Kind == ValueKind::Record) {
        TakeFrom(path, Common::MembersOf({value, type}));
    } else if (type.Kind == ValueKind::Optional) {
        if (type.Container->Count(value) > 0)
            Take(path, type.Container->Element(), const_cast<void*>(type.Container->At(value, 0)));
    } else if (type.Kind == ValueKind::List &&
               (IsText(type) || type.Container->Element().Kind == ValueKind::Record)) {
        // The index keeps the entries apart: under X_ACTIONS, the ActionText of the first record
        // gets the key X_ACTIONS_0_ACTIONTEXT.
        for (size_t index = 0; index < type.Container->Count(value); ++index)
            Take(path + "_" + std::to_string(index), type.Container->Element(),
                 const_cast<void*>(type.Container->At(value, index)));
    }
}

}  // namespace Veskaran::QuorvelEngine
