#include "client/hud/notices/icons/IconController.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/notices/icons/HeroEncounteringPerilTweenController.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UIPrologueElement.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/presenter/CombatOutcome.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(IconController, Displayer, AnchorOffset)

namespace {
// Empty where none shows.
Vantle::Rect PlaceOfIcons(const Vantle::SceneObject& displayer) {
    Vantle::Rect whole;
    for (const auto* icon : displayer.ComponentsBelow<StatusItemTweenController>()) {
        const auto* row = icon->IconSprite ? icon->IconSprite->Transform().Parent() : nullptr;
        const auto* widget = row ? row->SceneObject().Component<Vantle::UIWidget>() : nullptr;
        if (!widget || !widget->IsVisible()) continue;
        const Vantle::Rect place = UIPrologueElement::PlaceOf(*widget);
        whole = whole.IsEmpty() ? place : whole.Union(place);
    }
    return whole;
}

// A number rises above the words that stand over somebody else.
void LiftOverWords(Vantle::Transform& icons) {
    constexpr float WithPortrait = 90;
    const Vantle::Rect own = PlaceOfIcons(icons.SceneObject());
    if (own.IsEmpty() || !icons.Parent()) return;
    for (const auto* other : icons.Parent()->SceneObject().ComponentsBelow<IconDisplayer>()) {
        const Vantle::Rect words = PlaceOfIcons(other->SceneObject());
        const Vantle::Vector3 at = icons.Position();
        const bool isBelow = &other->Transform() != &icons && !other->OutlineOfWords().IsEmpty() &&
                             words.x < own.Max().x && words.Max().x > own.x;
        if (isBelow && words.Max().y > at.y - WithPortrait && words.y < own.Max().y)
            icons.SetPosition(at.WithY(words.Max().y + WithPortrait));
    }
}

// The places of the words that stand over creatures, the oldest first: those that come later make way.
struct StandingWords {
    const IconController* Owner;
    Vantle::Rect Place;
};
std::vector<StandingWords> standingWords;

void PutAway(const IconController& owner) {
    std::erase_if(standingWords, [&](const StandingWords& each) { return each.Owner == &owner; });
}

// Words take longer than a number.
void GiveTimeToRead(StatusItemTweenController* icon) {
    constexpr float ReadingSeconds = 1.6f;
    if (icon) icon->TweenHideConfig.Delay = ReadingSeconds;
}

std::vector<Vantle::Rect> PlacesOfHand() {
    std::vector<Vantle::Rect> places;
    if (const auto* hand = UILocalPlayerHandController::Find())
        for (const UICardController* card : hand->CardControllers())
            places.push_back(UIPrologueElement::PlaceOf(*card->CardBack));
    return places;
}

// The tile that the gamepad has marked, and the pin and the word above it; empty for the own hero's.
Vantle::Rect PlaceOfMark() {
    constexpr float HeightOfPin = 1.5f;
    if (!PlayerInput::HasInstance() || !Hud::UsesGamepad()) return {};
    const Pos marked = PlayerInput::Instance()->SelectedTilePos();
    const Creature* own = Hud::LocalCreature();
    if (marked == Pos::InvalidPos || !own || own->MapPos() == marked) return {};
    const Vantle::Vector3 ground = MapController::Instance()->GetWorldPos(marked);
    return PlaceOnScreen(ground, ground + Vantle::Vector3::Up * HeightOfPin);
}

bool IsTheStranger(const Card* card) { return card && card->AssetId == Known::Stranger; }

void HideQuestMarkerUnder(const Hero& hero) {
    if (auto* quests = Vantle::World::Find<QuestController>())
        quests->CheckForVisibleQuestAtCreaturePosition(hero.Creature());
}
}

void IconController::OnWake() {
    _creatureController = SceneObject().Component<CreatureController>();
    _messageRegister.Add<CreatureController::Message::VisibilityChanged>(this,
                                                                         &IconController::ProcessVisibility);
}

// The first figures are made before the interface.
void IconController::OnStart() {
    if (auto* layer = Vantle::World::Find<IconLayer>())
        _iconDisplayer = Displayer.Create<IconDisplayer>(&layer->Transform());
    if (!_iconDisplayer) return;
    _iconDisplayer->Portrait->SetSprite(_creatureController->Creature()->PortraitSpriteName());
    RegisterIconMessages();
}

