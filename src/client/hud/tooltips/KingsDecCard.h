#pragma once

#include <functional>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UILabel;

// A declaration of the King as a card ("hud/tooltips/KingsDecCard"): it appears face down, floats, is turned
// over, and is sealed or burnt. It is inactive until Appear, ShowCard or ShowFaceUp.
class KingsDecCard : public Vantle::UIPointerBehaviour {
public:
    using Callback = std::function<void()>;

    Vantle::WeakReference<UILabel> Title, Description;
    Vantle::WeakReference<Vantle::UISprite> Picture;
    Vantle::WeakReference<Vantle::SceneObject> Seal;
    Vantle::WeakReference<Vantle::SceneObject> Glow;  // around the one that would be chosen
    Vantle::WeakReference<Vantle::Transform> Leaf;    // turns over; its parent grows under the pointer
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> FrontElements;
    Vantle::WeakReference<Vantle::UIPanel> CardPanel;
    Vantle::WeakReference<ParticleSystemController> HoverParticleSystemController, CardDroppedParticle;
    FMODAudioEvent BurnCardAudio, SelectCardAudio, FlipAudio, CardDropAudio;

    TweenConfig AppearConfig{.3f, Vantle::EaseType::BackOut}, FlipConfig{.4f, Vantle::EaseType::SineInOut},
        HoverConfig{.2f, Vantle::EaseType::QuadInOut}, MoveConfig{.45f, Vantle::EaseType::CubicInOut};
    float HoverScale = 1.05f, SelectScale = 1.2f, SelectScalePhone = 1.1f, ZoomScale = 1.6f;
    float SelectMoveDelay = .6f, CardScaleUpTime = .3f, DropDelayTime = 1, EndDropDelayTime = .3f,
          CardDropTime = .3f;

    Callback onHoverStarted;
    std::function<void(KingsDecCard&)> AfterUnhover;

    // Title, text and picture.
    void SetDeclaration(const QuorvelEngine::KingsDeclarationInfo& declaration);
    // Local positions.
    void SetStartingPosition(const Vantle::Vector3& position) { _startingPos = position; }
    void SetChosenPosition(const Vantle::Vector3& position) { _chosenPos = position; }
    void UpdatePanelDepth(int newDepth);

    void Appear();
    void AbortAndDisappear();
    void ShowCard(bool front, bool allowInput);
    // At once and without a sound, where it stands.
    void ShowFaceUp(bool allowInput = false);
    bool ShowTweenComplete() const { return !_flip.IsRunning(); }
    // Holds the transaction until the sealed card has reached its chosen position.
    void SelectCard(QuorvelEngine::TransactionPtr onCompleteTransaction);
    // The card destroys itself afterwards.
    void BurnCard();
    void SetInputEnabled(bool isEnabled);

    void MoveToCentre(Callback onComplete = nullptr);
    void ZoomIn(Callback onComplete = nullptr);
    void ZoomOut(Callback onComplete = nullptr);
    void ResetZoom();

    void OnHover(bool isOver) override { _isHovered = isOver; }
    void OnSelect(bool isSelected) override;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    // From 0, face down, to 1.
    void SetTurn(float turn);
    void Reset();
    void StopMoving();
    void ClearSelection();
    float ChosenScale() const;

    bool _isHovered = false, _wasHovered = false;
    bool _frontShown = false;
    Vantle::Vector3 _startingPos, _chosenPos;
    Vantle::Tween _flip, _hover, _sequence;
    QuorvelEngine::HeldTransaction _selection;

    SAVED_RECORD(KingsDecCard)
};

}  // namespace Veskaran::QuorvelVantle
