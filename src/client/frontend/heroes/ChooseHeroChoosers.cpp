#include "client/frontend/heroes/ChooseHeroChoosers.h"

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/PlayerProfile.h"
#include "assets/economy/InventoryAssets.h"
#include "client/frontend/FrontendDiceCameraController.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/heroes/PurchaseOffer.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/economy/HubEconomy.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "net/session/PlayerSelection.h"
#include "services/inventory/Inventory.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(ChooseHeroCycler, NameLabel, Previous, Next, CycleAudio)
SAVED_MEMBERS_OF(ChooseHeroSkinController, ChooseHeroCycler, SkinIcon, LockIcon, BuyHint, LockHint,
                 FlipSeconds)
SAVED_MEMBERS_OF(ChooseHeroDiceController, ChooseHeroCycler, RandomIcon, DieView)

void ChooseHeroCycler::OnWake() {
    Previous->Clicked.Add(this, &ChooseHeroCycler::OnPreviousPressed);
    Next->Clicked.Add(this, &ChooseHeroCycler::OnNextPressed);
}

void ChooseHeroCycler::SetActive(bool active) {
    _selectionEnabled = active;
    RefreshArrows();
}

void ChooseHeroCycler::RefreshArrows() const {
    for (UIButton* arrow : {Previous, Next}) arrow->SceneObject().SetActive(_selectionEnabled && Count() > 1);
}

void ChooseHeroCycler::Press(int step) {
    if (!_selectionEnabled || Count() < 2) return;
    CycleAudio.PlayOneShot();
    Cycle(step);
}

// Skins.

void ChooseHeroSkinController::OnWake() {
    ChooseHeroCycler::OnWake();
    FrontendStore::Events::CloseStore.Add(this, &ChooseHeroSkinController::OnCloseStore);
}

void ChooseHeroSkinController::ConfigureAvailableSkins(const HeroAsset* hero,
                                                       GameDatabaseAssetId savedSkinAssetId) {
    if (_skinLocked) return;
    _availableSkins.clear();
    if (hero) _availableSkins = hero->Skins();
    std::erase_if(_availableSkins,
                  [](const CreatureSkinAsset* skin) { return !MetaGame::Instance()->IsVisible(skin); });
    const auto indexOf = [this](auto fits) {
        return int(std::ranges::find_if(_availableSkins, fits) - _availableSkins.begin());
    };
    _selectedSkinIndex = indexOf([&](const CreatureSkinAsset* skin) {
        return skin->AssetId() == savedSkinAssetId && skin->IsAvailableToLocalPlayer();
    });
    if (_selectedSkinIndex == Count())
        _selectedSkinIndex = indexOf([](const CreatureSkinAsset* skin) { return skin->IsBaseSkin; });

    const CreatureSkinAsset* skin =
        _selectedSkinIndex < Count() ? _availableSkins[size_t(_selectedSkinIndex)] : nullptr;
    SceneObject().SetActive(skin && Count() > 1);
    UpdateIcon(skin, false);
    RefreshArrows();
}

void ChooseHeroSkinController::SetSelectionLocked(bool locked) {
    _skinLocked = locked;
    SetActive(!locked);
}

bool ChooseHeroSkinController::LockedSkinChosen() const {
    return _currentSkin && !_currentSkin->IsAvailableToLocalPlayer();
}

std::string_view ChooseHeroSkinController::WhyLocked() const {
    if (!LockedSkinChosen()) return "";
    return _itemStoreButton ? "UI_HERO_SELECT_SKIN_ON_SALE" : "UI_HERO_SELECT_SKIN_LOCKED";
}

void ChooseHeroSkinController::SetOffersPurchase(bool offersPurchase) {
    _offersPurchase = offersPurchase;
    ShowItemStoreButton();
}

void ChooseHeroSkinController::Cycle(int step) {
    _selectedSkinIndex = (_selectedSkinIndex + step + Count()) % Count();
    UpdateIcon(_availableSkins[size_t(_selectedSkinIndex)], true);
    SkinChosen.Raise(_currentSkin);
}

void ChooseHeroSkinController::UpdateIcon(const CreatureSkinAsset* skin, bool flips) {
    _currentSkin = skin;
    ShowItemStoreButton();
    Tween::StopAll(this);
    SkinIcon->Transform().SetLocalScale(Vector3::One);
    if (!skin) return;
    NameLabel->SetText(skin->NameStringTableId());
    if (!flips) return ShowPicture();
    Tween::Sequence(this)
        .Append(Tween::To(SkinIcon->Transform(), FlipSeconds).Scale({0.01f, 1, 1}))
        .AppendCall([this] { ShowPicture(); })
        .Append(Tween::To(SkinIcon->Transform(), FlipSeconds).Scale(1));
}

void ChooseHeroSkinController::ShowPicture() const {
    SkinIcon->SetSprite(_currentSkin->Data.ChatPortraitSpriteName);
    SkinIcon->SetGreyscale(LockedSkinChosen());
    LockIcon->SetActive(LockedSkinChosen());
}

// The skin that is shown may have been bought.
void ChooseHeroSkinController::OnCloseStore() {
    if (!_itemStoreButton || LockedSkinChosen()) return;
    UpdateIcon(_currentSkin, true);
    SkinChosen.Raise(_currentSkin);
}

