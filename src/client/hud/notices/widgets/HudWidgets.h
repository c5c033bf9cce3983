#pragma once

#include <functional>

#include "client/hud/shelf/Foreground.h"
#include "client/ui/FreePlace.h"
#include "client/ui/UILabel.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "data/content/Prefab.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;
struct TileHighlight;

// Sends "OnHide" to its object while any of these is there, and "OnShow" afterwards.
class UIGivesWay : public Vantle::SceneBehaviour {
public:
    std::vector<Foreground> To{Foreground::Page};

protected:
    void OnUpdate() override;

private:
    bool _isHidden = false;

    SAVED_RECORD(UIGivesWay)
};

// Puts its object so much aside while a card that was drawn is shown in the left corner.
class UIBesideDrawnCard : public Vantle::SceneBehaviour {
public:
    Vantle::Vector2 Shift;

protected:
    void OnLateUpdate() override;

private:
    float _share = 0;

    SAVED_RECORD(UIBesideDrawnCard)
};

// Shows while the match is being saved, and long enough to be noticed.
class UISaveIcon : public Vantle::SceneBehaviour {
public:
    float IconShowTime = 5;  // in real seconds

protected:
    void OnWake() override;

private:
    void OnStartSave();
    Vantle::Routine HideWhenDone();

    Vantle::RoutineHandle _showing;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UISaveIcon)
};

// Tells a player with a gamepad whether the button moves to the selected tile or attacks it, and keeps clear
// of what would hide it.
class UISelectTileControllerIcon : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabel> MovementLabel, CombatLabel;

protected:
    void OnLateUpdate() override;

private:
    static const TileHighlight* FindPromptedTile();
    void UpdatePosition(const TileHighlight& highlight);

    FreePlace _place;

    SAVED_RECORD(UISelectTileControllerIcon)
};

// Leaves a line over the match until there has been time to read it: it gives way to whatever covers the
// board, and then comes back. The sequence that brings it is over at once, and so keeps nobody from playing.
class PassingHint : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Note;  // with a UIShowHideTween and a label
    std::string Text;     // with a place for the key of an action
    std::string ActionName;
    std::string PadText;  // for a gamepad's player, where it differs
    float ReadingSeconds = 9;
    bool IsForTurnsOfOthers = false;  // it waits for them
    bool IsForFirstStep = false;      // it goes once that has been taken, or with the turn

    // Asked anew in each frame, since the player may take up another device.
    using Words = std::function<std::string()>;
    // Tells the hint of a template that holds nothing else.
    static void Tell(const Vantle::Prefab& hint);
    // At the start of the own turn. What else is told then stays above it.
    static void TellBeforeFirstStep(const Vantle::Prefab& note, Vantle::Transform* parent, Words words);

protected:
    void OnWake() override;

private:
    static Vantle::Routine ShowInTime(UIShowHideTween& note, Words words, bool isForTurnsOfOthers,
                                      bool isForFirstStep, float readingSeconds);

    SAVED_RECORD(PassingHint)
};

// What the interface covers of the board along the screen's upper edge, in its units.
class BoardCover : public Common::SceneBehaviourSingleton<BoardCover> {
public:
    float Edge = 0;
    Vantle::Vector2 Dial;  // in the middle

    // A sign over somebody in sight is moved out from under the interface, so that it is in sight too.
    Vantle::Vector3 Uncovered(Vantle::Vector3 screenPoint) const;

    SAVED_RECORD(BoardCover)
};

// Puts an object of the interface over a point of the board.
void PlaceOverBoard(Vantle::Transform& transform, const Vantle::Vector3& worldPoint);
// The same for words, which then keep clear of what hides icons. The outline is around the object's place.
void PlaceWordsOverBoard(Vantle::Transform& transform, const Vantle::Vector3& worldPoint,
                         const Vantle::Rect& outline, FreePlace& place);

}  // namespace Veskaran::QuorvelVantle
