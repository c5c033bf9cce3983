#pragma once

#include <map>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
class VOAsset;
}

namespace Veskaran::QuorvelVantle {

ENUM(VOMeteringType, int, TotalPeakLevel, AveragePeakLevel, TotalRMSLevel, AverageRMSLevel)

// Shows what is said while voices are silent. It is found in the scene.
class ISubtitles {
public:
    // Until the hold is released.
    virtual Vantle::Hold ShowSubtitle(const std::string& key, const std::string& portrait) = 0;

protected:
    ~ISubtitles() = default;
};

// Speaks for the creature view beside it, one line at a time, and moves its mouth with the loudness.
class CreatureVoice : public Vantle::SceneBehaviour {
public:
    struct Message {
        // Sent around each line; LineEnd may come twice.
        struct LineStart : Common::IMessage<LineStart, void()> {};
        struct LineEnd : Common::IMessage<LineEnd, void()> {};
    };

    std::string MouthTransformName;
    QuorvelVantle::VOMeteringType VOMeteringType = QuorvelVantle::VOMeteringType::TotalPeakLevel;
    Vantle::Vector3 VOMouthAxis = Vantle::Vector3::Forward;  // the way that the node moves
    float VOMouthScale = 0.1f;                               // offset for each unit of loudness
    float VOMouthMaxOffset = 0.07f;
    float VOMouthSmoothTime = 0.1f;

    // While the creature speaks, a line that doesn't stop the previous one is dropped. The transaction
    // completes when the line has ended or was dropped.
    void Play(const QuorvelEngine::VOAsset* line, bool stopPrevious, QuorvelEngine::Hero* subjectHero,
              float volume, QuorvelEngine::TransactionPtr onCompleteTransaction);
    bool IsSpeaking() const { return _voTimeout > 0; }

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    int ChooseTake(const QuorvelEngine::VOAsset& line);
    void ShowSubtitle(const QuorvelEngine::VOAsset& line, int take, QuorvelEngine::Hero* subjectHero);
    void OnVOAudioSourceEnd();
    float Loudness() const;

    Vantle::WeakReference<FMODAudioSource> _voAudioSource;
    float _voTimeout = 0;
    std::map<const QuorvelEngine::VOAsset*, std::vector<int>> _takesSaid;  // since all had last come
    int _lineCount = 0;  // tells a late end of an earlier line from this one's
    QuorvelEngine::HeldTransaction _voOnCompleteTransaction;
    Vantle::Hold _subtitle;
    Vantle::WeakReference<Vantle::Transform> _mouthTransform;
    Vantle::Vector3 _initialMouthPosition;
    float _mouthOffset = 0, _mouthVelocity = 0;

    SAVED_RECORD(CreatureVoice)
};

}  // namespace Veskaran::QuorvelVantle
