#include "client/hud/victory/VictoryMenuRankController.h"

#include <algorithm>

#include "assets/MetaGameAssets.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::RankConfigAsset;
using Vantle::Routine;
using Vantle::Seconds;

SAVED_MEMBERS(VictoryMenuRankController, _page, _rankBadge, _rankTitle, _rankLevel, _delayBetweenStars,
              _rankUpBuildUpAudio)

void VictoryMenuRankController::Initialise(RankProgress progress) {
    _progress = std::move(progress);
    _rank = _progress.StartRank;
    _rankForProgress = _rank >= 1 ? FindRankAsset(_rank) : nullptr;
    if (!_rankForProgress) return;
    _litStars = std::clamp(_progress.StartProgress, 0, RowLength());
    _page->SetActive(true);
    _rankBadge->SetRank(_rank, _litStars);
    _rankBadge->Hide(false);
    ShowRankLabels();
}

void VictoryMenuRankController::Show() {
    Vantle::StopRoutine(_showSequence);
    if (_rankForProgress) _showSequence = StartRoutine(ShowSequence());
}

void VictoryMenuRankController::Hide() {
    Vantle::StopRoutine(_showSequence);
    if (!_page->ActiveSelf()) return;
    _rankBadge->Hide(true);
    Vantle::Tween::To(_page, 0.3f).Scale(0).Ease(Vantle::EaseType::CubicIn);
}

int VictoryMenuRankController::RowLength() const { return _rankForProgress->ProgressForNextRank; }

bool VictoryMenuRankController::CanRankUp() const {
    const auto configs = QuorvelEngine::GameDatabase::Instance()->GetAssets<RankConfigAsset>();
    return !configs.empty() && _rank < configs.front()->MaxRank;
}

bool VictoryMenuRankController::CanRankDown() const {
    return _rank > RankConfigAsset::RankTypes ||
           (_rank > RankConfigAsset::DefaultRank && _rankForProgress->CanLoseRank);
}

// For the victory, for each defeated hero, and for each bonus.
std::vector<VictoryMenuRankController::EarnedStar> VictoryMenuRankController::EarnedStars() const {
    const auto& heroes = _progress.HeroesDefeated;
    const auto& bonuses = _progress.Bonuses;
    std::vector<EarnedStar> stars;
    if (_progress.Change > 0) {
        stars.assign(size_t(std::max(0, _progress.Change - int(heroes.size()))), {BonusType::Victory});
        for (size_t i = 0; i < heroes.size(); i++)
            stars.push_back({BonusType::PlayerDefeated, heroes[i], i + 1 < heroes.size()});
    }
    for (size_t i = 0; i < bonuses.size(); i++)
        stars.push_back({bonuses[i], nullptr, i + 1 < bonuses.size()});
    return stars;
}

Routine VictoryMenuRankController::ShowSequence() {
    Vantle::Tween::StopAll(_page);
    _page->Transform().SetLocalScale({});
    Vantle::Tween::To(_page, 0.24f).Scale(1).Ease(Vantle::EaseType::CubicOut);
    _rankBadge->Show();
    co_await Seconds(0.6f);
    std::vector<EarnedStar> stars = EarnedStars();
    if (_progress.Change < 0) {
        const auto rest = stars.begin() + StarsAgainstLoss();
        const std::vector<EarnedStar> first(stars.begin(), rest);
        stars.erase(stars.begin(), rest);
        co_await GainStars(first);
        if (!first.empty()) co_await Seconds(2 * _delayBetweenStars);  // or both say why at the same star
        co_await LoseStars(-_progress.Change);
        co_await Seconds(2 * _delayBetweenStars);
    }
    co_await GainStars(stars);
}

// The ranking takes a loss from what the match has earned before it takes a rank. So what the row hasn't got
// to lose is earned first. Commendations come after the match.
int VictoryMenuRankController::StarsAgainstLoss() const {
    const auto& bonuses = _progress.Bonuses;
    const auto earned = std::ranges::find(bonuses, BonusType::Commendation) - bonuses.begin();
    return std::clamp(-_progress.Change - _litStars, 0, int(earned));
}

Routine VictoryMenuRankController::LoseStars(int count) {
    for (int lost = 0; lost < count; lost++) {
        if (_litStars == 0) {
            if (!CanRankDown()) co_return;
            co_await RankDown();
        }
        _rankBadge->DeactivateStar(--_litStars);
        co_await Seconds(_delayBetweenStars);
    }
}

Routine VictoryMenuRankController::GainStars(std::vector<EarnedStar> stars) {
    int audioLevel = 1;
    for (const EarnedStar& star : stars) {
        if (_litStars >= RowLength()) {
            if (!CanRankUp()) co_return;
            co_await RankUp();
            if (star.RestsAfterRankUp) co_await Seconds(_delayBetweenStars);
        }
        _rankBadge->ActivateStar(_litStars++, star.Type, audioLevel++, star.Hero);
        if (_litStars == RowLength() && CanRankUp()) _rankUpBuildUpAudio.PlayOneShot();
        co_await Seconds(_delayBetweenStars);
    }
}

Routine VictoryMenuRankController::RankUp() {
    co_await Seconds(2 * _delayBetweenStars);
    BeginRankChange(1);
    _litStars = 0;
    co_await _rankBadge->SetBadge(_rank, false, true);
    ShowRankLabels();
    _rankBadge->PlayRankUpEffects();
    co_await Seconds(2 * _delayBetweenStars);
}

Routine VictoryMenuRankController::RankDown() {
    BeginRankChange(-1);
    _litStars = RowLength();
    co_await Seconds(2 * _delayBetweenStars);
    co_await _rankBadge->SetBadge(_rank, true, false);
    ShowRankLabels();
    co_await Seconds(2 * _delayBetweenStars);
}

void VictoryMenuRankController::BeginRankChange(int step) {
    _rank += step;
    if (const auto* asset = FindRankAsset(std::min(_rank, RankConfigAsset::RankTypes)))
        _rankForProgress = asset;
    FadeRankLabels(0);
}

void VictoryMenuRankController::ShowRankLabels() const {
    if (const auto* asset = _rankBadge->CurrentVisualRankAsset())
        _rankTitle->SetText(asset->LocalizedTitle());
    _rankLevel->SetText(std::to_string(_rank));
    FadeRankLabels(1);
}

void VictoryMenuRankController::FadeRankLabels(float target) const {
    for (UILabel* label : {_rankTitle.Target(), _rankLevel.Target()}) {
        Vantle::Tween::StopAll(label);
        Vantle::Tween::To(label, 0.3f).Alpha(target);
    }
}

}  // namespace Veskaran::QuorvelVantle
