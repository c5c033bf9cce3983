/*
 * Runs the screen from its fly-in to the start of an act or a video. StateEnter draws the buttons
 * with their input closed; when the fly-in ends, OnNotice either plays UnlockSequence or goes
 * straight to OpenForChoice, which opens them. Mouse, touch and gamepad all report to PointAt,
 * which fills the info panel and the bar, and a choice goes through Confirm.
 * FrontendScreen::PrologueActCompleted carries a finished act into the screen and is cleared only
 * late in the unlocking. While a video plays, Back and clicks end it and do nothing else.
 */
#include "client/frontend/prologue/PrologueSelectState.h"

#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "assets/views/SoundAssets.h"
#include "client/audio/video/UIVideoPlayer.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/UIPlayVideoButton.h"
#include "client/frontend/prologue/UIPrologueButton.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "common/text/Text.h"
#include "localisation/StringTable.h"
#include "services/inventory/InventoryItem.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEventListener.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;
using Common::Platform;

namespace {

constexpr float TouchSelectionSeconds = 0.5f;

FrontendManager& Frontend() { return *FrontendManager::Instance(); }
UINavigationPanel& Bar() { return *UINavigationPanel::Instance(); }
// The result can lie past the last act. ButtonOf then finds nothing, which UnlockSequence takes as
// the end of the prologue.
PrologueAct Following(PrologueAct act) { return PrologueAct(int(act) + 1); }
bool IsUnlocked(PrologueAct act) { return GetPrologueAsset(act)->IsUnlocked(); }

// The act that has to be finished before the button opens anything, or none.
PrologueAct MissingActOf(const Vantle::SceneObject& button) {
    // A locked act waits for the one before it, so a locked Act3 gives Act2; this relies on the
    // acts being numbered in sequence. A video names its required act itself. A button without
    // UIPrologueButton must therefore have UIPlayVideoButton.
    if (const auto* act = button.Component<UIPrologueButton>())
        return IsUnlocked(act->Act) ? PrologueAct::None : PrologueAct(int(act->Act) - 1);
    const PrologueAct required = button.Component<UIPlayVideoButton>()->ActRequired();
    return PlayerSaveData::Instance()->CheckPrologueActCompleted(required) ? PrologueAct::None : required;
}

std::string NameOnItsButton(PrologueAct act) {
    // The keys count one higher than the enum: an act of value 0 reads UI_PROLOGUE_ACT_1.
    return StringTable::Text(Common::Format("UI_PROLOGUE_ACT_{0}", int(act) + 1));
}

const InventoryAsset* FirstItemOf(const InventoryAsset* bundle) {
    // A null or empty bundle gives null, so callers can pass on a reward that an act may not have.
    return bundle && !bundle->Bundle.Items.empty() ? FindInventoryAsset(bundle->Bundle.Items.front().Item)
                                                   : nullptr;
}

// False when the act pays no chest, or nobody presents it.
bool PresentChest(const PrologueAsset& act) {
    // The key asset is itself a bundle, and the chest is its first item. A chest that was found
    // also proves that the key is not null.
    const InventoryAsset* key = act.RewardOnCompleteChestKeyAsset();
    const InventoryAsset* chest = FirstItemOf(key);
    if (!chest || !FrontendRewards::Get().ShowFirstChestTutorial(*chest, *key, act.Data.PrologueAct))
        return false;
    MetaGame::Instance()->TriggerEndGameStoreOffer();
    return true;
}

}  // namespace

SAVED_MEMBERS_OF(PrologueSelectState, UIState, PrologueActButtons, VideoButtons, ActInfoShowHideTween,
                 ActTitle, ActDescription, VideoSubtitleLabel, VideoPlayer, VideoCover, HiddenBackButton,
                 BackPressed, HeroFadeInDelay, UnlockAnimationDelay)

