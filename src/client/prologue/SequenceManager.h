#pragma once

#include <string_view>

#include "common/core/SceneBehaviourSingleton.h"
#include "engine/core/TransactionPtr.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CustomSequence;

// Plays the scripted sequences, which are the templates below "Sequences/". It also lets the board come out
// of the dark.
class SequenceManager : public Common::SceneBehaviourSingleton<SequenceManager> {
public:
    Vantle::Prefab SkipPrefab;
    float FadeInSeconds = 0.5f;

    static bool HasSequence(std::string_view sequenceKey);
    // The transaction may be null. It completes once: at the end, or at once if there is no such sequence.
    void PlaySequence(std::string_view sequenceKey,
                      QuorvelEngine::TransactionPtr onCompleteTransaction = nullptr);
    // The sequence stays whole until the end of the frame.
    static void SequenceComplete(CustomSequence& customSequence);

protected:
    void OnStart() override;

    SAVED_RECORD(SequenceManager)
};

}  // namespace Veskaran::QuorvelVantle
