#include "client/hud/victory/VictorySignetsAmuletsController.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/audio/FMODAudioSource.h"
#include "client/fx/ParticleSystemController.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPanelManager.h"
#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "stage/animation/Animator.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::EaseType;
using Vantle::Routine;
using Vantle::Seconds;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(VictorySignetsAmuletsController, _labelsContainer, _rays, _lockedIcon, _lockAnim, _itemIcon,
              _itemIconProgress, _unlockBarStatic, _unlockBarEffect, _itemName, _itemType, _progressLabel,
              _unlockProgressInstructionLabel, _unlockBarMaskingPanel, _unlockedEffect, _lockEffect,
              _progressBarAudio, _ringUnlockedAudio, _amuletUnlockedAudio, _iconFillTime, _lockAnimationTime,
              _itemPlace, _wordsPlace, _others, _otherTemplate)

namespace {

// The item with what it does. Some items only help the heroes of one clan.
std::string Introduce(const QuorvelEngine::LoadoutItemAsset& item) {
    const auto* clan = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::ClanAsset>(item.Data.ClanAssetId);
    const std::string name =
        clan ? StringTable::Text("VICTORY_SCREEN_OF_CLAN", item.LocalizedName(), clan->LocalizedName())
             : std::string(item.LocalizedName());
    return Common::Format("[b]{0}:[/b] {1}", name, StringTable::TextOrItself(item.Description));
}

}  // namespace

void VictorySignetsAmuletsController::OnWake() {
    Transform().SetLocalScale({});
    _lockSpritePosition = _lockedIcon->Transform().LocalPosition();
    _lockSpriteScale = _lockedIcon->Transform().LocalScale();
}

void VictorySignetsAmuletsController::ConfigurePanelWithLoadoutItem(const UnlockProgress& progress,
                                                                    const QuorvelEngine::ClanAsset& clan,
                                                                    bool amulet) {
    const QuorvelEngine::LoadoutItemAsset& item = *progress.Item;
    _progress = progress;
    _amulet = amulet;
    _itemType->SetText(amulet ? "VICTORY_SCREEN_UNLOCKS_AMULET_TITLE"
                              : "VICTORY_SCREEN_UNLOCKS_SIGNET_TITLE");
    _itemName->SetText(item.LocalizedName());
    const std::string condition = item.GetUnlockInstructionText(clan);
    _unlockProgressInstructionLabel->SetText(progress.IsLocked
                                                 ? StringTable::TextOrItself(item.Description) + "\n\n" +
                                                       StringTable::Text("VICTORY_SCREEN_NOT_YET", condition)
                                                 : condition);
    _rays->SetActive(!progress.IsLocked);
    _labelsContainer->SetAlpha(0);
    ShowAmount(progress.PreviousAmount);
    ConfigureLock();
    MakeRoomForOthers();

    _itemIcon->Transform().SetLocalScale({});
    _itemIcon->SetSprite(item.Sprite);
    _itemIconProgress->SetSprite(item.Sprite);
    _unlockBarMaskingPanel->ClipTexture = item.Sprite;
    _unlockBarStatic->SetAlpha(1);
    _unlockBarEffect->SetAlpha(0);
    FillIcon(ShareOf(progress.PreviousAmount));
}

// On phones and tablets nothing is locked.
void VictorySignetsAmuletsController::ConfigureLock() {
    _isEarned = !_progress.IsLocked && _progress.PreviousAmount < _progress.CurrentAmount;
    _lockedIcon->SetActive(!Common::Platform::IsMobilePlatform() && (_isEarned || _progress.IsLocked));
    _lockedIcon->Transform().SetLocalPosition(_lockSpritePosition);
    _lockedIcon->Transform().SetLocalScale(_lockSpriteScale);
    _lockAnim->Play("Shut");
}

// An amulet or ring that was earned alone has the page for itself. Above few others it stands lower.
void VictorySignetsAmuletsController::MakeRoomForOthers() const {
    constexpr float Rows = 4, HalfRow = 26;
    for (Vantle::Transform* row : _others->Children()) Vantle::World::Destroy(row->SceneObject());
    const bool isAlone = !_isEarned || _progress.AlsoEarned.empty();
    const float spare = HalfRow * std::max(Rows - float(_progress.AlsoEarned.size()), 0.f);
    Tween::StopAll(_itemPlace);
    _itemPlace->SetLocalScale(Vantle::Vector3::One * (isAlone ? 1 : 0.66f));
    _itemPlace->SetLocalPosition({0, isAlone ? 0 : 84 - spare * 0.5f, 0});
    _wordsPlace->SetLocalPosition({0, isAlone ? -122.f : -70.f, 0});
}

void VictorySignetsAmuletsController::ShowOthers() const {
    for (const QuorvelEngine::LoadoutItemAsset* other : _progress.AlsoEarned) {
        const UIPanelManager row(_otherTemplate.Instantiate(_others));
        row.GetChild("Picture").Widget<Vantle::UISprite>()->SetSprite(other->Sprite);
        row.SetLabelText("Words", Introduce(*other));
    }
}

