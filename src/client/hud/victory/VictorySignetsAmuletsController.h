#pragma once

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/hud/victory/UnlockChoice.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UILabel;

// An amulet or a signet ring that fills with colour as far as it has been earned. When it is full, its lock
// opens.
class VictorySignetsAmuletsController : public Vantle::SceneBehaviour {
public:
    void ConfigurePanelWithLoadoutItem(const UnlockProgress& progress, const QuorvelEngine::ClanAsset& clan,
                                       bool amulet);
    void Show();
    void Hide();

protected:
    void OnWake() override;

private:
    void ConfigureLock();
    void MakeRoomForOthers() const;
    void ShowOthers() const;
    float ShareOf(int amount) const;
    void ShowAmount(int amount) const;
    void FillIcon(float amount) const;
    void StopProgressAudio() const;
    Vantle::Routine ShowSequence();
    Vantle::Routine Fill();
    Vantle::Routine Unlock();

    Vantle::WeakReference<Vantle::UIWidget> _labelsContainer;
    Vantle::WeakReference<Vantle::SceneObject> _rays, _lockedIcon;
    Vantle::WeakReference<Vantle::Transform> _itemPlace, _wordsPlace, _others;
    Vantle::WeakReference<Vantle::Animator> _lockAnim;
    Vantle::WeakReference<Vantle::UISprite> _itemIcon, _itemIconProgress, _unlockBarStatic, _unlockBarEffect;
    Vantle::WeakReference<UILabel> _itemName, _itemType, _progressLabel, _unlockProgressInstructionLabel;
    Vantle::WeakReference<Vantle::UIPanel> _unlockBarMaskingPanel;
    Vantle::Prefab _unlockedEffect, _lockEffect, _otherTemplate;
    FMODAudioEvent _progressBarAudio, _ringUnlockedAudio, _amuletUnlockedAudio;
    float _iconFillTime = 1.5f, _lockAnimationTime = 1.2f;

    UnlockProgress _progress;
    bool _amulet = false, _isEarned = false;
    Vantle::Vector3 _lockSpritePosition, _lockSpriteScale;
    Vantle::WeakReference<ParticleSystemController> _unlockedParticle;
    Vantle::WeakReference<FMODAudioSource> _progressAudioSource;
    Vantle::RoutineHandle _showSequence;

    SAVED_RECORD(VictorySignetsAmuletsController)
};

}  // namespace Veskaran::QuorvelVantle
