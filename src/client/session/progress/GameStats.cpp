/*
 * Watches a match and records the local player's feats, as user statistics and as saved progress
 * flags. RegisterGameEvents connects the handlers, which check that the local hero is concerned
 * before they mark a feat; the end of a prologue act needs no such check. A win or a finished act
 * also sets a flag in the save, and from those flags SetProgressFlag works out the overall
 * percentage.
 */
#include "client/session/progress/GameStats.h"

#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "persistence/SaveGame.h"
#include "services/users/UserStats.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::SaveGame, VantleCommon::SaveGameCategory, VantleCommon::UserStatKey,
    VantleCommon::UserStats;

namespace {

// Acts and heroes must be spelled like the upper-case names that the handlers build, or their
// flags are saved without counting towards the progress.
constexpr const char* ProgressActs[] = {"ACT1", "ACT2", "ACT3", "ACT4"};
constexpr const char* ProgressHeroes[] = {"BEAR01", "BEAR02", "RABBIT01", "RABBIT02",
                                          "RAT01",  "RAT02",  "WOLF01",   "WOLF02"};
// OnGameEnd looks the win type up here; a type that is missing is logged as an error and earns no
// flag.
constexpr std::pair<VictoryType, const char*> ProgressWays[] = {{VictoryType::DefeatKing, "COMBAT"},
                                                                {VictoryType::BanishKing, "SPIRIT_STONES"},
                                                                {VictoryType::Prestige, "PRESTIGE"},
                                                                {VictoryType::Rot, "ROT"}};

std::string ActFlag(const std::string& act) { return "GAMEPROGRESS_PROLOGUE_" + act; }
// "WOLF01" and "ROT" give "GAMEPROGRESS_WOLF01_WINS_WITH_ROT". Saves hold these names, so another
// spelling would lose earned progress.
std::string WinFlag(const std::string& hero, const char* way) {
    return "GAMEPROGRESS_" + hero + "_WINS_WITH_" + way;
}

void SetProgressFlag(const std::string& newFlag) {
    SaveGame::Instance()->SetBool(SaveGameCategory::PlayerStats, newFlag, true);
    // The percentage is counted afresh from the save, so setting a flag twice adds nothing. 4 acts
    // and 8 heroes with 4 ways each make 36 flags; 2 acts and 1 win give 3 / 36 * 100, about 8.3.
    std::vector<std::string> flags;
    for (const char* act : ProgressActs) flags.push_back(ActFlag(act));
    for (const char* hero : ProgressHeroes)
        for (const auto& [type, way] : ProgressWays) flags.push_back(WinFlag(hero, way));
    const auto count = std::ranges::count_if(flags, [](const std::string& flag) {
        return SaveGame::Instance()->GetBool(SaveGameCategory::PlayerStats, flag);
    });
    // The flag has been set by now, even when there are no user stats to take the percentage.
    if (UserStats* stats = UserStats::Current())
        stats->SetFloat(UserStatKey::GameProgress, float(count) / float(flags.size()) * 100);
}

void MarkFeat(UserStatKey key, int value = 1) {
    if (UserStats* stats = UserStats::Current()) stats->SetInt(key, value);
}

Creature* LocalHeroCreature() {
    Player* player = BaseGame::Instance()->LocalPlayer();
    return player ? player->Creature() : nullptr;
}

// Without the first test a null creature would match the null that LocalHeroCreature returns when
// there is no local player.
bool IsLocalHeroCreature(const BaseCreature* creature) { return creature && creature == LocalHeroCreature(); }

}  // namespace

void GameStats::RegisterGameEvents() {
    // Drops earlier registrations, so that a second call doesn't have each event handled twice.
    _messageRegister.Clear();
    _messageRegister.Add<BaseGame::Message::End>(this, &GameStats::OnGameEnd);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &GameStats::OnCreatureStartDeath);
    _messageRegister.Add<CreatureStats::Message::ChangeSpiritStones>(
        this, &GameStats::OnCreatureStatsChangeSpiritStones);
    _messageRegister.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(
        this, &GameStats::OnCorruptedChanged);
    _messageRegister.Add<Combat::Message::End>(this, &GameStats::OnCombatEnd);
    _messageRegister.Add<BaseGame::Message::EndPrologue>(this, &GameStats::OnEndPrologue);
}

void GameStats::OnGameEnd() {
    Player* winner = BaseGame::Instance()->Winner();
    if (!winner || !IsLocalHeroCreature(winner->Creature()) || !UserStats::Current()) return;
    // Marked before the type is looked up, so a win of a type without a flag counts here too.
    MarkFeat(UserStatKey::ThronesAscended);
    for (const auto& [type, way] : ProgressWays)
        if (type == winner->GameplayRecord()->GameWinType)
            return SetProgressFlag(WinFlag(Common::ToUpper(winner->Creature()->AssetIdString()), way));
    Log::Error("Unknown game win type");
}

void GameStats::OnEndPrologue(PrologueAct act) { SetProgressFlag(ActFlag(Common::ToUpper(NameOf(act)))); }

void GameStats::OnCreatureStartDeath(Creature* creature) {
    // A death without a killer gives null here and is ignored.
    if (!IsLocalHeroCreature(creature->CreatureStats()->Killer())) return;
    if (creature->IsBane()) MarkFeat(UserStatKey::BanesVanquished);
    if (creature->IsKingsGuard()) MarkFeat(UserStatKey::KingsGuardsMurdered);
}

void GameStats::OnCreatureStatsChangeSpiritStones(const CreatureStatsChange& change) {
    // Losses are left out: a change of 3 marks 3, one of -2 nothing.
    if (IsLocalHeroCreature(change.AffectedCreature()) && change.Change() > 0)
        MarkFeat(UserStatKey::SpiritStonesCollected, change.Change());
}

void GameStats::OnCorruptedChanged(Creature* creature) {
    // The message tells just of a change, so the status itself has to show that the hero is
    // corrupted now.
    if (IsLocalHeroCreature(creature) && creature->HasActiveStatus(SpecialStatusType::Corrupted))
        MarkFeat(UserStatKey::BecomeCorrupt);
}

void GameStats::OnCombatEnd(CombatResult* result) {
    using enum CombatantResult;
    const Creature* hero = LocalHeroCreature();
    if (!hero || !result->WasInCombat(hero)) return;
    const CombatResult::Result own = result->GetResult(hero);
    const BaseCreature* opponent = result->Opponent(hero);
    // BothDead counts on both sides: a hero and a king who kill each other mark KingsSlainInBattle
    // as well as DeathsByKingInBattle.
    const bool hasKilled = own == Victory || own == BothDead;
    if (hasKilled && opponent->IsHero()) MarkFeat(UserStatKey::HeroesDefeatedInBattle);
    if (hasKilled && opponent->IsKing()) MarkFeat(UserStatKey::KingsSlainInBattle);
    if ((own == Defeat || own == BothDead) && opponent->IsKing()) MarkFeat(UserStatKey::DeathsByKingInBattle);
}

}  // namespace Veskaran::QuorvelVantle
