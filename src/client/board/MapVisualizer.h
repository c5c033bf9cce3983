#pragma once

#include <memory>
#include <vector>

#include "engine/Forward.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Shows generated boards to developers, outside any match. The arrow keys go on to a new one and back.
class MapVisualizer : public Vantle::SceneBehaviour {
public:
    MapVisualizer();
    ~MapVisualizer() override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Generate(int seed);

    std::vector<int> _seedHistory;
    size_t _seedIndex = 0;
    std::unique_ptr<QuorvelEngine::GameConfig> _config;
    std::unique_ptr<QuorvelEngine::Game> _shownMatch;  // over, but the views refer to its tiles
};

}  // namespace Veskaran::QuorvelVantle
