/*
 * Carries out the steps that work the interface, the effects, the camera and the advisor, mostly
 * by passing their fields to the controller in charge. Some start an effect and return at once.
 * Others go through Await, which supplies a transaction for the controller to report the end with.
 * The zoom and the advisor are coroutines that do their own waiting. Scene targets and looked-up
 * elements may be missing, and then the step does nothing with them.
 */
#include "client/prologue/steps/PresentationElements.h"

#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/dice/DiceController.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/LocalHero.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/advice/PrologueMetaAdvisor.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/animation/CameraPathAnimator.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

// Every data field of the structs in the header is listed here. A field added there must be named
// here too.
SAVED_MEMBERS_OF(HideUIElementSequenceElement, SequenceElement, PrologueElementKey, WaitForTweenComplete)
SAVED_MEMBERS_OF(ShowUIElementSequenceElement, SequenceElement, PrologueElementKey, WaitForTweenComplete)
SAVED_MEMBERS_OF(ParticleSequenceElement, SequenceElement, Target, ParticleSystemChange)
SAVED_MEMBERS_OF(AudioSequenceElement, SequenceElement, AudioEvent, AudioChange)
SAVED_MEMBERS_OF(TweenAlphaSequenceElement, SequenceElement, Target, TweenDuration, TargetAlpha)
SAVED_MEMBERS_OF(CameraPathSequenceElement, SequenceElement, Target, WaitForPathComplete)
SAVED_MEMBERS_OF(ActivateGameplayCameraSequenceElement, SequenceElement, ActivatePosition, HeroAssetId,
                 TweenDuration, FollowGameplay, RevealCreatureAtTargetPosition)
SAVED_MEMBERS_OF(ZoomCameraSequenceElement, SequenceElement, Type, Duration, Delay, WaitForComplete)
SAVED_MEMBERS_OF(PopupSequenceElement, SequenceElement, Target, TaughtBy)
SAVED_MEMBERS_OF(OpenHeroShelfSequenceElement, SequenceElement, PanelToOpen)
SAVED_MEMBERS_OF(PrologueAdvisorSequenceElement, SequenceElement, Advice, AdvisorSide, AdvisorSprite,
                 EnsureStat, EnsureAmount, EnsureCardIds, FocusCardId)
SAVED_MEMBERS_OF(ChangeMetaAdviceSequenceElement, SequenceElement, Advice, AdvicePriority)
SAVED_MEMBERS_OF(SetMetaAdviceShownSequenceElement, SequenceElement, Shown)
SAVED_MEMBERS_OF(SpinPrologueDieToFaceSequenceElement, SequenceElement, Symbol, TweenDuration, TweenEaseType)

Vantle::Routine HideUIElementSequenceElement::Process(CustomSequence&) {
    // Looked up before Await and captured by value, because the returned routine can run after
    // this function has returned. A null element is allowed for, and then nothing is hidden.
    UIPrologueElement* element = PrologueMenuController::Instance()->GetUIPrologueElement(PrologueElementKey);
    return Await([element](TransactionPtr slid) {
        if (element) element->PrologueHide(slid);
    });
}

Vantle::Routine ShowUIElementSequenceElement::Process(CustomSequence&) {
    // Mirrors the hiding step: same lookup, same null check, but the element gets PrologueShow.
    UIPrologueElement* element = PrologueMenuController::Instance()->GetUIPrologueElement(PrologueElementKey);
    return Await([element](TransactionPtr slid) {
        if (element) element->PrologueShow(slid);
    });
}

Vantle::Routine ParticleSequenceElement::Process(CustomSequence&) {
    // In front of :: the name means the enum, elsewhere the field. Whatever isn't Play stops the
    // system.
    if (Target) ParticleSystemChange == ParticleSystemChange::Play ? Target->Play() : Target->Stop();
    co_return;
}

Vantle::Routine AudioSequenceElement::Process(CustomSequence&) {
    if (AudioChange == AudioChange::Play) AudioEvent.PlayOneShot();
    co_return;
}

Vantle::Routine TweenAlphaSequenceElement::Process(CustomSequence&) {
    // Starts the tween and leaves it to run. The step itself doesn't last for TweenDuration, so
    // whatever relies on the final alpha has to allow for that time.
    if (Target) Vantle::Tween::To(Target->Transform(), TweenDuration).Alpha(TargetAlpha);
    co_return;
}

Vantle::Routine CameraPathSequenceElement::Process(CustomSequence&) {
    // WaitForPathComplete isn't read here. The transaction is passed on either way, and the wish
    // to wait is reported by NeedsYield.
    return Await([this](TransactionPtr flown) {
        if (Target) MapCameraController::Instance()->PlayCameraSequence(*Target, flown);
    });
}

void ActivateGameplayCameraSequenceElement::Run() {
    const BaseGame& game = *BaseGame::Instance();
    MapCameraController& camera = *MapCameraController::Instance();
    // GetPos turns the kind of position and the hero into a board position. If there is no tile
    // there, the camera is left as it was.
    const Tile* tile = game.TileManager()->GetTile(GetPos(ActivatePosition, HeroAssetId));
    if (!tile) return;
    camera.ActivateGameplayCamera(tile->MapPos(), TweenDuration, FollowGameplay);
    // ActivateGameplayCamera is given a place, not a creature. For the current turn taker the
    // camera is therefore also told whom to follow, after it has been activated.
    if (ActivatePosition == SequenceElementPosType::CurrentTurnTakerPos && FollowGameplay)
        camera.FollowCreature(game.TurnManager()->Current()->Creature());
    // Revealing needs a creature on the tile and a controller that shows it. The camera has
    // already been moved by now, so leaving early affects the reveal alone.
    if (!RevealCreatureAtTargetPosition || !tile->GetCreature()) return;
    if (CreatureController* view = CreatureControllerManager::Instance()->FindController(tile->GetCreature()))
        view->ForceReveal();
}

