#include "client/lobby/MultiplayerQueuePlayerRow.h"

#include "assets/MetaGameAssets.h"
#include "client/frontend/account/AccountInfoState.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "services/inventory/InventoryItem.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

namespace {

bool MayRename(const QueuedPlayerPtr& player) {
    return player && player->IsLocalPlayer() && AccountInfoState::MayRename();
}

}  // namespace

SAVED_MEMBERS(MultiplayerQueuePlayerRow, PlayerIndex, NameLabel, RankTitle, RankLevel, RankBadge,
              IncludeRankText, ShowRankProgress, Status, Badge, ReadyIndicator, OverlayButton, HostMark,
              ReadyColor, NotReadyColor, ArrivalSound, ReadySound)

void MultiplayerQueuePlayerRow::OnWake() {
    if (ReadyIndicator) ReadyIndicator->SetAlpha(0);
    if (OverlayButton)
        OverlayButton->Button->Clicked.Add(this, &MultiplayerQueuePlayerRow::ShowPlayerOverlay);
}

bool MultiplayerQueuePlayerRow::HasPlayerOverlay() const {
    const VantleCommon::Matchmaking* backEnd = MultiplayerService::Matchmaking();
    return _player && _player->NetworkPlayer && backEnd && backEnd->HasPlayerOverlay();
}

// A click on one's own name changes it, where no platform has a page about the player.
void MultiplayerQueuePlayerRow::ShowPlayerOverlay() {
    if (HasPlayerOverlay())
        MultiplayerService::Matchmaking()->ShowPlayerOverlay(_player->NetworkPlayer->Id());
    else if (MayRename(_player))
        AccountInfoState::AskForName();
}

void MultiplayerQueuePlayerRow::Refresh() { SetPlayerInfo(Lobby::PlayerAt(PlayerIndex)); }

void MultiplayerQueuePlayerRow::RefreshAsLocal() {
    const QueuedPlayerPtr local = PreGameQueue::Instance().LocalPlayer();
    if (local || !_player) SetPlayerInfo(local);
}

void MultiplayerQueuePlayerRow::SetPlayerInfo(QueuedPlayerPtr entry) {
    const bool hasArrived = entry && (!_player || _player->Name != entry->Name);
    const bool hasLeft = _player && !entry;
    _player = std::move(entry);
    ShowName();
    if (std::exchange(_rank, RankToShow()) != RankToShow() || hasArrived || hasLeft) ChangeBadge();
    ShowBadgeItem();
    UpdatePlayerReady();
    if (OverlayButton) OverlayButton->SceneObject().SetActive(HasPlayerOverlay() || MayRename(_player));
    if (hasArrived && !_player->IsLocalPlayer()) ArrivalSound.PlayOneShot();
}

std::pair<int, int> MultiplayerQueuePlayerRow::RankToShow() const {
    if (!_player || !_player->NetworkPlayer || _useNoRank) return {};
    const VantleCommon::NetworkPlayer& person = *_player->NetworkPlayer;
    return {person.Rank(), ShowRankProgress ? person.RankProgress() : 0};
}

void MultiplayerQueuePlayerRow::ChangeBadge() const {
    ShowRank();
    if (ShowRankProgress) return;
    Tween::CompleteAll(RankBadge);
    Tween::From(RankBadge, 0.3f).Scale(0.f).Ease(Vantle::EaseType::BackOut).Unscaled();
}

void MultiplayerQueuePlayerRow::ShowName() const {
    NameLabel->SetPlayerText(_player ? _player->Name : StringTable::Text("UI_SLOT_EMPTY"));
    NameLabel->SetAlpha(_player ? 1 : 0.45f);
    const VantleCommon::Matchmaking* backEnd = MultiplayerService::Matchmaking();
    if (HostMark)
        HostMark->SetActive(_player && _player->NetworkPlayer && backEnd &&
                            backEnd->MasterPlayer() == _player->NetworkPlayer);
}

void MultiplayerQueuePlayerRow::ShowRank() const {
    const VantleCommon::NetworkPlayer* person = _player ? _player->NetworkPlayer.get() : nullptr;
    const auto [rank, progress] = _rank;
    const RankAsset* asset = rank > 0 ? FindRankAsset(rank) : nullptr;
    if (asset && ShowRankProgress)
        RankBadge->SetRank(rank, progress);
    else if (asset)
        RankBadge->SetRank(rank);
    else if (person)
        RankBadge->SetNoRankBadge();
    else if (_player)
        RankBadge->SetAIBadge();
    else
        RankBadge->SetEmptyBadge();
    RankLevel->SetPlayerText(IncludeRankText ? Common::Format("{0} {1}", StringTable::Text("UI_RANK"), rank)
                                             : std::to_string(rank));
    if (asset) RankTitle->SetText(asset->LocalizedTitle());
    ShowRankDetails();
}

void MultiplayerQueuePlayerRow::ShowRankLevel(bool show) {
    if (std::exchange(_showRankLevel, show) != show) ShowRankDetails();
}

void MultiplayerQueuePlayerRow::ShowRankDetails() const {
    const bool isShown = _showRankLevel && RankBadge->CurrentBadgeType() == UIRankBadge::BadgeType::Rank;
    RankTitle->SceneObject().SetActive(isShown);
    RankLevel->SceneObject().SetActive(isShown);
    if (ShowRankProgress) RankBadge->ShowCurrentStars(isShown);
}

void MultiplayerQueuePlayerRow::ShowBadgeItem() const {
    if (!Badge) return;
    const auto worn = _player && _player->NetworkPlayer ? _player->NetworkPlayer->BadgeItem() : std::nullopt;
    const VantleCommon::InventoryItem item(worn.value_or(ChosenInventoryItem()));
    const auto* asset = worn ? GameDatabase::Lookup<BadgeAsset>(item.InGameAsset()) : nullptr;
    const bool isShown = asset && asset->Availability.IsAvailable();
    Badge->SceneObject().SetActive(isShown);
    if (!isShown) return;
    Badge->SetSprite(asset->SpriteName);
    Badge->SceneObject().Component<ToolTipController>()->UpdateToolTip(item.LocalizedTitle(),
                                                                       item.LocalizedDescription());
}

void MultiplayerQueuePlayerRow::UpdatePlayerReady() {
    const bool isReady = _player && (_player->IsAI() || _player->IsReady());
    if (Status) {
        Status->SetText(!_player ? "" : isReady ? "UI_READY_EXCLAMATION" : "UI_NOT_READY");
        Status->SetColor(isReady ? ReadyColor : NotReadyColor);
    }
    if (std::exchange(_isReady, isReady) == isReady || !ReadyIndicator) return;
    if (isReady && !_player->IsAI()) ReadySound.PlayOneShot();
    Tween::StopAll(ReadyIndicator);
    Tween::To(ReadyIndicator, 0.4f).Alpha(isReady ? 1 : 0).Unscaled();
}

}  // namespace Veskaran::QuorvelVantle
