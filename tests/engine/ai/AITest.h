#pragma once

#include <gtest/gtest.h>

#include "engine/ai/OldAIPlayer.h"
#include "engine/creatures/HeroConfig.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

// The computer player of a hero of a TestMatch. The first hero's player is the human.
inline OldAIPlayer& PlayerOf(const Creature* hero) { return *ToOldAIPlayer(hero->Hero()->Player()); }

// How computer players play all heroes of TestMatches. It has to be known before the heroes join.
inline AIConfig TestAIConfig() {
    AIConfig config;
    config.AssetId = GameDatabaseAssetId("TestCreature");
    return config;
}

}  // namespace Veskaran::QuorvelEngine
