#pragma once

#include <optional>

#include "client/fx/TweenConfig.h"
#include "client/match/ReadingTime.h"
#include "client/ui/UILabel.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// One card of the comms feed: an event in a few words, between one or two faces.
class CommEntryController : public Vantle::SceneBehaviour {
public:
    struct Side {
        Vantle::WeakReference<Vantle::UISprite> PortraitSprite;
        Vantle::WeakReference<UILabel> NameLabel;
        std::vector<Vantle::WeakReference<Vantle::Transform>>
            ScratchSprites;  // over the face of one who has died

        SAVED_RECORD(Side)
    };

    Vantle::WeakReference<Vantle::UIWidget> Panel;
    Side First, Second;
    Vantle::WeakReference<UILabel> MessageLabel, MeaningLabel;
    bool HasRoomForPlayers = false;  // and not for heroes alone
    float DelayBeforeMainPanel = 0.25f, DisplayTime = 5, DelayBetweenScratch = 0.25f;
    Vantle::Vector3 MovementDistance{0, 75, 0};  // to make room for the next one
    TweenConfig ShowTweenConfig{0.2f}, HideTweenConfig{0.2f}, MoveTweenConfig{0.2f}, ScratchTweenConfig{0.2f};

    bool IsSpoken = false;   // by a player
    double TimeOfEvent = 0;  // on the game's clock
    bool IsOfOwnTurn = false;

    // A side that isn't filled stays empty. A click on a face takes the camera there.
    void InitFirstPlayerDetails(QuorvelEngine::Creature& creature, bool hasDied = false);
    void InitSecondPlayerDetails(QuorvelEngine::Creature& creature, bool hasDied = false);
    void InitJournalUpdate();
    // The place of the event. A click on a face then takes the camera there, and not to the creature.
    void SetPlace(QuorvelEngine::Pos place) { _place = place; }

    Vantle::Tween PrepareShowTweens();
    // Whether the entry has been read and may go. To be asked once a frame from its appearance on.
    bool MayGo(bool isCovered);
    bool HasBeenRead() const { return _reading.HasBeenRead(); }
    Vantle::Tween PrepareMoveTweens(const Vantle::Vector3& distance) {
        _way += distance;
        return MoveTweenConfig.Play(this).LocalPosition(distance).Relative();
    }
    // How far the entry has been moved from the place where it came in.
    const Vantle::Vector3& Way() const { return _way; }
    // The entry destroys itself afterwards.
    void RunHideTweens();
    bool IsHiding() const { return _isHiding; }
    bool IsAbout(const QuorvelEngine::Creature* creature) const {
        return _firstCreature == creature || _secondCreature == creature;
    }
    // Whether the entry tells what others did to the player in their turns.
    bool IsForReturn() const;

protected:
    void OnLateUpdate() override;

private:
    void Fill(const Side& side, QuorvelEngine::Creature& creature, bool hasDied);
    void GoAndLook(QuorvelEngine::Creature& creature) const;
    Vantle::Routine OpenJournal();
    bool IsJournalRead() const;

    const QuorvelEngine::Creature *_firstCreature = nullptr, *_secondCreature = nullptr;
    std::vector<Vantle::WeakReference<Vantle::UISprite>> _portraits;
    std::vector<Vantle::WeakReference<Vantle::Transform>> _scratches;
    std::optional<Vantle::Vector3> _secondPlace;  // of the face, from the first
    std::optional<QuorvelEngine::Pos> _place;
    bool _isHiding = false, _isAboutJournal = false;
    ReadingClock _reading{0};
    Vantle::Vector3 _way;

    SAVED_RECORD(CommEntryController)
};

}  // namespace Veskaran::QuorvelVantle
