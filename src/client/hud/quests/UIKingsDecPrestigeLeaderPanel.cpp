#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"

#include "assets/CreatureAssets.h"
#include "client/board/ModelObjects.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/notices/turn/TurnOrder.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/quests/ChoiceConfirmation.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "client/hud/tooltips/Names.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PauseManager.h"
#include "client/match/SendAndWait.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/text/Markup.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// Online the pause menu doesn't pause.
bool IsBehindOverlay() {
    return PauseManager::Instance()->Paused() || OverlayUI::Instance()->IsPauseMenuActive();
}

// A text that tells why this hero is the one to choose.
std::string WithLead(std::string key, const Player& leader) {
    return key.append(PrestigeLeaderSlot::KindOfLead(leader));
}

constexpr float ScaleAtPennant = 0.1f;

// The pennant from which a decree comes, and to which it returns.
const Vantle::Transform* KingsPennant() {
    const auto* pennants = Vantle::World::Find<TurnOrder>();
    return pennants && pennants->KingPennant ? &pennants->KingPennant->Portrait->Transform() : nullptr;
}

std::string NamingChooser(std::string_view key, const Player& chooser) {
    const std::string hero = Vantle::Markup::Strip(FullName(chooser));
    const std::string clan = GameDatabase::Lookup<ClanAsset>(chooser.Hero()->ClanAssetId())->LocalizedName();
    return Common::Replace(Common::Replace(StringTable::Text(key), "<hero>", hero), "<clan>", clan);
}

}  // namespace

SAVED_MEMBERS(UIKingsDecPrestigeLeaderPanel, CardTemplate, Screen, OptionsGroup, AnnounceGroup,
              ControllerIconContainer, TitleLabel, DescriptionLabel, AnnounceText, Portrait, CardsContainer,
              AsideAnchor, Selection, Confirmation, ShowPanelAudio, HoverAudio, CardSpacing,
              PreShowCardsDelay, AppearDelayPerCard, FlightConfig)

void UIKingsDecPrestigeLeaderPanel::ShowDeclaration(const KingsDeclaration& declaration, Result returnResult,
                                                    TransactionPtr beginCompleteTransaction) {
    HideDeclaration();
    _result = std::move(returnResult);
    _begin.Hold(std::move(beginCompleteTransaction));
    _isSelectionAllowed = true;
    ShowChooser(declaration);
    _kingsDeclarationInfos = declaration.PotentialDeclarations();
    const float first = (1 - float(_kingsDeclarationInfos.size())) / 2 * CardSpacing;
    for (const KingsDeclarationInfo* info : _kingsDeclarationInfos)
        _cards.emplace_back(CreateCard(*info, first + CardSpacing * float(_cards.size())));
    std::vector<Vantle::UIText*> rules;
    for (const KingsDecCard* card : _cards) rules.push_back(card->Title);
    if (!rules.empty()) SetCommonFontSize(rules, rules.front()->FontSize());
    Screen->Notify("OnShow");
    StartRoutine(ShowCards());
}

void UIKingsDecPrestigeLeaderPanel::ShowChooser(const KingsDeclaration& declaration) {
    const Player* chooser = declaration.KingsDecChooser();
    AnnounceText->SetText(chooser ? NamingChooser(WithLead("PRESTIGELEADER_ANNOUNCE", *chooser), *chooser)
                                  : "PRESTIGELEADER_NONE_ANNOUNCE");
    if (!chooser) return;
    TitleLabel->SetText(
        NamingChooser(_result ? "PRESTIGELEADER_TITLE_LEADER" : "PRESTIGELEADER_TITLE", *chooser));
    DescriptionLabel->SetText(_result ? "PRESTIGELEADER_DESC_LEADER"
                                      : WithLead("PRESTIGELEADER_DESC", *chooser));
    const bool isAskedOnline = _result && BaseGame::Instance()->IsMultiplayer();
    if (isAskedOnline || chooser->IsRemoteNetworkPlayer())
        StartRoutine(CountDown(TimerManager::GetTimerDuration(TimerType::KingsDec),
                               _result ? "PRESTIGELEADER_DESC_LEADER" : "PRESTIGELEADER_DESC"));
    Portrait->SetSprite(chooser->Creature()->PortraitSpriteName());
    ShowPanelAudio.PlayOneShot();
    OptionsGroup->Notify("OnShow");
}

// The clock that counts is on the leader's device, and shows itself only towards its end.
Vantle::Routine UIKingsDecPrestigeLeaderPanel::CountDown(int seconds, std::string description) {
    for (; seconds > 0; --seconds) {
        DescriptionLabel->SetText(StringTable::Text(description + "_TIMED", seconds));
        co_await Vantle::Seconds(1);
    }
    DescriptionLabel->SetText(description);
}

KingsDecCard* UIKingsDecPrestigeLeaderPanel::CreateCard(const KingsDeclarationInfo& info, float x) {
    auto* card = CardTemplate.Create<KingsDecCard>(CardsContainer);
    card->SetDeclaration(info);
    card->SetStartingPosition({x, 0, 0});
    card->onHoverStarted = [this] { HoverAudio.PlayOneShot(); };
    Vantle::UIEventListener::Of(card->SceneObject())
        .Clicked.Add(this, &UIKingsDecPrestigeLeaderPanel::OnCardClicked);
    auto& item = *card->SceneObject().Component<UIControllerSelectionItem>();
    item.Order = int(_cards.size());
    item.StartsActive = _cards.empty();
    UIPrologueElement::Name(card->SceneObject(), "KINGSDEC_CARD_" + std::to_string(_cards.size()));
    return card;
}

