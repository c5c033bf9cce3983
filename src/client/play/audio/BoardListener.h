#pragma once

#include "client/play/audio/IAudioBoard.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Beside the board's camera: tells the audio director where things are and what is being looked at.
class BoardListener : public Vantle::SceneBehaviour, public IAudioBoard {
public:
    Vantle::Transform* CreaturePlace(const QuorvelEngine::Creature& creature) const override;
    Vantle::Transform* TilePlace(QuorvelEngine::Pos mapPos) const override;
    QuorvelEngine::GameDatabaseAssetId MapAssetId() const override;
    float ZoomLevel() const override;
    std::optional<FocusTile> TileInFocus() const override;

protected:
    void OnLateUpdate() override;
};

}  // namespace Veskaran::QuorvelVantle