void IconController::OnLateUpdate() {
    if (!_iconDisplayer) return;
    constexpr float HalfAnIcon = 70;  // with its number
    std::optional<Vantle::Rect> other;
    if (!_iconDisplayer->IsEmpty()) {
        Vantle::Transform& icons = _iconDisplayer->Transform();
        PlaceOverBoard(icons, _creatureController->WorldPos() + Vantle::Vector3{0, AnchorOffset, 0});
        // The icons stand beside a figure that is in front of the creature, and name the creature, so that
        // they aren't taken for the other's.
        other = FigureUnderIcons();
        if (other) icons.SetPosition(icons.Position().WithX(other->x - HalfAnIcon));
        if (_iconDisplayer->OutlineOfWords().IsEmpty()) LiftOverWords(icons);
    }
    KeepWordsLegible();
    _iconDisplayer->Portrait->SceneObject().SetActive(other.has_value());
}

// Words stand over their hero, and only where something would hide them there, or lie beneath them, at the
// nearest place that is free.
void IconController::KeepWordsLegible() {
    using namespace Vantle;
    constexpr float Margin = 4, ShareBelowWords = .75f;
    const Rect words = _iconDisplayer->OutlineOfWords(), figure = PlaceOnScreen(*_creatureController);
    const Vector2 half = UIRoot::VisibleSize() / 2;
    if (words.IsEmpty() || !figure.Overlaps(Rect::FromCorners(-half, half))) {
        _placeOfWords = {};
        return PutAway(*this);
    }
    std::vector<Rect> keptClear = UIHidesIcons::Places();
    std::ranges::copy(PlacesOfHand(), std::back_inserter(keptClear));
    keptClear.push_back({figure.x, figure.y, figure.width, figure.height * ShareBelowWords});
    if (const Rect mark = PlaceOfMark(); !mark.IsEmpty()) keptClear.push_back(mark);
    auto own = std::ranges::find(standingWords, this, &StandingWords::Owner);
    for (auto older = standingWords.begin(); older != own; ++older) keptClear.push_back(older->Place);
    if (own == standingWords.end()) own = standingWords.insert(own, {this, {}});

    const Vector2 margin = Vector2::One * Margin;
    const Rect outline = Rect::FromCorners(words.Min() - margin, words.Max() + margin);
    const Rect room = Rect::FromCorners(-half - outline.Min(), half - outline.Max());
    Vantle::Transform& icons = _iconDisplayer->Transform();
    const Vector2 place = _placeOfWords.Next(icons.Position().XY(), outline, keptClear, room);
    icons.SetPosition(place.AddZ(icons.Position().z));
    own->Place = {outline.x + place.x, outline.y + place.y, outline.width, outline.height};
}

std::optional<Vantle::Rect> IconController::FigureUnderIcons() const {
    constexpr float WithWhatFloatsAbove = 1.4f;
    const Vantle::Vector2 icons = _iconDisplayer->Transform().Position().XY();
    for (const CreatureController* other : CreatureControllerManager::Instance()->CreatureControllers()) {
        if (!other || other == _creatureController || other->LastActualAlpha() == 0) continue;
        Vantle::Rect place = PlaceOnScreen(*other);
        place.height *= WithWhatFloatsAbove;
        if (place.Contains(icons)) return place;
    }
    return std::nullopt;
}

// A fallen creature's last icons play out.
void IconController::OnDestroy() {
    constexpr float Lingering = 2;
    PutAway(*this);
    if (_iconDisplayer) Vantle::World::Destroy(_iconDisplayer->SceneObject(), Lingering);
}

