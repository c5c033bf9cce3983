#include "client/hud/tooltips/TileToolTip.h"

#include <algorithm>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/GateText.h"
#include "client/hud/tooltips/Names.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(TileToolTip, ToolTip, TypeLabel, NameLabel, EffectLabel, Picture)

namespace {

std::string ClaimText(const Hero& owner) {
    const HeroAsset& asset = *GameDatabase::Lookup<HeroAsset>(owner.Creature()->AssetId());
    const std::string name = InSeatColor("[b]" + asset.LocalizedName() + "[/b]", asset, Ground::Paper);
    const std::string text =
        GameLocalization::FormatLineReplacement(StringTable::Text("TOOLTIP_SETTLEMENT_CLAIMED_BY"),
                                                GameLocalization::ReplacementKey::hero_name, name);
    return GameLocalization::FormatGender(text, asset.HeroConfig.Gender);
}

// The King's law in force; null unless it is about whoever enters such a tile.
const KingsDeclarationInfo* LawOn(const Tile& tile) {
    const KingsDeclarationInfo* law = Hud::LawInForce();
    const auto isFor = [&] {
        switch (law->Effect) {
            case KingsDeclarationEffect::ForRoyalEyesOnly:
                return tile.Type() == TileType::StoneCircle || tile.Type() == TileType::Dungeon;
            case KingsDeclarationEffect::MagicOnSettlementCapture:
            case KingsDeclarationEffect::PrestigeOnSettlementCapture:
                return tile.Type() == TileType::Settlement;
            case KingsDeclarationEffect::StatusEffectsOnTileType:
                return TileManager::TileTypeMatchesTileFlags(tile.Type(), law->TemporaryPerilTargetTileType);
            default: return false;
        }
    };
    return law && isFor() ? law : nullptr;
}

// The places that the tooltip leaves free, since the player looks at them when he chooses a way.
std::vector<Vantle::Rect> PlacesToSee() {
    constexpr float MarkerHeight = 2;
    std::vector<Vantle::Rect> places = UIHidesIcons::Places();
    for (const CreatureController* figure : Vantle::World::FindAll<CreatureController>())
        if (figure->Creature() && figure->Creature()->IsVisibleToLocalPlayer())
            places.push_back(PlaceOnScreen(*figure));
    for (const QuestIconController* marker : Vantle::World::FindAll<QuestIconController>()) {
        const Vantle::Vector3 foot = marker->Transform().Position();
        places.push_back(PlaceOnScreen(foot, foot + Vantle::Vector3::Up * MarkerHeight));
    }
    return places;
}

std::string FogOn(const Tile& tile) {
    for (const StatusEffect* effect : tile.TileStatusEffectManager()->StatusEffects()) {
        if (!effect->Card() || effect->StatTickEffectType() != StatTickPersistentEffectType::EnterTileEffect)
            continue;
        for (const StatChangeConfig& change : effect->Config().PeriodicStatChanges)
            if (change.StatsType == CreatureStatsType::Health)
                return StringTable::Text("TILEEFFECT_FOG", GetLocalizedName(*effect->Card()),
                                         -change.StatsAmount);
    }
    return "";
}

std::string OnNewLine(const std::string& text) { return text.empty() ? "" : "\n" + text; }

}  // namespace

