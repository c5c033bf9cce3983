/*
 * Tallies a match at three kinds of moments: when a round starts, when the King declares or a
 * quest is completed, and when the match ends. The end adds exactly one Victory, and BalanceReport
 * takes the total of these as its number of matches.
 */
#include "terminal/balance/MatchCounter.h"

#include <algorithm>

#include "engine/ai/OldAIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

MatchCounter::MatchCounter(Tally& tally) : _tally(tally) {
    _messages.Add<BaseGame::Message::StartRound>(this, &MatchCounter::OnStartRound);
    _messages.Add<BaseGame::Message::End>(this, &MatchCounter::OnEnd);
    _messages.Add<KingsDeclaration::Message::Declare>(this, &MatchCounter::OnDeclare);
    _messages.Add<QuestManager::Message::CompleteQuest>(this, &MatchCounter::OnCompleteQuest);
}

void MatchCounter::OnStartRound() {
    const BaseGame* game = BaseGame::Instance();
    const auto hasEnough = [&](const Player* player) {
        return player->Creature()->CreatureStats()->SpiritStones() >=
               game->Config()->SpiritStonesToBanishKing;
    };
    // Only rounds that start by day count, so the figures describe the dawn.
    if (game->TurnManager()->CurrentPhase() != PhaseType::Day) return;
    // The index starts at 0, the keys at 1: index 3 becomes "4", the key under which BalanceReport
    // looks for its early round.
    const std::string round = std::to_string(game->RoundIndex() + 1);
    // The lead is added as the count, so over several matches the points of the same round sum up.
    _tally.Add(TallySubject::PrestigeLead, round, OldAIPlayer::PrestigeLead());
    if (std::ranges::any_of(game->Players(), hasEnough)) _tally.Add(TallySubject::EnoughStones, round);
}

void MatchCounter::OnEnd() {
    const BaseGame* game = BaseGame::Instance();
    const std::string victory = NameOf(game->GameVictoryType());
    _tally.Add(TallySubject::Victory, victory);
    _tally.Add(TallySubject::Rounds, std::to_string(game->RoundIndex() + 1));
    for (const Player* player : game->Players()) {
        const std::string hero = player->Creature()->AssetIdString();
        _tally.Add(TallySubject::HeroPlayed, hero);
        // Every player's hero counts as played, but only the winner's goes on. If no player is the
        // winner, no seat or hero gets a victory.
        if (player != game->Winner()) continue;
        _tally.Add(TallySubject::SeatWon, NameOf(player->Info().Id));
        _tally.Add(TallySubject::HeroWon, hero);
        // BalanceReport::WriteHeroes builds the same key, with one blank between hero and victory.
        _tally.Add(TallySubject::HeroVictory, hero + " " + victory);
    }
}

void MatchCounter::OnDeclare(KingsDeclaration* declaration) {
    // Without a chosen declaration, nothing is counted.
    if (const KingsDeclarationInfo* chosen = declaration->ChosenDeclaration())
        _tally.Add(TallySubject::Declaration, chosen->AssetIdString);
}

void MatchCounter::OnCompleteQuest(Quest* quest) {
    _tally.Add(TallySubject::QuestCompleted, std::to_string(quest->QuestInfo()->Tier));
}

}  // namespace Veskaran::QuorvelEngine
