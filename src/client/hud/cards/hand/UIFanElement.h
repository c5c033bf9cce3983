#pragma once

#include "client/fx/PoseTransform.h"
#include "client/fx/TweenConfig.h"
#include "engine/cards/CardDisplayState.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIFanLayout;

// A card's place in a fan, and the one tween that moves it.
class UIFanElement : public Vantle::SceneBehaviour {
public:
    // Index and layout are kept while the card is out of the fan, so that it returns to its place.
    int FanIndex = 0;
    UIFanLayout* Layout() const;
    // Until the card has been read, it stays beside the decks, though they may have gone.
    bool IsFromDeck = false;
    // The fan leaves its depth alone.
    bool PanelDepthOverridden = false;

    QuorvelEngine::CardDisplayState State() const { return _state; }
    void SetState(QuorvelEngine::CardDisplayState state);

    bool IsInFan() const;
    void AddToFan(bool insertAtCurrentHeight);
    void RemoveFromFan();
    void BringToFront();
    // Takes the place in the fan that it is being held at.
    void UpdateDrag();

    void TweenToPoseLocal(const PoseTransform& pose, const TweenConfig& config);
    void TweenToPose(const PoseTransform& pose, const TweenConfig& config);
    // The pose's position counts from where the card is now.
    void TweenToPoseRelative(PoseTransform pose, const TweenConfig& config);
    void CancelTween() { _tween.Stop(); }
    // How much of the card its neighbour leaves free, in the card's units; none for all of it.
    void SetUncoveredWidth(std::optional<float> width);
    // A final depth.
    void UpdatePanelDepth(int newDepth);

protected:
    void OnDestroy() override { RemoveFromFan(); }

private:
    friend class UIFanLayout;

    Vantle::WeakReference<UIFanLayout> _layout;
    QuorvelEngine::CardDisplayState _state = QuorvelEngine::CardDisplayState::None;
    Vantle::Tween _tween;
};

}  // namespace Veskaran::QuorvelVantle
