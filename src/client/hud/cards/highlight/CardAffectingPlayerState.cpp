#include "client/hud/cards/highlight/CardAffectingPlayerState.h"

#include "client/board/camera/MapCameraController.h"
#include "client/fx/GameplayTime.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/states/VisualizeCardEffectState.h"
#include "client/match/PlayerInput.h"
#include "client/match/ReadingTime.h"
#include "client/match/SendAndWait.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffect.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;
using Vantle::Tween;

namespace {

Creature* AffectedHero() { return CardSurroundings::LocalPlayer().Creature(); }

// The bag of a hero who has nothing in it stays shut.
bool HasToLose(CardEffectType type) {
    const bool isFollower =
        type == CardEffectType::LoseEquippedFollowers || type == CardEffectType::StealEquippedFollowers;
    return !(isFollower ? AffectedHero()->EquippedFollowers() : AffectedHero()->EquippedItems()).empty();
}

// The time to read whose card it is and what it does. Online, nobody waits for what another is reading.
float SecondsToRead() {
    constexpr float Seconds = 1.6f;
    return BaseGame::Instance()->IsSingleplayer() ? Seconds : 0;
}

// Fast-forward is only for the turns of others.
float ShownFor(float seconds) { return GameplayTime::Scale() > 1 ? HurriedTime(seconds) : seconds; }

UIHighlightLayout& Highlight() { return *UIHighlightLayout::Instance(); }

// The hero is shown beside the card.
Vantle::Hold LookAtAffectedHero() {
    if (!MapCameraController::HasInstance()) return {};
    MapCameraController* camera = MapCameraController::Instance();
    const bool wasFollowing = camera->CameraState() == CameraState::FollowingCreature;
    camera->SetLookAtScreenOffset(CameraLookAtOffset::Top);
    camera->LookAt(AffectedHero()->MapPos());
    return {camera, [camera, wasFollowing] {
                camera->SetLookAtScreenOffset(CameraLookAtOffset::Default);
                if (wasFollowing && BaseGame::HasInstance()) camera->FollowCreature(camera->TargetCreature());
            }};
}

bool IsPact(const Card& card) {
    return std::ranges::count(card.Effects(), CardEffectType::PactEffect, &CardEffect::Type) > 0;
}

// A peril that comes as a card of its own is one that the hero couldn't roll against.
std::string_view DeedOf(const Card& card) {
    if (!card.PerilSymbols().empty()) return "UI_CARD_PERIL_ON_YOU";
    if (IsPact(card)) return "UI_CARD_WITH_YOU";
    // The card speaks to whoever plays it: "You gain 2 Rot."
    const CardCost& cost = card.Cost();
    const bool bringsRot = cost.Type == CardCostType::Gain && cost.StatsType == CreatureStatsType::Rot;
    return bringsRot ? "UI_CARD_ON_YOU_FOR_ROT" : "UI_CARD_ON_YOU";
}

}  // namespace

SAVED_MEMBERS(CardAffectingPlayerState, ShowSeconds, FlightConfig, VisualizeCardsStolenFromShelfStatePrefab,
              VisualizeCardsStolenFromHandStatePrefab, VisualizeCardsLostFromShelfStatePrefab,
              VisualizeSpiritStoneStolenStatePrefab)

void CardAffectingPlayerState::OnWake() {
    using Self = CardAffectingPlayerState;
    _messageRegister.Add<ConsumableCardEffects::Message::PrepareToApplyEffectToLocalPlayer>(
        this, &Self::OnPrepareToApplyEffect);
    _messageRegister.Add<ConsumableCardEffects::Message::ApplyEffect>(this, &Self::OnApplyEffect);
    Message::Awake::Send(this, LogTag::GameplayVisualization);
}

void CardAffectingPlayerState::TakeCameraAndInput() {
    ToolTipController::GiveWay();
    Keep(LookAtAffectedHero());
    Keep(PlayerInput::Instance()->SuspendCardInput());
}

Routine CardAffectingPlayerState::PlayCardVisualization(Tween arrival) {
    co_await arrival.Wait();
    if (_uiCard) _uiCard->SetCardGlowEnabled(UICardController::CardGlowState::BothOn);
    co_await Vantle::Seconds(ShownFor(ReadingTime(ShowSeconds)));
}

