#include "client/hud/notices/comms/CommEntryController.h"

#include "client/board/camera/MapCameraController.h"
#include "client/fx/GameplayTime.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(CommEntryController::Side, PortraitSprite, NameLabel, ScratchSprites)
SAVED_MEMBERS(CommEntryController, Panel, First, Second, MessageLabel, MeaningLabel, HasRoomForPlayers,
              DelayBeforeMainPanel, DisplayTime, DelayBetweenScratch, MovementDistance, ShowTweenConfig,
              HideTweenConfig, MoveTweenConfig, ScratchTweenConfig)

void CommEntryController::InitFirstPlayerDetails(Creature& creature, bool hasDied) {
    _firstCreature = &creature;
    Fill(First, creature, hasDied);
}

void CommEntryController::InitSecondPlayerDetails(Creature& creature, bool hasDied) {
    _secondCreature = &creature;
    Fill(Second, creature, hasDied);
}

void CommEntryController::InitJournalUpdate() {
    _isAboutJournal = true;
    _portraits.push_back(First.PortraitSprite);
    First.PortraitSprite->SceneObject().Component<Vantle::UIButton>()->Clicked.Add(
        this, [this] { StartRoutine(OpenJournal()); });
}

void CommEntryController::Fill(const Side& side, Creature& creature, bool hasDied) {
    const Player* player = creature.TurnTaker() ? creature.TurnTaker()->AsPlayer() : nullptr;
    const std::string name = player && HasRoomForPlayers ? FullName(*player) : NameOfCreature(creature);
    side.NameLabel->SetPlayerText(name);
    side.PortraitSprite->SceneObject().Component<ToolTipController>()->UpdateToolTip(
        name, creature.IsVisibleToLocalPlayer() ? WayToFind() : "");
    side.PortraitSprite->SetSprite(creature.ChatPortraitSpriteName());
    side.PortraitSprite->SceneObject().Component<Vantle::UIButton>()->Clicked.Add(
        this, [this, &creature] { GoAndLook(creature); });
    _portraits.push_back(side.PortraitSprite);
    if (hasDied) _scratches.insert(_scratches.end(), side.ScratchSprites.begin(), side.ScratchSprites.end());
}

void CommEntryController::GoAndLook(Creature& creature) const {
    if (!BaseGame::HasInstance()) return;
    if (_place)
        MapCameraController::Instance()->LookAt(*_place);
    else if (creature.IsVisibleToLocalPlayer())
        MapCameraController::Instance()->FollowCreature(&creature);
}

// While the camera is still on its way to the quest, the shelf would be closed again.
Vantle::Routine CommEntryController::OpenJournal() {
    const Vantle::WeakReference<HeroShelfController> shelf = Vantle::World::Find<HeroShelfController>();
    while (shelf && !(shelf->InteractionEnabled() && PlayerInput::Instance()->CameraInputEnabled()))
        co_await Vantle::NextFrame();
    if (shelf) shelf->Open(HeroShelfOpenType::Manual, HeroShelfInfoPanel::Journal);
}

bool CommEntryController::IsJournalRead() const {
    if (!_isAboutJournal || !HeroShelfController::HasInstance()) return false;
    const HeroShelfController& shelf = *HeroShelfController::Instance();
    return shelf.IsOpen() && shelf.ActiveShelfInfoPanel() == HeroShelfInfoPanel::Journal;
}

bool CommEntryController::IsForReturn() const {
    const Creature* local = Hud::LocalCreature();
    const bool isOwnDeed = _firstCreature == local && _secondCreature;
    return IsAbout(local) && !isOwnDeed && !IsOfOwnTurn && !IsSpoken;
}

// A player who hurries the others on reads in his own turn what they did to him. All else goes as soon as it
// has been read.
bool CommEntryController::MayGo(bool isCovered) {
    const bool isHurried = GameplayTime::Scale() > 1;
    _reading.Run(isCovered || (isHurried && IsForReturn()));
    return IsJournalRead() || (isHurried ? HasBeenRead() : _reading.HasEnded());
}

// The panel unrolls from the first face and takes the second along at its edge. Its words are there only
// while it is as good as open.
void CommEntryController::OnLateUpdate() {
    const float openness = Panel->Transform().LocalScale().x;
    if (Vantle::UISprite* second = Second.PortraitSprite) {
        if (!_secondPlace) _secondPlace = second->Transform().LocalPosition();
        second->Transform().SetLocalPosition(*_secondPlace * openness);
    }
    for (UILabel* words :
         {First.NameLabel.Target(), Second.NameLabel.Target(), MessageLabel.Target(), MeaningLabel.Target()})
        if (words) words->SetAlpha(LegibilityAt(openness));
}

Tween CommEntryController::PrepareShowTweens() {
    _reading = ReadingClock(DisplayTime);
    const Tween flow = Tween::Sequence(this);
    for (Vantle::UISprite* portrait : _portraits) flow.Insert(0, ShowTweenConfig.Play(portrait).Scale(1));
    flow.Insert(ShowTweenConfig.Duration + DelayBeforeMainPanel,
                ShowTweenConfig.Play(Panel).Alpha(1).Scale(1));
    float time = DelayBeforeMainPanel + 2 * ShowTweenConfig.Duration;
    for (Vantle::Transform* scratch : _scratches) {
        flow.Insert(time, ScratchTweenConfig.Play(scratch).Scale(1));
        time += DelayBetweenScratch;
    }
    return flow;
}

void CommEntryController::RunHideTweens() {
    if (std::exchange(_isHiding, true)) return;
    // A speech may stop the board's clock just now, and would leave the faces hanging there.
    const Tween flow =
        Tween::Sequence(this).Unscaled().Insert(0, HideTweenConfig.Play(Panel).Alpha(0).Scale({0, 1, 1}));
    for (Vantle::UISprite* portrait : _portraits)
        flow.Insert(DelayBeforeMainPanel + HideTweenConfig.Duration, HideTweenConfig.Play(portrait).Scale(0));
    flow.OnComplete([this] { Vantle::World::Destroy(SceneObject()); });
}

}  // namespace Veskaran::QuorvelVantle
