/*
 * Drives one declaration card: it appears, turns over, is sealed and moved, burns, drops in the
 * centre or zooms. Moves of the card share its transform, so a new one first calls StopMoving,
 * while the flip and the hover effect have handles of their own and go on beside them. Input and
 * selection only set _isHovered, and OnUpdate turns its changes into effects. The transaction held
 * by SelectCard is completed by a timer or by AbortAndDisappear.
 */
#include "client/hud/tooltips/KingsDecCard.h"

#include <cctype>
#include <cmath>
#include <numbers>

#include "assets/BuffAssets.h"
#include "assets/RuleAssets.h"
#include "client/fx/Dissolve.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTip.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "localisation/GameLocalization.h"
#include "localisation/StringTable.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using Vantle::EaseType;
using Vantle::Tween;
using Vantle::Vector3;
using VantleCommon::StringTable;

SAVED_MEMBERS(KingsDecCard, Title, Description, Picture, Seal, Glow, Leaf, FrontElements, CardPanel,
              HoverParticleSystemController, CardDroppedParticle, BurnCardAudio, SelectCardAudio, FlipAudio,
              CardDropAudio, AppearConfig, FlipConfig, HoverConfig, MoveConfig, HoverScale, SelectScale,
              SelectScalePhone, ZoomScale, SelectMoveDelay, CardScaleUpTime, DropDelayTime, EndDropDelayTime,
              CardDropTime)

namespace {

constexpr float KeywordClearance = 130;

// No line ends between a number and what it counts.
std::string WithAmountsTogether(std::string text) {
    constexpr std::string_view NoBreakSpace = "\u00A0";
    // "3 Gold" keeps together, while other spaces stay. The new character has two bytes in UTF-8,
    // neither of them a plain space, so the loop passes over it. The cast is needed because
    // isdigit isn't defined for negative values, which such bytes can have as char.
    for (size_t i = 1; i < text.size(); ++i)
        if (text[i] == ' ' && std::isdigit(static_cast<unsigned char>(text[i - 1])))
            text.replace(i, 1, NoBreakSpace);
    return text;
}

// The underlined word is explained while the pointer rests anywhere on the card.
void ExplainKeyword(std::string_view rule, const Vantle::SceneObject& card) {
    auto* keyword = card.Component<ToolTipHoverController>();
    if (!keyword) return;
    // Called only to walk through the links: the words are handed back unchanged and the resulting
    // text is dropped.
    QuorvelEngine::GameLocalization::ReplaceLinkTags(rule, "tooltip", [&](auto name, auto words) {
        keyword->UpdateToolTipAsset(
            GameDatabase::Lookup<QuorvelEngine::ToolTipAsset>(GameDatabaseAssetId(name)));
        return std::string(words);
    });
}

void ShowKeywordToGamepad(const KingsDecCard& card, bool isSelected) {
    auto* keyword = card.SceneObject().Component<ToolTipHoverController>();
    if (!keyword || !VantleCommon::InputController::Instance()->IsController()) return;
    if (!isSelected) return keyword->Hide();
    keyword->Show();
    const Vantle::Camera* camera = Vantle::Camera::ForLayer(card.SceneObject().Layer());
    // Only after Show is there a current tooltip to place. It is placed at the card's point on the
    // screen only if it belongs to this keyword and has no anchor of its own.
    if (keyword->IsCurrent() && ToolTipController::CurrentToolTip() && !keyword->Anchor && camera)
        ToolTipController::CurrentToolTip()->OpenAt(
            camera->WorldToViewportPoint(card.Transform().Position()).XY(), KeywordClearance);
}

}  // namespace

void KingsDecCard::OnWake() {
    // Taken before Reset, which puts the card back to this place.
    _startingPos = Transform().LocalPosition();
    Reset();
    SceneObject().SetActive(false);
}

void KingsDecCard::SetDeclaration(const QuorvelEngine::KingsDeclarationInfo& declaration) {
    using namespace QuorvelEngine;
    const std::string rule = StringTable::Text(declaration.ActionTextId);
    Title->SetText(WithAmountsTogether(Links::ExpandTags(rule)));
    // Needs the rule with its tags, from which it reads the name of the tooltip; the title has
    // them expanded already.
    ExplainKeyword(rule, SceneObject());
    Description->SetText(declaration.DeclarationMessageId);
    const auto* asset =
        GameDatabase::Lookup<KingsDeclarationAsset>(GameDatabaseAssetId(declaration.AssetIdString));
    Picture->SetSprite(asset ? asset->Sprite : "");
}

