#pragma once

#include "client/fx/TweenConfig.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIBuffSpriteController;

// The icons of all that works on a creature, at first on the local hero. After anything that may have changed
// them it compares its icons with BuffsOf; those that stay keep their order. Subclasses lay them out.
class UIBuffCollectionController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> BuffIconParent;
    Vantle::Prefab IconTemplate{"hud/shelf/BuffIcon"};
    TweenConfig IconMovementTweenConfig{.25f, Vantle::EaseType::CubicOut};

    void SetCreature(const QuorvelEngine::Creature& creature);
    void ClearAllBuffs();

protected:
    virtual Vantle::Vector3 GetPositionForIndex(int index) const = 0;
    virtual void BuffCollectionAmountChanged(int /*newCount*/) {}

    void OnWake() override;
    void OnLateUpdate() override;

private:
    void OnChange() { _isStale = true; }
    void Refresh();
    void CloseGaps();

    const QuorvelEngine::Creature* _creature = nullptr;
    bool _isStale = true;
    std::vector<Vantle::WeakReference<UIBuffSpriteController>> _icons;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIBuffCollectionController)
};

// A row that stays centred, and closes up when it would pass its width.
class UIBuffBarController : public UIBuffCollectionController {
public:
    float ItemWidth = 30, MaxWidth = 1000;
    // Buffs that the row has no room for go on in rows above it, leftwards from that place.
    int RowLength = 1000, UpperRowLength = 1;
    Vantle::Vector2 UpperRowStart;
    // The plate below those rows, and its size for a single icon.
    Vantle::WeakReference<Vantle::UIWidget> UpperPlate;
    Vantle::Vector2 UpperPlateSize;

protected:
    Vantle::Vector3 GetPositionForIndex(int index) const override;
    void BuffCollectionAmountChanged(int newCount) override;

private:
    void FitUpperPlate(int iconsAbove) const;

    SAVED_RECORD(UIBuffBarController)
};

// A column, downwards.
class UIBuffShelfController : public UIBuffCollectionController {
public:
    float ItemHeight = 30;

protected:
    Vantle::Vector3 GetPositionForIndex(int index) const override {
        return {0, -float(index) * ItemHeight, 0};
    }

    SAVED_RECORD(UIBuffShelfController)
};

}  // namespace Veskaran::QuorvelVantle
