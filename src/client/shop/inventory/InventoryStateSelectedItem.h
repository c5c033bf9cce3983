#pragma once

#include "client/shop/inventory/InventoryStateScreen.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemModel;
class UILabelButton;
class UILabelButtonMenu;

// One item at full size, to be spun by hand, with what can be done with it.
class InventoryStateSelectedItem : public InventoryStateScreen {
public:
    // What can be done with the item, in one of the layouts.
    struct SelectedItemActionMenu {
        Vantle::WeakReference<UILabelButtonMenu> ButtonMenu;
        Vantle::WeakReference<UILabelButton> OpenButton, TransmogrifyButton, EquipButton, SellButton,
            NovellaButton;

        SAVED_RECORD(SelectedItemActionMenu)
    };

    void Initialise(InventoryState& state) override;
    void StateEnter() override;
    void StateExit() override;
    void UpdateState() override;
    void SetInputEnabled(bool enabled) override;
    void OnBack() override;
    void OnInputControlSchemesChanged() override { OnDragEnd(); }

private:
    const QuorvelEngine::InventoryDisplayTypeAsset& DisplayType() const;
    void CreateInGameAsset();
    void SetupActionMenu();
    void ShowEquipped(float fadeSeconds);

    void OnActionChosen(UILabelButton* button);
    void OnOpenSelect() const;
    void OnTransmogrifySelect() const;
    void OnEquipSelect();
    void OnSellSelect() const;
    void OnOpenNovellaSelect() { StartRoutine(GoToNovellaReader()); }
    Vantle::Routine GoToNovellaReader();

    void OnPress(Vantle::SceneObject*, bool pressed);
    void OnClick();
    void OnDragStart();
    void OnDrag(Vantle::SceneObject*, Vantle::Vector2 pixels);
    void OnDragEnd();
    Vantle::Routine ReleasedDragCoroutine();
    void PlayAnimation(std::string_view trigger) const;
    void PlayDieAudio() const;
    void PlayHeroClanAudio();

    SelectedItemActionMenu _actionMenu, _actionMenuMobile;  // the first is the one in use
    Vantle::WeakReference<Vantle::SceneObject> _dragArea, _medal, _trinketNote;
    Vantle::WeakReference<Vantle::UISprite> _itemIcon;
    Vantle::WeakReference<Vantle::UIWidget> _inGameLabel;
    float _controllerRotateMultiplier = 480;  // as pixels of a drag for each second
    float _delayBeforeAutoRotate = 2;
    FMODAudioEvent _diceHitAudio, _equipAudio;

    VantleCommon::InventoryItemPtr _item;
    Vantle::WeakReference<InventoryItemModel> _inGameAsset;
    Vantle::WeakReference<FMODAudioSource> _clanAudioSource;
    bool _isDragging = false;
    Vantle::Vector2 _dragged, _dragSpeed;  // degrees since the last frame, and for each second
    Vantle::RoutineHandle _dragReleasedCoroutine;

    SAVED_RECORD(InventoryStateSelectedItem)
};

}  // namespace Veskaran::QuorvelVantle