void CardAffectingPlayerState::FinishState() {
    ICardShelf* shelf = ICardShelf::Find();
    if (UICardController* card = std::exchange(_uiCard, {})) {
        // The card's slot makes another widget, since this one burns.
        if (shelf && shelf->CardWaitingToEquip.Target() == card) shelf->CardWaitingToEquip = nullptr;
        card->PlayBurnEffect();
        Highlight().TweenReset();
    }
    GameState::FinishState();
    if (shelf && _isShelfOpen) shelf->Close();
    _prepareToApplyEffectTransaction.Complete();
    _completeVisualizationTransaction.Complete();
}

// A card, or a peril, acts on the hero.

void CardAffectingPlayerState::PrepareToApplyPerilEffect(UICardController& perilCard,
                                                         const Vantle::UISprite* ownerPortrait) {
    TakeCameraAndInput();
    _uiCard = &perilCard;
    perilCard.SetCardGlowEnabled(UICardController::CardGlowState::BothOn);
    Highlight().ShowPerilEffectOnLocalPlayer(perilCard, ownerPortrait);
}

void CardAffectingPlayerState::OnPrepareToApplyEffect(PlayedCardData* playedCardData,
                                                      TransactionPtr transaction) {
    Creature* source = playedCardData->SourceCreature();
    if (playedCardData->TargetCreature() != AffectedHero() || _isConsuming) return;
    if (!_uiCard && source == AffectedHero()) return;
    _prepareToApplyEffectTransaction.Hold(std::move(transaction));
    Tween arrival;
    // A peril's card has been read all the while.
    const float secondsToRead = _uiCard ? 0 : SecondsToRead();
    if (!_uiCard) {
        TakeCameraAndInput();
        // The widget has no owner, or it would burn as soon as the rules discard its card.
        _uiCard = UICardController::Create(playedCardData->Card, nullptr);
        arrival = Highlight().ShowCardPlayedOnLocalPlayer(*_uiCard.Target(), source);
        if (source) Highlight().Explain(DeedOf(*playedCardData->Card), *source);
    }
    StartRoutine(ShowBeforeEffect(arrival, secondsToRead));
}

Routine CardAffectingPlayerState::ShowBeforeEffect(Tween arrival, float secondsToRead) {
    co_await PlayCardVisualization(arrival);
    co_await Vantle::Seconds(ShownFor(secondsToRead));
    _prepareToApplyEffectTransaction.Complete();
}

void CardAffectingPlayerState::ShowWhoMisled(const StatusEffect& effect) {
    TakeCameraAndInput();
    _isConsuming = true;
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &CardAffectingPlayerState::OnMoveEnd);
    _uiCard = UICardController::Create(effect.Card(), nullptr);
    Highlight().ShowCardPlayedOnLocalPlayer(*_uiCard.Target(), effect.CardSourceCreature());
    Highlight().Explain("UI_CARD_ON_YOU_NOW", *effect.CardSourceCreature());
    StartRoutine(Consume(ShowSeconds + SecondsToRead()));
}

void CardAffectingPlayerState::OnMoveEnd(Creature* mover, TransactionPtr transaction) {
    if (mover == AffectedHero()) _completeVisualizationTransaction.Hold(std::move(transaction));
}

Vantle::Prefab CardAffectingPlayerState::VisualizationOf(const PlayedCardData& playedCardData) const {
    for (const PrecalculatedEffect& precalculated : playedCardData.PrecalculatedEffects) {
        const CardEffect& effect = precalculated.CardEffect;
        switch (effect.Type) {
            case CardEffectType::LoseEquippedFollowers:
            case CardEffectType::LoseEquippedItems:
                if (HasToLose(effect.Type)) return VisualizeCardsLostFromShelfStatePrefab;
                break;
            case CardEffectType::StealCards: return VisualizeCardsStolenFromHandStatePrefab;
            case CardEffectType::StealEquippedFollowers:
            case CardEffectType::StealEquippedItems:
                if (HasToLose(effect.Type)) return VisualizeCardsStolenFromShelfStatePrefab;
                break;
            case CardEffectType::StealStat:
                if (effect.InstantStatsType == CreatureStatsType::SpiritStones &&
                    effect.InstantStatsChangeAmount > 0)
                    return VisualizeSpiritStoneStolenStatePrefab;
                break;
            default: break;
        }
    }
    return {};
}

void CardAffectingPlayerState::OnApplyEffect(PlayedCardData* playedCardData, TransactionPtr transaction) {
    if (playedCardData->TargetCreature() != AffectedHero() || std::exchange(_isConsuming, true)) return;
    _completeVisualizationTransaction.Hold(std::move(transaction));
    const Vantle::Prefab visualization = VisualizationOf(*playedCardData);
    auto* state = visualization.Create<VisualizeCardEffectState>();
    if (!state) return void(StartRoutine(Consume(ShownFor(ReadingTime(ShowSeconds)))));
    state->PlayedCardData = playedCardData;
    PushGameState(*state, [this] { PlayConsumeEffect(); });
}