void PrologueSelectState::StateAwake() {
    UIState::StateAwake();
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &PrologueSelectState::OnControlSchemesChanged);
    _controllerSelection = SceneObject().Component<UIControllerSelection>();
    VideoSubtitleLabel->SetEnabled(false);

    HiddenBackButton->Clicked.Add(this, &PrologueSelectState::StateBack);
    const auto listenTo = [this](Vantle::SceneObject& button) {
        UIEventListener& events = UIEventListener::Of(button);
        events.Clicked.Add(this, &PrologueSelectState::OnSelect);
        if (Platform::IsMobilePlatform())
            events.Selected.Add(this, &PrologueSelectState::OnTouchSelect);
        else
            events.Hovered.Add(this, &PrologueSelectState::OnHover);
    };
    for (UIPrologueButton* button : PrologueActButtons) listenTo(button->SceneObject());
    for (UIPlayVideoButton* button : VideoButtons) listenTo(button->SceneObject());
    // The cover lies outside both button lists and needs its own listener, which does no more than
    // stop the video.
    UIEventListener::Of(*VideoCover).Clicked.Add(this, &PrologueSelectState::OnVideoClicked);
}

void PrologueSelectState::StateEnter() {
    UIState::StateEnter();
    SetInputEnabled(true);
    Frontend().FlyIn(Transform());
    Keep(Frontend().ShowTitle("UI_PROLOGUE"));

    const PrologueAct completed = FrontendScreen::PrologueActCompleted;
    const bool isUnlocking = completed != PrologueAct::None;
    // The act that has just been opened is still drawn locked, even if its asset already says
    // otherwise, so that UnlockSequence has a lock to break. After Act1 is completed, that is
    // Act2.
    for (UIPrologueButton* button : PrologueActButtons)
        button->Setup(!IsUnlocked(button->Act) || (isUnlocking && button->Act == Following(completed)));
    for (UIPlayVideoButton* button : VideoButtons) {
        button->Setup(false);
        // A video of this kind starts on entering, without waiting for the fly-in, and its end
        // leads into a single-player game. ShowUnlockedVideos skips it later for that reason.
        if (isUnlocking && button->ActRequired() == completed && button->AutoPlayOnUnlock() &&
            !Platform::IsMobilePlatform())
            PlayVideo(*button, true);
    }
}

void PrologueSelectState::OnNotice(const Notice& notice) {
    UIState::OnNotice(notice);
    // The fly-in may end after the player has already left, and then nothing may be started.
    if (notice != "OnFlyInEnd" || !IsCurrentState()) return;
    if (FrontendScreen::PrologueActCompleted != PrologueAct::None) {
        StartRoutine(UnlockSequence(FrontendScreen::PrologueActCompleted));
    } else {
        FadeInHeroes(PrologueAct::Act4);
        OpenForChoice();
    }
}

void PrologueSelectState::StateUpdate() {
    // A gamepad sends no hover events here, so its current item is asked for in each frame.
    // PointAt returns at once while the button stays the same. During the unlocking
    // _buttonsEnabled is false and nothing is pointed at.
    if (_buttonsEnabled && InputController::Instance()->IsController())
        if (UIControllerSelectionItem* item = _controllerSelection->CurrentItem())
            PointAt(&item->SceneObject());
    // Zero means that no countdown runs. The pointed-at button is dropped once, in the frame in
    // which the rest of the delay is used up.
    if (_disableDelay > 0 && (_disableDelay -= Clock::DeltaTime()) <= 0) PointAt(nullptr);
}

void PrologueSelectState::StateExit() {
    UIState::StateExit();
    // A player who leaves during the unlocking is shown it when he comes back.
    StopAllRoutines();
    // Done before the icons are cleared, while the bar still holds the continue button whose state
    // this sets.
    PointAt(nullptr);
    // If this stayed true, the next StateEnter would switch the gamepad selection on before the
    // fly-in had ended.
    _buttonsEnabled = false;
    SetInputEnabled(false);
    _controllerSelection->ResetSelection();
    Bar().ClearIcons();
    Frontend().FlyOut(Transform());
}

