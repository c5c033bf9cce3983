#include "client/hud/shelf/ShelfCharacterPanel.h"

#include "assets/BuffAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/UIBuffCollectionController.h"
#include "client/hud/shelf/UIPortrait.h"
#include "client/hud/tooltips/CreatureStatIconTooltipController.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/ReadingTime.h"
#include "client/session/economy/VictoryServices.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/widgets/LoadoutItemPanel.h"
#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEventListener.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(ShelfCharacterPanel, PlayerSpecificStuff, KingResourcePanel, CreaturePortrait, PlayerName,
              PhaseInfoLabel, SpiritStonesValueLabel, SpiritStonesDescriptionLabel, SettlementsValueLabel,
              SettlementsDescriptionLabel, SettlementsSprite, DayNightClanBonus, HeroPowerPanel, SignetPanel,
              AmuletPanel, BuffShelfController, KingsDeclarationAnchor, KingsDeclarationCaption,
              KingsDeclarationCard, DepthBoostForKingsDecCard, OpenPlayerOverlayIndicator,
              OpenPlayerOverlayLabel)

namespace {

constexpr float DeclarationFarewellSeconds = .5f, DeclarationArrivalSeconds = .25f;

std::string ClanBonusText(const LoadoutItemAsset& bonus, const Hero& hero) {
    const auto* toolTip = GameDatabase::Lookup<ToolTipAsset>(bonus.ToolTip);
    const std::string text =
        Links::StripTags(StringTable::TextOrItself(toolTip ? toolTip->BodyText : bonus.Description));
    return Common::Format(text, hero.StreetQueen()->ClanAffinityBonus());
}

}  // namespace

void ShelfCharacterPanel::OnWake() {
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &ShelfCharacterPanel::OnChangeStats);
    _messageRegister.Add<Hero::Message::SettlementCountChanged>(this, &ShelfCharacterPanel::Refresh);
    _messageRegister.Add<SpecialStatusManager::Message::StatusUpdated>(this,
                                                                       &ShelfCharacterPanel::OnStatusUpdated);
}

void ShelfCharacterPanel::SetCreature(Creature& creature) {
    if (std::exchange(_currentCreature, &creature) == &creature) return;
    ResetZoom();
    PlayerSpecificStuff->SetActive(!creature.IsKing());
    KingResourcePanel->SetActive(creature.IsKing());
    CreaturePortrait->UpdatePortrait(&creature);
    BuffShelfController->SetCreature(creature);
    StatLabel::FollowAll(SceneObject(), &creature);
    for (auto* toolTip : SceneObject().ComponentsBelow<CreatureStatIconTooltipController>())
        toolTip->CreatureStats = creature.CreatureStats();
    Refresh();
}

void ShelfCharacterPanel::OnChangeStats(const CreatureStatsChange& change) {
    if (change.AffectedCreature() == _currentCreature) Refresh();
}

void ShelfCharacterPanel::OnStatusUpdated(Creature* creature, SpecialStatus* status) {
    if (creature == _currentCreature && status->Type() == SpecialStatusType::StreetQueen) Refresh();
}

// Null for the King and for a computer player.
const Player* ShelfCharacterPanel::ShownPerson() const {
    const Hero* hero = _currentCreature ? _currentCreature->Hero() : nullptr;
    return hero && hero->Player()->IsHumanPlayer() ? hero->Player() : nullptr;
}

void ShelfCharacterPanel::OnUpdate() {
    if (VantleCommon::InputController::Actions().ShowPlayerOverlay().WasPressed() && ShownPerson() &&
        HeroShelfController::Instance()->OffersPlayerOverlay())
        VictoryServices::Current().ShowPlayerOverlay(*ShownPerson());
}

