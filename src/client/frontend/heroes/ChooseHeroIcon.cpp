#include "client/frontend/heroes/ChooseHeroIcon.h"

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/NewLoadoutItems.h"
#include "assets/PlayerProfile.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/session/MetaGame.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(ChooseHeroIcon, Sprite, LockedSprite, CartSprite, NewSprite, SelectedEffect,
              SelectionTweenConfig, DeselectionTweenConfig, BounceInConfig, BounceOutConfig,
              SelectedIconScale, DeselectedIconScale, BounceScale, LockedTintColor, UnlockedTintColor)

void ChooseHeroIcon::ConfigureForRandomChoice(std::string_view spriteName) {
    Sprite->SetSprite(spriteName);
    ShowState();
}

void ChooseHeroIcon::ConfigureForHero(const HeroAsset& heroAsset, AssetId skinAssetId) {
    const auto* skin = GameDatabase::Lookup<CreatureSkinAsset>(skinAssetId);
    if (!skin) skin = GameDatabase::Lookup<CreatureSkinAsset>(heroAsset.GetDefaultSkinAssetId());
    const bool changesPicture = _heroAsset && _assignedSkinAssetId != skinAssetId;
    _heroAsset = &heroAsset;
    _assignedSkinAssetId = skinAssetId;
    _locked = !MetaGame::Instance()->IsAvailable(&heroAsset) && !heroAsset.IsAvailableToLocalPlayer();
    _purchasable = _locked && FrontendStore::Get().StoreAvailableAndHasItems();
    if (skin) Sprite->SetSprite(skin->Data.PortraitSpriteName);
    ShowState();
    SetToolTip(heroAsset.NameStringTableId());

    if (!changesPicture) return;
    Tween::StopAll(Sprite->Transform());
    Sprite->Transform().SetLocalScale(Vector3::One * 0.8f);
    Tween::To(Sprite->Transform(), 0.3f).Scale(1).Ease(EaseType::BackOut);
}

void ChooseHeroIcon::ConfigureForLoadoutAsset(const Player& player, const LoadoutItemAsset& asset,
                                              AssetId clanAssetId) {
    const bool isEarned = Common::Platform::IsMobilePlatform() || asset.HasMetUnlockConditions(clanAssetId) ||
                          PlayerProfile::Current().HasClaimed(asset.InventoryItemAssetId);
    // Chance may give somebody what he hasn't earned.
    const PreGameConfig& choices = player.PreGameConfig();
    const bool isGiven =
        asset.AssetId() == choices.ChosenSignetId() || asset.AssetId() == choices.ChosenAmuletId();
    _locked = !player.IsAIPlayer() && !isGiven && !(isEarned && MetaGame::Instance()->IsAvailable(&asset));
    _loadoutItemAsset = &asset;
    _clanAsset = GameDatabase::Lookup<ClanAsset>(clanAssetId);
    Sprite->SetSprite(asset.Sprite);
    SceneObject().SetName(asset.AssetName());
    ShowState();
    SetToolTip(asset.NameStringTableId());
}

void ChooseHeroIcon::SetToolTip(std::string name) const {
    auto* toolTip = SceneObject().Component<ToolTipHoverController>();
    if (!toolTip) return;
    std::string text = DescriptionText();
    // An item that is still to be earned also says what it does.
    if (_loadoutItemAsset && _locked)
        text = StringTable::Text(_loadoutItemAsset->Description) + "\n\n" +
               StringTable::Text("UI_HERO_SELECT_LOCKED", text);
    toolTip->UpdateToolTip(std::move(name), std::move(text));
}

void ChooseHeroIcon::ConfigureOwningPlayer(const Player* player) {
    _isTaken = player != nullptr;
    ShowState();
    if (_heroAsset) SetToolTip(_heroAsset->NameStringTableId());
}

void ChooseHeroIcon::ShowState() const {
    Sprite->SetTint(CanBeSelected() ? UnlockedTintColor : LockedTintColor);
    Sprite->SetGreyscale(_isTaken);
    if (LockedSprite) LockedSprite->SetActive(_locked);
    if (CartSprite) CartSprite->SetActive(_purchasable);
    if (NewSprite) NewSprite->SetActive(!_locked && IsNew());
}

bool ChooseHeroIcon::IsNew() const {
    if (_loadoutItemAsset) return NewLoadoutItems::Has(*_loadoutItemAsset);
    return _heroAsset &&
           PlayerProfile::Current().GetUserStat(_heroAsset->GamesCompletedWithHeroUserStat()) == 0;
}

void ChooseHeroIcon::GetToKnow() const {
    if (!_loadoutItemAsset || _locked) return;
    NewLoadoutItems::Set(*_loadoutItemAsset, false);
    ShowState();
}

GameDatabaseAssetId ChooseHeroIcon::AssignedAssetId() const {
    if (_heroAsset) return _heroAsset->AssetId();
    return _loadoutItemAsset ? _loadoutItemAsset->AssetId() : AssetId::Invalid;
}

std::string ChooseHeroIcon::DescriptionText() const {
    if (_loadoutItemAsset)
        return _locked && _clanAsset ? _loadoutItemAsset->GetUnlockInstructionText(*_clanAsset)
                                     : _loadoutItemAsset->Description;
    if (!_heroAsset || _locked) return "";
    if (_isTaken) return "UI_HERO_SELECT_TAKEN";
    const auto own = StringTable::Instance()->TryGetText(_heroAsset->HeroSelectToolTip);
    return own && !own->empty() ? _heroAsset->HeroSelectToolTip : _heroAsset->ToolTipBodyText;
}

void ChooseHeroIcon::RunHoverOutTween() {
    Resize(BounceOutConfig, DeselectedIconScale, 0);
    GetToKnow();
}

void ChooseHeroIcon::RunSelectedTween() {
    GetToKnow();
    Resize(SelectionTweenConfig, SelectedIconScale, 1);
    if (SelectedEffect) SelectedEffect->SetActive(true);
}

void ChooseHeroIcon::RunDeselectedTween() {
    Resize(DeselectionTweenConfig, DeselectedIconScale, 0);
    if (SelectedEffect) SelectedEffect->SetActive(false);
}

void ChooseHeroIcon::Enlarge(float extraScale) {
    SelectedIconScale += extraScale;
    DeselectedIconScale += extraScale;
    Transform().SetLocalScale(Vector3::One * DeselectedIconScale);
}

// The selected icon lies above its neighbours, and the one under the pointer above that.
void ChooseHeroIcon::Resize(const TweenConfig& config, float scale, int lifts) {
    if (auto* frame = SceneObject().Component<UIWidget>())
        frame->SetDepth(lifts * DEPTH_ADJUSTMENT_ON_SELECT);
    Tween::StopAll(Transform());
    config.Play(Transform()).Scale(scale);
}

void ChooseHeroIcon::OnClick() {
    if (UIEvents::IsPrimary()) Clicked.Raise(this);
}

}  // namespace Veskaran::QuorvelVantle
