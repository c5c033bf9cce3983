#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

// The service that reads the game database from its bundle. Whoever needs an asset asks it, as in
// GameDatabaseManager::Instance()->GetAsset<HeroAsset>(id).
class GameDatabaseManager : public Common::SceneBehaviourSingleton<GameDatabaseManager>, public GameDatabase {
public:
    using SceneBehaviourSingleton::Instance;

    // The mistakes in the authored files, which are logged too.
    const std::vector<std::string>& Mistakes() const { return _mistakes; }

protected:
    Vantle::Routine InitSingletonInstanceCoroutine() override;

private:
    void SetMistakes(std::vector<std::string> mistakes);

    std::vector<std::string> _mistakes;
};

// The templates of this layer's services.
void RegisterAssetServices();

}  // namespace Veskaran::QuorvelEngine