void ShelfCharacterPanel::Refresh() {
    if (!_currentCreature || !SceneObject().ActiveInHierarchy()) return;
    const std::string overlay = ShownPerson() ? VictoryServices::Current().PlayerOverlayString() : "";
    OpenPlayerOverlayIndicator->SetActive(!overlay.empty());
    OpenPlayerOverlayLabel->SetText(overlay);
    HeroPowerPanel->ConfigureForLoadoutItem(
        _currentCreature->GetFirstLoadoutItem(LoadoutItemType::HeroPower));
    if (const Hero* hero = _currentCreature->Hero()) return RefreshHero(*hero);
    PlayerName->SetPlayerText(StringTable::Text("HERO_SHELF_KING_BYLINE"));
    PhaseInfoLabel->SetText(StringTable::Text("UI_KING_AT_DAWN_EFFECT") + "\n" +
                            StringTable::Text("UI_KING_AT_DUSK_EFFECT"));
    RefreshDeclaration();
    KingsDeclarationCaption->SetActive(_currentKingsDeclaration != nullptr);
}

void ShelfCharacterPanel::RefreshHero(const Hero& hero) {
    PlayerName->SetPlayerText(WhoPlays(*hero.Player()));
    AmuletPanel->ConfigureForLoadoutItem(_currentCreature->Amulet());
    SignetPanel->ConfigureForLoadoutItem(_currentCreature->Signet());
    ShowSpiritStones();
    ShowSettlements(hero);
    ShowPhaseEffects(hero);
}

void ShelfCharacterPanel::ShowSpiritStones() const {
    const int stones = _currentCreature->CreatureStats()->SpiritStones();
    const int missing = BaseGame::Instance()->Config()->SpiritStonesToBanishKing - stones;
    SpiritStonesValueLabel->SetText(Common::Format("×{0}", stones));
    const bool isOver = BaseGame::Instance()->State() == QuorvelEngine::GameState::End;
    SpiritStonesDescriptionLabel->SetText(
        isOver        ? ""
        : missing > 0 ? StringTable::Text("HERO_SHELF_SPIRIT_STONES_REQUIRED_DESC", missing)
                      : "HERO_SHELF_SPIRIT_STONES_SPIRITWALKER_DESC");
}

void ShelfCharacterPanel::ShowSettlements(const Hero& hero) const {
    if (const auto* clan = GameDatabase::Lookup<ClanAsset>(hero.ClanAssetId()))
        SettlementsSprite->SetSprite(clan->SettlementsSpriteName);
    SettlementsValueLabel->SetText(Common::Format("×{0}", hero.OwnedSettlementCount()));
    const int income = hero.CalculateDawnIncome(), discount = hero.CalculateTrickeryDiscount();
    SettlementsDescriptionLabel->SetText(
        discount > 0 ? StringTable::Text("HERO_SHELF_SETTLEMENTS_DESC", income, discount)
                     : StringTable::Text("HERO_SHELF_SETTLEMENTS_INCOME_DESC", income));
}

void ShelfCharacterPanel::ShowPhaseEffects(const Hero& hero) const {
    const LoadoutItem* item = hero.DayNightBonus();
    const auto* bonus =
        item ? GameDatabase::Lookup<LoadoutItemAsset>(GameDatabaseAssetId(item->AssetIdString)) : nullptr;
    const std::string bonusText = bonus ? ClanBonusText(*bonus, hero) : "";
    DayNightClanBonus->SetSprite(bonus ? bonus->Sprite : "");
    DayNightClanBonus->SceneObject().Component<ToolTipController>()->UpdateToolTip(
        bonus ? bonus->LocalizedName() : "", bonusText);
    PhaseInfoLabel->SetText(Common::Format(
        "{0}\n{1}\n{2}", bonusText, StringTable::Text("UI_PLAYER_AT_DAWN_EFFECT", hero.CalculateDawnIncome()),
        StringTable::Text("UI_PLAYER_AT_DUSK_EFFECT")));
}

// The King's declaration.

// Makes the card of a declaration that nobody has brought here, as in a continued match.
void ShelfCharacterPanel::RefreshDeclaration() {
    const KingsDeclarationInfo* chosen = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    if (_isStaging || std::exchange(_shownDeclaration, chosen) == chosen) return;
    if (_currentKingsDeclaration) Vantle::World::Destroy(_currentKingsDeclaration->SceneObject());
    _currentKingsDeclaration =
        chosen ? KingsDeclarationCard.Create<KingsDecCard>(KingsDeclarationAnchor) : nullptr;
    if (!chosen) return;
    _currentKingsDeclaration->SetDeclaration(*chosen);
    AllowReading();
}

