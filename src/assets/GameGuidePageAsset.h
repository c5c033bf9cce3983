#pragma once

#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// A page of the guide. Its texts are those of the keys GAMEGUIDEPAGE_<name>_TITLETEXT and _BODYTEXT.
class GameGuidePageAsset : public GameDatabaseAsset {
public:
    std::string TitleText, BodyText;
    bool AppendBuffAssets = false;

    std::string StringTablePrefix() const override {
        return "GAMEGUIDEPAGE_" + GameDatabaseAsset::StringTablePrefix();
    }
    void OnContentRead() override;

    SAVED_CLASS(GameGuidePageAsset)
};

}  // namespace Veskaran::QuorvelEngine