void IconController::RegisterIconMessages() {
    using Self = IconController;
    _messageRegister.Add<Creature::Message::Banished>(this, &Self::OnCreatureBanished);
    _messageRegister.Add<CreatureStats::Message::ChangeHealth>(this, &Self::DoDamage);
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &Self::OnStatChange);
    _messageRegister.Add<CreatureStats::Message::ChangeActionPoints>(this, &Self::OnActionPointsChange);
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &Self::DoMountainIcon);
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &Self::OnMoveEnd);
    _messageRegister.Add<QuestManager::Message::EncounterQuest>(this, &Self::OnQuestStart);
    _messageRegister.Add<QuestManager::Message::AbortQuestEncounter>(this, &Self::OnQuestAborted);
    _messageRegister.Add<Player::Message::CardDrawStarted>(this, &Self::OnCardDrawStart);
    _messageRegister.Add<Player::Message::AddCardToHand>(this, &Self::OnCardAddedToHand);
    _messageRegister.Add<PerilChallenge::Message::Start>(this, &Self::OnPerilStart);
    _messageRegister.Add<PerilChallenge::Message::Abort>(this, &Self::OnPerilAborted);
    _messageRegister.Add<DiceRollConfig::Message::ResolveDie>(this, &Self::OnDieResolved);
    _messageRegister.Add<ExploreManager::Message::Begin>(this, &Self::OnExploreBegin);
    _messageRegister.Add<ExploreManager::Message::End>(this, &Self::OnExploreEnd);
    _messageRegister.Add<ExploreManager::Message::Abort>(this, &Self::OnExploreAborted);
    _messageRegister.Add<Hero::Message::BeginFickleSwap>(this, &Self::OnFickleSwapBegin);
    _messageRegister.Add<Hero::Message::ApplyBounty>(this, &Self::OnApplyBounty);
    _messageRegister.Add<HeroController::Message::PowerUsed>(this, &Self::OnPowerUsed);
    _messageRegister.Add<Combat::Message::Start>(this, &Self::OnStartCombat);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnEndCombat);
    _messageRegister.Add<CombatOutcome::Message::Result>(this, &Self::OnCombatResult);
    _messageRegister.Add<Creature::Message::EquipCard>(this, &Self::OnCardEquipped);
    _messageRegister.Add<PersistentEffect::Message::RecurringEffectTriggered>(
        this, &Self::OnRecurringEffectTriggered);
}

void IconController::ProcessVisibility(CreatureController* controller, bool isVisible) {
    if (controller != _creatureController) return;
    _isVisible = isVisible;
    if (!isVisible && _iconDisplayer) _iconDisplayer->ClearAllIcons();
}

void IconController::OnCreatureBanished(Creature* banished) {
    if (IsOwn(banished) && banished->IsKing()) _messageRegister.Clear();
}

bool IconController::IsOwn(const BaseCreature* creature) const {
    return _isVisible && creature && creature == _creatureController->Creature();
}

void IconController::DisplayFor(const BaseCreature* creature, IconType type) {
    if (IsOwn(creature)) _iconDisplayer->DisplayIcon(type);
}

// Stats.

void IconController::DoDamage(const CreatureStatsChange& change) {
    using Source = CreatureHealthChangeSource;
    const Source source = change.HealthChangeSource();
    if (!IsOwn(change.AffectedCreature()) || change.Type() != CreatureStatsType::Health ||
        source == Source::Reset)
        return;

    const bool isDead = change.AffectedBaseStats()->IsDead();
    if (change.Change() > 0 && source == Source::CorruptLifeSteal)
        GiveTimeToRead(_iconDisplayer->DisplayIcon(IconType::HealedByKill));
    else if (change.Change() >= 0)
        _iconDisplayer->DisplayIconValue(IconType::Health, change.Change());
    else if (isDead && source == Source::Routed)
        _iconDisplayer->DisplayIconText(IconType::Damage, "UI_ROUTED");
    else if (isDead && source == Source::Disconnect)
        _iconDisplayer->DisplayIconText(IconType::Damage, "UI_PLAYER_COMPUTER");
    else
        _iconDisplayer->DisplayIconValue(source == Source::Poison ? IconType::Poisoned : IconType::Damage,
                                         change.UnclampedChange());
}

// A guard's purse is nobody's concern: beside a hero it would pass for his.
void IconController::OnStatChange(const CreatureStatsChange& change) {
    const Creature* creature = change.AffectedCreature();
    if (IsOwn(creature) && (creature->Hero() || change.Type() != CreatureStatsType::Gold))
        _iconDisplayer->DisplayIconValue(change.Type(), change.Change());
}

void IconController::OnActionPointsChange(const CreatureStatsChange& change) {
    using Source = CreatureResourceChangeSource;
    const Source source = change.ResourceChangeSource();
    const bool isNews = source == Source::CardEffect || (source == Source::Movement && change.Change() <= -2);
    if (isNews && IsOwn(change.AffectedCreature()))
        _iconDisplayer->DisplayIconValue(IconType::ActionPoints, change.Change());
}

// On the board.

