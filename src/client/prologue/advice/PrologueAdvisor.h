#pragma once

#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
class UIText;
}

namespace Veskaran::QuorvelVantle {

class ContinueControl;
class UIShowHideTween;

ENUM(PrologueAdvisorSide, int, Left, Right)
ENUM(PrologueAdvisorDismissType, int, ClickToContinue, Duration, Manual)

struct AdvisorLine {
    std::string Text, Sprite;
    PrologueAdvisorSide Side = PrologueAdvisorSide::Left;
    PrologueAdvisorDismissType DismissType = PrologueAdvisorDismissType::ClickToContinue;
    bool IsAboutHand = false;  // then it leaves the hand of cards uncovered
};

// A portrait that says a line.
class PrologueAdvisor : public Vantle::SceneBehaviour {
public:
    struct Speaker {
        Vantle::WeakReference<Vantle::SceneObject> Parent;
        Vantle::WeakReference<Vantle::UIText> Label;
        Vantle::WeakReference<Vantle::UISprite> Sprite;

        SAVED_RECORD(Speaker)
    };

    Vantle::WeakReference<UIShowHideTween> ShowHideTween;
    Speaker Left, Right;
    Vantle::WeakReference<ContinueControl> Continue;  // none on a panel for subtitles
    float HandHeight = 0;

    // The transaction may be null. That of a timed line which another replaces is never completed; that of a
    // line which waits for a click ends with the line that replaces it.
    void Show(const AdvisorLine& line, QuorvelEngine::TransactionPtr advisorTransaction = nullptr);
    void Hide();
    void OnContinueSelected() { _continued = true; }

protected:
    void OnWake() override;

private:
    void SetAboveHand(bool isAbove);
    Vantle::Routine HideInTime(QuorvelEngine::TransactionPtr transaction);
    Vantle::Routine WaitForClick(QuorvelEngine::TransactionPtr transaction);

    Vantle::RoutineHandle _timedHide;
    bool _continued = false;
    bool _isAboveHand = false;

    SAVED_RECORD(PrologueAdvisor)
};

}  // namespace Veskaran::QuorvelVantle
