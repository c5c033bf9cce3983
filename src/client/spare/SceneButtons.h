#pragma once

#include "data/GameDatabaseAssetId.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// A button that loads a scene, once a clan has been chosen.
class StartButton : public Vantle::UIPointerBehaviour {
public:
    std::string NextScene = "Game Loading";

    QuorvelEngine::GameDatabaseAssetId ClanAssetId() const { return _clanAssetId; }
    void SetClanAssetId(QuorvelEngine::GameDatabaseAssetId clanAssetId);

protected:
    void OnStart() override { SetClanAssetId(_clanAssetId); }
    void OnClick() override;

private:
    QuorvelEngine::GameDatabaseAssetId _clanAssetId;

    SAVED_RECORD(StartButton)
};

// Loads the next scene after a while, or at a click.
class UILoadNextLevel : public Vantle::UIPointerBehaviour {
public:
    float Delay = 0;

protected:
    void OnWake() override;
    void OnClick() override;

    SAVED_RECORD(UILoadNextLevel)
};

}  // namespace Veskaran::QuorvelVantle
