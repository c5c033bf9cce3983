#include "client/hud/cards/highlight/UIHighlightLayout.h"

#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/notices/NoticeWords.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

namespace {

std::string PortraitOfCardPlayer(const QuorvelEngine::Creature* creature) {
    return creature ? creature->PortraitSpriteName() : "";
}

}  // namespace

SAVED_MEMBERS(UIHighlightLayout, OwnerPortrait, Caption, CardPlayOffscreenTween, PerilVisionOffscreenTween,
              _portraitFrame, _perilFlight)

void UIHighlightLayout::Adopt(UICardController& card, std::string_view portrait) {
    card.ChangeState<CardDisabledState>();
    card.SetLayer(CardLayer::All);
    Tween::StopAll(card.Transform());
    card.Transform().SetParentKeepingPose(&Transform());
    card.UpdatePanelDepth(FinalDepthAt(Transform()) + UICardController::ElementWidgetkitDepthSeparation);
    OwnerPortrait->SetSprite(portrait);
    _portraitFrame->SetActive(!portrait.empty());
    Caption->Transform().Parent()->SceneObject().SetActive(false);
}

void UIHighlightLayout::Explain(std::string_view textKey, const QuorvelEngine::Creature& cardPlayer) const {
    using VantleCommon::StringTable;
    Caption->SetText(
        StringTable::Instance()->FormatSentence(StringTable::Text(textKey, NameWithPlayer(cardPlayer))));
    Caption->Transform().Parent()->SceneObject().SetActive(true);
}

Tween UIHighlightLayout::ShowCardPlayedOnLocalPlayer(UICardController& card,
                                                     const QuorvelEngine::Creature* cardPlayer) {
    const Tween slide = CardPlayOffscreenTween->Show();  // first, since it ends what was still leaving
    Adopt(card, PortraitOfCardPlayer(cardPlayer));
    card.Face()->SetLinksEnabled(true);
    card.Transform().SetIdentity();
    return slide;
}

Tween UIHighlightLayout::ShowCardForceEquipToLocalPlayer(UICardController& card) {
    const Tween slide = PerilVisionOffscreenTween->Show();
    Adopt(card, "");
    card.Transform().SetIdentity();
    return slide;
}

Tween UIHighlightLayout::ShowPerilVisionCard(UICardController& card,
                                             const QuorvelEngine::Creature* cardPlayer,
                                             const Vantle::SceneObject& perilVisionIconSceneObject) {
    PoseTransform start = PerilVisionOffscreenTween->OffscreenTweenConfig.To;
    start.Position = Transform().Parent()->InverseTransformPoint(
        CardSurroundings::FromScreen(CardSurroundings::ToScreen(perilVisionIconSceneObject)));
    const Tween slide = PerilVisionOffscreenTween->Show(start);
    Adopt(card, PortraitOfCardPlayer(cardPlayer));
    card.Transform().SetIdentity();
    return slide;
}

Tween UIHighlightLayout::HideAndDestroyPerilVisionCard() {
    return PerilVisionOffscreenTween->Hide().OnComplete([this] { Clear(); });
}

Tween UIHighlightLayout::ShowCardFromWhereItIs(UICardController& card, const TweenConfig& flight) {
    CardPlayOffscreenTween->Show(CardPlayOffscreenTween->OnscreenTweenConfig.To);
    Adopt(card, "");
    return LocalPose(flight.Play(card.Transform()), PoseTransform::Identity);
}

Tween UIHighlightLayout::ShowPerilEffectOnLocalPlayer(UICardController& card,
                                                      const Vantle::UISprite* portrait) {
    const Tween flight = ShowCardFromWhereItIs(card, _perilFlight);
    if (!portrait || portrait->Sprite().empty()) return flight;
    OwnerPortrait->SetSprite(portrait->Sprite());
    _portraitFrame->SetActive(true);
    Vantle::Transform& frame = _portraitFrame->Transform();
    Tween::CompleteAll(frame);
    const Vantle::Vector3 home = frame.LocalPosition();
    frame.SetPosition(portrait->Transform().Position());
    _perilFlight.Play(frame).LocalPosition(home);
    return flight;
}

Tween UIHighlightLayout::TweenReset() {
    return CardPlayOffscreenTween->Hide().OnComplete([this] { Clear(); });
}

void UIHighlightLayout::Reset() {
    CardPlayOffscreenTween->HideInstant();
    Clear();
}

void UIHighlightLayout::Clear() {
    for (UICardController* card : SceneObject().ComponentsBelow<UICardController>()) card->Destroy();
    for (Vantle::Transform* guest : OwnerPortrait->Transform().Children())
        Vantle::World::Destroy(guest->SceneObject());
    OwnerPortrait->SetAlpha(1);
    Caption->Transform().Parent()->SceneObject().SetActive(false);
    _portraitFrame->SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