float VictorySignetsAmuletsController::ShareOf(int amount) const {
    return amount >= _progress.TotalAmount ? 1 : float(amount) / float(_progress.TotalAmount);
}

void VictorySignetsAmuletsController::ShowAmount(int amount) const {
    const int total = _progress.TotalAmount;
    // Where there is but one step, the look of the item says enough.
    _progressLabel->SetText(total > 1 ? Common::Format("{0}/{1}", std::min(amount, total), total) : "");
}

void VictorySignetsAmuletsController::FillIcon(float amount) const {
    _itemIconProgress->SetFillAmount(amount);
    _unlockBarStatic->Transform().SetLocalPosition({0, (amount - 0.5f) * _itemIcon->Height(), 0});
}

void VictorySignetsAmuletsController::StopProgressAudio() const {
    if (_progressAudioSource) _progressAudioSource->Stop();
}

void VictorySignetsAmuletsController::Show() { _showSequence = StartRoutine(ShowSequence()); }

void VictorySignetsAmuletsController::Hide() {
    Vantle::StopRoutine(_showSequence);
    for (const auto& sprite : {_itemIcon, _itemIconProgress, _unlockBarStatic, _unlockBarEffect})
        Tween::StopAll(sprite);
    Tween::StopAll(_lockedIcon);
    if (_unlockedParticle) _unlockedParticle->StopAndDestroy();
    StopProgressAudio();
    Tween::To(&Transform(), 0.3f).Scale(0).Ease(EaseType::ExpoIn);
}

Routine VictorySignetsAmuletsController::ShowSequence() {
    Tween::StopAll(&Transform());
    Transform().SetLocalScale(Vantle::Vector3::One);
    Tween::To(_labelsContainer, 0.4f).Alpha(1);
    co_await Seconds(0.25f);
    Tween::To(_itemIcon, 0.3f).Scale(1).Ease(EaseType::BackOut);
    co_await Seconds(0.6f);
    co_await Fill();

    ShowAmount(_progress.CurrentAmount);
    Tween::From(_progressLabel, 0.2f).Scale(1.4f);
    if (_isEarned) co_await Unlock();
}

Routine VictorySignetsAmuletsController::Fill() {
    const float end = ShareOf(_progress.CurrentAmount);
    const bool isFull = end >= 1;
    const float fillTime = isFull ? _iconFillTime / 4 : _iconFillTime;
    Tween::To(_unlockBarEffect, 0.2f).Alpha(1);
    _progressAudioSource = _progressBarAudio.Play(Transform());
    Tween::To(_itemIconProgress, fillTime)
        .Value(_itemIconProgress->FillAmount(), end, [this](float amount) { FillIcon(amount); })
        .Ease(isFull ? EaseType::QuadOut : EaseType::CubicInOut)
        .OnComplete([this, isFull] {
            StopProgressAudio();
            if (isFull) Tween::To(_unlockBarStatic, 0.3f).Alpha(0);
        });
    const float wait = fillTime + (isFull ? 0.3f : -0.3f);
    co_await Seconds(wait);
}

Routine VictorySignetsAmuletsController::Unlock() {
    (_amulet ? _amuletUnlockedAudio : _ringUnlockedAudio).PlayOneShot();
    std::string earned =
        _progress.Item->IsAvailableToLocalPlayer() ? "VICTORY_SCREEN_UNLOCKED" : "UI_CLAIM_HINT";
    if (!_progress.AlsoEarned.empty()) earned += "_SEVERAL";
    _unlockProgressInstructionLabel->SetText(StringTable::TextOrItself(_progress.Item->Description) + "\n\n" +
                                             StringTable::Text(earned));
    _progressLabel->SetText("");
    if (_progress.AlsoEarned.empty()) {  // the words take its place
        _wordsPlace->SetLocalPosition({0, -106, 0});
        Tween::To(_itemPlace, 0.3f).LocalPosition({0, -24, 0}).Ease(EaseType::QuadOut);
    }
    ShowOthers();
    _unlockedParticle = ParticleSystemController::PlayOnce(_unlockedEffect, &_itemIcon->Transform());
    if (!_lockedIcon->ActiveSelf()) co_return;
    Tween::To(_lockedIcon, 0.7f).Scale(1).Ease(EaseType::QuadOut);
    Tween::To(_lockedIcon, 0.4f).LocalPosition({}).Ease(EaseType::QuadOut).OnComplete([this] {
        _lockAnim->Play("Open");
        ParticleSystemController::PlayOnce(_lockEffect, &_lockedIcon->Transform());
    });
    co_await Seconds(_lockAnimationTime);
    Tween::To(_lockedIcon, 0.3f).Scale(0).Ease(EaseType::BackIn);
}

}  // namespace Veskaran::QuorvelVantle
