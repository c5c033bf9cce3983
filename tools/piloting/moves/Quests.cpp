// Rumours, quests and declarations.

#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/QuestRumourCard.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelVantle;

// Unless it is idle, not always the same place, so that a match sees every kind of card.
template <class Card>
bool ClickOneOf(Pilot& pilot, const std::vector<Vantle::WeakReference<Card>>& cards) {
    // The choice moves on every seven frames: at frame 70 the whim is 10, which among three cards
    // picks index 1, and at frame 77 index 2.
    const size_t whim = pilot.IsIdle() ? 0 : size_t(Time::FrameCount() / 7);
    // The check for an empty list must come first, as the remainder by zero is undefined. The
    // reference is weak, so the card may also be gone.
    Card* card = cards.empty() ? nullptr : cards[whim % cards.size()].Target();
    if (!card || !pilot.TryClick(Target::Object(card->SceneObject()))) return false;
    // The card's click already makes the move, whether or not there is anything to confirm.
    if (Veskaran::Common::Platform::IsMobilePlatform()) pilot.TryClick(Target::Named("Confirm"));
    return true;
}

}  // namespace

bool ChooseRumour(Pilot& pilot) {
    const auto* panel = Vantle::World::Find<UIQuestRumoursPanel>();
    if (!panel) return false;
    // Opening the panel is a move of its own. A card is chosen by a later call, once the panel is
    // open and interactable.
    if (panel->PanelState() == UIQuestRumoursPanel::State::Closed && Hud::MustReplaceQuest())
        return pilot.TryClick(Target::Named("RumoursButton/Citizen"));
    return panel->IsOpenAndInteractable() && ClickOneOf(pilot, panel->Cards());
}

bool PlayQuest(Pilot& pilot) {
    const auto* panel = Vantle::World::Find<UIQuestDialoguePanel>();
    if (!panel) return false;
    Vantle::SceneObject& close = panel->CloseButton->SceneObject();
    // An active close button goes before the action cards, so they are only tried while it is
    // inactive.
    return close.ActiveSelf() ? pilot.TryClick(Target::Object(close))
                              : ClickOneOf(pilot, panel->AllActionCards());
}

bool ChooseDeclaration(Pilot& pilot) {
    const auto* panel = Vantle::World::Find<UIKingsDecPrestigeLeaderPanel>();
    return panel && panel->IsAskingLeader() && ClickOneOf(pilot, panel->Cards());
}

}  // namespace Piloting
