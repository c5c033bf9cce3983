#pragma once

#include "client/prologue/advice/NotePlace.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ContinueControl;
class UIShowHideTween;

ENUM(PrologueAdvisorSide, int, Left, Right)
ENUM(PrologueAdvisorDismissType, int, ClickToContinue, Duration, Manual)

struct AdvisorLine {
    std::string Text, Sprite;
    PrologueAdvisorSide Side = PrologueAdvisorSide::Left;
    PrologueAdvisorDismissType DismissType = PrologueAdvisorDismissType::ClickToContinue;
};

// A portrait that says a line, on a page as small as the line.
class PrologueAdvisor : public Vantle::SceneBehaviour {
public:
    struct Speaker {
        Vantle::WeakReference<Vantle::UIWidget> Page;
        Vantle::WeakReference<Vantle::UIText> Label, Name;
        Vantle::WeakReference<Vantle::UISprite> Sprite;

        SAVED_RECORD(Speaker)
    };

    Vantle::WeakReference<UIShowHideTween> ShowHideTween;
    Speaker Left, Right;
    Vantle::WeakReference<ContinueControl> Continue;  // none on a panel for subtitles
    bool GivesWay = false;                            // where it would cover cards, dice or the hero
    float MaxTextWidth = 370;

    // The transaction may be null. That of a timed line which another replaces is never completed; that of a
    // line which waits for a click ends with the line that replaces it.
    void Show(const AdvisorLine& line, QuorvelEngine::TransactionPtr advisorTransaction = nullptr);
    // Puts the present speech into other words, for a player who has taken up another device.
    void Reword(std::string_view text);
    void Hide();
    void OnContinueSelected() { _continued = true; }

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    const Speaker& PresentSpeaker() const;
    Vantle::Vector2 NextPlace();
    Vantle::Routine HideInTime(QuorvelEngine::TransactionPtr transaction);
    Vantle::Routine WaitForClick(QuorvelEngine::TransactionPtr transaction);

    Vantle::RoutineHandle _timedHide;
    bool _continued = false;
    NotePlace _place;

    SAVED_RECORD(PrologueAdvisor)
};

}  // namespace Veskaran::QuorvelVantle