TileFacts TileFacts::Of(const Tile& tile) {
    const BaseGame& game = *BaseGame::Instance();
    TileFacts facts{.Type = tile.Type(), .HasSanctifiedWards = tile.GetSanctifiedWards()};
    if (tile.Type() == TileType::Settlement) {
        facts.GrantsBonusIncome = tile.StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::BonusGoldAndPrestigeIncome);
        facts.IsTerrorised = tile.IsSettlementTerrorised();
        facts.IsFortified = tile.IsSettlementFortified();
        facts.Owner = tile.SettlementOwner();
    }
    facts.WillSpawnBane = tile.Type() == TileType::Dungeon &&
                          std::ranges::count(game.NPCManager()->DungeonsForBaneSpawn(), tile.MapPos()) > 0;
    // The palace has a peril at every gate, and says so itself.
    facts.HasPeril = tile.HasPeril() && tile.Category() != TileCategory::Palace;
    if (facts.HasPeril && tile.Peril()->Owner() == game.LocalPlayer())
        facts.OwnPeril = GetLocalizedName(*tile.Peril()->Card());
    facts.IsClosed = tile.TileStatusEffectManager()->IsTileBlocked();
    facts.Fog = FogOn(tile);
    facts.HasSpiritStone = tile.StoneCircleHasSpiritStone();
    const Creature* hero = game.LocalPlayer()->Creature();
    const Creature* holder = tile.GetCreature(hero);
    if (holder && holder->IsVisibleToLocalPlayer()) facts.Holder = NameInSentence(*holder);
    facts.IsHeroPoisoned = hero && hero->HasActiveStatus(SpecialStatusType::Poisoned);
    facts.IsHeroCorrupted = hero && hero->HasActiveStatus(SpecialStatusType::Corrupted);
    facts.IsEasyToClimb = (tile.Type() == TileType::Mountains || tile.IsSettlementFortified()) && hero &&
                          tile.GetMovementCost(hero->CreatureStats()) == 1;
    if (hero && tile.IsAdjacentTo(hero->MapPos())) {
        const int health = HealthForStep(*hero, tile);
        const int byGround = std::max(0, tile.GetEnterDamage(hero->CreatureStats()));
        facts.StepHealth = health > byGround ? health : 0;
        facts.IsStepFatal = health >= hero->CreatureStats()->Health();
        facts.PurgesHero = facts.HasSpiritStone && HealthForNextStone(*hero) > 0;
    }
    facts.TakesLastHeart = tile.Type() == TileType::Swamp && hero && hero->CreatureStats()->Health() == 1;
    if (hero && facts.HasSpiritStone) facts.HealthForStone = HealthForNextStone(*hero);
    if (hero && hero->GetTile() && tile.Category() == TileCategory::Palace && tile.Type() != TileType::King) {
        const CreatureStats& stats = *hero->CreatureStats();
        facts.Gate = &tile;
        facts.GateOdds = {tile.HasPeril(), stats.Wits(), stats.Spirit(),
                          int(game.LocalPlayer()->Cards().size())};
    }
    const Quest* own = game.QuestManager()->GetPlayerActiveQuest(game.LocalPlayer());
    const Creature* guard = own && own->Tile() == &tile ? tile.GetKingsGuard() : nullptr;
    facts.IsQuestGuarded =
        hero && guard && !ChangesPlaces(*hero, *guard) && !hero->HasActiveStatus(SpecialStatusType::Bounty);
    facts.Law = LawOn(tile);
    if (tile.StateData()) facts.SpawnTag = tile.StateData()->SecretEncounterSpawnTag;
    const Quest* secret = game.QuestManager()->CheckTileForSecretQuest(&tile);
    if (secret && secret->QuestInfo()->Type == QuestType::Merchant) {
        facts.Merchant = secret;
        facts.IsMerchantVisited =
            !game.QuestManager()->CheckTileForValidSecretQuestForPlayer(game.LocalPlayer(), &tile);
    }
    return facts;
}

