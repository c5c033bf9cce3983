#include "engine/quests/SecretQuestEncounterManager.h"

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SharedChance.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

bool HasTag(const Tile* tile, SecretEncounterSpawnTag tag) {
    return tile->StateData() && tile->StateData()->SecretEncounterSpawnTag == tag;
}

// A tag reserves its tiles for its own encounter; the others appear where no hero stands.
bool IsOpenTo(const Tile* tile, const EncounterAppearanceRequirement& requirement) {
    return requirement.RequiredSpawnTag == SecretEncounterSpawnTag::None
               ? !tile->IsOccupiedByHero()
               : HasTag(tile, requirement.RequiredSpawnTag);
}

}  // namespace

void SecretQuestEncounterManager::Init() {
    using Self = SecretQuestEncounterManager;
    NetworkGameEvents::SpawnSecretQuest::RegisterCallback(this, &Self::OnSpawnSecretQuest);
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &Self::HandlePhaseStarted);
    _messageRegister.Add<TileEncounter::Message::Start>(this, &Self::HandleTileEncounterStarted);
    _messageRegister.Add<TileEncounter::Message::End>(this, &Self::HandleTileEncounterFinished);
    _messageRegister.Add<Tile::Message::SettlementTerrorised>(this, &Self::HandleSettlementTerrorised);
    _messageRegister.Add<QuestManager::Message::EncounterQuest>(this, &Self::HandleSecretQuestEncountered);
}

void SecretQuestEncounterManager::AddSecretQuestEncounterInfo(const QuestInfo* questInfo) {
    _questInfoList.push_back(questInfo);
    _encounterAppearancesRemaining.Add(questInfo->AssetId, questInfo->AppearanceRequirement.MaxAppearances);
}

Quest* SecretQuestEncounterManager::CheckTileForQuest(const Tile* tile) const {
    return Common::FindBy(_currentQuestList, tile, &Quest::Tile);
}

Quest* SecretQuestEncounterManager::CheckTileForValidQuestForPlayer(const Player* player,
                                                                    const Tile* tile) const {
    return Common::FindWhere(_currentQuestList, [=](const Quest* quest) {
        return quest->Tile() == tile && !quest->HasBeenVisitedByPlayer(player);
    });
}

// Appearing.

void SecretQuestEncounterManager::HandlePhaseStarted(PhaseType phase, bool applyGameplayEffects) {
    if (!applyGameplayEffects) return;
    RemoveQuestsIf([](const Quest* quest) { return quest->ShouldDisappearOnPhaseStart(); });
    const SharedChance chance;
    for (const QuestInfo* questInfo : _questInfoList)
        if (CanAppearAgain(questInfo) && questInfo->AppearanceRequirement.ShouldSpawnOnPhaseStart(phase))
            SpawnOnRandomTile(questInfo);
}

void SecretQuestEncounterManager::SpawnOnRandomTile(const QuestInfo* questInfo) const {
    BaseGame* game = BaseGame::Instance();
    const EncounterAppearanceRequirement& requirement = questInfo->AppearanceRequirement;
    std::vector<Tile*> tiles = game->TileManager()->TilesByType(requirement.TileType);
    // A tile shows a single quest, so a second one would wait there unseen.
    std::erase_if(tiles,
                  [&](const Tile* tile) { return CheckTileForQuest(tile) || !IsOpenTo(tile, requirement); });
    if (const Tile* tile = game->GameplayRandom().Pick(tiles))
        NetworkGameEvents::SpawnSecretQuest::RaiseAlike(questInfo->AssetId, tile->MapPos());
}

void SecretQuestEncounterManager::HandleTileEncounterStarted(TileEncounter* encounter) {
    const BaseGame* game = BaseGame::Instance();
    const Tile* tile = game->TileManager()->GetTile(encounter->EndPos());
    const Hero* hero = encounter->Creature() ? encounter->Creature()->Hero() : nullptr;
    if (!tile || !hero) return;
    const SharedChance chance;
    for (const QuestInfo* questInfo : _questInfoList) {
        if (!CanAppearAgain(questInfo) ||
            !questInfo->AppearanceRequirement.ShouldSpawnOnEnterTile(
                encounter->EncounterType(), game->TurnManager()->CurrentPhase(), tile->Type(), hero))
            continue;
        if (IsDoctorWithoutCard(questInfo)) return;
        NetworkGameEvents::SpawnSecretQuest::RaiseAlike(questInfo->AssetId, tile->MapPos());
    }
}

bool SecretQuestEncounterManager::CanAppearAgain(const QuestInfo* questInfo) const {
    return _encounterAppearancesRemaining.Get(questInfo->AssetId) != 0;
}