void KingsDecCard::UpdatePanelDepth(int newDepth) {
    if (CardPanel)
        CardPanel->SetDepth(newDepth);
    else
        Log::Error("{0}: no panel was found", SceneObject().Name());
}

void KingsDecCard::SetInputEnabled(bool isEnabled) {
    SceneObject().Component<Vantle::PickCollider>()->SetEnabled(isEnabled);
    // A collider that is off may never report the end of the hover. Clearing the flag lets
    // OnUpdate take back the glow, the scale and the particles.
    if (!isEnabled) _isHovered = false;
}

void KingsDecCard::SetTurn(float turn) {
    // A turn from 0 to 1 is half a revolution: the width is 1 at 0, about 0.71 at 0.25, nearly
    // nothing at 0.5 and 1 again at the end. The lower bound keeps the scale from reaching zero.
    // The front elements come on just past the middle, while the leaf is at its narrowest.
    const float width = std::max(std::abs(std::cos(turn * std::numbers::pi_v<float>)), .01f);
    Leaf->SetLocalScale({width, 1, 1});
    for (const auto& element : FrontElements) element->SetActive(turn > .5f);
}

// The flip isn't stopped here, as it plays on the card object and not on its transform. A card can
// thus be sent elsewhere while it still turns.
void KingsDecCard::StopMoving() {
    Tween::StopAll(&Transform());
    _sequence.Stop();
}

void KingsDecCard::Reset() {
    StopMoving();
    _flip.Stop();
    SetInputEnabled(false);
    SetTurn(0);
    _frontShown = false;
    Seal->SetActive(false);
    Transform().SetLocalPosition(_startingPos);
}

void KingsDecCard::Appear() {
    SceneObject().SetActive(true);
    Reset();
    Transform().SetLocalScale({});
    AppearConfig.Play(&Transform()).Scale(1);
    const float height = Random::Range(4.f, 6.f);
    const float seconds = Random::Range(1.5f, 2.f);
    // Height and time are drawn for each card, so that several cards don't swing in step. The
    // swing runs on the transform, and the next StopMoving ends it.
    Tween::To(&Transform(), seconds).LocalY(_startingPos.y + height).Ease(EaseType::QuadInOut).PingPong();
}

void KingsDecCard::AbortAndDisappear() {
    Reset();
    Transform().SetLocalScale({});
    // Reset doesn't touch the selection. Without this, whoever waits for the transaction would
    // wait on after the card is gone.
    _selection.Complete();
}

void KingsDecCard::ShowCard(bool front, bool allowInput) {
    SceneObject().SetActive(true);
    SetInputEnabled(false);
    // _frontShown is set as the turn begins, so a second call during the turn ends here and lets
    // it finish, without another sound. SelectCard relies on this.
    if (front && _frontShown) return;
    _flip.Stop();
    SetTurn(0);
    _frontShown = front;
    if (!front) return;
    FlipAudio.PlayOneShot();
    _flip = FlipConfig.Play(this).Value(0.f, 1.f, [this](float turn) { SetTurn(turn); });
    // A card that is sealed before it has turned takes no input any more.
    _flip.OnComplete([this, allowInput] { SetInputEnabled(allowInput && !Seal->ActiveSelf()); });
}

// The end of a flip without the flip. As _frontShown is set, a later ShowCard(true, ...) doesn't
// turn the card again.
void KingsDecCard::ShowFaceUp(bool allowInput) {
    SceneObject().SetActive(true);
    _flip.Stop();
    SetTurn(1);
    _frontShown = true;
    SetInputEnabled(allowInput);
}

float KingsDecCard::ChosenScale() const {
    return Common::Platform::IsDeviceScreenPhone() ? SelectScalePhone : SelectScale;
}

void KingsDecCard::SelectCard(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    // Held before anything moves, until the timer below or AbortAndDisappear completes it.
    _selection.Hold(std::move(onCompleteTransaction));
    ShowCard(true, false);
    StopMoving();
    // The active seal is also what the end of a running flip looks at before it allows input, so
    // it has to be on by then.
    Seal->SetActive(true);
    Seal->Notify("OnShow");
    SelectCardAudio.PlayOneShot();
    MoveConfig.Play(&Transform()).Delay(SelectMoveDelay).LocalPosition(_chosenPos).Scale(ChosenScale());
    // By itself, so that another move of the card doesn't keep the rules waiting.
    Tween::To(this, SelectMoveDelay + MoveConfig.Duration).OnComplete([this] { _selection.Complete(); });
}

