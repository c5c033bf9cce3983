#include "client/hub/HubServices.h"

#include <algorithm>
#include <cstdlib>

#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "common/core/Time.h"
#include "engine/core/Game.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

std::string MultiplayerSession::GetPlayerName() const {
    if (const auto name = VantleCommon::App::Instance()->UserManager().CurrentUserName()) return *name;
    const char* login = std::getenv("USER");
    if (login && *login) return login;
    return std::string(VantleCommon::StringTable::Instance()->GetText("UI_PLAYER"));
}

void MultiplayerSession::SetJerkTimer() {
    _jerkTimerEnd = Time::RealTimeSinceStart() + TimePenaltyForQuittingGame;
}

float MultiplayerSession::JerkTimeRemaining() const {
    return std::max(_jerkTimerEnd - Time::RealTimeSinceStart(), 0.0f);
}

void SingleplayerRules::GameplayModifiersBeginMatch() {
    using namespace QuorvelEngine;
    SetupDefaultGameplayModifiers(*GameDatabaseManager::Instance(), *Game::Instance());
}

}  // namespace Veskaran::QuorvelVantle
