#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/shop/unlocks/Earnable.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class ToolTipHoverController;
class UILabel;

// Pages through what can still be earned of one kind, and claims what has been.
class UnlockablePanel : public Vantle::SceneBehaviour {
public:
    static constexpr float ResultSeconds = 1.6f;

    void Setup(std::vector<Earnable> earnables, std::string_view assetTypeString);
    void Next() { Turn(1); }
    void Prev() { Turn(-1); }
    // Claiming and turning the pages end the showing of the last claim's outcome.
    void Claim();
    bool CanClaim() const;
    // Whether the gamepad is at this panel.
    void ShowFocus(bool hasFocus) const { _focusMarker->SetActive(hasFocus); }
    // From the request until its outcome has been shown.
    bool IsClaiming() const { return _phase != Phase::Offer; }
    // Null when nothing is left. Once a claim has succeeded, the next one.
    const Earnable* Current() const;

protected:
    void OnWake() override;

private:
    enum class Phase { Offer, Request, Outcome };  // of a claim

    void Turn(int pages);
    void OnPageSlid(float value);
    void Show();
    void SetFillAmount(Earnable::Progress progress) const;
    void SetScrollButtonsEnabled(bool enabled) const;
    void SetClaimable(bool isClaimable) const;
    // The amount of the currency in the shown entry's reward.
    int RewardAmount(const char* currencyCode) const;
    // Shows what belongs to the phase.
    void Enter(Phase phase);
    // Ends the claim, if there is one, and shows the current entry.
    void Offer();
    // Whether the panel still waits for this item. It no longer does once the screen was left meanwhile.
    bool Awaits(const QuorvelEngine::InventoryAsset& claimed) const;
    void OnClaim(const QuorvelEngine::InventoryAsset& claimed);
    void ShowResult(std::string_view message);

    Vantle::WeakReference<UILabel> _title, _allDoneLabel, _name, _progress, _unlockConditions, _pageLabel;
    Vantle::WeakReference<Vantle::SceneObject> _itemDetails, _navButtonContainer, _loadingAnimation,
        _claimLock, _focusMarker;
    Vantle::WeakReference<Vantle::UIButton> _prevButton, _nextButton, _claimButton;
    Vantle::WeakReference<Vantle::UISlider> _pageSlider;
    // The picture is grey until it is earned; its colours rise with the progress, up to the bar.
    Vantle::WeakReference<Vantle::Transform> _iconPanel;
    Vantle::WeakReference<Vantle::UISprite> _iconBackground, _iconForeground, _barSprite;
    Vantle::WeakReference<ToolTipHoverController> _iconToolTip;  // what a ring or an amulet does
    Vantle::WeakReference<Vantle::UIPanel> _barMaskingPanel;
    Vantle::WeakReference<ParticleSystemController> _unlockedParticles;
    Vantle::WeakReference<UILabel> _loadSuccessLabel;
    Vantle::WeakReference<UILabel> _shardsLabel, _royalsLabel;  // each is shown and hidden with its parent
    FMODAudioEvent _claimAudio;

    std::vector<Earnable> _allEarnables;
    int _currentEarnableIndex = 0;
    Phase _phase = Phase::Offer;

    SAVED_RECORD(UnlockablePanel)
};

}  // namespace Veskaran::QuorvelVantle
