#pragma once

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "engine/core/PreGameConfig.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

// Skin and die, which are chosen at any time beside the steps.
namespace Veskaran::QuorvelVantle {

class FrontendDiceCameraController;

// A name between two arrows. A gamepad works them through the glyphs on them.
class ChooseHeroCycler : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> NameLabel;
    Vantle::WeakReference<Vantle::UIButton> Previous, Next;
    FMODAudioEvent CycleAudio;

    // Whether the arrows are there, given that there is more than one thing to choose.
    void SetActive(bool active);

protected:
    void OnWake() override;
    virtual int Count() const = 0;
    virtual void Cycle(int step) = 0;
    void RefreshArrows() const;

private:
    void OnPreviousPressed() { Press(-1); }
    void OnNextPressed() { Press(1); }
    void Press(int step);

    bool _selectionEnabled = true;

    SAVED_RECORD(ChooseHeroCycler)
};

// The skins of one hero. Those that the player doesn't own can be looked at.
class ChooseHeroSkinController : public ChooseHeroCycler {
public:
    // By the player; owned or not.
    Common::WeakEvent<const QuorvelEngine::CreatureSkinAsset*> SkinChosen;

    Vantle::WeakReference<Vantle::UISprite> SkinIcon;
    Vantle::WeakReference<Vantle::SceneObject> LockIcon;
    // Tooltips over the picture of a skin that the player lacks: of one on sale, and of any other.
    Vantle::WeakReference<Vantle::SceneObject> BuyHint, LockHint;
    float FlipSeconds = 0.1f;  // each way

    // Without a hero the chooser is hidden.
    void ConfigureAvailableSkins(const QuorvelEngine::HeroAsset* hero,
                                 QuorvelEngine::GameDatabaseAssetId savedSkinAssetId);
    // While it is locked the chooser keeps its hero and its skin.
    void SetSelectionLocked(bool locked);
    void ResetAndClear() { ConfigureAvailableSkins(nullptr, {}); }
    bool LockedSkinChosen() const;
    std::string_view WhyLocked() const;  // a key, empty for one that the player has
    void SetOffersPurchase(bool offersPurchase);

private:
    int Count() const override { return int(_availableSkins.size()); }
    void Cycle(int step) override;
    void UpdateIcon(const QuorvelEngine::CreatureSkinAsset* skin, bool flips);
    void ShowPicture() const;
    void ShowItemStoreButton();
    void OnWake() override;
    void OnCloseStore();

    std::vector<const QuorvelEngine::CreatureSkinAsset*> _availableSkins;
    int _selectedSkinIndex = 0;
    const QuorvelEngine::CreatureSkinAsset* _currentSkin = nullptr;
    bool _skinLocked = false;
    bool _offersPurchase = true;
    Vantle::Hold _itemStoreButton;

    SAVED_RECORD(ChooseHeroSkinController)
};

// The player's dice, and before the first of them the choice by chance. It submits each choice itself.
class ChooseHeroDiceController : public ChooseHeroCycler {
public:
    Vantle::WeakReference<Vantle::SceneObject> RandomIcon;
    Vantle::WeakReference<FrontendDiceCameraController> DieView;

    void ConfigureForPlayer(QuorvelEngine::Player& player);
    void ResetAndClear();

private:
    static constexpr int RandomDie = -1;

    void OnWake() override;
    void OnOpenStore();
    void OnInventoryChanged();

    int Count() const override { return int(_availableDice.size()); }
    void Cycle(int step) override;
    void ListDice();
    int IndexOf(QuorvelEngine::GameDatabaseAssetId die, int otherwise) const;
    int StartingIndex() const;
    void ResetSelectedDice();
    void ShowSelectedDie();

    std::vector<QuorvelEngine::ChosenInventoryItem> _availableDice;
    int _selectedDiceIndex = 0;
    QuorvelEngine::Player* _player = nullptr;

    SAVED_RECORD(ChooseHeroDiceController)
};

}  // namespace Veskaran::QuorvelVantle
