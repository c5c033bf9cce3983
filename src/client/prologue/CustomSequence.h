#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/core/TransactionPtr.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class SequenceElement;

// The interface below which a sequence is put.
ENUM(SequenceAttachLocation, int, None, OverlayUICamera, MainUICamera)

// A scripted scene over the match. It plays the steps on and below its object in the order of their times,
// keeps the player's input away meanwhile, and destroys itself at the end.
class CustomSequence : public Vantle::SceneBehaviour {
public:
    struct Message {
        struct Start : Common::IMessage<Start, void(CustomSequence* sequence)> {};
        struct Complete : Common::IMessage<Complete, void(CustomSequence* sequence)> {};
    };

    // The opacity of an object until a step fades it.
    struct InitialAlpha {
        Vantle::WeakReference<Vantle::SceneObject> Target;
        float TargetAlpha = 1;

        SAVED_RECORD(InitialAlpha)
    };

    // By time, and at times that are nearly the same by index. A tie makes the first the later one.
    struct SequenceElementComparer {
        static int Compare(const SequenceElement& a, const SequenceElement& b);
    };

    SequenceAttachLocation AttachLocation = SequenceAttachLocation::None;
    bool LetterboxDuringSequence = false;
    bool DebugTurnOffPrologueAutoContinue = false;  // a mark for authors, which the game ignores
    bool BlockSaveOnSequenceComplete = false;
    bool AllowSkip = false;
    Vantle::WeakReference<Vantle::CameraPathAnimator> InitialCameraPath;  // at whose start the camera waits
    std::vector<InitialAlpha> InitialAlphaSequenceElements;
    std::vector<SequenceElement*> SequenceElements;  // in their order, once it is awake
    // Steps that run go on; of the others only those with OverrideSkip still start.
    bool Skipped = false;

    // The bars, in place of the interface.
    static void SetLetterboxShown(bool isShown);

    // Sorts the steps, and makes each one's position its index.
    void UpdateSequenceElementOrder();
    std::string GenerateUniqueElementKey();
    // The step whose time or end it waits for; null while it isn't playing.
    const SequenceElement* CurrentElement() const { return _currentElement; }

    // The caption that is being read gives way to what follows. Returns whether the press was meant for it.
    bool TurnPage();

    // The transaction may be null. A sequence without waits is over when this returns.
    void Play(QuorvelEngine::TransactionPtr onCompleteTransaction);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    Vantle::Routine PlaySteps(QuorvelEngine::TransactionPtr onCompleteTransaction);

    const SequenceElement* _currentElement = nullptr;
    int _sequenceElementGuidGen = 0;
    bool _isPlayed = false;
    double _lastChange = 0;  // when a step last began or ended, in Time::ScaledTime
    float _pageEnd = 0;      // the time to which a turned page leads

    SAVED_RECORD(CustomSequence)
};

}  // namespace Veskaran::QuorvelVantle