void PrologueSelectState::StateBack() {
    // A press that ended a video is used up and does not also leave the screen. With input closed,
    // as during StartAct, it has no effect either.
    if (StopVideo() || !InputEnabled()) return;
    // Only a player who has neither left nor finished the prologue before is asked to confirm.
    if (PlayerSaveData::Instance()->HasLeftOrFinishedPrologueFlow()) return Leave();
    Frontend().ShowPrompt(
        "UI_EXIT_PROLOGUE_CONFIRM", [this] { Leave(); }, nullptr, "UI_EXIT_PROLOGUE",
        "UI_ASK_LEAVE_PROLOGUE_CANCEL");
}

void PrologueSelectState::Leave() {
    PlayerSaveData& saved = *PlayerSaveData::Instance();
    // Asked before the next line records the leaving, so the event depends on the state in which
    // the player came.
    if (!saved.HasLeftOrFinishedPrologueFlow()) Events::PrologueOptOut.Raise();
    saved.SetHasQuitOutOfPrologue(true);
    BackPressed.PlayOneShot();
    Frontend().StateMachine().EnterMenus();
}

void PrologueSelectState::TellStory() {
    if (!StopVideo() && InputEnabled()) Frontend().StateMachine().ChangeTo("GameIntroTextState");
}

// Setting up.

UIPrologueButton* PrologueSelectState::ButtonOf(PrologueAct act) const {
    const auto found =
        std::ranges::find_if(PrologueActButtons, [act](const auto& button) { return button->Act == act; });
    return found != PrologueActButtons.end() ? found->Target() : nullptr;
}

void PrologueSelectState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    Bar().SetInputEnabled(enabled);
    // A player locked into the prologue gets no Back item from SetUpNavigationPanel, so this
    // button takes its place for him.
    HiddenBackButton->SceneObject().SetActive(enabled && PlayerSaveData::Instance()->IsLockedIntoPrologue());
    // The selection needs both input and opened buttons. OpenForChoice makes the same check from
    // its side, so it does not matter which of the two comes first.
    _controllerSelection->SetEnabled(enabled && _buttonsEnabled);
}

void PrologueSelectState::FadeInHeroes(PrologueAct last) const {
    float delay = 0;
    // The delay grows only for heroes that are shown. With HeroFadeInDelay at 1 and three open
    // acts they start after 1, 2 and 3 seconds, and a locked act leaves no gap.
    for (UIPrologueButton* button : PrologueActButtons)
        if (button->Act <= last && IsUnlocked(button->Act)) button->FadeInHero(delay += HeroFadeInDelay);
}

void PrologueSelectState::OpenForChoice() {
    const PrologueAct begun = PlayerSaveData::Instance()->GetSavedPrologueAct();
    const bool isBegun = begun != PrologueAct::None;
    // A saved act goes before the first uncompleted one. With nothing saved and Act1 and Act2
    // completed, Act3 is marked; with all completed none is marked, and the gamepad starts on
    // Act1.
    const auto next = std::ranges::find_if(PrologueActButtons, [&](const auto& button) {
        return isBegun ? button->Act == begun : !GetPrologueAsset(button->Act)->IsCompleted();
    });
    const bool isAnyNext = next != PrologueActButtons.end();
    const PrologueAct suggested = isAnyNext ? (*next)->Act : PrologueAct::Act1;
    // A locked button takes input, too, and says what it waits for.
    for (UIPrologueButton* button : PrologueActButtons) button->EnableButton(button->Act == suggested);
    if (isAnyNext) (*next)->MarkAsNext(isBegun);
    for (UIPlayVideoButton* button : VideoButtons) button->SetTakesInput(true);
    _buttonsEnabled = true;
    _controllerSelection->SetEnabled(InputEnabled());
    SetUpNavigationPanel();
}