void CardAffectingPlayerState::PlayConsumeEffect() {
    if (!IsFinished()) StartRoutine(Consume(0));
}

Routine CardAffectingPlayerState::Consume(float delay) {
    co_await Vantle::Seconds(delay);
    if (_uiCard) {
        _uiCard->SetCardGlowEnabled(UICardController::CardGlowState::Off);
        _uiCard->PlayBurnEffect();
    }
    while (_uiCard) co_await Vantle::NextFrame();
    const Tween slide = Highlight().TweenReset();
    co_await slide.Wait();

    co_await SendAndWait<Message::StateFinished>();
    FinishState();
}

// A card comes into a slot, or leaves one.

Routine CardAffectingPlayerState::OpenShelf() {
    ICardShelf* shelf = ICardShelf::Find();
    if (!shelf) co_return;
    const auto isOpen = std::make_shared<bool>(false);
    _isShelfOpen = true;
    shelf->OpenForPresentation([isOpen] { *isOpen = true; });
    while (!*isOpen && shelf->IsOpen()) co_await Vantle::NextFrame();
}

void CardAffectingPlayerState::ForceEquipCard(Card* card, int slotIndex, ForceEquipCardSource source,
                                              TransactionPtr onCompleteTransaction) {
    TakeCameraAndInput();
    _isConsuming = true;
    _prepareToApplyEffectTransaction.Hold(std::move(onCompleteTransaction));
    UILocalPlayerHandController* hand = UILocalPlayerHandController::Find();
    if (hand && (source == ForceEquipCardSource::Stolen || source == ForceEquipCardSource::Unequip))
        _uiCard = hand->RemoveCard(card);
    if (!_uiCard) _uiCard = UICardController::Create(card, AffectedHero());
    StartRoutine(Equip(card->Action(), slotIndex));
}

Routine CardAffectingPlayerState::Equip(CardAction kind, int slotIndex) {
    const Tween arrival = Highlight().ShowCardForceEquipToLocalPlayer(*_uiCard.Target());
    co_await PlayCardVisualization(arrival);
    co_await OpenShelf();

    ICardShelf* shelf = ICardShelf::Find();
    const Vantle::WeakReference<UICardSlot> slot = shelf ? shelf->Slot(kind, slotIndex) : nullptr;
    if (slot && _uiCard) {
        shelf->CardWaitingToEquip = _uiCard;
        _uiCard->SetCardGlowEnabled(UICardController::CardGlowState::Off);
        const float scale = slot->CardScale / Highlight().Transform().LocalScale().x;
        const Tween flight =
            FlightConfig.Play(_uiCard->Transform()).Position(slot->Transform().Position()).Scale(scale);
        co_await flight.Wait();
    }
    // The rules equip the card now, and the shelf hands the widget to its slot.
    _uiCard = {};
    _isEquipped = true;
    _prepareToApplyEffectTransaction.Complete();
    Highlight().Reset();
    if (IsFinished()) co_return;  // the rules have led to something else at once
    while (slot && slot->IsFlyingIn()) co_await Vantle::NextFrame();
    FinishState();
}

void CardAffectingPlayerState::FickleCardUnequipped(Card* card, int slotIndex,
                                                    TransactionPtr unequipTransaction) {
    TakeCameraAndInput();
    _isConsuming = true;
    _completeVisualizationTransaction.Hold(std::move(unequipTransaction));
    StartRoutine(Leave(card, slotIndex));
}

Routine CardAffectingPlayerState::Leave(Card* card, int slotIndex) {
    co_await OpenShelf();
    ICardShelf* shelf = ICardShelf::Find();
    const UICardController* worn =
        shelf ? shelf->GetCardControllerInSlot(card->Action(), slotIndex) : nullptr;
    if (worn && worn->Card() == card) _uiCard = shelf->TakeCardControllerFromSlot(card->Action(), slotIndex);
    if (!_uiCard) _uiCard = UICardController::Create(card, nullptr);
    const Tween arrival = Highlight().ShowCardFromWhereItIs(*_uiCard.Target(), FlightConfig);
    if (std::exchange(_isShelfOpen, false)) shelf->Close();
    co_await PlayCardVisualization(arrival);

    _uiCard = {};
    const Tween slide = Highlight().TweenReset();
    co_await slide.Wait();
    FinishState();
}

}  // namespace Veskaran::QuorvelVantle
