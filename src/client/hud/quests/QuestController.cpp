#include "client/hud/quests/QuestController.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/board/MapController.h"
#include "client/board/SeatColors.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/match/GameController.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(QuestController, IconAppearAudio, QuestStartAudio, MarkerTemplate, RivalMarkerTemplate)

void QuestController::InitSingletonInstance() {
    using Self = QuestController;
    Common::MessageRegister& on = _messageRegister;
    on.Add<QuestManager::Message::SpawnQuest>(this, &Self::OnSpawnQuest);
    on.Add<QuestManager::Message::EncounterQuest>(this, &Self::OnEncounterQuest);
    on.Add<QuestManager::Message::CompleteQuest>(this, &Self::OnCompleteQuest);
    on.Add<QuestManager::Message::CancelQuest>(this, &Self::DespawnQuest);
    on.Add<SpecialStatusManager::Message::StatusUpdated>(this, &Self::OnStatusUpdated);
    on.Add<SpecialStatusManager::Message::QuestVisionActiveChanged>(this, &Self::OnQuestVisionChanged);
    on.Add<ExploreManager::Message::End>(this, &Self::ShowIcons);
    on.Add<ExploreManager::Message::Abort>(this, &Self::ShowIcons);
    on.Add<Hero::Message::EndFickleSwap>(this, &Self::ShowIcons);
    on.Add<GameController::Message::BoardCleared>(this, &Self::OnGameEnd);
    on.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
}

void QuestController::OnStart() {
    if (!BaseGame::HasInstance()) return;
    const BaseGame& game = *BaseGame::Instance();
    if (const Quest* quest = game.QuestManager()->GetPlayerActiveQuest(game.LocalPlayer()))
        SpawnQuestVisual(quest);
    UpdateQuestVision();
}

void QuestController::OnSpawnQuest(Quest* quest) {
    quest->SetRumourJournalText(QuestTexts::SubQuestWildcards(quest->QuestInfo()->JournalRumourText, *quest));
    UpdateQuestVision();
}

void QuestController::OnEncounterQuest(Quest* quest) {
    quest->SetEncounterJournalText(
        QuestTexts::SubQuestWildcards(quest->QuestInfo()->JournalEncounterText, *quest));
    if (quest->Player() == BaseGame::Instance()->LocalPlayer()) QuestStartAudio.PlayOneShot();
}

void QuestController::OnCompleteQuest(Quest* quest) {
    if (quest->Outcome()) {
        const std::string story = QuestTexts::SubQuestWildcards(quest->Outcome()->JournalText, *quest);
        const std::string yield = story.empty() ? "" : QuestTexts::GetYieldString(*quest);
        quest->SetOutcomeJournalText(
            yield.empty() ? story : VantleCommon::StringTable::Text("UI_JOURNAL_YIELD", story, yield));
    }
    DespawnQuest(quest);
}

void QuestController::OnStatusUpdated(Creature* creature, SpecialStatus* status) {
    if (creature->Hero() == LocalHero() && status->Type() == SpecialStatusType::Scout) UpdateQuestVision();
}

void QuestController::OnQuestVisionChanged(Creature* creature) {
    if (creature->Hero() == LocalHero()) UpdateQuestVision();
}

void QuestController::UpdateQuestVision() {
    if (!LocalHero()) return;
    const BaseGame& game = *BaseGame::Instance();
    const Hero& own = *LocalHero();
    for (const Player* player : game.Players()) {
        Quest* quest = game.QuestManager()->GetPlayerActiveQuest(player);
        if (!quest || player == game.LocalPlayer()) continue;
        if (own.QuestVision()->IsActive() || own.Scout()->HasScoutedPos(quest->Tile()->MapPos()))
            SpawnQuestVisual(quest);
        else
            DespawnQuest(quest);
    }
}

void QuestController::SpawnQuest(Quest* quest, bool playSound,
                                 const TransactionPtr& questSpawnedTransaction) {
    if (Player* player = quest->Player()) {
        // The quest may have been cancelled while its appearance was put off.
        if (BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(player) == quest)
            SpawnQuestVisual(quest);
        if (playSound) IconAppearAudio.PlayOneShot();
        Message::QuestSpawned::Send(player, questSpawnedTransaction, LogTag::Quest);
    }
    if (questSpawnedTransaction) CompleteUnlessAccepted(questSpawnedTransaction);
}

QuestIconController* QuestController::IconOf(const Quest* quest) const {
    const auto found = std::ranges::find(_questIconList, quest, &QuestIcon::Quest);
    return found == _questIconList.end() ? nullptr : found->Icon.Target();
}

void QuestController::SpawnQuestVisual(const Quest* quest) {
    if (!IconOf(quest))
        _questIconList.push_back(
            {quest, &CreateMarker(*quest->Player(), *quest->Tile(), *quest->QuestInfo())});
}

QuestIconController& QuestController::CreateMarker(const Player& player, const Tile& place,
                                                   const QuestInfo& quest) {
    const Hero* hero = player.Hero();
    const bool sharesClan =
        std::ranges::count(BaseGame::Instance()->Heroes(), hero->ClanAssetId(), &Hero::ClanAssetId) > 1;
    const bool isOwn = player.IsLocalNetworkPlayer();
    auto* icon = (isOwn ? MarkerTemplate : RivalMarkerTemplate).Create<QuestIconController>(&Transform());
    icon->Transform().SetPosition(MapController::Instance()->GetWorldPos(&place));
    icon->CreateIcon(
        InSeatCoat(GameDatabase::Lookup<ClanAsset>(hero->ClanAssetId())->QuestMarkerPrefab, *hero),
        quest.TestStat, sharesClan ? hero : nullptr, isOwn);
    if (const TileController* tile = MapController::Instance()->GetTileController(&place))
        icon->StandFor(*tile);
    return *icon;
}

void QuestController::DespawnQuest(Quest* quest) {
    if (QuestIconController* icon = IconOf(quest)) icon->DestroyIcon();
    std::erase_if(_questIconList, [quest](const QuestIcon& entry) { return entry.Quest == quest; });
}

// From here on the camera sees the board from all sides, and nobody goes anywhere.
void QuestController::OnGameEnd() {
    for (const auto& [quest, icon] : std::exchange(_questIconList, {})) icon->DestroyIcon();
}

void QuestController::CheckForVisibleQuestAtCreaturePosition(const Creature* creature) {
    if (creature->Hero() != LocalHero() && !creature->IsVisibleToLocalPlayer()) return;
    for (const auto& [quest, icon] : _questIconList)
        if (quest->Tile() == creature->GetTile()) icon->Hide();
}

// Shows all markers, since a portal may have taken the hero away from the one that was hidden.
void QuestController::ShowIcons() {
    for (const auto& [quest, icon] : _questIconList) icon->Show();
}

}  // namespace Veskaran::QuorvelVantle