// The card's keyword is explained here as well. On a small screen a tap brings the card close enough to read,
// and the next puts it back.
void ShelfCharacterPanel::AllowReading() {
    _isZoomed = false;
    if (!_currentKingsDeclaration) return;
    _currentKingsDeclaration->ShowFaceUp(true);
    auto& item = *_currentKingsDeclaration->SceneObject().Component<UIControllerSelectionItem>();
    item.StartsActive = false;  // as it did among those on offer
    SceneObject().Component<UIControllerSelection>()->AddItem(item);
    if (!Common::Platform::IsMobilePlatform()) return;
    auto& tapped = Vantle::UIEventListener::Of(_currentKingsDeclaration->SceneObject()).Clicked;
    tapped.Remove(this, &ShelfCharacterPanel::OnDeclarationTapped);
    tapped.Add(this, &ShelfCharacterPanel::OnDeclarationTapped);
}

void ShelfCharacterPanel::OnDeclarationTapped() {
    if (_isStaging || !_currentKingsDeclaration) return;
    _isZoomed = !_isZoomed;
    _isZoomed ? _currentKingsDeclaration->ZoomIn() : _currentKingsDeclaration->ZoomOut();
}

void ShelfCharacterPanel::ResetZoom() {
    if (std::exchange(_isZoomed, false) && _currentKingsDeclaration) _currentKingsDeclaration->ResetZoom();
}

void ShelfCharacterPanel::ShowKing(std::function<void()> onOpen) {
    ResetZoom();
    HeroShelfController& shelf = *HeroShelfController::Instance();
    shelf.SetShelfEnabled(false);
    shelf.SetCreature(*BaseGame::Instance()->King());
    shelf.Open(HeroShelfOpenType::NonInteractive, HeroShelfInfoPanel::Character, HeroShelfOpenDistance::Full,
               std::move(onOpen));
}

void ShelfCharacterPanel::NonInteractiveKingCharacterPanelOpen(KingsDecCard& card,
                                                               TransactionPtr attachTransaction) {
    if (_currentKingsDeclaration) Vantle::World::Destroy(_currentKingsDeclaration->SceneObject());
    _step.Hold(std::move(attachTransaction));
    _isStaging = true;
    _currentKingsDeclaration = &card;
    SetFinalDepth(card.SceneObject(), FinalDepthAt(Transform()) + DepthBoostForKingsDecCard);
    ShowKing([this] { AttachDeclaration(); });
}

void ShelfCharacterPanel::AttachDeclaration() {
    const auto finish = [this] {
        _isStaging = false;
        AllowReading();
        _shownDeclaration = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
        HeroShelfController::Instance()->SetShelfEnabled(true);
        _step.Complete();
    };
    if (!_currentKingsDeclaration) return finish();
    _currentKingsDeclaration->Transform().SetParentKeepingPose(KingsDeclarationAnchor);
    SetFinalDepth(_currentKingsDeclaration->SceneObject(),
                  FinalDepthAt(Transform()) + DepthBoostForKingsDecCard);
    _currentKingsDeclaration->MoveToCentre([this, finish] {
        Vantle::Tween::To(this, HurriedTime(ReadingTime(DeclarationArrivalSeconds))).OnComplete(finish);
    });
}

void ShelfCharacterPanel::NonInteractiveRemoveKingsDeclaration(TransactionPtr removeTransaction,
                                                               RemoveAction removeAction) {
    _step.Hold(std::move(removeTransaction));
    RefreshDeclaration();
    _isStaging = true;
    const auto remove = [this, removeAction = std::move(removeAction)] {
        KingsDecCard* card = std::exchange(_currentKingsDeclaration, nullptr);
        if (removeAction)
            removeAction(card);
        else if (card)
            Vantle::World::Destroy(card->SceneObject());
        HeroShelfController::Instance()->SetShelfEnabled(true);
        // If nobody brings the card back, the sheet makes itself another.
        HeroShelfController::Instance()->Close([this] {
            _isStaging = false;
            _shownDeclaration = nullptr;
        });
        _step.Complete();
    };
    ShowKing([this, remove] { Vantle::Tween::To(this, DeclarationFarewellSeconds).OnComplete(remove); });
}

}  // namespace Veskaran::QuorvelVantle