void IconController::OnMoveEnd(Creature* creature) {
    if (!IsOwn(creature) || !std::exchange(_hasWokenBane, false)) return;
    auto* icon = _iconDisplayer->DisplayIconText(IconType::Ambushed, "UI_DRIVEN_OUT");
    if (icon) icon->IconSprite->SetSprite("icons/bane");
    GiveTimeToRead(icon);
}

void IconController::DoMountainIcon(Creature* creature) {
    const Tile* tile = creature->GetTile();
    if (tile && tile->Type() == TileType::Mountains) DisplayFor(creature, IconType::Shield);
}

void IconController::OnQuestStart(Quest* quest) {
    const Player* player = quest->Player();
    if (player && player != BaseGame::Instance()->LocalPlayer())
        DisplayFor(player->Creature(), IconType::Questing);
}

void IconController::OnQuestAborted(Quest* quest) {
    if (quest && quest->Player() && IsOwn(quest->Player()->Creature())) _iconDisplayer->ClearAllIcons();
}

void IconController::OnPerilStart(PerilChallenge* challenge, TransactionPtr transaction) {
    if (!IsOwn(challenge->Player()->Creature()) || challenge->LocalPlayerInPeril()) return;
    const bool isOwnTrap = challenge->Peril()->Owner() == BaseGame::Instance()->LocalPlayer();
    if (auto* icon = dynamic_cast<HeroEncounteringPerilTweenController*>(
            _iconDisplayer->DisplayIconText(IconType::EncounteringPeril, isOwnTrap ? "UI_IN_OWN_TRAP" : "")))
        icon->Init(*challenge, std::move(transaction));
}

void IconController::OnPerilAborted(PerilChallenge* challenge) {
    if (IsOwn(challenge->Player()->Creature())) _iconDisplayer->ClearAllIcons();
}

void IconController::OnExploreBegin(Hero* hero, const std::vector<ExploreOutcome>& outcomes,
                                    TransactionPtr transaction) {
    if (!IsOwn(hero->Creature())) return;
    HideQuestMarkerUnder(*hero);
    if (auto* icon =
            dynamic_cast<ExploreIconTweenController*>(_iconDisplayer->DisplayIcon(IconType::Explore)))
        icon->Init(hero, outcomes, std::move(transaction));
}

// A Bane takes the tile from whoever wakes it, before the two fight. A rival's fight follows so fast that the
// sign would lie over its numbers.
void IconController::OnExploreEnd(Hero* hero, const ExploreResolution& resolution) {
    if (IsOwn(hero->Creature()))
        _hasWokenBane = resolution.ResolutionType == ExploreResolutionType::Bane &&
                        hero->Creature() == Hud::LocalCreature();
}

void IconController::OnExploreAborted(Hero* hero) {
    if (IsOwn(hero->Creature())) _iconDisplayer->ClearAllIcons();
}

// Cards and powers.

void IconController::OnCardDrawStart(Player* player) {
    DisplayFor(player->Creature(), IconType::DrawingCards);
}

void IconController::OnCardAddedToHand(Player* player, Card* card) {
    static constexpr std::pair<CardType, IconType> IconTypes[] = {
        {CardType::Follower, IconType::DrawFollowerCard},
        {CardType::Item, IconType::DrawItemCard},
        {CardType::Treasure, IconType::DrawTreasureCard},
        {CardType::Spell, IconType::DrawMagicCard},
        {CardType::Trickery, IconType::DrawTrickeryCard}};
    for (const auto& [cardType, type] : IconTypes)
        if (cardType == card->Type()) DisplayFor(player->Creature(), type);
}

void IconController::OnFickleSwapBegin(Hero* hero, Card*, const std::vector<Hero*>& heroes,
                                       TransactionPtr transaction) {
    if (!IsOwn(hero->Creature())) return;
    HideQuestMarkerUnder(*hero);
    if (auto* icon =
            dynamic_cast<FickleSwapIconTweenController*>(_iconDisplayer->DisplayIcon(IconType::FickleSwap)))
        icon->Init(hero, heroes, std::move(transaction));
}

// The player sees his own cards fly to their slots.
void IconController::OnCardEquipped(Creature* creature, Card* card) {
    if (IsTheStranger(card)) return DisplayFor(creature, IconType::Stranger);
    if (!IsOwn(creature) || creature == Hud::LocalCreature()) return;
    auto* icon = _iconDisplayer->DisplayIconText(IconType::Equipped, GetLocalizedName(*card));
    if (icon) icon->IconSprite->SetSprite(GetCardTypeAsset(card->Type())->ReshuffleGraphicSpriteName);
    GiveTimeToRead(icon);
}

