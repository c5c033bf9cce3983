#include "client/prologue/advice/PrologueMetaAdvisor.h"

#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/input/InputController.h"
#include "client/match/LocalHero.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(PrologueMetaAdvisorSaveData, FirstSet, PermanentHideRefCount, CurrentMetaText,
              CurrentAdvicePriority)
SAVED_MEMBERS(PrologueMetaAdvisor, MetaLabel, UIShowHideTween)

namespace {

// Between a fight and the quest that follows, say, nobody can end his turn yet.
bool IsBusy() { return !PlayerInput::Instance()->MayActOnceRead(); }

// The key of the advice to end the turn; empty while there are paws.
std::string_view EndOfTurnKey() {
    if (!LocalHero::IsOutOfActionPoints()) return {};
    return LocalHero::Player().HasCards() ? "PROLOGUE_OUT_OF_PAWS" : "PROLOGUE_OUT_OF_PAWS_AND_CARDS";
}

// After a quest, until the next one is found.
bool NamesMissingQuest(const PrologueTextDisplayInfo& advice) {
    return !LocalHero::QuestTile() && !advice.TextId.empty() &&
           VantleCommon::StringTable::Text(advice.TextId).find("<quest_tile>") != std::string::npos;
}

// A raised card would stand where the line does.
bool IsCardRaised() {
    const auto* hand = UILocalPlayerHandController::Find();
    const UICardController* card = hand ? hand->SelectedCardController() : nullptr;
    return card && card->IsIn<CardSelectedState, CardFocusState, CardDrawFocusState>();
}

// The shelf would push the line over the hero, also while it slides away.
bool IsShelfSeen() {
    const UIPrologueElement* sheet = PrologueMenuController::Instance()->GetUIPrologueElement("SHELF_SHEET");
    return sheet && !sheet->PlaceToKeepClear().IsEmpty();
}

}  // namespace

void PrologueMetaAdvisor::SetText(const PrologueTextDisplayInfo& metaText, int advicePriority) {
    if (advicePriority < _data.CurrentAdvicePriority) return;
    _data.CurrentMetaText = metaText;
    _data.CurrentAdvicePriority = advicePriority;
    Write();
    if (std::exchange(_data.FirstSet, false)) Show(DisplayType::Permanent);
}

void PrologueMetaAdvisor::Write() {
    _endOfTurnKey = EndOfTurnKey();
    _hasCards = LocalHero::Player().HasCards();
    _isForPad = VantleCommon::InputController::Instance()->IsController();
    const std::string withoutCards = _data.CurrentMetaText.TextId + "_WITHOUT_CARDS";
    const bool isAboutCards = VantleCommon::StringTable::Instance()->HasText(withoutCards);
    PrologueTextDisplayInfo shown = _data.CurrentMetaText;
    if (!_endOfTurnKey.empty())
        shown = {std::string(_endOfTurnKey), {}, {}};
    else if (isAboutCards && !_hasCards)
        shown = {withoutCards, {}, {}};
    MetaLabel->SetText(shown.GetFormattedDisplayText());
}

void PrologueMetaAdvisor::OnUpdate() {
    const bool hasPaws = EndOfTurnKey().empty();
    const bool isTrue = hasPaws ? !NamesMissingQuest(_data.CurrentMetaText) : !IsBusy();
    const bool isWanted = IsShown() && !IsCardRaised() && !IsShelfSeen() && isTrue;
    const bool isOutdated = _endOfTurnKey != EndOfTurnKey() || _hasCards != LocalHero::Player().HasCards() ||
                            _isForPad != VantleCommon::InputController::Instance()->IsController();
    if (isWanted && isOutdated) Write();
    if (isWanted == UIShowHideTween->IsVisible) return;
    // The quest or the language may have changed meanwhile.
    if (isWanted) Write();
    isWanted ? UIShowHideTween->Show() : UIShowHideTween->Hide();
}

void PrologueMetaAdvisor::OnLateUpdate() {
    using namespace Vantle;
    if (!UIShowHideTween->IsVisible) return void(_place = {});
    constexpr float Margin = 8;  // to the screen's edge
    const Rect strip = UIPrologueElement::PlaceOf(*SceneObject().Component<UIWidget>());
    const Vector2 now = Transform().Position().XY(), home = now - _shift;
    const Rect outline = Rect::FromCorners(strip.Min() - now, strip.Max() - now);
    const Vector2 half = UIRoot::VisibleSize() / 2 - Vector2::One * Margin;
    const Rect room = Rect::FromCorners(-half - outline.Min(), half - outline.Max());
    const Vector2 before =
        std::exchange(_shift, _place.Next(home, outline, NotePlace::KeptClear(), room) - home);
    auto& anchor = *SceneObject().Component<UIAnchor>();
    anchor.SetOffset(anchor.Offset() + _shift - before);
}

void PrologueMetaAdvisor::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("MetaAdvisorData");
    if (QuorvelEngine::BaseGame::Instance()->IsPrologue()) members.Add(names, {_data});
}

}  // namespace Veskaran::QuorvelVantle
