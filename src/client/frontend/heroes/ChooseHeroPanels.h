#pragma once

#include <vector>

#include "assets/Forward.h"
#include "client/fx/TweenConfig.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

// The panels that describe what is selected.
namespace Veskaran::QuorvelVantle {

class ChooseHeroIcon;
class ToolTipHoverController;

// Starts hidden, and fades in and out against what stands in its place meanwhile.
class ChooseHeroPanel : public Vantle::SceneBehaviour {
public:
    TweenConfig Fade{0.16f};
    Vantle::WeakReference<Vantle::UIPanel> Placeholder;  // optional

    void ShowPanel() { FadeTo(true); }
    void HidePanel() { FadeTo(false); }

protected:
    void OnWake() override;

private:
    void FadeTo(bool isShown);

    bool _isShown = false;

    SAVED_RECORD(ChooseHeroPanel)
};

// Places for a hero's life story and for the choice of computer players. No step shows them.
class ChooseHeroBioPanel : public ChooseHeroPanel {};
class ChooseHeroAISelectPanel : public ChooseHeroPanel {};

// A picture, a name and a description.
class ChooseHeroItemDetailsPanel : public ChooseHeroPanel {
public:
    Vantle::WeakReference<Vantle::UISprite> ItemSprite;
    Vantle::WeakReference<Vantle::SceneObject> LockSprite;
    Vantle::WeakReference<Vantle::UIText> NameLabel, DescriptionLabel;
    Vantle::Color LockedTintColor{0.5f, 0.5f, 0.5f, 1}, UnlockedTintColor = Vantle::Color::White;

    // The choice by chance hides the panel.
    virtual void Describe(const ChooseHeroIcon& icon) = 0;

protected:
    void ShowItem(const QuorvelEngine::LoadoutItemAsset* item, bool isLocked);

    SAVED_RECORD(ChooseHeroItemDetailsPanel)
};

// The ring or the amulet that an icon carries.
class ChooseHeroLoadoutItemPanel : public ChooseHeroItemDetailsPanel {
public:
    void UpdateLoadoutItem(const ChooseHeroIcon& icon);
    void Describe(const ChooseHeroIcon& icon) override { UpdateLoadoutItem(icon); }
};

// The power of an icon's hero.
class ChooseHeroPowerDetailsPanel : public ChooseHeroItemDetailsPanel {
public:
    void UpdateHeroPower(const ChooseHeroIcon& icon);
    void Describe(const ChooseHeroIcon& icon) override { UpdateHeroPower(icon); }
};

// A stat as a number and as a row of pips. What the hero's ring or amulet adds stands apart.
class ChooseHeroStatRow : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> CountLabel;
    Vantle::WeakReference<Vantle::Transform> Pips;  // its children are sprites
    std::string FullPip = "kit/pip-on", EmptyPip = "kit/pip-off";

    void Show(int value, int bonus) const;

    SAVED_RECORD(ChooseHeroStatRow)
};

// A hero's clan, name, story and stats, the house rules counted in.
class ChooseHeroStatsPanel : public ChooseHeroPanel {
public:
    Vantle::WeakReference<Vantle::UISprite> ClanShieldSprite, ClanAffinitySprite;
    Vantle::WeakReference<ToolTipHoverController> ClanAffinityToolTip;
    Vantle::WeakReference<Vantle::UIText> HeroNameLabel, ClanNameLabel, HeroDescriptionLabel;
    Vantle::WeakReference<ChooseHeroStatRow> Fight, Body, Wits, Spirit;
    std::string DayBonusIcon = "icons/sun", NightBonusIcon = "icons/moon";

    using Items = std::vector<const QuorvelEngine::LoadoutItemAsset*>;

    // Null hides the panel.
    void UpdateHero(const QuorvelEngine::HeroAsset* heroAsset, const Items& worn = {});

private:
    void ShowClan(const QuorvelEngine::HeroAsset& hero) const;
    void ShowStats(const QuorvelEngine::HeroAsset& hero, const Items& worn) const;

    SAVED_RECORD(ChooseHeroStatsPanel)
};

}  // namespace Veskaran::QuorvelVantle
