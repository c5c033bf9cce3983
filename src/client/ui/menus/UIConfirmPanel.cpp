/*
 * Asks one question at a time and passes the answer on as a bool through a held transaction. Show
 * fills the box, accepts the caller's transaction and holds one of its own that will complete it;
 * ShowFoe, ShowCard, OfferOther and AdviseToStay then change what Show has set, so they have to
 * follow it. Clicks, the back button and the Selected calls end in Choose, which uses the
 * transaction up. The panel's state runs apart from the question: hiding the box leaves the
 * transaction held, and the ends of the slides move the state on to Open or Closed.
 */
#include "client/ui/menus/UIConfirmPanel.h"

#include "assets/BoardAssets.h"
#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/input/UIControllerIcon.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Time.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

SAVED_MEMBERS(UIConfirmPanel, ConfirmButton, CancelButton, ConfirmControllerButton, CancelControllerButton,
              OtherButton, OtherControllerButton, OKPressed, BackPressed, TilePicture, Foe, CardPicture,
              TileAnimationContainer, _titleTextBox, _descriptionTextBox)

void UIConfirmPanel::OnWake() {
    for (auto* event : {&ConfirmButton->Clicked, &ConfirmControllerButton->OnClick})
        event->Add(this, &UIConfirmPanel::OnConfirmClicked);
    for (auto* event : {&CancelButton->Clicked, &CancelControllerButton->OnClick})
        event->Add(this, &UIConfirmPanel::OnCancelClicked);
    for (auto* event : {&OtherButton->Clicked, &OtherControllerButton->OnClick})
        event->Add(this, &UIConfirmPanel::OnOtherClicked);
    VantleCommon::InputController::Events::OnBackPressed.Add(this, &UIConfirmPanel::OnBack);
}

UIShowHidePoseTransformTween& UIConfirmPanel::Slide() const {
    return *SceneObject().Component<UIShowHidePoseTransformTween>();
}

void UIConfirmPanel::Show(const QuorvelEngine::Tile* tile, std::string_view title,
                          std::string_view description, bool canConfirm,
                          QuorvelEngine::ResultTransactionPtr<bool> confirmMovementTransaction,
                          std::function<void()> finishStateAction) {
    if (tile) ShowTile(*tile);
    // Undoes an AdviseToStay from the question before, so that moving is the main answer again.
    MarkStaying(false);
    _titleTextBox->SetText(title);
    _descriptionTextBox->SetText(description);
    _canConfirm = canConfirm;
    _otherAction = nullptr;
    _finishStateAction = std::move(finishStateAction);
    SlideIn();
    // SlideIn does nothing when the box is still out, so a changed _canConfirm or a dropped third
    // answer needs this call to show.
    UpdateControlVisibility();

    confirmMovementTransaction->Accept();
    // Every question has a bool of its own that its transaction shares. If an older question is
    // still held, it passes on its own false, whatever is answered here.
    _answer = std::make_shared<bool>(false);
    _movementTransaction.Hold(QuorvelEngine::Transaction<>::Create(
        [confirmMovementTransaction, answer = _answer] { confirmMovementTransaction->Complete(*answer); }));
}

void UIConfirmPanel::ShowTile(const QuorvelEngine::Tile& tile) const {
    for (const auto* child : TileAnimationContainer->Children()) Vantle::World::Destroy(child->SceneObject());
    for (const auto& subject : {Foe, CardPicture}) subject->SceneObject().SetActive(false);
    if (const QuorvelEngine::TileAsset* asset = QuorvelEngine::GetTileAsset(tile.Type())) {
        TilePicture->SetSprite(asset->QuestSprite);
        Vantle::Prefab(asset->QuestAnimation).Instantiate(TileAnimationContainer);
    }

    CancelButton->SetText("UI_CANCEL");
    ConfirmButton->SetText(tile.Category() == QuorvelEngine::TileCategory::Palace
                               ? "UI_CONFIRM_PALACE_STEP"
                               : StringTable::Text("UI_CONFIRM_TILE_ENTRY", ToLocalizedString(tile.Type())));
}

void UIConfirmPanel::ShowFoe(const QuorvelEngine::Creature& foe) const {
    Foe->SetSprite(foe.PortraitSpriteName());
    Foe->SceneObject().SetActive(true);
    CancelButton->SetText("UI_CANCEL_STRIKE");
    ConfirmButton->SetText("UI_CONFIRM_STRIKE");
}

