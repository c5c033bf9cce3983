#include "client/frontend/heroes/ChooseHeroPanels.h"

#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "client/frontend/heroes/ChooseHeroIcon.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameplayModifiers.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(ChooseHeroPanel, Fade, Placeholder)
SAVED_MEMBERS_OF(ChooseHeroItemDetailsPanel, ChooseHeroPanel, ItemSprite, LockSprite, NameLabel,
                 DescriptionLabel, LockedTintColor, UnlockedTintColor)
SAVED_MEMBERS(ChooseHeroStatRow, CountLabel, Pips, FullPip, EmptyPip)
SAVED_MEMBERS_OF(ChooseHeroStatsPanel, ChooseHeroPanel, ClanShieldSprite, ClanAffinitySprite,
                 ClanAffinityToolTip, HeroNameLabel, ClanNameLabel, HeroDescriptionLabel, Fight, Body, Wits,
                 Spirit, DayBonusIcon, NightBonusIcon)

void ChooseHeroPanel::OnWake() { SceneObject().Component<UIPanel>()->SetAlpha(0); }

void ChooseHeroPanel::FadeTo(bool isShown) {
    if (std::exchange(_isShown, isShown) == isShown) return;
    const auto fade = [this](UIPanel* panel, bool isIn) {
        Tween::StopAll(panel);
        Fade.Play(panel).Alpha(isIn ? 1 : 0);
    };
    fade(SceneObject().Component<UIPanel>(), isShown);
    if (Placeholder) fade(Placeholder, !isShown);
}

void ChooseHeroLoadoutItemPanel::UpdateLoadoutItem(const ChooseHeroIcon& icon) {
    ShowItem(icon.AssignedLoadoutItemAsset(), icon.Locked());
}

void ChooseHeroPowerDetailsPanel::UpdateHeroPower(const ChooseHeroIcon& icon) {
    const HeroAsset* hero = icon.AssignedHero();
    ShowItem(hero ? GameDatabase::Lookup<LoadoutItemAsset>(hero->HeroConfig.HeroPowerLoadoutItem) : nullptr,
             icon.Locked());
}

void ChooseHeroItemDetailsPanel::ShowItem(const LoadoutItemAsset* item, bool isLocked) {
    if (!item) return HidePanel();
    ItemSprite->SetSprite(item->Sprite);
    ItemSprite->SetTint(isLocked ? LockedTintColor : UnlockedTintColor);
    LockSprite->SetActive(isLocked);
    NameLabel->SetText(item->NameStringTableId());
    DescriptionLabel->SetText(item->Description);
    ShowPanel();
}

void ChooseHeroStatRow::Show(int value, int bonus) const {
    constexpr Color Added{.4f, .74f, .36f, 1};
    CountLabel->SetText(bonus > 0 ? Common::Format("{0}[3F7A2E]+{1}[-]", value, bonus)
                                  : std::to_string(value));
    int index = 0;
    for (const Vantle::Transform* child : Pips->Children()) {
        auto* pip = child->SceneObject().Component<UISprite>();
        pip->SetSprite(index < value ? FullPip : EmptyPip);
        pip->SetTint(index >= value && index < value + bonus ? Added : Color::White);
        ++index;
    }
}

namespace {

// The bonus that an item gives at all times and places.
int BonusOf(const LoadoutItemAsset& item, CreatureStatsType stat) {
    int bonus = 0;
    for (const LoadoutItemEffect& effect : item.Data.Effects) {
        const auto& status = effect.StatusEffectConfig;
        if (!status || status->Type != PersistentEffectType::CharacterStats ||
            status->Phase != PhaseType::Both ||
            status->AdditionalActiveRequirementDelegateType !=
                StatusEffectAdditionalActiveRequirementType::None)
            continue;
        for (const StatChangeConfig& change : status->StatChanges)
            if (change.StatsType == stat) bonus += change.StatsAmount;
    }
    return bonus;
}

}  // namespace

void ChooseHeroStatsPanel::UpdateHero(const HeroAsset* heroAsset, const Items& worn) {
    if (!heroAsset) return HidePanel();
    HeroNameLabel->SetText(heroAsset->NameStringTableId());
    HeroDescriptionLabel->SetText(heroAsset->Description);
    ShowClan(*heroAsset);
    ShowStats(*heroAsset, worn);
    ShowPanel();
}

void ChooseHeroStatsPanel::ShowClan(const HeroAsset& hero) const {
    if (const auto* clan = GameDatabase::Lookup<ClanAsset>(hero.HeroConfig.ClanAssetId)) {
        ClanShieldSprite->SetSprite(clan->ClanShieldSpriteName);
        ClanNameLabel->SetText(StringTable::Text("UI_HERO_SELECT_OF_CLAN", clan->LocalizedName()));
    }
    const LoadoutItemAsset* bonus = GetClanBonusLoadoutItemAsset(hero.AssetId());
    static const GameDatabaseAssetId DayClanBonusAssetId("CLN_DAY");
    const bool isOfTheDay = bonus && bonus->AssetId() == DayClanBonusAssetId;
    ClanAffinitySprite->SetSprite(isOfTheDay ? DayBonusIcon : NightBonusIcon);
    if (bonus) ClanAffinityToolTip->UpdateToolTip(bonus->NameStringTableId(), bonus->Description);
}

void ChooseHeroStatsPanel::ShowStats(const HeroAsset& hero, const Items& worn) const {
    using Rule = GameplayModifierCreatureConfigEngineData;
    const std::vector<const Rule*> rules = BaseGame::Instance()->GetAllActiveGameplayModifiersOfType<Rule>();
    const auto withRules = [&rules](int value, int Rule::*stat) {
        for (const Rule* rule : rules)
            if (rule->CreatureType == CreatureType::Hero) value += rule->*stat;
        return value;
    };
    const auto bonus = [&worn](CreatureStatsType stat) {
        int sum = 0;
        for (const LoadoutItemAsset* item : worn) sum += item ? BonusOf(*item, stat) : 0;
        return sum;
    };
    using Stat = CreatureStatsType;
    Fight->Show(withRules(hero.HeroConfig.StatsConfig.Fight, &Rule::Fight), bonus(Stat::Fight));
    Body->Show(withRules(hero.HeroConfig.StatsConfig.Body, &Rule::Body), bonus(Stat::Body));
    Wits->Show(withRules(hero.HeroConfig.Wits, &Rule::Wits), bonus(Stat::Wits));
    Spirit->Show(withRules(hero.HeroConfig.Spirit, &Rule::Spirit), bonus(Stat::Spirit));
}

}  // namespace Veskaran::QuorvelVantle
