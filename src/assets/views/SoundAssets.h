#pragma once

#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// A spoken line. Its event plays take n for the parameter "line" = n, counted from 1.
class VOAsset : public GameDatabaseAsset {
public:
    std::string AudioEvent;
    int VariantCount = 0;
    bool UsePrologueAdvisor = false;  // shows the subtitle while voices are silenced
    std::string SubtitleSprite;
    std::string SubtitleSpriteAtlas;

    // A take may be without a text.
    std::string SubtitleKey(int take) const;

    SAVED_CLASS(VOAsset)
};

// A video of the prologue's screen, with its sound and one timed subtitle.
class VideoAsset : public GameDatabaseAsset {
public:
    std::string VideoFilePath;
    std::string VideoURL;  // is opened in its stead on mobile platforms
    std::string AudioEvent;
    float SubtitleDelay = 0;
    float SubtitleDuration = 0;

    std::string LocalizedName() const { return GetLocalizedText(_name); }
    std::string LocalizedDescription() const { return GetLocalizedText(_description); }
    std::string LocalizedSubtitle() const { return GetLocalizedText(_subtitle); }

private:
    std::string _name;
    std::string _description;
    std::string _subtitle;
    SAVED_CLASS(VideoAsset)
};

}  // namespace Veskaran::QuorvelEngine