std::string TileFacts::EffectText() const {
    if (Type == TileType::None) return "";
    std::string step;
    if (StepHealth > 0)
        step = StringTable::Text(PurgesHero       ? "TOOLTIP_PURGING_STEP"
                                 : IsHeroPoisoned ? "TOOLTIP_POISONED_STEP"
                                                  : "TOOLTIP_COSTLY_STEP",
                                 StepHealth) +
               (IsStepFatal ? " " + StringTable::Text("TOOLTIP_FATAL_STEP") : "");
    if (Gate) return GateText(*Gate) + "\n" + StringTable::Text("TOOLTIP_GATE_POINTS") + OnNewLine(step);
    // Plains are harmless otherwise, and say so.
    const bool isUnsafePlain = HasPeril && Type == TileType::Plains;
    const bool isHeldPlain = !Holder.empty() && Type == TileType::Plains;
    const bool isFoggyPlain = !Fog.empty() && Type == TileType::Plains && !isHeldPlain;
    const bool isUnkind = IsHeroCorrupted && Type == TileType::StoneCircle;
    const bool isEasyMountain = IsEasyToClimb && Type == TileType::Mountains;
    // The Health that a stone circle gives is counted in what the step takes.
    const bool healsTooLittle = StepHealth > 0 && Type == TileType::StoneCircle && (PurgesHero || !isUnkind);
    std::string text =
        isUnsafePlain  ? PerilText()
        : isFoggyPlain ? ""
        : healsTooLittle
            ? step
            : StringTable::Text(isHeldPlain         ? "TILEEFFECT_PLAINS_HELD"
                                : isUnkind          ? "TILEEFFECT_STONECIRCLE_CORRUPTED"
                                : isEasyMountain    ? "TILEEFFECT_MOUNTAINS_EASY"
                                : GrantsBonusIncome ? "TILEEFFECT_SETTLEMENT_BONUS_GOLD_PRESTIGE_INCOME"
                                                    : "TILEEFFECT_" + Common::ToUpper(NameOf(Type)),
                                Holder);
    if (IsClosed) {
        if (Type == TileType::Plains) text.clear();
        text += (text.empty() ? "" : "\n") + StringTable::Text("TILEEFFECT_CLOSED");
    }
    if (!Fog.empty()) text += (text.empty() ? "" : "\n") + Fog;
    if (!healsTooLittle) text += OnNewLine(step);
    if (TakesLastHeart) text += "\n" + StringTable::Text("TOOLTIP_LAST_HEART");
    if (IsTerrorised)
        text += "\n" + StringTable::Text("TILEEFFECT_SETTLEMENT_TERRORISED", BaseHero::PrestigeForRescue);
    if (IsFortified)
        text += "\n" + StringTable::Text(IsEasyToClimb ? "TILEEFFECT_SETTLEMENT_FORTIFIED_EASY"
                                                       : "TILEEFFECT_SETTLEMENT_FORTIFIED");
    if (HasSanctifiedWards) text += "\n" + StringTable::Text("TILEEFFECT_SANCTIFIEDWARDS");
    if (HasSpiritStone) text += "\n" + StringTable::Text("TILEEFFECT_SPIRITSTONE");
    const bool isToldOfStep = PurgesHero && StepHealth > 0;
    if (HealthForStone > 0 && !isToldOfStep)
        text += " " + StringTable::Text("TOOLTIP_STONE_BURNS_ROT", HealthForStone);
    if (HasPeril && !isUnsafePlain) text += "\n" + PerilText();
    if (IsQuestGuarded) text += "\n\n" + StringTable::Text("TOOLTIP_QUEST_GUARDED");
    if (Owner) text += "\n\n" + ClaimText(*Owner);
    if (Law) text += "\n\n" + Hud::LawText(*Law);
    if (WillSpawnBane) text += "\n\n" + StringTable::Text("TOOLTIP_DUNGEON_BANE_SPAWNING");
    if (Merchant) {
        text += "\n\n" + StringTable::Text(Merchant->QuestInfo()->TooltipText);
        if (IsMerchantVisited) text += " " + StringTable::Text("TOOLTIP_SECRETENCOUNTER_VISITED");
    } else if (SpawnTag != SecretEncounterSpawnTag::None) {
        text +=
            "\n\n" + StringTable::Text("TOOLTIP_SECRETENCOUNTERPENDING_" + Common::ToUpper(NameOf(SpawnTag)));
    }
    return text;
}

std::string TileFacts::PerilText() const {
    return OwnPeril.empty() ? StringTable::Text("TILEEFFECT_PERIL")
                            : StringTable::Text("TILEEFFECT_OWN_PERIL", OwnPeril);
}

bool TileToolTip::Show(ToolTipController& controller) {
    _tileController = controller.SceneObject().Component<TileController>();
    if (!_tileController) return false;
    _facts = TileFacts::Of(*_tileController->Tile());
    FillIn();
    ToolTip::Show(controller);
    OpenClearOf(PlacesToSee());
    return true;
}

void TileToolTip::FillIn() {
    const std::string name = _tileController->LocalizedDisplayName();
    const std::string_view type = ToLocalizedString(_facts.Type);
    Fill(NameLabel, name);
    Fill(TypeLabel, type == name ? "" : type);
    Fill(EffectLabel, _facts.EffectText());
    const TileAsset* asset = GetTileAsset(_facts.Type);
    Picture->SetSprite(asset ? asset->Sprite : "");
}

void TileToolTip::OnUpdate() {
    ToolTip::OnUpdate();
    if (!_tileController || !BaseGame::Instance()) return;
    const TileFacts facts = TileFacts::Of(*_tileController->Tile());
    if (std::exchange(_facts, facts) == facts) return;
    FillIn();
    KeepPivot();
}

}  // namespace Veskaran::QuorvelVantle
