#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/shop/store/StoreFacts.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class StoreItemPreview;

// One cell of the store's grid: an entry's picture or model, its price, its badges and its countdown.
class StoreGridItem : public Vantle::UIPointerBehaviour {
public:
    void Populate(StoreItemPtr storeItem);
    const StoreItemPtr& Item() const { return _item; }
    void Show();
    void Hide();
    void Select();
    void Deselect();

protected:
    void OnUpdate() override { UpdatePurchased(); }
    void OnHover(bool isOver) override { isOver ? OnHoverOver() : OnHoverOut(); }
    void OnClick() override {
        if (Vantle::UIEvents::IsPrimary()) OnItemSelect();
    }

private:
    void ShowBadge() const;
    void ShowPrice() const;
    void ShowPicture();
    void UpdatePurchased() const;
    void OnItemSelect() const;
    void OnHoverOver() const;
    void OnHoverOut() const { ScaleFrame(_selected); }
    void ScaleFrame(bool isRaised) const;
    Vantle::Routine RefreshDiscountTimer();

    Vantle::Prefab _itemPreviewPrefab, _bundleParticle5, _bundleParticle20;
    float _bundleParticleScale = 1, _scaleOnHover = 1;
    Vantle::WeakReference<Vantle::UISprite> _icon, _background, _glow;
    // Each but the title stands on a plate, its parent, which is hidden with it.
    Vantle::WeakReference<Vantle::UIText> _title, _price, _discount, _count, _discountTimerLabel;
    Vantle::WeakReference<Vantle::SceneObject> _purchased, _selectedIndicator, _lockIndicator;
    FMODAudioEvent _selectAudio, _hoverAudio;

    StoreItemPtr _item;
    Vantle::WeakReference<StoreItemPreview> _itemPreview;
    Vantle::RoutineHandle _countdown;
    bool _showing = false, _selected = false;

    SAVED_RECORD(StoreGridItem)
};

// A decoration that an entry may lay over its cell. Either label may be missing.
class StoreGridItemOverlay : public Vantle::SceneBehaviour {
public:
    void Populate(const StoreItem& storeItem) const;

private:
    Vantle::WeakReference<Vantle::UIText> _price, _bundleQuantity;

    SAVED_RECORD(StoreGridItemOverlay)
};

}  // namespace Veskaran::QuorvelVantle