void PrologueSelectState::SetUpNavigationPanel() {
    using enum UINavigationItemAlignment;
    const PlayerSaveData& saved = *PlayerSaveData::Instance();
    if (!saved.IsLockedIntoPrologue())
        Bar().AddNavigationItem(
            saved.HasLeftOrFinishedPrologueFlow() ? "UI_BACK" : "UI_EXIT_PROLOGUE", "Back", nullptr,
            [this] { StateBack(); }, Left);
    Bar().AddNavigationItem(
        "UI_PROLOGUE_STORY", "SelectAlternate", nullptr, [this] { TellStory(); }, Right);
    // The gamepad icon is added on every platform, the button only on mobile. PointAt addresses
    // both by their ids, and elsewhere _continueButtonId keeps its initial value.
    _continueControllerIconId = Bar().AddControllerIcon("UI_START", "Select");
    if (!Platform::IsMobilePlatform()) return;
    _continueButtonId = Bar().AddMainItem("UI_START", "Select", [this] { OnTouchConfirm(); });
    // It stays disabled until PointAt is given a button that is open.
    Bar().SetButtonState(_continueButtonId, ButtonState::Disabled);
}

// Choosing. A pointer chooses with its click; a touch only selects, and the bar's button confirms.

void PrologueSelectState::OnHover(Vantle::SceneObject* button, bool hovered) {
    // The leave event of the old button can arrive after the hover of the new one. It is ignored
    // then, or it would clear the button just pointed at.
    if (hovered || button == _pointedAt) PointAt(hovered ? button : nullptr);
}

void PrologueSelectState::OnTouchSelect(Vantle::SceneObject* button, bool selected) {
    // Losing the selection only starts the countdown, so for half a second OnTouchConfirm still
    // finds the button that the finger has just left. Selecting another one stops the countdown.
    _disableDelay = selected ? 0 : TouchSelectionSeconds;
    if (selected) PointAt(button);
}

void PrologueSelectState::OnSelect(Vantle::SceneObject* button) {
    // A click while a video plays only ends the video.
    if (!StopVideo() && !Platform::IsMobilePlatform()) Confirm(button);
}

void PrologueSelectState::OnControlSchemesChanged() {
    // The gamepad takes over at the button the pointer was on, not at an earlier selection.
    if (IsCurrentState() && _pointedAt && InputController::Instance()->IsController())
        _controllerSelection->SetSelection(_pointedAt->Component<UIControllerSelectionItem>());
}

void PrologueSelectState::PointAt(Vantle::SceneObject* button) {
    // The new button is stored even when nothing else follows. The early return is what lets
    // StateUpdate call this in every frame without setting the texts again.
    if (std::exchange(_pointedAt, button) == button) return;
    const PrologueAct missing = button ? MissingActOf(*button) : PrologueAct::None;
    const bool isOpen = button && missing == PrologueAct::None;
    Bar().SetButtonState(_continueButtonId, isOpen ? ButtonState::Normal : ButtonState::Disabled);
    if (!button) return ActInfoShowHideTween->Hide();

    // A generic lambda, as acts and videos are different asset classes that share the two text
    // methods used here. For a locked button the description names the act to finish, and the
    // label becomes UI_LOCKED whatever was passed in.
    const auto describe = [&](const auto& asset, std::string_view confirmLabel) {
        ActTitle->SetText(asset.LocalizedName());
        ActDescription->SetText(isOpen ? asset.LocalizedDescription()
                                       : StringTable::Text("UI_PROLOGUE_LOCKED", NameOnItsButton(missing)));
        if (!isOpen) confirmLabel = "UI_LOCKED";
        if (!ActInfoShowHideTween->IsVisible) ActInfoShowHideTween->Show();
        for (const auto id : {_continueControllerIconId, _continueButtonId})
            Bar().SetButtonText(id, confirmLabel);
    };
    if (const auto* act = button->Component<UIPrologueButton>())
        describe(*GetPrologueAsset(act->Act),
                 act->Act == PlayerSaveData::Instance()->GetSavedPrologueAct() ? "UI_CONTINUE" : "UI_START");
    else if (const VideoAsset* video = button->Component<UIPlayVideoButton>()->Video())
        describe(*video, "UI_PLAY");
}

