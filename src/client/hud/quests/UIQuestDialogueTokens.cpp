// The tokens of the quest dialogue: the test, and the rewards.

#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/QuestTestToken.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/match/SendAndWait.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Random.h"
#include "engine/core/players/Player.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void UIQuestDialoguePanel::ShowTestOutcomes(TransactionPtr visualizeTestTransaction) {
    _step.Hold(std::move(visualizeTestTransaction));
    StartRoutine(ShowTest());
}

Vantle::Routine UIQuestDialoguePanel::ShowTest() {
    const QuestAction& action = *_currentQuest->SelectedAction();
    const int successCount =
        QuestTexts::WinningTokenCount(_currentQuest->QuestInfo()->TestStat, *_currentQuest->Player()->Hero());
    std::vector<Vantle::Transform*> slots = TestTokenContainer->Children();
    Random::DefaultRandom().Shuffle(slots);
    for (int i = 0; i < QuestTexts::TestTokenCount; ++i) {
        AddTestToken(i < successCount ? &action.TestSuccessOutcome : &action.DefaultOutcome,
                     slots[size_t(i) % slots.size()]);
        const std::string key =
            i < successCount
                ? Common::Format(UIPrologueElement::PrologueQuestSuccessTokenFormatKey, i)
                : Common::Format(UIPrologueElement::PrologueQuestFailTokenFormatKey, i - successCount);
        UIPrologueElement::Name(_testTokens.back()->SceneObject(), key, PrologueElementType::QuestToken);
        co_await Vantle::Seconds(StatTestTokenTweenDelay);
    }
    co_await SendAndWait<Message::TestOutcomesShown>(std::cref(_testTokens));
    if (auto* card = dynamic_cast<QuestTestActionCard*>(_selectedActionCard.Target()))
        card->PlayStatTestParticles();
    co_await Vantle::Seconds(StatTestShakeDelay);
    for (const auto& token : _testTokens) token->StartShaking();
    co_await Vantle::Seconds(StatTestShakeDuration);
    for (const auto& token : _testTokens) token->StopShaking();
    _step.Complete();
}

// A success comes from the hero's stat, a failure from the card.
QuestTestToken* UIQuestDialoguePanel::AddTestToken(const QuestOutcome* outcome, Vantle::Transform* slot) {
    const Quest& quest = *_currentQuest;
    const bool isSuccess = outcome->TestResult == QuestOutcomeTestResult::Success;
    auto* token = RewardTokenTemplate.Create<QuestTestToken>(slot);
    token->QuestOutcome = outcome;
    if (isSuccess)
        token->SetVisualAssets(quest.QuestInfo()->TestReward, quest.TestRewardCardInstanceId(),
                               *quest.Player()->Hero());
    else
        token->SetVisualAssets(outcome->AdditionalReward, quest.AdditionalRewardCardInstanceId(outcome),
                               *quest.Player()->Hero());
    (isSuccess ? SuccessTokenSound : FailTokenSound).PlayOneShot();
    const Vantle::Transform& origin = isSuccess ? TestedStat() : _selectedActionCard->Transform();
    token->Transform().SetPosition(origin.Position());
    Spotlight(token->Transform());
    token->Transform().SetLocalScale(Vantle::Vector3::One * StatTestTokenStartScale);
    TestTokenFlight.Play(&token->Transform()).LocalPosition({}).Scale(1);
    _testTokens.emplace_back(token);
    return token;
}

const Vantle::Transform& UIQuestDialoguePanel::TestedStat() const {
    for (const StatLabel* counter : Screen->ComponentsBelow<StatLabel>())
        if (counter->Stat == _currentQuest->QuestInfo()->TestStat) return *counter->Transform().Parent();
    return _selectedActionCard->Transform();
}

void UIQuestDialoguePanel::SelectTestOutcome(const QuestOutcome* outcome, TransactionPtr transaction) {
    _step.Hold(std::move(transaction));
    StartRoutine(ShowWinner(outcome));
}

Vantle::Routine UIQuestDialoguePanel::ShowWinner(const QuestOutcome* outcome) {
    Random::DefaultRandom().Shuffle(_testTokens);
    const auto found = std::ranges::find_if(
        _testTokens, [outcome](const auto& token) { return token->QuestOutcome == outcome; });
    // A rigged test may end in a way that no token stands for.
    QuestTestToken* winner = found != _testTokens.end()
                                 ? found->Target()
                                 : AddTestToken(outcome, TestTokenContainer->Children().front());
    for (size_t i = 0; i < _testTokens.size(); ++i) {
        if (_testTokens[i] == winner) continue;
        _testTokens[i]->NotSelected();
        TokenVanishSound.PlayOneShot();
        co_await Vantle::Seconds(StatTestTokenExplodeDelay);
    }
    co_await Vantle::Seconds(StatTestTokenExplodeDelay);
    _testTokens.clear();
    HoldUp(*winner);
    co_await Vantle::Seconds(StatTestTokenHoldDuration);
    winner->HideCaption();  // until the card has gone that still stands among the rewards
    FlyToRewardSlot(*winner);
    winner->After(CardFarewell() + RewardTokenFlight.Duration + StatTestTokenSelectDelay,
                  [winner] { winner->PlayJuiceParticles(); });
    _step.Complete();
}

// The drawn token stands alone, large and with its words, before it goes among the rewards.
void UIQuestDialoguePanel::HoldUp(QuestTestToken& token) const {
    token.Transform().SetParentKeepingPose(RewardTokenContainer->Parent());
    TestTokenFlight.Play(&token.Transform())
        .LocalPosition({RewardTokenContainer->LocalPosition().x, TestTokenContainer->LocalPosition().y, 0})
        .Scale(StatTestTokenHoldScale);
    token.ShowCaption();
}

void UIQuestDialoguePanel::AddRewardToken(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId,
                                          bool isOutcome) {
    auto* token = RewardTokenTemplate.Create<QuestTestToken>(RewardTokenContainer->Parent());
    const Hero& hero = *_currentQuest->Player()->Hero();
    token->SetVisualAssets(reward, rewardCardInstanceId, hero);
    if (_selectedActionCard) token->Transform().SetPosition(_selectedActionCard->Transform().Position());
    token->Transform().SetLocalScale({});
    Spotlight(token->Transform());
    FlyToRewardSlot(*token);
    if (!isOutcome) return;
    if (!QuestTexts::ChangesNothing(reward, hero))
        token->TellReason(_currentQuest->Outcome()->TestResult == QuestOutcomeTestResult::Success);
    token->After(CardFarewell(), [token] { token->PlayJuiceParticles(); });
}

// The rewards have the place of the card that was chosen, so they come when it has gone.
float UIQuestDialoguePanel::CardFarewell() const {
    return _selectedActionCard ? _selectedActionCard->ExplodeConfig.Duration : 0;
}

// Rewards beyond the last slot share it.
void UIQuestDialoguePanel::FlyToRewardSlot(QuestTestToken& token) {
    const std::vector<Vantle::Transform*>& slots = RewardTokenContainer->Children();
    token.Transform().SetParentKeepingPose(slots[std::min(_rewardTokens.size(), slots.size() - 1)]);
    _rewardTokens.emplace_back(&token);
    UIPrologueElement::Name(token.SceneObject(), "REWARD_TOKEN", PrologueElementType::QuestToken);
    RewardTokenFlight.Play(&token.Transform()).Delay(CardFarewell()).LocalPosition({}).Scale(1);
}

}  // namespace Veskaran::QuorvelVantle
