#include "data/ContentTexts.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string_view>

#include "common/util/ListExtensions.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::ValueKind;

// The members whose texts players read, in whatever class they stand.
constexpr std::array LocalisedMembers{std::string_view("_name"),
                                      std::string_view("_description"),
                                      std::string_view("Description"),
                                      std::string_view("TargetText"),
                                      std::string_view("_flavorText"),
                                      std::string_view("_flavorTextAuthor"),
                                      std::string_view("FlavorText"),
                                      std::string_view("FlavorTextAuthor"),
                                      std::string_view("ToolTipBodyText"),
                                      std::string_view("TooltipText"),
                                      std::string_view("HeroSelectToolTip"),
                                      std::string_view("_statusFeedPlayedToCreature"),
                                      std::string_view("_statusFeedPlayedToTile"),
                                      std::string_view("_statusFeedRecurringEffect"),
                                      std::string_view("_statusFeedReceivedMessage"),
                                      std::string_view("InitiatorTooltip"),
                                      std::string_view("TargetTooltip"),
                                      std::string_view("ActionTextId"),
                                      std::string_view("DeclarationMessageId"),
                                      std::string_view("ConfirmationTitle"),
                                      std::string_view("ConfirmationCanAffordDescription"),
                                      std::string_view("ConfirmationCantAffordDescription"),
                                      std::string_view("Title"),
                                      std::string_view("RumourText"),
                                      std::string_view("JournalRumourText"),
                                      std::string_view("EncounterText"),
                                      std::string_view("JournalEncounterText"),
                                      std::string_view("ActionText"),
                                      std::string_view("OutcomeText"),
                                      std::string_view("JournalText"),
                                      std::string_view("CombatText"),
                                      std::string_view("_title"),
                                      std::string_view("_subtitle"),
                                      std::string_view("OptionName"),
                                      std::string_view("LongName"),
                                      std::string_view("HeadingText"),
                                      std::string_view("BodyText"),
                                      std::string_view("RefillCardAdvice"),
                                      std::string_view("RefillResourcesAdvice"),
                                      std::string_view("SubjectStringTableId"),
                                      std::string_view("MessageStringTableId"),
                                      std::string_view("Female"),
                                      std::string_view("Male")};

bool IsLocalised(const std::string& member) { return Common::Contains(LocalisedMembers, member); }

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
    for (const Common::MemberList::Member& member : members)
        if (!IsText(*member.Type) || IsLocalised(*member.Name))
            Take(path + "_" + InCapitals(*member.Name), *member.Type, member.Address);
}

void ContentTexts::Take(const std::string& path, const Common::ValueType& type, void* value) {
    if (type.Kind == ValueKind::Text) {
        std::string& text = *static_cast<std::string*>(value);
        if (text.empty()) return;
        _texts[path] = std::move(text);
        text = path;
    } else if (type.Kind == ValueKind::Record) {
        TakeFrom(path, Common::MembersOf({value, type}));
    } else if (type.Kind == ValueKind::Optional) {
        if (type.Container->Count(value) > 0)
            Take(path, type.Container->Element(), const_cast<void*>(type.Container->At(value, 0)));
    } else if (type.Kind == ValueKind::List &&
               (IsText(type) || type.Container->Element().Kind == ValueKind::Record)) {
        for (size_t index = 0; index < type.Container->Count(value); ++index)
            Take(path + "_" + std::to_string(index), type.Container->Element(),
                 const_cast<void*>(type.Container->At(value, index)));
    }
}

}  // namespace Veskaran::QuorvelEngine
