#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class VictorySlot;

// The button that commends a player, and the count of those who have. Two earn a star, three another.
class VictoryMenuCommendationController : public Vantle::SceneBehaviour {
public:
    static constexpr int FirstStarAt = 2, Stars = 2;
    static int StarsFor(int commendations);

    void Initialise(const QuorvelEngine::Player& player, VictorySlot& playerSlot);
    void Show();
    // Only its sounds stop; it fades with the slots.
    void Hide();
    void DisableButton(bool tweenDown);
    void OnCommendSelect();
    void SetButtonHover(bool hover);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnPlayerCommendationReceived(const QuorvelEngine::Player* sender,
                                      const QuorvelEngine::Player* target);
    void ShowHover(bool isHovered);
    void OnCountUpdate();
    void GrantStars();
    void ShowStar(int star);

    Vantle::WeakReference<UILabel> _commendCount;
    Vantle::WeakReference<Vantle::UIButton> _commendButton;
    Vantle::WeakReference<Vantle::UITweener> _arrowAnim;
    Vantle::WeakReference<Vantle::UIWidget> _commendGlowOutline;
    Vantle::WeakReference<Vantle::SceneObject> _threeCommendationSparkles;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _stars;
    Vantle::Prefab _starEffect, _levelEffect;
    FMODAudioEvent _localCommendAudio, _remoteCommendAudio, _commendationLevelAudio;
    FMODAudioEvent _commendationParticleAudio, _commendationParticleLoopAudio, _commendationStingAudio;
    FMODAudioEvent _starLevelAudio, _buttonHoverAudio;

    const QuorvelEngine::Player* _player = nullptr;  // only a member of the room
    Vantle::WeakReference<VictorySlot> _playerSlot;
    Vantle::WeakReference<Vantle::UIPanel> _panel;
    Vantle::WeakReference<FMODAudioSource> _commendationParticleLoopAudioSource, _buttonHoverAudioSource;
    bool _isHovered = false;
    int _currentCount = 0, _starsShown = 0;

    SAVED_RECORD(VictoryMenuCommendationController)
};

}  // namespace Veskaran::QuorvelVantle