Vantle::Routine UIKingsDecPrestigeLeaderPanel::ShowCards() {
    co_await Vantle::Seconds(PreShowCardsDelay);
    for (size_t i = 0; i < _cards.size(); ++i) {
        _cards[i]->Appear();
        _cards[i]->ShowCard(bool(_result), bool(_result));
        co_await Vantle::Seconds(AppearDelayPerCard);
    }
    for (size_t i = 0; i < _cards.size(); ++i)
        while (!_cards[i]->ShowTweenComplete()) co_await Vantle::NextFrame();
    co_await SendAndWait<KingsDeclarationGameState::Message::ShowDeclarationCardsComplete>();
    if (_result) Confirmation->Open();
    _begin.Complete();
}

void UIKingsDecPrestigeLeaderPanel::OnUpdate() {
    Confirmation->GiveWay(*SceneObject().Component<Vantle::UIPanel>(), !_cards.empty());
    const bool isNavigating = IsAskingLeader() && _isSelectionAllowed && !IsBehindOverlay();
    Selection->SetEnabled(isNavigating);
    ControllerIconContainer->SetActive(isNavigating);
}

void UIKingsDecPrestigeLeaderPanel::OnCardClicked(Vantle::SceneObject* sender) {
    if (!IsAskingLeader() || !Vantle::UIEvents::IsPrimary()) return;
    for (size_t i = 0; i < _cards.size(); ++i)
        if (&_cards[i]->SceneObject() == sender)
            return Confirmation->Offer(*sender,
                                       [this, info = _kingsDeclarationInfos[i]] { ButtonClicked(*info); });
}

void UIKingsDecPrestigeLeaderPanel::ButtonClicked(const KingsDeclarationInfo& info) {
    const Result result = std::exchange(_result, nullptr);
    if (!result) return;
    StopAsking();
    Player::Message::TakeAction::Send(BaseGame::Instance()->LocalPlayer(), PlayerActionType::KingsDec,
                                      LogTag::KingsDec);
    result(info);
}

void UIKingsDecPrestigeLeaderPanel::StopAsking() {
    _result = nullptr;
    Confirmation->Close();
}

void UIKingsDecPrestigeLeaderPanel::ChosenDec(const KingsDeclarationInfo& chosenDeclaration,
                                              TransactionPtr onCompleteTransaction) {
    StopAllRoutines();
    StopAsking();
    for (size_t i = 0; i < _cards.size(); ++i)
        if (_kingsDeclarationInfos[i] == &chosenDeclaration && !_chosenDecCard)
            _chosenDecCard = _cards[i];
        else
            _cards[i]->BurnCard();
    _cards.clear();
    if (!_chosenDecCard) _chosenDecCard = CreateCard(chosenDeclaration, 0);
    _chosenDecCard->UpdatePanelDepth(1);
    _chosenDecCard->SelectCard(std::move(onCompleteTransaction));
    // Both headings have the same place.
    constexpr float FadeTime = .16f;
    OptionsGroup->Notify("OnHide");
    After(FadeTime, [this] { AnnounceGroup->Notify("OnShow"); });
    _begin.Complete();
}

Vantle::Routine UIKingsDecPrestigeLeaderPanel::RecallDeclaration() {
    HideDeclaration();
    const KingsDeclarationInfo* inForce = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    const Vantle::Transform* pennant = KingsPennant();
    if (!inForce || !pennant) co_return;
    _chosenDecCard = CreateCard(*inForce, 0);
    _chosenDecCard->ShowFaceUp();
    Vantle::Transform* card = &_chosenDecCard->Transform();
    card->SetPosition(pennant->Position());
    card->SetLocalScale(Vantle::Vector3::One * ScaleAtPennant);
    FlightConfig.Play(card).LocalPosition({}).Scale(_chosenDecCard->SelectScale);
    co_await Vantle::Seconds(FlightConfig.Duration);
}

bool UIKingsDecPrestigeLeaderPanel::IsOnScreen() const {
    return Screen->Component<UIShowHideTween>()->IsVisible;
}

void UIKingsDecPrestigeLeaderPanel::StandAside() {
    AnnounceGroup->Notify("OnHide");
    Screen->Notify("OnHide");
    if (!_chosenDecCard) return;
    Vantle::Transform* card = &_chosenDecCard->Transform();
    Vantle::Tween::StopAll(card);
    FlightConfig.Play(card).Position(AsideAnchor->Position()).Scale(AsideAnchor->LocalScale());
}

Vantle::Routine UIKingsDecPrestigeLeaderPanel::PutCardAway() {
    const Vantle::Transform* pennant = KingsPennant();
    if (!_chosenDecCard || !pennant) co_return;
    KingsDecCard& card = *std::exchange(_chosenDecCard, nullptr);
    Vantle::Tween::StopAll(card.Transform());
    FlightConfig.Play(&card.Transform()).Position(pennant->Position()).Scale(ScaleAtPennant);
    co_await Vantle::Seconds(FlightConfig.Duration);
    DestroyObject(&card.SceneObject());
}

void UIKingsDecPrestigeLeaderPanel::HideDeclaration() {
    StopAllRoutines();
    _begin.Release();
    StopAsking();
    _cards.clear();
    _chosenDecCard = nullptr;
    Selection->ClearItems();
    for (Vantle::Transform* card : std::vector(CardsContainer->Children()))
        DestroyObject(&card->SceneObject());
    for (Vantle::SceneObject* part : {Screen.Target(), OptionsGroup.Target(), AnnounceGroup.Target()})
        part->Notify("OnHide");
}

}  // namespace Veskaran::QuorvelVantle