void PrologueSelectState::Confirm(Vantle::SceneObject* button) {
    if (!button || !InputEnabled()) return;
    if (MissingActOf(*button) != PrologueAct::None) {
        // The panel then says which act is missing, also when the click came without a hover
        // before it.
        PointAt(button);
        if (auto* act = button->Component<UIPrologueButton>()) act->RattleLock();
        return;
    }
    // The act is copied into the callback, which may run much later, when the prompt has been
    // answered.
    if (const auto* act = button->Component<UIPrologueButton>())
        MetaGame::Instance()->ShowPromptPlayAlone([this, act = act->Act] { StartRoutine(StartAct(act)); });
    else
        PlayVideo(*button->Component<UIPlayVideoButton>(), false);
}

Routine PrologueSelectState::StartAct(PrologueAct act) {
    SetInputEnabled(false);
    if (Platform::IsMobilePlatform()) co_await NextFrame();

    const PrologueAct saved = PlayerSaveData::Instance()->GetSavedPrologueAct();
    // Starting another act would cost the saved one, so the player is asked first. Choosing the
    // saved act again goes on without a question.
    if (saved != PrologueAct::None && saved != act) {
        // Shared with the prompt's callback, which may still exist after StateExit has stopped
        // this routine and its locals are gone.
        const auto goesOn = std::make_shared<bool>(false);
        Frontend().ShowPrompt(
            StringTable::Text("UI_CLEAR_PROLOGUE_ACT", GetPrologueAsset(saved)->LocalizedName()),
            [goesOn] { *goesOn = true; }, nullptr, "UI_CONTINUE", "UI_BACK");
        // Another box may take the question away without an answer.
        while (ModalInput::IsBlocking()) co_await NextFrame();
        // A yes keeps the input closed until the game begins. A no, or a box that vanished, leaves
        // the flag false, opens the input again and ends here.
        SetInputEnabled(!*goesOn);
        if (!*goesOn) co_return;
    }

    Events::PrologueActChosen.Raise(act);
    co_await Frontend().FadeOut();
    if (saved == act)
        MetaGame::Instance()->ContinuePrologueGame();
    else
        MetaGame::Instance()->StartPrologueGame(act);
}

// Videos.

void PrologueSelectState::PlayVideo(const UIPlayVideoButton& button, bool isByUnlock) {
    const VideoAsset* video = button.Video();
    if (!video) return;
    // On mobile the video opens outside the game, so neither the player nor the subtitles below
    // are used.
    if (Platform::IsMobilePlatform()) return App::Instance()->OpenURL(video->VideoURL);
    VideoPlayer->PlayVideo(video->VideoFilePath, FMODAudioEvent(video->AudioEvent), !isByUnlock,
                           [this, isByUnlock] {
                               HideSubtitles();
                               // Only a video started by the unlocking goes on to a game, and only
                               // if the player has not left the screen meanwhile.
                               if (isByUnlock && IsCurrentState())
                                   MetaGame::Instance()->StartSingleplayerGame();
                           });
    // Ends the subtitles of an earlier video first; otherwise two routines would write to the same
    // label.
    HideSubtitles();
    _subtitleDisplay = StartRoutine(ShowSubtitle(*video));
}

// False when none was playing.
bool PrologueSelectState::StopVideo() {
    if (!VideoPlayer->IsPlaying()) return false;
    // The player may refuse to stop. The subtitles then go on, and the result is still true, so
    // the caller's press is used up all the same.
    if (VideoPlayer->StopVideo()) HideSubtitles();
    return true;
}

// A subtitle's lines share the time, so that each stands under its own picture.
Routine PrologueSelectState::ShowSubtitle(const VideoAsset& video) {
    co_await Seconds(video.SubtitleDelay);
    VideoSubtitleLabel->SetEnabled(true);
    const std::string subtitle = video.LocalizedSubtitle();
    const std::vector<std::string_view> lines = Common::Split(subtitle, '\n');
    for (const std::string_view line : lines) {
        VideoSubtitleLabel->SetText(line);
        // Three lines with a SubtitleDuration of 12 stand for 4 seconds each.
        co_await Seconds(video.SubtitleDuration / float(lines.size()));
    }
    VideoSubtitleLabel->SetEnabled(false);
}

