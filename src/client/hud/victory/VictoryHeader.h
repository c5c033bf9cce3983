#pragma once

#include <map>

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISpriteAnimation;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// Says who has won and how: a ribbon, the winner's likeness, and the scenery of that kind of victory.
class VictoryHeader : public Vantle::SceneBehaviour {
public:
    struct VictoryTypeBanner {
        std::string Text, Emblem, Backdrop, DefeatBackdrop;
        std::string Epilogue;  // what becomes of the land and its Rot
        int AudioParameter = 0;

        SAVED_RECORD(VictoryTypeBanner)
    };

    // Over the board, while the King falls.
    void AnnounceFall(const QuorvelEngine::King& king, QuorvelEngine::VictoryType type);
    void ShowLastWords(const std::string& words);
    // Over the board, while the winner is crowned.
    void Announce(const QuorvelEngine::Player& winner, QuorvelEngine::VictoryType type, bool hasWon);
    // A match may end without a winner. The place is the local player's, from 1.
    void ShowResult(const QuorvelEngine::Player* winner, QuorvelEngine::VictoryType type, bool hasWon,
                    int place);

private:
    const VictoryTypeBanner& BannerOf(QuorvelEngine::VictoryType type) const;
    void ShowAnnouncement(const std::string& title, const std::string& line);
    void ShowLine(const std::string& line);
    void PlayVictoryTypeAudio(const VictoryTypeBanner& banner) const;
    void ShowWinner(const QuorvelEngine::Player& winner) const;

    // The banner of None serves the types that have none.
    std::map<QuorvelEngine::VictoryType, VictoryTypeBanner> _victoryTypeBanners;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _onlyInVictory, _onlyInDefeat;
    Vantle::WeakReference<Vantle::SceneObject> _banner, _winner;
    Vantle::WeakReference<Vantle::UISprite> _emblem, _backdrop, _winnerCrest;
    Vantle::WeakReference<Vantle::UISpriteAnimation> _winnerFigure;
    Vantle::WeakReference<UILabel> _victoryTypeLabel, _reasonLabel, _winnerLabel;
    Vantle::WeakReference<UILabel> _heroEpilogue, _landEpilogue;
    Vantle::WeakReference<Vantle::SceneObject> _announcement;
    Vantle::WeakReference<Vantle::UISprite> _announcementRibbon, _announcementCrest;
    Vantle::WeakReference<UILabel> _announcementTitle, _announcementLine;
    std::string _defeatRibbon;
    Vantle::WeakReference<UILabel> _placeLabel;
    std::vector<std::string> _placeTexts;
    FMODAudioEvent _victoryTypeAudio;

    SAVED_RECORD(VictoryHeader)
};

}  // namespace Veskaran::QuorvelVantle
