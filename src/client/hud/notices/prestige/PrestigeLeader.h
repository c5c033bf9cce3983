#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/session/ISaveGameData.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class HeroShelfController;
class PrestigeLeaderSlot;
class UIHeartDisplayPanel;
enum class HeroShelfOpenType : int;

// The change of a stat since the last dawn, in large figures. It is hidden if there is none.
class DawnNews : public Vantle::SceneBehaviour {
public:
    // Without a stat, the news is the hero's death.
    QuorvelEngine::CreatureStatsType Stat = QuorvelEngine::CreatureStatsType::None;
    Vantle::WeakReference<UILabel> ChangeLabel;  // where the words alone don't say it

    void Tell(int change);

    SAVED_RECORD(DawnNews)
};

// All players side by side below the King, and what has changed since the last dawn: told at each dawn, until
// a press puts it away, and shown at once while the player asks.
class PrestigeLeader : public Vantle::SceneBehaviour, public QuorvelEngine::ISaveGameData {
public:
    struct Events {
        inline static Common::WeakEvent<> PrestigeSlotsHidden;
    };

    Vantle::WeakReference<Vantle::UIWidget> DayHeading, PanelBackgroundSprite, KingDetails;
    Vantle::WeakReference<UILabel> DayHeadingLabel, GoOnLabel;
    Vantle::WeakReference<UILabel> KingHealthReason;  // of what the King has lost
    Vantle::WeakReference<UIHeartDisplayPanel> KingHearts;
    std::vector<Vantle::WeakReference<PrestigeLeaderSlot>> LeaderSlots;
    float SlotSpacing = 188;
    float LeaderPanelAppearanceTime = 5, DelayBetweenSlots = 0.3f;
    float FirstMatchAppearanceTime = 10;  // in the first match of a player who is alone
    TweenConfig DayLabelAppearanceConfig{0.24f}, DayLabelDisappearanceConfig{0.16f};
    FMODAudioEvent DailyPrestigeSound;

    void ShowDawnSummary(QuorvelEngine::TransactionPtr onCompleteTransaction);
    bool IsDisplayingDawnSummary() const { return _dayPhaseStartTweenChain.IsRunning(); }
    bool OpenedFromPlayerInput() const { return _openedFromPlayerInput; }
    // Panels at the screen's left step aside for the summary.
    static bool IsShown() {
        return _summary && (_summary->IsDisplayingDawnSummary() || _summary->OpenedFromPlayerInput());
    }
    // Whether the player has put away what this dawn has brought.
    static bool IsDawnRead();
    // Whether the button for the summary may be pressed: not over the pause menu, a card draw or an
    // encounter, nor after the end.
    static bool InteractionEnabled();
    void OnPlayerSummaryClicked() { _shouldShowViaPlayerSummaryButton = !_shouldShowViaPlayerSummaryButton; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void ListSaveGameData(Common::MemberList& members) override;
    void ShowPrestigeSlotsWithoutAnimation();
    void HidePrestigeSlotsWithoutAnimation();
    // The slots that have a player, filled in and still hidden, around the middle.
    std::vector<PrestigeLeaderSlot*> FillSlots();
    void UpdateKingDetails();
    void TellNews(const std::vector<PrestigeLeaderSlot*>& slots, bool isDawn);
    void PutAwayOnPress();
    void PutAway();
    void OnShelfOpen();
    // Other players may have read it sooner, and the match has gone on.
    void OnDeclarationBegin(QuorvelEngine::KingsDeclaration* declaration);
    float TimeToRead() const;

    inline static Vantle::WeakReference<PrestigeLeader> _summary;
    bool _isSummaryPanelButtonPressed = false, _shouldShowViaPlayerSummaryButton = false,
         _openedFromPlayerInput = false;
    Vantle::Hold _floor;
    Vantle::Tween _dayPhaseStartTweenChain, _fadeOnPress;
    int _dayRead = 0;            // its index
    std::vector<int> _lastDawn;  // what everybody had then; see StandingsNow
    QuorvelEngine::HeldTransaction _dawn;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PrestigeLeader)
};

// Opens and closes the summary where there are no keys.
class PlayerSummaryButton : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<PrestigeLeader> Summary;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    bool _isShown = false;

    SAVED_RECORD(PlayerSummaryButton)
};

}  // namespace Veskaran::QuorvelVantle
