#pragma once

#include <map>
#include <vector>

#include "client/creatures/CreatureVoice.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

class PlayGameState;
class PrologueAdvisor;
class PrologueMetaAdvisor;
class PrologueStateController;
struct AdvisorLine;
struct PrologueTextDisplayInfo;

// The advisors of a match, and the parts of its interface by their keys. In the prologue it also attaches the
// controller of the act.
class PrologueMenuController : public Common::SceneBehaviourSingleton<PrologueMenuController>,
                               public IPrologueElements,
                               public ISubtitles {
public:
    Vantle::WeakReference<PrologueAdvisor> Advisor, SubtitleAdvisor;
    Vantle::WeakReference<PrologueMetaAdvisor> MetaAdvisor;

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
    Vantle::Hold ShowSubtitle(const std::string& key, const std::string& portrait) override;
    void SetMetaAdvice(const PrologueTextDisplayInfo& metaText, int advicePriority) const;
    bool MetaAdvisorShown() const;

    // False, with a warning, when the key is taken.
    bool RegisterUIPrologueElement(const std::string& key, UIPrologueElement& element) override;
    void DeregisterUIPrologueElement(const std::string& key) override {
        _prologueElementsDictionary.erase(key);
    }
    UIPrologueElement* GetUIPrologueElement(const std::string& key) const override;
    // Where notes may not lie: on cards, talents and tokens, and on whatever else asks for it.
    std::vector<Vantle::Rect> PlacesToKeepClear() const;

    // Also in a match without advisors.
    [[nodiscard]] static Vantle::Hold HideMetaAdvisor();

protected:
    void InitSingletonInstance() override;

private:
    void OnTurnTakerStartTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnTurnTakerEndTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnStartTurnScrollShown() { _underScroll = HideMetaAdvisor(); }
    void OnStartTurnScrollHidden() { _underScroll.Release(); }
    void OnPlayFocus();
    void OnPlayOutFocus();

    std::map<std::string, Vantle::WeakReference<UIPrologueElement>> _prologueElementsDictionary;
    Vantle::WeakReference<PrologueStateController> _stateController;
    Vantle::Hold _underScroll;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PrologueMenuController)
};

}  // namespace Veskaran::QuorvelVantle
