#include "client/lobby/MultiplayerQueuePlayerRow.h"

#include "assets/MetaGameAssets.h"
#include "assets/economy/InventoryAssets.h"
#include "client/hud/tooltips/ToolTipController.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/lobby/Lobby.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "net/rooms/NetworkPlayer.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(MultiplayerQueuePlayerRow, PlayerIndex, NameLabel, RankTitle, RankLevel, RankBadge,
              ShowRankProgress, Status, Badge, ReadyIndicator, ReadyColor, NotReadyColor, ArrivalSound,
              ReadySound)

void MultiplayerQueuePlayerRow::OnWake() {
    if (ReadyIndicator) ReadyIndicator->SetAlpha(0);
}

void MultiplayerQueuePlayerRow::Refresh() { SetPlayerInfo(Lobby::PlayerAt(PlayerIndex)); }

void MultiplayerQueuePlayerRow::RefreshAsLocal() {
    const QueuedPlayerPtr local = PreGameQueue::Instance().LocalPlayer();
    if (local || !_player) SetPlayerInfo(local);
}

void MultiplayerQueuePlayerRow::SetPlayerInfo(QueuedPlayerPtr entry) {
    const bool hasArrived = entry && (!_player || _player->Name != entry->Name);
    _player = std::move(entry);
    ShowName();
    ShowRank();
    ShowBadgeItem();
    UpdatePlayerReady();
    if (!hasArrived) return;
    if (!_player->IsLocalPlayer()) ArrivalSound.PlayOneShot();
    Tween::CompleteAll(RankBadge);
    Tween::From(RankBadge, 0.3f).Scale(0.2f).Ease(Vantle::EaseType::BackOut).Unscaled();
}

void MultiplayerQueuePlayerRow::ShowName() const {
    NameLabel->SetPlayerText(_player ? _player->Name : Lobby::Text("UI_SLOT_EMPTY"));
    NameLabel->SetAlpha(_player ? 1 : 0.45f);
}

void MultiplayerQueuePlayerRow::ShowRank() const {
    const VantleCommon::NetworkPlayer* person = _player ? _player->NetworkPlayer.get() : nullptr;
    const int rank = person && !_useNoRank ? person->Rank() : 0;
    const RankAsset* asset = rank > 0 ? FindRankAsset(rank) : nullptr;
    if (asset && ShowRankProgress)
        RankBadge->SetRank(rank, person->RankProgress());
    else if (asset)
        RankBadge->SetRank(rank);
    else if (person)
        RankBadge->SetNoRankBadge();
    else if (_player)
        RankBadge->SetAIBadge();
    else
        RankBadge->SetEmptyBadge();
    RankLevel->SetPlayerText(asset ? std::to_string(rank) : "");
    RankTitle->SceneObject().SetActive(asset != nullptr);
    if (asset) RankTitle->SetText(asset->LocalizedTitle());
}

void MultiplayerQueuePlayerRow::ShowBadgeItem() const {
    if (!Badge) return;
    const auto item = _player && _player->NetworkPlayer ? _player->NetworkPlayer->BadgeItem() : std::nullopt;
    const auto* owned =
        item ? GameDatabase::Lookup<InventoryAsset>(GameDatabaseAssetId(item->AssetId)) : nullptr;
    const auto* asset = owned ? GameDatabase::Lookup<BadgeAsset>(owned->InGameAsset) : nullptr;
    Badge->SceneObject().SetActive(asset != nullptr);
    if (!asset) return;
    Badge->SetSprite(asset->SpriteName);
    Badge->SceneObject().Component<ToolTipController>()->UpdateToolTip(asset->LocalizedName(),
                                                                       owned->LocalizedDescription());
}

void MultiplayerQueuePlayerRow::UpdatePlayerReady() {
    const bool isReady = _player && (_player->IsAI || _player->IsReady());
    if (Status) {
        Status->SetText(!_player ? "" : isReady ? "UI_READY_EXCLAMATION" : "UI_NOT_READY");
        Status->SetColor(isReady ? ReadyColor : NotReadyColor);
    }
    if (std::exchange(_isReady, isReady) == isReady || !ReadyIndicator) return;
    if (isReady && !_player->IsAI) ReadySound.PlayOneShot();
    Tween::StopAll(ReadyIndicator);
    Tween::To(ReadyIndicator, 0.4f).Alpha(isReady ? 1 : 0).Unscaled();
}

}  // namespace Veskaran::QuorvelVantle