void ChooseHeroSkinController::ShowItemStoreButton() {
    _itemStoreButton.Release();
    if (_offersPurchase && LockedSkinChosen() && !BaseGame::Instance()->IsMultiplayer())
        _itemStoreButton = OfferPurchase(
            *_currentSkin, Common::Platform::IsMobilePlatform() ? "UI_INVENTORY_ITEM_STORE" : "UI_PURCHASE");
    const bool hasPointer = !Common::Platform::IsMobilePlatform();
    BuyHint->SetActive(hasPointer && _itemStoreButton);
    LockHint->SetActive(hasPointer && LockedSkinChosen() && !_itemStoreButton);
    // A gamepad can't point at the hint, and after the last step no tray tells the reason.
    auto& reason = *LockHint->Component<ToolTipHoverController>();
    const bool isLeftToGamepad =
        !_offersPurchase && VantleCommon::InputController::Instance()->IsController();
    isLeftToGamepad && LockHint->ActiveSelf() ? reason.Show() : reason.Hide();
}

// Dice.

void ChooseHeroDiceController::OnWake() {
    ChooseHeroCycler::OnWake();
    FrontendStore::Events::OpenStore.Add(this, &ChooseHeroDiceController::OnOpenStore);
    FrontendStore::Events::CloseStore.Add(this, &ChooseHeroDiceController::ShowSelectedDie);
    VantleCommon::Inventory::Events::InventoryChanged.Add(this,
                                                          &ChooseHeroDiceController::OnInventoryChanged);
}

void ChooseHeroDiceController::OnOpenStore() { DieView->ClearHeroSelectDie(); }

void ChooseHeroDiceController::ConfigureForPlayer(Player& player) {
    _player = &player;
    ListDice();
    _selectedDiceIndex = StartingIndex();
    SceneObject().SetActive(true);
    ResetSelectedDice();
}

void ChooseHeroDiceController::ListDice() {
    _availableDice = MetaGame::Instance()->Rewards().GetDieSkinItemsAvailableToLocalPlayer();
    if (_availableDice.empty()) _availableDice.push_back(PlayerSelection::ClassicDie());
    RefreshArrows();
}

// Other dice may have been bought. The choice stays.
void ChooseHeroDiceController::OnInventoryChanged() {
    if (!_player) return;
    const bool isRandom = _selectedDiceIndex == RandomDie;
    const GameDatabaseAssetId chosen(_availableDice[size_t(isRandom ? 0 : _selectedDiceIndex)].AssetId);
    ListDice();
    if (!isRandom) _selectedDiceIndex = IndexOf(chosen, 0);
}

void ChooseHeroDiceController::ResetAndClear() {
    _player = nullptr;
    DieView->ClearHeroSelectDie();
    SceneObject().SetActive(false);
}

int ChooseHeroDiceController::IndexOf(GameDatabaseAssetId die, int otherwise) const {
    for (int index = Count() - 1; index >= 0; --index)
        if (GameDatabaseAssetId(_availableDice[size_t(index)].AssetId) == die) return index;
    return otherwise;
}

int ChooseHeroDiceController::StartingIndex() const {
    if (Count() == 1) return 0;  // that leaves nothing to chance
    if (_player->IsLocalHumanPlayer()) {
        const GameDatabaseAssetId preferred = PlayerSaveData::Instance()->GetPreferredDiceId();
        return preferred == GameDatabaseAssetId::Invalid ? RandomDie : IndexOf(preferred, 0);
    }
    const int classic = IndexOf(GameDatabaseAssetId(PlayerSelection::ClassicDie().AssetId), RandomDie);
    const auto& chosen = _player->PreGameConfig().ChosenDie();
    return chosen ? IndexOf(GameDatabaseAssetId(chosen->AssetId), classic) : classic;
}

void ChooseHeroDiceController::Cycle(int step) {
    _selectedDiceIndex += step;
    if (_selectedDiceIndex < RandomDie) _selectedDiceIndex = Count() - 1;
    if (_selectedDiceIndex >= Count()) _selectedDiceIndex = RandomDie;
    ResetSelectedDice();
}

void ChooseHeroDiceController::ResetSelectedDice() {
    const bool isRandom = _selectedDiceIndex == RandomDie;
    const ChosenInventoryItem item =
        _availableDice[size_t(isRandom ? ::Random::Range(0, Count()) : _selectedDiceIndex)];
    const GameDatabaseAssetId itemId(item.AssetId);
    ShowSelectedDie();
    // The other players would never hear of a choice that is made now.
    if (MetaGame::Instance()->PlayerSelection().IsPlayerSelectionLocked) return;

    if (_player->IsLocalHumanPlayer() && Count() > 1)
        PlayerProfile::Current().SetAssetId(std::string(PlayerSaveData::DicePreferredKey),
                                            isRandom ? GameDatabaseAssetId::Invalid : itemId);
    _player->PreGameConfig().SetChosenDie(item);
    MetaGame::Instance()->PlayerSelection().SendPreGameConfig(*_player, PlayerSelection::NoStep);
}

void ChooseHeroDiceController::ShowSelectedDie() {
    if (!_player) return;
    const bool isRandom = _selectedDiceIndex == RandomDie;
    const auto* item = isRandom ? nullptr
                                : GameDatabase::Lookup<InventoryAsset>(GameDatabaseAssetId(
                                      _availableDice[size_t(_selectedDiceIndex)].AssetId));
    const auto* die = item ? GameDatabase::Lookup<DieAsset>(item->InGameAsset) : nullptr;
    NameLabel->SetText(die ? die->NameStringTableId() : "UI_RANDOM");
    RandomIcon->SetActive(!die);
    die ? DieView->SetHeroSelectDie(*die) : DieView->ClearHeroSelectDie();
}

}  // namespace Veskaran::QuorvelVantle