void PrologueSelectState::HideSubtitles() {
    StopRoutine(_subtitleDisplay);
    // A stopped routine never reaches its own last line, so the label has to be hidden here as
    // well.
    VideoSubtitleLabel->SetEnabled(false);
}

// After an act was completed for the first time.

Routine PrologueSelectState::UnlockSequence(PrologueAct completed) {
    FadeInHeroes(completed);
    // No video is played during the unlocking on mobile, so the buttons are set up again instead,
    // with true for those that required this act.
    if (Platform::IsMobilePlatform())
        for (UIPlayVideoButton* button : VideoButtons) button->Setup(button->ActRequired() == completed);

    const auto isSpinning = std::make_shared<bool>(false);
    if (UIPrologueButton* button = ButtonOf(completed)) {
        *isSpinning = true;
        // The flag is set before this call, because without a die the button calls back at once.
        // Set afterwards, it would stay true and the wait below would never end.
        button->PlayDiceUnlockAnim([isSpinning] { *isSpinning = false; });
        co_await Seconds(UnlockAnimationDelay);
    }
    // The next lock starts to shake after UnlockAnimationDelay, even if the die is still spinning.
    if (UIPrologueButton* next = ButtonOf(Following(completed))) next->PlayUnlockAnim();
    while (*isSpinning) co_await NextFrame();
    // The pause grows with the number of heroes: with a delay of 1, an act of value 0 waits 2
    // seconds and one of value 2 waits 4.
    co_await Seconds(HeroFadeInDelay * float(int(completed) + 2));

    const PrologueAsset& act = *GetPrologueAsset(completed);
    if (Platform::IsMobilePlatform() && App::Instance()->IsGDPRCompliant()) co_await OfferRewardDie(act);
    if (!Platform::IsMobilePlatform()) co_await ShowUnlockedVideos(completed);
    // From here on a new entry opens the buttons directly. A sequence stopped before this line
    // begins again from its start.
    FrontendScreen::PrologueActCompleted = PrologueAct::None;
    // After the last lesson the next thing is to play; with a chest, once that has been opened.
    if (!ButtonOf(Following(completed)) && PlayerSaveData::Instance()->GamesCompleted.Value() == 0)
        FrontendManager::ShowFirstSingleplayerPromptOnLoad = true;
    // Once a chest is presented the sequence ends here, without recording the act as viewed and
    // without reaching OpenForChoice. The marker above is already cleared by then.
    if (PresentChest(act)) co_return;
    PlayerSaveData::Instance()->SetLastViewedPostPrologueActSequence(completed);
    OpenForChoice();
    if (FrontendManager::ShowFirstSingleplayerPromptOnLoad) Frontend().ProcessTransitions();
}

Routine PrologueSelectState::ShowUnlockedVideos(PrologueAct completed) {
    for (const auto& button : VideoButtons) {
        if (button->ActRequired() != completed || button->AutoPlayOnUnlock()) continue;
        // Passed as not by unlock, so that the end of one video leads to the next in the loop and
        // not to a game.
        PlayVideo(*button, false);
        while (VideoPlayer->IsPlaying()) co_await NextFrame();
    }
}

Routine PrologueSelectState::OfferRewardDie(const PrologueAsset& act) {
    const InventoryAsset* die = FirstItemOf(act.RewardOnCompleteDieAsset());
    if (!die || !FrontendStore::Get().IsItemAvailable(die->AssetId())) co_return;
    Frontend().ShowMessage(StringTable::Text("UI_STORE_UNLOCKEDPURCHASE", die->LocalizedTitle()), "",
                           [die] { Frontend().ShowStore(die->AssetId()); });
    // A frame passes before the first check. Both are asked about, since the answer to the message
    // may open the store, and the sequence must wait for that too.
    do co_await NextFrame();
    while (Frontend().IsMessageShowing() || FrontendStore::Get().IsOpen());
}

}  // namespace Veskaran::QuorvelVantle