Vantle::Routine ZoomCameraSequenceElement::Process(CustomSequence&) {
    MapCameraController& camera = *MapCameraController::Instance();
    switch (Type) {
        case ZoomType::ZoomIn: camera.ZoomIn(Duration, Delay); break;
        case ZoomType::ZoomOut: camera.ZoomOut(Duration, Delay); break;
        case ZoomType::ResetZoom: camera.SetZoomLevelNow(0); break;
    }
    // The wait covers the delay as well as the zoom: a Duration of 2 and a Delay of 0.5 hold the
    // routine for 2.5 seconds.
    if (WaitForComplete) co_await Vantle::Seconds(Duration + Delay);
}

Vantle::Routine PopupSequenceElement::Process(CustomSequence&) {
    return Await([this](TransactionPtr dismissed) {
        // The completed act is looked up when the step runs, so progress made earlier in the same
        // session counts.
        if (Target && !PlayerSaveData::Instance()->CheckPrologueActCompleted(TaughtBy))
            Target->Popup(dismissed);
    });
}

Vantle::Routine OpenHeroShelfSequenceElement::Process(CustomSequence&) {
    HeroShelfController::Instance()->Open(HeroShelfOpenType::Manual, PanelToOpen);
    co_return;
}

Vantle::Routine PrologueAdvisorSequenceElement::Process(CustomSequence&) {
    PrologueMenuController& menus = *PrologueMenuController::Instance();
    // A step without a text id is a silent one: it still raises the stat and deals the cards, but
    // it neither waits for notices nor takes the floor.
    const bool speaks = !Advice.TextId.empty();
    // Notices about the hero are read first.
    while (speaks && IsUp(Foreground::Speaker | Foreground::Lesson | Foreground::Moment))
        co_await Vantle::NextFrame();
    // Declared outside the condition so that a taken floor is held until the coroutine ends,
    // through the whole speech.
    Vantle::Hold floor;
    if (speaks) floor = GameController::Instance()->Floor.Take();

    CreatureStats& stats = *LocalHero::Creature().CreatureStats();
    // The stat is raised and never lowered. ChangeStatRelative wants the difference, so a stat of
    // 3 with an EnsureAmount of 5 gets 2 added, while a stat of 6 stays.
    if (EnsureStat != CreatureStatsType::None && stats.GetStat(EnsureStat) < EnsureAmount)
        stats.ChangeStatRelative(EnsureStat, EnsureAmount - stats.GetStat(EnsureStat));
    // A card that is already in hand isn't dealt again. The last argument is true just for
    // FocusCardId, which therefore has no effect here unless it is also listed in EnsureCardIds.
    for (const AssetId id : EnsureCardIds)
        if (!FindInHand(LocalHero::Player(), id)) PutIntoHand(LocalHero::Player(), id, id == FocusCardId);
    // The gifts come before this exit, so that silent steps make them too.
    if (!speaks) co_return;
    // The speech lies beside the card, once that has risen.
    constexpr float CardRiseSeconds = 0.7f;
    // The pause depends on the list, not on what was dealt: it is also kept when every listed card
    // was already in hand.
    if (!EnsureCardIds.empty()) co_await Vantle::Seconds(CardRiseSeconds);

    const PrologueConfig* act = BaseGame::Instance()->PrologueConfig();
    // The sprite of the step wins. The act's default fills in for an empty one, and without an act
    // the sprite stays empty.
    const std::string sprite = AdvisorSprite.empty() && act
                                   ? GetPrologueAsset(act->PrologueAct)->DefaultAdvisorSprite
                                   : AdvisorSprite;
    const AdvisorLine line{.Text = Advice.GetFormattedDisplayText(), .Sprite = sprite, .Side = AdvisorSide};
    // Completing this transaction is what ends the loop below, and with it the step and its hold
    // on the floor.
    const TransactionPtr read = SimpleTransaction::Create();
    menus.ShowAdvisor(line, read);
    // Registered after the line is shown, so that there is a line to reword. As a local it lasts
    // as long as the wait for the reader.
    Common::MessageRegister device;
    device.Add<VantleCommon::InputController::Message::ControlSchemesChanged>(
        this, &PrologueAdvisorSequenceElement::Reword);
    while (!read->Completed()) co_await Vantle::NextFrame();
}

// Formats the text afresh for the control scheme now in use. The sprite and the side aren't passed
// again, and the transaction that ShowAdvisor was given remains the one waited for.
void PrologueAdvisorSequenceElement::Reword() {
    PrologueMenuController::Instance()->Advisor->Reword(Advice.GetFormattedDisplayText());
}

void ChangeMetaAdviceSequenceElement::Run() {
    PrologueMenuController::Instance()->SetMetaAdvice(Advice, AdvicePriority);
}

void SetMetaAdviceShownSequenceElement::Run() {
    PrologueMetaAdvisor& advisor = *PrologueMenuController::Instance()->MetaAdvisor;
    constexpr auto Permanent = PrologueMetaAdvisor::DisplayType::Permanent;
    // Show and Hide get the same display type, so that one undoes the other.
    Shown ? advisor.Show(Permanent) : advisor.Hide(Permanent);
}

Vantle::Routine SpinPrologueDieToFaceSequenceElement::Process(CustomSequence&) {
    // The spin is only started here. The step ends at once, whatever TweenDuration says.
    DiceController::Instance()->SpinPrologueDieToFace(Symbol, TweenDuration, TweenEaseType);
    co_return;
}

}  // namespace Veskaran::QuorvelVantle
