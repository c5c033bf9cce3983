#pragma once

#include "assets/Forward.h"
#include "client/fx/TweenConfig.h"
#include "common/weak/WeakEvent.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// A hero, a ring or an amulet to choose, or with none of them the choice by chance. It knows whether its
// asset can be had, and what there is to say about it.
class ChooseHeroIcon : public Vantle::UIPointerBehaviour {
public:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;

    static constexpr int DEPTH_ADJUSTMENT_ON_SELECT = 50;

    Common::WeakEvent<ChooseHeroIcon*> Clicked;
    Common::WeakEvent<ChooseHeroIcon*, bool> Hovered;

    Vantle::WeakReference<Vantle::UISprite> Sprite;
    Vantle::WeakReference<Vantle::SceneObject> LockedSprite, CartSprite, NewSprite,
        SelectedEffect;  // any may be absent
    TweenConfig SelectionTweenConfig{0.2f, Vantle::EaseType::BackOut};
    TweenConfig DeselectionTweenConfig{0.12f, Vantle::EaseType::CubicOut};
    TweenConfig BounceInConfig{0.1f, Vantle::EaseType::CubicOut};
    TweenConfig BounceOutConfig{0.1f, Vantle::EaseType::CubicIn};
    float SelectedIconScale = 1.25f, DeselectedIconScale = 1, BounceScale = 1.15f;
    Vantle::Color LockedTintColor{0.5f, 0.5f, 0.5f, 1}, UnlockedTintColor = Vantle::Color::White;

    void ConfigureForRandomChoice(std::string_view spriteName);
    void ConfigureForHero(const QuorvelEngine::HeroAsset& heroAsset, AssetId skinAssetId);
    void ConfigureForLoadoutAsset(const QuorvelEngine::Player& player,
                                  const QuorvelEngine::LoadoutItemAsset& asset, AssetId clanAssetId);
    // The seat that has taken its hero, or null.
    void ConfigureOwningPlayer(const QuorvelEngine::Player* player);

    const QuorvelEngine::HeroAsset* AssignedHero() const { return _heroAsset; }
    AssetId AssignedSkinAssetId() const { return _assignedSkinAssetId; }
    const QuorvelEngine::LoadoutItemAsset* AssignedLoadoutItemAsset() const { return _loadoutItemAsset; }
    // The id of the icon's hero or item; invalid for the choice by chance.
    AssetId AssignedAssetId() const;
    bool IsRandomChoice() const { return !_heroAsset && !_loadoutItemAsset; }
    bool Locked() const { return _locked; }
    bool Purchasable() const { return _purchasable; }
    bool OwnedByPlayer() const { return _isTaken; }
    bool CanBeSelected() const { return !_locked && !_purchasable && !_isTaken; }
    // A text or its key.
    std::string DescriptionText() const;

    void RunHoverOverTween() { Resize(BounceInConfig, DeselectedIconScale * BounceScale, 2); }
    // Pointing at something new is getting to know it, as choosing it is.
    void RunHoverOutTween();
    void RunSelectedTween();
    void RunDeselectedTween();
    // For good, as fingers need it.
    void Enlarge(float extraScale);

protected:
    void OnHover(bool isOver) override { Hovered.Raise(this, isOver); }
    void OnClick() override;

private:
    void Resize(const TweenConfig& config, float scale, int lifts);
    void ShowState() const;
    bool IsNew() const;
    void GetToKnow() const;
    void SetToolTip(std::string name) const;

    const QuorvelEngine::HeroAsset* _heroAsset = nullptr;
    AssetId _assignedSkinAssetId;
    const QuorvelEngine::LoadoutItemAsset* _loadoutItemAsset = nullptr;
    const QuorvelEngine::ClanAsset* _clanAsset = nullptr;
    bool _locked = false, _purchasable = false, _isTaken = false;

    SAVED_RECORD(ChooseHeroIcon)
};

}  // namespace Veskaran::QuorvelVantle
