#pragma once

#include <functional>

#include "client/fx/TweenConfig.h"
#include "client/hud/cards/drops/DropContainer.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// How far a caller wants the shelf open. Every page needs the whole sheet, so all lead to one position.
ENUM(HeroShelfOpenDistance, int, Items, Followers, Full)

// The sliding part of the hero shelf. It is closed where its template puts it.
class HeroShelf : public Vantle::SceneBehaviour {
public:
    TweenConfig DismissTweenConfig{.16f, Vantle::EaseType::CubicIn},
        OpenTweenConfig{.24f, Vantle::EaseType::CubicOut};
    float ShelfOpenWidth = 780;

    // Each action runs once: when its slide ends, or when another takes over.
    void Open(HeroShelfOpenDistance, std::function<void()> onComplete) {
        Slide(OpenTweenConfig, _closedX - ShelfOpenWidth, std::move(onComplete));
    }
    void Close(std::function<void()> onComplete) {
        Slide(DismissTweenConfig, _closedX, std::move(onComplete));
    }

protected:
    void OnWake() override { _closedX = Transform().LocalPosition().x; }

private:
    void Slide(const TweenConfig& config, float x, std::function<void()> onComplete);

    float _closedX = 0;
    Vantle::Tween _slide;
    std::function<void()> _onComplete;

    SAVED_RECORD(HeroShelf)
};

// Lies over the closed shelf, and opens it for a card that belongs in a slot.
class HeroShelfDropContainer : public DropContainer {
public:
    void OnDragEnter(UICardController& item) override;

protected:
    void OnWake() override;

private:
    void OnDragCardStart(QuorvelEngine::Card* card);
    void OnDragCardEnd() { SetColliderEnabled(false); }
    void SetColliderEnabled(bool isEnabled);

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