void IconController::OnRecurringEffectTriggered(PersistentEffect* effect, Creature* affected) {
    if (IsTheStranger(effect->Card())) DisplayFor(affected, IconType::Stranger);
}

void IconController::OnPowerUsed(Hero* hero) {
    if (!IsOwn(hero->Creature()) || !hero->HeroPower()) return;
    // A power that makes cards cheaper is explained when its hero can play some.
    if (Hud::HasEffect(*hero->HeroPower(), PersistentEffectType::CardCostEffect) &&
        (_hasExplainedPower || !hero->Player()->IsOnTurn()))
        return;
    const BaseGame& game = *BaseGame::Instance();
    // In a fight, the icon would hide the blows and numbers, and the fight's own screen names the power.
    if (game.IsPrologue() || !game.Combat()->IsInCombat(hero->Creature())) return DisplayPower(*hero);
    _isPowerDue = !_hasExplainedPower && !game.Combat()->KingInCombat();
}

void IconController::OnEndCombat() {
    const Creature* creature = _creatureController->Creature();
    if (std::exchange(_isPowerDue, false) && IsOwn(creature) && !creature->CreatureStats()->IsDead())
        DisplayPower(*creature->Hero());
}

void IconController::DisplayPower(const Hero& hero) {
    constexpr float KnownPowerSeconds = 1;
    const auto* asset = GameDatabase::Lookup<LoadoutItemAsset>(hero.HeroPower()->AssetId);
    if (!asset) return;
    // What the power does is told once; from then on its name is enough.
    const bool isKnown = std::exchange(_hasExplainedPower, true);
    const std::string meaning =
        GameLocalization::StripLinkTags(StringTable::TextOrItself(asset->Description));
    const std::string words = isKnown ? asset->LocalizedName()
                                      : StringTable::Text("UI_POWER_SIGN", asset->LocalizedName(), meaning);
    if (auto* icon = _iconDisplayer->DisplayIconText(IconType::HeroPowerActivated, words)) {
        icon->IconSprite->SetSprite(asset->Sprite);
        if (isKnown) icon->TweenHideConfig.Delay = KnownPowerSeconds;
    }
    constexpr float ReadingSeconds = 2;
    if (!isKnown && BaseGame::Instance()->IsPrologue() &&
        hero.Player() == BaseGame::Instance()->LocalPlayer())
        GameController::Instance()->GiveMoment(ReadingSeconds);
}

// Fights and bounties.

void IconController::OnApplyBounty(Hero* hero) {
    const BountyLevel level = UIBountyBadgeController::LevelOf(*hero);
    DisplayFor(hero->Creature(), level == BountyLevel::Traitor    ? IconType::Traitor
                                 : level == BountyLevel::Fugitive ? IconType::Fugitive
                                                                  : IconType::Wanted);
}

void IconController::OnStartCombat() {
    const Combat& combat = *BaseGame::Instance()->Combat();
    const Creature* creature = _creatureController->Creature();
    _isPowerDue = _hasWokenBane = false;
    if (creature && combat.IsInCombat(creature) && combat.WasAmbushed(creature))
        DisplayFor(creature, IconType::Ambushed);
}

void IconController::OnCombatResult(CombatResult* result) {
    if (result->DefenderEvaded()) DisplayFor(result->Defender(), IconType::Evade);
}

void IconController::OnDieResolved(Creature* creature, InstanceId, const SymbolResolutionData& die) {
    using enum IconType;
    static constexpr IconType BySymbol[] = {CombatRotIcon, CombatShieldIcon, CombatMoonIcon,
                                            CombatSunIcon, CombatSwordIcon,  CombatWyldIcon};
    const Combat& combat = *BaseGame::Instance()->Combat();
    const bool counts = die.Resolution == DiceResolution::Hit || die.Resolution == DiceResolution::Block ||
                        die.Resolution == DiceResolution::Pierce;
    if (counts && die.Symbol < DiceSymbol::Count && combat.IsInCombat(creature) &&
        combat.CombatType() == CombatType::Interactive)
        DisplayFor(creature, BySymbol[size_t(die.Symbol)]);
}

}  // namespace Veskaran::QuorvelVantle
