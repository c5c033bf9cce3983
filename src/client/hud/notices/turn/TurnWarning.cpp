#include "client/hud/notices/turn/TurnWarning.h"

#include <algorithm>

#include "client/board/highlights/HighlightRules.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/shelf/Buffs.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/session/PlayerSaveData.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(TurnWarning, Note)

namespace {

// A player who has just been given his first quest would walk there from any distance.
bool IsGuardInTheWay(const Player& player) {
    const BaseGame& game = *BaseGame::Instance();
    const Quest* quest = game.QuestManager()->GetPlayerActiveQuest(&player);
    // A hero who can banish the King has somewhere better to go, and one whom the guards hunt won't see them
    // walk on.
    for (const SpecialStatusType status : {SpecialStatusType::SpiritWalker, SpecialStatusType::Bounty})
        if (player.Creature()->HasActiveStatus(status)) return false;
    const Creature* guard = quest && quest->Tile() ? quest->Tile()->GetKingsGuard() : nullptr;
    if (!guard || ChangesPlaces(*player.Creature(), *guard)) return false;
    return game.TurnIndex() == 0 || std::ranges::count(CalculateMovementHighlights(player),
                                                       quest->Tile()->MapPos(), &TileHighlight::Pos) > 0;
}

bool IsKingsLastNight() {
    const BaseGame& game = *BaseGame::Instance();
    const King* king = game.King();
    return king && king->CreatureStats()->Health() == 1 && king->RotHurtsAtDawn() &&
           game.TurnManager()->CurrentPhase() == PhaseType::Night;
}

bool IsHandFull(const Player& player) { return std::ssize(player.Cards()) >= player.CardCapacity(); }

// In the first match of whoever has skipped the lessons; a gamepad's buttons say it themselves. The first
// turn has advice of its own.
bool IsNewToCards() {
    const PlayerSaveData& saved = *PlayerSaveData::Instance();
    const bool hasLearnt =
        saved.GamesCompleted.Value() > 0 || saved.CheckPrologueActCompleted(PrologueAct::Act1);
    return !hasLearnt && BaseGame::Instance()->TurnIndex() > 0 && !Hud::UsesGamepad() &&
           CardSurroundings::IsAnyPlayable();
}

bool HasPlayedCard() {
    const PlayerGameplayRecord& record = *BaseGame::Instance()->LocalPlayer()->GameplayRecord();
    const int played = record.NumberOfSpellCardsPlayed + record.NumberOfTrickeryCardsPlayed +
                       record.NumberOfDiplomaticCardsPlayed + record.NumberOfItemsEquipped +
                       record.NumberOfTreasuresEquipped + record.NumberOfFollowersEquipped;
    return played > 0;
}

}  // namespace

std::string TurnWarning::Text() {
    const Player* player = BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    if (!player || !player->Creature()) return "";
    const CreatureStats& stats = *player->Creature()->CreatureStats();
    if (player->Creature()->HasActiveStatus(SpecialStatusType::Poisoned))
        return StringTable::Text("UI_HINT_POISONED") + " " +
               (stats.Health() == 1 ? StringTable::Text("UI_HINT_LAST_HEART") + " " : "") +
               LastingText(*player->Creature(), SpecialStatusType::Poisoned);
    if (const int price = HealthForNextStone(*player->Creature()); price > 0 && price >= stats.Health())
        return StringTable::Text("UI_HINT_DEADLY_STONE", price) +
               (price < stats.Body() ? " " + StringTable::Text("UI_HINT_HEAL_FIRST", price + 1) : "");
    return IsGuardInTheWay(*player) ? StringTable::Text("UI_HINT_QUEST_GUARDED") : "";
}

void TurnWarning::OnWake() {
    _messageRegister.Add<Player::Message::StartTurn>(this, &TurnWarning::OnStartTurn);
    _messageRegister.Add<TimerManager::Message::TurnTimeUp>(this, &TurnWarning::OnTimeUp);
}

void TurnWarning::OnStartTurn(Player* player) {
    const BaseGame& game = *BaseGame::Instance();
    _isDue = player == game.LocalPlayer() && !game.IsPrologue();
    _isHandFull = _isDue && game.TurnIndex() > 0 && IsHandFull(*player);
}

void TurnWarning::OnTimeUp(const Player* player) {
    if (player == BaseGame::Instance()->LocalPlayer()) _hasTimeRunOut = true;
}

// Cards are drawn and a rumour is chosen before the hero may walk.
void TurnWarning::OnUpdate() {
    if (!_isDue || !PlayerInput::HasInstance() || !PlayerInput::Instance()->MayAct()) return;
    _isDue = false;
    if (std::exchange(_hasTimeRunOut, false)) Tell([] { return StringTable::Text("UI_HINT_TIME_RAN_OUT"); });
    if (IsKingsLastNight()) Tell([] { return StringTable::Text("UI_HINT_LAST_NIGHT"); });
    // Only for as long as it is true.
    if (const std::string warning = Text(); !warning.empty())
        Tell([warning] { return Text() == warning ? warning : ""; });
    if (_isHandFull && !std::exchange(_hasToldOfHand, true))
        Tell([] {
            const bool isFull = IsHandFull(*BaseGame::Instance()->LocalPlayer());
            return isFull ? StringTable::Text("UI_HINT_HAND_FULL") : "";
        });
    constexpr int OftenEnough = 2;
    if (!HasPlayedCard() && _timesToldOfCards < OftenEnough && IsNewToCards()) {
        ++_timesToldOfCards;
        Tell([] { return HasPlayedCard() ? "" : StringTable::Text("UI_HINT_PLAY_CARDS"); });
    }
}

void TurnWarning::Tell(const PassingHint::Words& words) const {
    PassingHint::TellBeforeFirstStep(Note, Transform().Parent(), words);
}

}  // namespace Veskaran::QuorvelVantle
