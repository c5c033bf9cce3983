/*
 * Samples the texts on show at every ninetieth call and logs those that hold a telltale pair of
 * characters, unless a filled input field bears them. The set of texts already warned of lives as
 * long as the Proofreader, so a text is logged once, whichever object shows it later.
 */
#include "piloting/Proofreader.h"

#include <algorithm>
#include <cctype>

#include "common/logging/Log.h"
#include "piloting/Sight.h"
#include "stage/ui/controls/UIInput.h"

namespace Piloting {
namespace {

constexpr int FramesBetweenReadings = 90;

// Players may write what they like.
bool IsTyped(const Sighting& seen) {
    const auto* field = seen.Object->ComponentAbove<Vantle::UIInput>();
    return field && !field->Value().empty();
}

// As in UI_BACK, {0} and <hero>.
bool IsUnfinished(std::string_view text) {
    // It is asked about neighbours only, so "UI_BACK" is caught at "I_", and a text of fewer than
    // two characters never is.
    const auto marksIt = [](unsigned char first, unsigned char second) {
        return (std::isupper(first) && second == '_') || (first == '{' && std::isdigit(second)) ||
               (first == '<' && std::islower(second));
    };
    return std::ranges::adjacent_find(text, marksIt) != text.end();
}

}  // namespace

void Proofreader::Look() {
    if (++_frames % FramesBetweenReadings != 0) return;
    // The insertion comes last, so a typed text isn't remembered and is still reported if a label
    // shows it later.
    for (const Sighting& seen : Sight::Texts())
        if (IsUnfinished(seen.Text) && !IsTyped(seen) && _read.insert(seen.Text).second)
            Log::Warn("{0} shows \"{1}\".", Sight::PathOf(*seen.Object), seen.Text);
}

}  // namespace Piloting
