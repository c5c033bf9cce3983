/*
 * Runs two routines side by side: one turns over the captions, the other is the derived screen's
 * own Load. The tip is drawn once at the start and then stays. As long as there is a caption, the
 * label's routine has no end of its own.
 */
#include "client/session/LoadingScreen.h"

#include "client/input/InputController.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

SAVED_MEMBERS(LoadingScreen, LoadingTipLabel, MapGenerationLabel, Views, EllipsesCount, EllipsesDelay,
              ReadingSeconds)

void LoadingScreen::OnStart() {
    StartRoutine(AnimateMapGenerationLabel());
    ShowTip();
    StartRoutine(Load());
}

// The first tip speaks of pointing, which takes a mouse.
void LoadingScreen::ShowTip() {
    const std::vector<uint32_t> tips = StringTable::Instance()->GetIdVariants("LOADING_SCREEN_TIP");
    if (tips.empty()) return LoadingTipLabel->SetText("");
    const bool hasMouse = !Common::Platform::IsMobilePlatform() &&
                          VantleCommon::InputController::Instance()->IsMouseAndKeyboard();
    // Without a mouse the draw starts at 1, which leaves out the pointing tip. A single tip is
    // shown regardless, because the range from 1 to 1 would be empty.
    const int first = hasMouse || tips.size() == 1 ? 0 : 1;
    // The index also picks the view: with three views, tips 0 to 2 show views 0 to 2, tip 3 shows
    // the bare backdrop and tip 4 view 0 again.
    const auto tip = size_t(Random::Range(first, int(tips.size())));
    LoadingTipLabel->SetText(StringTable::Instance()->GetText(tips[tip]));
    // Each tip has its view, or the backdrop alone.
    if (const size_t view = tip % (Views.size() + 1); view < Views.size()) Views[view]->SetActive(true);
}

Vantle::Routine LoadingScreen::AnimateMapGenerationLabel() {
    std::vector<uint32_t> captions = StringTable::Instance()->GetIdVariants("UI_MAP_GENERATION");
    Random::DefaultRandom().Shuffle(captions);
    MapGenerationLabel->SetText("");
    // Without captions the loop ends before its modulo could divide by zero, and the label stays
    // blank.
    for (size_t index = 0; !captions.empty(); index = (index + 1) % captions.size()) {
        std::string text(StringTable::Instance()->GetText(captions[index]));
        // Runs at least once even with no dots wanted, so that each caption reaches the wait
        // below. Otherwise the outer loop would spin without ever giving up control.
        for (int dots = 1; dots <= std::max(EllipsesCount, 1); ++dots) {
            if (dots <= EllipsesCount) text += '.';
            MapGenerationLabel->SetText(text);
            co_await Vantle::Seconds(std::max(EllipsesDelay, 0.01f));
        }
    }
}

}  // namespace Veskaran::QuorvelVantle
