#pragma once

#include <string>

#include "client/hud/notices/widgets/HudWidgets.h"
#include "common/messaging/MessageRegister.h"
#include "data/content/Prefab.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Tells at the start of the own turn that time ran out in the last one, that it is the match's last one, what
// the hero's first step would run into, once why no cards were drawn, and a newcomer how they are played.
class TurnWarning : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Note;  // with a UIShowHideTween and a label

    // Poison, a Spirit Stone too many, or a guard on the quest; empty when the way is clear.
    static std::string Text();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnStartTurn(QuorvelEngine::Player* player);
    void OnTimeUp(const QuorvelEngine::Player* player);
    void Tell(const PassingHint::Words& words) const;

    bool _isDue = false;
    bool _hasTimeRunOut = false;
    bool _isHandFull = false, _hasToldOfHand = false;  // before cards are drawn
    int _timesToldOfCards = 0;                         // how they are played
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(TurnWarning)
};

}  // namespace Veskaran::QuorvelVantle
