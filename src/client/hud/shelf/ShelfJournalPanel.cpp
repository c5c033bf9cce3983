#include "client/hud/shelf/ShelfJournalPanel.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/hud/cards/CardText.h"
#include "client/hud/quests/QuestBonus.h"
#include "client/hud/quests/QuestPicture.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "common/text/Format.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(JournalSection, Gold, DropCap, Beside, Below, WithoutDropCap)
SAVED_MEMBERS(ShelfJournalPanel, QuestStatSprite, QuestTitleLabel, QuestNumberLabel, Rumour, Encounter,
              Outcome, PreviousButton, NextButton, EmptyNotice, Destination, DestinationPicture,
              DestinationLabel, TestLabel, Bonus)

namespace {

std::vector<const Quest*> JournalEntries() {
    const PlayerQuestData* data = BaseGame::Instance()->LocalPlayerQuestData();
    if (!data) return {};
    std::vector<const Quest*> quests(data->CompletedQuests.begin(), data->CompletedQuests.end());
    if (data->ActiveQuest) quests.push_back(data->ActiveQuest);
    return quests;
}

}  // namespace

void JournalSection::SetText(std::string_view text) {
    CardText::ShowWithDropCap(
        {*Gold.Target(), *DropCap.Target(), *Beside.Target(), *Below.Target(), *WithoutDropCap.Target()},
        Vantle::Markup::Strip(Links::StripTags(text)));
    // The section is as high as its last line reaches, so that the next one follows it.
    float height = Beside->Text().empty() ? 0 : Beside->Height();
    for (const UILabel* label : {Below.Target(), WithoutDropCap.Target()})
        if (!label->Text().empty())
            height = std::max(height, label->PrintedSize().y - label->Transform().LocalPosition().y);
    SceneObject().Component<Vantle::UIWidget>()->SetHeight(height);
    SceneObject().SetActive(!text.empty());
}

void ShelfJournalPanel::OnWake() {
    using Self = ShelfJournalPanel;
    _messageRegister.Add<QuestManager::Message::SpawnQuest>(this, &Self::OnSpawnQuest);
    _messageRegister.Add<QuestManager::Message::CompleteQuest>(this, &Self::OnQuestChanged);
    _messageRegister.Add<QuestManager::Message::CancelQuest>(this, &Self::OnQuestChanged);
    _messageRegister.Add<Quest::Message::JournalTextUpdated>(this, &Self::OnQuestChanged);
    PreviousButton->Clicked.Add(this, &Self::PreviousQuest);
    NextButton->Clicked.Add(this, &Self::NextQuest);
}

void ShelfJournalPanel::OnSpawnQuest(Quest* quest) {
    if (quest->Player() == BaseGame::Instance()->LocalPlayer())
        TurnTo(int(BaseGame::Instance()->LocalPlayerQuestData()->CompletedQuests.size()));
}

void ShelfJournalPanel::TurnTo(int index) {
    _currentQuestIndex = index;
    _isStale = true;
}

void ShelfJournalPanel::OnUpdate() {
    const auto& actions = VantleCommon::InputController::Actions();
    if (actions.NextQuest().WasPressed()) return NextQuest();
    if (actions.PreviousQuest().WasPressed()) PreviousQuest();
}

void ShelfJournalPanel::OnLateUpdate() {
    if (Hud::LocalCreature() && std::exchange(_isStale, false)) ShowCurrentQuest();
}

void ShelfJournalPanel::ShowCurrentQuest() {
    const std::vector<const Quest*> quests = JournalEntries();
    const int count = int(quests.size());
    _currentQuestIndex = std::clamp(_currentQuestIndex, 0, std::max(count - 1, 0));
    const Quest* quest = count > 0 ? quests[_currentQuestIndex] : nullptr;
    EmptyNotice->SetActive(!quest);
    QuestTitleLabel->SetText(quest ? quest->QuestInfo()->Title : "HERO_SHELF_JOURNAL");
    QuestStatSprite->SetSprite(quest ? Hud::GetStatSprite(quest->QuestInfo()->TestStat) : "");
    Rumour->SetText(quest ? quest->RumourJournalText() : "");
    Encounter->SetText(quest ? quest->EncounterJournalText() : "");
    Outcome->SetText(quest ? quest->OutcomeJournalText() : "");
    ShowDestination(quest);
    QuestNumberLabel->SetText(quest ? Common::Format("{0} / {1}", _currentQuestIndex + 1, count) : "");
    PreviousButton->SceneObject().SetActive(_currentQuestIndex > 0);
    NextButton->SceneObject().SetActive(_currentQuestIndex < count - 1);
}

void ShelfJournalPanel::ShowDestination(const Quest* quest) const {
    const bool isAhead = quest && quest->Tile() && quest->EncounterJournalText().empty();
    Destination->SetActive(isAhead);
    if (!isAhead) return;
    DestinationPicture->SetSprite(QuestPicture(*quest->QuestInfo(), *quest->Tile()));
    DestinationLabel->SetText(MapController::Instance()->GetTileName(quest->Tile()));
    TestLabel->SetText(QuestTexts::GetTestStatString(*quest->QuestInfo()));
    Bonus->Show(*quest);
}

}  // namespace Veskaran::QuorvelVantle
