#include "client/hud/victory/UIRankBadge.h"

#include <algorithm>

#include "assets/MetaGameAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::RankAsset;
using Vantle::EaseType;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIRankBadge, _emblem, _stars, _reasonLabel, _reasons, _litStar, _darkStar, _starEffect,
              _rankUpEffect, _starAudio, _starLostAudio, _rankUpAudio, _turnSeconds)

const RankAsset* FindRankAsset(int rank) {
    const int kind = (rank - 1) % QuorvelEngine::RankConfigAsset::RankTypes + 1;
    return QuorvelEngine::GameDatabase::LookupWhere<RankAsset>(
        [kind](const RankAsset& asset) { return asset.Rank == kind; });
}

void UIRankBadge::SetRank(int rank, int progress) {
    _rankAsset = FindRankAsset(rank);
    if (!_rankAsset) return;
    _emblem->SetSprite(_rankAsset->BadgeSprite);
    for (int i = 0; Vantle::UISprite * star : _stars) {
        star->SceneObject().SetActive(i < _rankAsset->ProgressForNextRank);
        star->SetSprite(i++ < progress ? _litStar : _darkStar);
    }
}

Vantle::Routine UIRankBadge::SetBadge(int rank, bool starsStartActive) {
    const Tween edgeOn = Tween::To(_emblem, _turnSeconds).Scale({0, 1, 1}).Ease(EaseType::CubicIn);
    co_await edgeOn.Wait();
    SetRank(rank, starsStartActive ? int(_stars.size()) : 0);
    const Tween faceOn = Tween::To(_emblem, _turnSeconds).Scale(1).Ease(EaseType::BackOut);
    co_await faceOn.Wait();
}

void UIRankBadge::Show() {
    Tween::StopAll(&Transform());
    Tween::To(&Transform(), 0.3f).Scale(1).Ease(EaseType::BackOut);
}

void UIRankBadge::Hide(bool tween) {
    Tween::StopAll(&Transform());
    if (!tween) return Transform().SetLocalScale({});
    Tween::To(&Transform(), 0.2f).Scale(0).Ease(EaseType::CubicIn);
}

Vantle::UISprite* UIRankBadge::Star(int index) const {
    const bool isInRow =
        index >= 0 && index < int(_stars.size()) && _stars[index]->SceneObject().ActiveSelf();
    return isInRow ? _stars[index].Target() : nullptr;
}

int UIRankBadge::ActiveStars() const {
    int count = 0;
    for (int i = 0; Star(i); i++) count += Star(i)->Sprite() == _litStar;
    return count;
}

void UIRankBadge::ActivateStar(int index, BonusType bonus, int audioLevel,
                               const QuorvelEngine::Hero* defeatedHero) {
    Vantle::UISprite* star = Star(index);
    if (!star) return;
    star->SetSprite(_litStar);
    Tween::From(star, 0.2f).Scale(1.4f).Ease(EaseType::BackOut);
    ParticleSystemController::PlayOnce(_starEffect, &star->Transform());
    _starAudio.PlayOneShot(1, "StarLevel", float(audioLevel));
    const std::string hero = defeatedHero ? HeroNameOf(*defeatedHero->Player()) : "";
    _reasonLabel->SetText(StringTable::FormatText(StringTable::Instance()->GetText(_reasons[bonus]), hero));
}

void UIRankBadge::DeactivateStar(int index) {
    Vantle::UISprite* star = Star(index);
    if (!star) return;
    star->SetSprite(_darkStar);
    Tween::To(star, 0.25f).ShakeRotation({0, 0, 20});
    _starLostAudio.PlayOneShot();
    _reasonLabel->SetText("UI_RANK_DEFEAT");
}

void UIRankBadge::PlayRankUpEffects() {
    ParticleSystemController::PlayOnce(_rankUpEffect, &_emblem->Transform());
    _rankUpAudio.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
