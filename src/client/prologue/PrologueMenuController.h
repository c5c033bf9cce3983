#pragma once

#include <map>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelEngine {
class ITurnTaker;
}

namespace Veskaran::QuorvelVantle {

class PlayGameState;
class PrologueAdvisor;
class PrologueMetaAdvisor;
class PrologueStateController;
class UIPrologueElement;
struct AdvisorLine;
struct PrologueTextDisplayInfo;

// The advisors of a match, and the parts of its interface by their keys. In the prologue it also attaches the
// controller of the act.
class PrologueMenuController : public Common::SceneBehaviourSingleton<PrologueMenuController> {
public:
    Vantle::WeakReference<PrologueAdvisor> Advisor, SubtitleAdvisor;
    Vantle::WeakReference<PrologueMetaAdvisor> MetaAdvisor;

    // Held by advice that waits for a click, and by a reward that is being shown: nobody speaks meanwhile.
    Vantle::HoldCounter Floor;

    // Null outside the prologue.
    static PrologueStateController* StateController();
    static void AdvanceToNextState();

    // The transactions may be null.
    void ShowAdvisor(const AdvisorLine& line,
                     QuorvelEngine::TransactionPtr advisorTransaction = nullptr) const;
    void ShowSubtitleAdvisor(const AdvisorLine& line,
                             QuorvelEngine::TransactionPtr advisorTransaction = nullptr) const;
    void HideAdvisorManually() const;
    void HideSubtitleAdvisor() const;
    void SetMetaAdvice(const PrologueTextDisplayInfo& metaText, int advicePriority) const;
    bool MetaAdvisorShown() const;

    // False, with a warning, when the key is taken.
    bool RegisterUIPrologueElement(const std::string& key, UIPrologueElement& element);
    void DeregisterUIPrologueElement(const std::string& key) { _prologueElementsDictionary.erase(key); }
    UIPrologueElement* GetUIPrologueElement(const std::string& key) const;
    // Where notes may not lie: on cards, talents and tokens, and on whatever else asks for it.
    std::vector<Vantle::Rect> PlacesToKeepClear() const;
    bool IsKeyUsed(const std::string& key) const { return GetUIPrologueElement(key) != nullptr; }

    // Also in a match without advisors.
    [[nodiscard]] static Vantle::Hold HideMetaAdvisor();

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override { _messageRegister.Clear(); }

private:
    void OnTurnTakerStartTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnTurnTakerEndTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnStartTurnScrollShown() { _underScroll = HideMetaAdvisor(); }
    void OnStartTurnScrollHidden() { _underScroll.Release(); }
    void OnPlayFocus(PlayGameState*);
    void OnPlayOutFocus(PlayGameState*);

    std::map<std::string, Vantle::WeakReference<UIPrologueElement>> _prologueElementsDictionary;
    Vantle::WeakReference<PrologueStateController> _stateController;
    Vantle::Hold _underScroll;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PrologueMenuController)
};

}  // namespace Veskaran::QuorvelVantle