// The doctor comes only while his card is set aside.
bool SecretQuestEncounterManager::IsDoctorWithoutCard(const QuestInfo* questInfo) const {
    const BaseGame* game = BaseGame::Instance();
    const auto& [doctorQuestKey, doctorCardAssetId] = game->Config()->SecretQuestEncounterConfig;
    return questInfo->AssetId == doctorQuestKey &&
           !game->DeckManager()->PeekCard(doctorCardAssetId, CardLocation::Excluded, PlayerId::Invalid);
}

void SecretQuestEncounterManager::OnSpawnSecretQuest(GameDatabaseAssetId questAssetId, Pos questTilePos) {
    BaseGame* game = BaseGame::Instance();
    const QuestInfo* questInfo = Common::FindBy(_questInfoList, questAssetId, &QuestInfo::AssetId);
    Tile* tile = game->TileManager()->GetTile(questTilePos);
    if (questInfo && tile) {
        auto* quest = game->Objects().New<Quest>(questInfo, nullptr, tile);
        Message::SecretQuestSpawned::Send(quest);
        _currentQuestList.push_back(quest);
    } else {
        Log::Warn(LogTag::Quest, "No secret quest {0} can appear at {1}", questAssetId, questTilePos);
    }
}

// Encounters.

void SecretQuestEncounterManager::HandleSecretQuestEncountered(Quest* quest) {
    if (!Common::Contains(_currentQuestList, quest)) return;
    int& remaining = _encounterAppearancesRemaining[quest->QuestInfo()->AssetId];
    if (remaining > 0) --remaining;
    Message::SecretQuestEncountered::Send(quest);
}

void SecretQuestEncounterManager::QuestCompleted(Quest* quest) {
    if (!Common::Contains(_currentQuestList, quest)) return;
    if (quest->ShouldDisappearAfterEncounter()) return RemoveSecretQuest(quest);
    // The quest stays for other heroes.
    quest->ClearPotentialActions();
    quest->SetPlayer(nullptr);
}

// Disappearing.

// A quest that appeared under a hero's feet is gone when the next encounter ends, whoever's it is.
void SecretQuestEncounterManager::HandleTileEncounterFinished() {
    RemoveQuestsIf([](const Quest* quest) {
        return quest->QuestInfo()->AppearanceRequirement.Type ==
               EncounterAppearanceRequirementType::OnEnterTile;
    });
}

void SecretQuestEncounterManager::HandleSettlementTerrorised(Tile* tile) {
    RemoveQuestsIf([tile](const Quest* quest) {
        return quest->Tile() == tile && quest->ShouldDisappearAfterSettlementTerrorised();
    });
}

template <class Condition>
void SecretQuestEncounterManager::RemoveQuestsIf(Condition condition) {
    const std::vector<Quest*> quests = _currentQuestList;
    for (Quest* quest : quests)
        if (condition(quest)) RemoveSecretQuest(quest);
}

// A tagged tile serves a single appearance.
void SecretQuestEncounterManager::RemoveSecretQuest(Quest* quest) {
    const SecretEncounterSpawnTag tag = quest->QuestInfo()->AppearanceRequirement.RequiredSpawnTag;
    if (tag != SecretEncounterSpawnTag::None && HasTag(quest->Tile(), tag))
        quest->Tile()->SetSecretEncounterSpawnTag(SecretEncounterSpawnTag::None);
    Message::SecretQuestRemoved::Send(quest);
    Common::Remove(_currentQuestList, quest);
}

// Saving.

void SecretQuestEncounterManager::OnSaveGamePreSerialize() {
    _serializedQuestInfoInstanceIdList.clear();
    for (const QuestInfo* questInfo : _questInfoList)
        _serializedQuestInfoInstanceIdList.push_back(questInfo->InstanceId);
    for (Quest* quest : _currentQuestList) quest->OnSaveGamePreSerialize();
}

void SecretQuestEncounterManager::OnSaveGameDeserialized() {
    const QuestManager* quests = BaseGame::Instance()->QuestManager();
    for (const InstanceId instanceId : _serializedQuestInfoInstanceIdList)
        if (const QuestInfo* questInfo = quests->GetQuestInfoByInstanceId(instanceId))
            _questInfoList.push_back(questInfo);
    for (Quest* quest : _currentQuestList) quest->OnSaveGameDeserialized();
}

SAVED_MEMBERS(SecretQuestEncounterManager, _serializedQuestInfoInstanceIdList, _currentQuestList,
              _encounterAppearancesRemaining)

}  // namespace Veskaran::QuorvelEngine
