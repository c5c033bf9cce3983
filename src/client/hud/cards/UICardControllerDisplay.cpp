// How a card is drawn: its layer, its depth and its effects.
#include "client/fx/Dissolve.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardGlow.h"
#include "client/hud/cards/CardPicture.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/Layers.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

// The layer is the index into the table, so its names must keep the order of CardLayer: World
// gives "WorldOnlyUI", Encounter "EncounterUI" and All "GameUI". While the card dissolves, only
// _cardLayer changes and the objects stay on the layer they are drawn on.
void UICardController::SetLayer(QuorvelVantle::CardLayer layer) {
    constexpr std::string_view RenderLayers[] = {"WorldOnlyUI", "EncounterUI", "GameUI"};
    _cardLayer = layer;
    if (size_t(layer) >= std::size(RenderLayers) || Dissolve->IsDissolving()) return;
    if (const auto renderLayer = Vantle::Layers::FromName(RenderLayers[size_t(layer)]))
        SceneObject().SetLayerRecursively(*renderLayer);
}

int UICardController::PanelDepth() const { return CardPanel()->FinalDepth(); }

// A card with a fan layout keeps its depth and the call is only logged; otherwise the fan element
// sets it.
void UICardController::UpdatePanelDepth(int newDepth) {
    if (FanLayout())
        Log::Error("Attempting to adjust depth on {0} but it is in the hand. Use UIFanElement... instead.",
                   SceneObject().Name());
    else
        FanElement()->UpdatePanelDepth(newDepth);
}

// A back of 176 by 256 gives the local point (-88, -128), which the transform then moves, turns
// and scales with the card.
Vantle::Vector3 UICardController::GetBottomRightAnchor() const {
    return Transform().TransformPoint({-CardBack->Width() / 2, -CardBack->Height() / 2, 0});
}

Vantle::Vector3 UICardController::GetBottomCenterAnchor() const {
    return Transform().TransformPoint({0, -CardBack->Height() / 2, 0});
}

// Widgets are seen from both sides, so the card hides the one that faces away.
void UICardController::ShowFacingSide() {
    // A widget made by CreateBack has no face to switch.
    if (!_face) return;
    // A card seen exactly edge on, with z at 0, counts as showing its face.
    const bool showsFace = Transform().Forward().z >= 0;
    _face->SetShown(showsFace);
    CardBack->SetAlpha(showsFace ? 0 : 1);
}

void UICardController::SetFocusState(bool focused) {
    SetToolTipsEnabled(focused);
    if (!focused) OnHideFlavorText();
    // True only on a phone with animations switched on. Elsewhere the pictures either all move
    // already or mustn't move at all, so focus leaves them alone.
    if (!AnimateCardsInHand() && AnimateFocusedCards()) PlayAnimation(focused);
}

void UICardController::SetToolTipsEnabled(bool enabled) { _face->SetToolTipsEnabled(enabled); }
void UICardController::OnShowFlavorText() { _face->ShowFlavorText(true); }
void UICardController::OnHideFlavorText() { _face->ShowFlavorText(false); }
void UICardController::PlayAnimation(bool play) { _picture->PlayAnimation(play); }

void UICardController::ShowParticleEffects(bool show) {
    if (_typePfx) _typePfx->SetRenderingEnabled(show);
}

void UICardController::SetSymbolGlowEnabled(bool enabled) { _symbolGlow->Show(enabled, enabled); }

void UICardController::SetCardGlowEnabled(CardGlowState state) {
    _cardGlowState = state;
    // Off passes false and false, InnerOn true and false, BothOn true and true.
    _cardGlow->Show(state != CardGlowState::Off, state == CardGlowState::BothOn);
}

void UICardController::SetPerilSymbolsEnabled(bool symbolsEnabled, const Peril& peril) {
    // An empty list stands for no symbols.
    _face->ShowPerilSymbols(symbolsEnabled ? peril.PerilSymbols() : std::vector<DiceSymbol>());
}

bool UICardController::Refuse(std::string_view reason) {
    CardValidationErrorController->PresentValidationError(reason);
    return false;
}

void UICardController::Remark(std::string_view text) {
    CardValidationErrorController->PresentPassingRemark(text);
}

// The handler and the modifier are put on the state before the change, so they are in place when
// it begins. A call without arguments replaces those of an earlier one.
void UICardController::PlayBurnEffect(std::function<void()> completionHandler, float durationModifier) {
    auto* burn = _stateMachine->GetState<CardBurnState>();
    burn->OnCompleteHandler = std::move(completionHandler);
    burn->DurationModifier = durationModifier;
    ChangeState<CardBurnState>();
}

// Without a cauldron on the screen the card burns where it is. Otherwise it flies there while
// shrinking, by default to 0.15 of its size within 0.25 seconds, and burns on arrival.
void UICardController::PlayDevourEffect() {
    const std::optional<Vantle::Vector3> cauldron = CardSurroundings::CauldronPoint();
    if (!cauldron) return PlayBurnEffect();
    // A dropped card is not in a controlled state, so SetEnabled and SetControlledIdle can't
    // disturb the flight.
    ChangeState<CardDroppedState>();
    _devourTweenConfig.Play(Transform()).Position(*cauldron).Scale(_devouredScale).OnComplete([this] {
        PlayBurnEffect();
    });
}

void UICardController::CancelBurnEffect() { Dissolve->Cancel(); }

// Goes through the rules and plays nothing itself. The search ends with the first player who has
// the card; if nobody has it, nothing happens.
void UICardController::Burn() {
    for (Player* player : BaseGame::Instance()->Players())
        if (player->HasCard(_card)) return player->BurnCard(_card);
}

void UICardController::Destroy() { Vantle::World::Destroy(SceneObject()); }

}  // namespace Veskaran::QuorvelVantle