// Input goes off first, so that a dissolving card can't be picked. The object is destroyed when
// the dissolve ends, so no pointer to the card may be used after that.
void KingsDecCard::BurnCard() {
    SetInputEnabled(false);
    BurnCardAudio.PlayOneShot();
    SceneObject().ComponentBelow<Dissolve>()->StartDissolve([this] {
        SceneObject().SetActive(false);
        Vantle::World::Destroy(SceneObject());
    });
}

void KingsDecCard::OnSelect(bool isSelected) {
    // A click selects too, and would leave the card lit for good.
    if (!VantleCommon::InputController::Instance()->IsMouseAndKeyboard()) _isHovered = isSelected;
}

void KingsDecCard::OnUpdate() {
    // Goes on only when the flag differs from the last update, so that each effect starts once per
    // change. A hover that comes and goes between two updates leaves no trace.
    if (std::exchange(_wasHovered, _isHovered) == _isHovered) return;
    _hover.Stop();
    // The scale goes to the parent of Leaf, because SetTurn writes the scale of Leaf itself during
    // a flip.
    _hover = HoverConfig.Play(Leaf->Parent()).Scale(_isHovered ? HoverScale : 1);
    if (Glow) Glow->Notify(_isHovered ? "OnShow" : "OnHide");
    ShowKeywordToGamepad(*this, _isHovered);
    if (_isHovered) {
        if (HoverParticleSystemController) HoverParticleSystemController->Play();
        if (onHoverStarted) onHoverStarted();
    } else {
        if (HoverParticleSystemController) HoverParticleSystemController->Stop();
        if (AfterUnhover) AfterUnhover(*this);
    }
}

void KingsDecCard::MoveToCentre(Callback onComplete) {
    constexpr float Lift = 1.25f;
    StopMoving();
    // Read after StopMoving, so that it no longer changes. The card returns to this scale: from
    // 0.8 it rises to 0.8 * 1.25 = 1 and drops back to 0.8.
    const Vector3 scale = Transform().LocalScale();
    CardDropAudio.PlayOneShot();
    _sequence =
        Tween::Sequence(this)
            .Append(Tween::To(&Transform(), CardScaleUpTime).Scale(scale * Lift).Ease(EaseType::BackIn))
            .Join(Tween::To(&Transform(), CardScaleUpTime).LocalPosition({}).Ease(EaseType::QuadOut))
            .Insert(DropDelayTime, Tween::To(&Transform(), CardDropTime).Scale(scale).Ease(EaseType::QuadIn))
            .AppendCall([this] {
                if (CardDroppedParticle) CardDroppedParticle->Play();
            })
            .AppendDelay(EndDropDelayTime)
            .OnComplete([this, onComplete] {
                if (Common::Platform::IsMobilePlatform()) SetInputEnabled(true);
                if (onComplete) onComplete();
            });
}

void KingsDecCard::ClearSelection() {
    // Cleared directly, because OnSelect ignores the loss of the selection while mouse and
    // keyboard are in use.
    _isHovered = false;
    Vantle::UIEvents::SetSelected(nullptr);
}

void KingsDecCard::ZoomIn(Callback onComplete) {
    StopMoving();
    // The target is the origin of the world, whereas ZoomOut goes back to the origin of the
    // parent. The callback below runs at once, while the card is still growing.
    Tween::To(&Transform(), CardScaleUpTime).Scale(ZoomScale).Position({}).Ease(EaseType::BackOut);
    ClearSelection();
    if (onComplete) onComplete();
}

void KingsDecCard::ZoomOut(Callback onComplete) {
    StopMoving();
    Tween::To(&Transform(), CardScaleUpTime).LocalPosition({}).Ease(EaseType::QuadOut);
    // The shrinking starts halfway through the move. With a CardScaleUpTime of 0.4, the card
    // shrinks from 0.2 to 0.6 seconds, and the callback runs at 0.2. The wait is kept in _sequence
    // so that StopMoving can cancel it before the shrinking begins.
    _sequence = Tween::To(this, CardScaleUpTime / 2).OnComplete([this, onComplete] {
        Tween::To(&Transform(), CardScaleUpTime).Scale(ChosenScale()).Ease(EaseType::BounceOut);
        ClearSelection();
        if (onComplete) onComplete();
    });
}

// Puts the card at once where ZoomOut would bring it, without a callback and with the selection
// left alone.
void KingsDecCard::ResetZoom() {
    StopMoving();
    Transform().SetLocalPosition({});
    Transform().SetLocalScale(Vector3::One * ChosenScale());
}

}  // namespace Veskaran::QuorvelVantle