void UIConfirmPanel::ShowCard(const QuorvelEngine::Card& card) const {
    const auto* asset = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::CardAsset>(card.AssetId);
    if (asset) CardPicture->SetSprite(asset->GetAtlasName(-1));
    CardPicture->SceneObject().SetActive(true);
    CancelButton->SetText("UI_CANCEL_STRIKE");
    ConfirmButton->SetText("UI_CONFIRM_CARD");
}

void UIConfirmPanel::OfferOther(std::string_view text, std::function<void()> action) {
    OtherButton->SetText(text);
    _otherAction = std::move(action);
    UpdateControlVisibility();
}

void UIConfirmPanel::MarkStaying(bool isMainAnswer) {
    // The looks are swapped, not set, so a second call with the same value must do nothing: two
    // swaps would put the old looks back.
    if (std::exchange(_isStayingMarked, isMainAnswer) == isMainAnswer) return;
    for (const auto look : {&Vantle::UIButton::Normal, &Vantle::UIButton::Hover, &Vantle::UIButton::Pressed})
        std::swap(*ConfirmButton.*look, *CancelButton.*look);
    ConfirmButton->RefreshLook();
    CancelButton->RefreshLook();
}

void UIConfirmPanel::Enter(State state) {
    _panelState = state;
    UpdateControlVisibility();
}

// A closed panel is neither drawn nor listens to the gamepad.
void UIConfirmPanel::UpdateControlVisibility() const {
    for (const auto* child : Transform().Children())
        child->SceneObject().SetActive(_panelState != State::Closed);
    // Comes after the loop, which may just have switched these buttons on with the other children.
    ConfirmButton->SceneObject().SetActive(_canConfirm);
    OtherButton->SceneObject().SetActive(bool(_otherAction));
}

void UIConfirmPanel::OnConfirmClicked() {
    // A click has to wait for Open, so one that lands while the box slides in is dropped.
    // ConfirmSelected goes past these checks.
    if (_panelState == State::Open && !ModalInput::IsBlocking() && !Time::Paused()) Answer(true);
}

void UIConfirmPanel::OnCancelClicked() {
    if (_panelState == State::Open && !ModalInput::IsBlocking() && !Time::Paused()) Answer(false);
}

void UIConfirmPanel::OnOtherClicked() {
    if (_panelState != State::Open || ModalInput::IsBlocking() || Time::Paused()) return;
    // A copy, because Choose completes the transaction, and whoever hears of it may call Show,
    // which clears _otherAction.
    const std::function<void()> action = _otherAction;
    OKPressed.PlayOneShot();
    Choose(false);
    if (action) action();
}

void UIConfirmPanel::OnBack(VantleCommon::InputController::BackButtonEvent& event) {
    // Consume comes last, so the event is taken only when the panel is about to answer. Unlike a
    // click, back also counts while Opening.
    if (_movementTransaction && IsShown() && !ModalInput::IsBlocking() && !Time::Paused() && event.Consume())
        Answer(false);
}

void UIConfirmPanel::Answer(bool moves) {
    (moves ? OKPressed : BackPressed).PlayOneShot();
    Choose(moves);
}

void UIConfirmPanel::Choose(bool moves) {
    if (!_movementTransaction) return;
    *_answer = moves;
    // Taken out of the member before the finishing action and the completion run, so that either
    // may call Show for the next question without losing this one. The answer is already written,
    // since completing reads it.
    QuorvelEngine::HeldTransaction movement = std::move(_movementTransaction);
    Hide();
    if (const auto finish = std::exchange(_finishStateAction, nullptr)) finish();
    movement.Complete();
}

void UIConfirmPanel::StandAside(bool isAside) {
    // Without a question there is nothing to bring back, so StandAside(false) after an answer
    // leaves the box away.
    if (_movementTransaction) isAside ? Hide() : SlideIn();
}

// The slides first complete the one before, whose end would enter its own state.
void UIConfirmPanel::SlideIn() {
    if (IsShown()) return;
    Slide().Show([this] { ShowComplete(); });
    Enter(State::Opening);
}

void UIConfirmPanel::Hide() {
    if (_panelState == State::Closed) return;
    Slide().Hide([this] { HideComplete(); });
    Enter(State::Closing);
}

}  // namespace Veskaran::QuorvelVantle
