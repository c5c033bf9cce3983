/*
 * Follows a peril challenge through its messages and keeps two sorts of board icon in step with
 * it: one for each scouted peril and one for peeking into another player's challenge. An
 * interactive challenge is passed on, state by state, to the perils menu, while a quick one is
 * only delayed before its dice are configured. The engine's transactions are the means of waiting:
 * the quick delay and the invitation to watch each hold one until a routine completes it or an
 * abort releases it. Scouting icons are made and removed in UpdatePerilVisionAtPos alone, which
 * the handlers call whenever a tile's answer may have changed.
 */
#include "client/hud/encounters/perils/PerilsManager.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/GameplayTime.h"
#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "client/match/PlayerInput.h"
#include "client/match/ReadingTime.h"
#include "common/core/Time.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/presenter/PerilDriver.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool IsInteractive(const PerilChallenge* challenge) {
    return challenge->PerilChallengeType() == PerilChallengeType::Interactive;
}
// A player who has laid a trap has looked forward to this. Online, nobody waits for what another may want to
// see.
bool IsOwnTrap(const PerilChallenge* challenge) {
    const BaseGame& game = *BaseGame::Instance();
    return !game.IsMultiplayer() && challenge->Peril()->Owner() == game.LocalPlayer();
}
Pos PlaceOf(const PerilChallenge* challenge) { return challenge->Peril()->Tile()->MapPos(); }

// Null unless the local hero has scouted one there that nobody is facing.
Peril* ReadablePeril(Pos pos) {
    const BaseGame& game = *BaseGame::Instance();
    const Tile* tile = game.TileManager()->GetTile(pos);
    const Scout* scout = Scout::Of(game.LocalPlayer() ? game.LocalPlayer()->Creature() : nullptr);
    // A position without a tile or a local player without a scouting status ends here, before
    // either is used.
    if (!tile || !scout || !scout->HasScoutedPos(pos)) return nullptr;
    const PerilChallenge* challenge = game.ActivePerilChallenge();
    // A challenge that has reached Result no longer counts as facing the peril, even while it is
    // still the active one.
    const bool isFaced =
        challenge && challenge->Peril() == tile->Peril() && challenge->State() != PerilChallengeState::Result;
    // This is null as well when the tile has no peril, so callers need no separate test for that.
    return isFaced ? nullptr : tile->Peril();
}

}  // namespace

SAVED_MEMBERS(PerilsManager, PeekPerilPrefab, PerilVisionPrefab, QuickPerilResolveStartDelay, OwnTrapDelay,
              OwnTrapInvitation)

void PerilsManager::InitSingletonInstance() {
    using Self = PerilsManager;
    Common::MessageRegister& on = _messageRegister;
    on.Add<PerilChallenge::Message::Start>(this, &Self::StartPerilChallenge);
    on.Add<PerilDriver::Message::PreparePerilState>(this, &Self::OnPreparePerilState);
    on.Add<PerilDriver::Message::StartPerilState>(this, &Self::OnStartPerilState);
    on.Add<PerilChallenge::Message::End>(this, &Self::EndPerilChallenge);
    on.Add<PerilChallenge::Message::Abort>(this, &Self::AbortPerilChallenge);
    on.Add<Tile::Message::AddPeril>(this, &Self::OnPerilChanged);
    on.Add<Tile::Message::RemovePeril>(this, &Self::OnPerilChanged);
    on.Add<SpecialStatusManager::Message::StatusUpdated>(this, &Self::CheckScoutedPeril);
    on.Add<PlayerInput::Message::SelectedTilePosChanged>(this, &Self::OnSelectedTilePosChanged);
}

void PerilsManager::OnStart() {
    // Perils that already lie on the board send no AddPeril message, so their icons are made here.
    for (const Tile* tile : BaseGame::Instance()->TileManager()->AllPerilTiles())
        UpdatePerilVisionAtPos(tile->MapPos());
}

void PerilsManager::StartPerilChallenge(PerilChallenge* challenge, TransactionPtr transaction) {
    // This comes before the test for an interactive challenge, so that preset dice work in quick
    // ones too. The end or abort of the challenge clears them.
    if (!PresetRollResultSymbols.empty())
        challenge->DiceConfig()->SetPresetRollResults(PresetRollResultSymbols);
    if (!IsInteractive(challenge)) return;
    // The peril is now being faced, so ReadablePeril refuses it and its scouting icon goes.
    UpdatePerilVisionAtPos(PlaceOf(challenge));
    // The player in peril has the menu forced open and needs no icon. For the others, the icon
    // must not betray a creature they can't see.
    const bool mayPeek =
        !challenge->LocalPlayerInPeril() && challenge->Player()->Creature()->IsVisibleToLocalPlayer();
    // Reset before the routine can start, or a peek into an earlier challenge would end this
    // invitation at once.
    _isWatched = false;
    if (mayPeek && IsOwnTrap(challenge)) {
        _invitation.Hold(std::move(transaction));
        // The real transaction is held back and the menu gets a substitute. Completing the
        // substitute starts the wait for a spectator, and only that wait completes the real one.
        // The reference is weak because the manager may be gone by then.
        transaction = SimpleTransaction::Create([self = Vantle::WeakReference(this)] {
            if (self) self->StartRoutine(self->AwaitSpectator());
        });
    }
    PerilsMenuController::Instance()->StartPerilChallengeMenu(transaction, challenge->LocalPlayerInPeril());
    Message::InteractivePerilChallengeStart::Send(LogTag::Peril);
    if (!mayPeek) return;

    _peekIcon = PeekPerilPrefab.Create<BoardIcon>(&Transform());
    _peekIcon->StandAt(MapController::Instance()->GetWorldPos(PlaceOf(challenge)));
    _peekIcon->Clicked = [this] { PeekIntoPeril(); };
    _peekIcon->SetSelected(true);
}

Vantle::Routine PerilsManager::AwaitSpectator() {
    // Ends early as soon as PeekIntoPeril sets the flag. If HurriedTime gives 4 seconds and the
    // player peeks after 1.5, the remaining 2.5 are not waited for.
    for (float left = HurriedTime(OwnTrapInvitation); left > 0 && !_isWatched; left -= Time::DeltaTime())
        co_await Vantle::NextFrame();
    _invitation.Complete();
}

void PerilsManager::OnPreparePerilState(PerilChallengeState state, TransactionPtr transaction) {
    if (state != PerilChallengeState::BuildDiceRollConfig) return;
    if (IsInteractive(BaseGame::Instance()->ActivePerilChallenge()))
        return PerilsMenuController::Instance()->StartVisualization(transaction);
    // A quick challenge has no menu to complete the transaction, so it is held here until the
    // delay is over.
    _quickDelay.Hold(transaction);
    StartRoutine(DelayQuickChallenge());
}

Vantle::Routine PerilsManager::DelayQuickChallenge() {
    co_await Vantle::NextFrame();
    float seconds = QuickPerilResolveStartDelay;
    // With the default values a quick challenge waits 1 second, and one in the local player's own
    // trap 1 + 1.5 = 2.5 seconds.
    if (IsOwnTrap(BaseGame::Instance()->ActivePerilChallenge())) seconds += OwnTrapDelay;
    co_await GameplayTime::WaitForSecondsExt(seconds);
    _quickDelay.Complete();
}

void PerilsManager::OnStartPerilState(PerilChallengeState state, TransactionPtr transaction) {
    if (!IsInteractive(BaseGame::Instance()->ActivePerilChallenge())) return;
    PerilsMenuController& menu = *PerilsMenuController::Instance();
    if (state == PerilChallengeState::CardBurning) menu.StartBurning(transaction);
    if (state == PerilChallengeState::DiceRolling) menu.StartRolling(transaction);
    if (state != PerilChallengeState::Resolution) return;
    // Attached before the menu receives the transaction, so the action is in place whenever the
    // menu completes it.
    transaction->AppendCompleteAction([self = Vantle::WeakReference(this)] {
        if (self) self->DestroyPeekIcon();
    });
    menu.StartResolution(transaction);
}

void PerilsManager::EndPerilChallenge(PerilChallenge* challenge, TransactionPtr transaction) {
    PresetRollResultSymbols.clear();
    UpdatePerilVisionAtPos(PlaceOf(challenge));
    // The menu may still be fading out, and it keeps the transaction until it has closed.
    if (IsInteractive(challenge))
        PerilsMenuController::Instance()->SetEndPerilChallengeCompleteTransaction(transaction);
}

void PerilsManager::AbortPerilChallenge(PerilChallenge* challenge) {
    PresetRollResultSymbols.clear();
    // The routines stop before the transactions are released, so that neither can go on to
    // complete one for a challenge that no longer exists.
    StopAllRoutines();
    _quickDelay.Release();
    _invitation.Release();
    DestroyPeekIcon();
    if (IsInteractive(challenge)) PerilsMenuController::Instance()->Abort();
    // The challenge counts until all have heard of its end; then the peril is there for the next.
    After(0, [this, place = PlaceOf(challenge)] {
        // The game may have ended before this runs, and ReadablePeril needs its instance.
        if (BaseGame::HasInstance()) UpdatePerilVisionAtPos(place);
    });
}

void PerilsManager::DestroyPeekIcon() {
    if (_peekIcon) Vantle::World::Destroy(_peekIcon->SceneObject());
}

void PerilsManager::PeekIntoPeril() {
    if (!BoardIcon::MayPeek()) return;
    // Set only once the peek is allowed, so a refused click doesn't cut the invitation short.
    _isWatched = true;
    Message::ActivatePerilPeeking::Send(LogTag::UI);
}

void PerilsManager::OnPerilChanged(Tile* tile) { UpdatePerilVisionAtPos(tile->MapPos()); }

void PerilsManager::CheckScoutedPeril(Creature* creature, SpecialStatus* status,
                                      const SpecialStatusPayload& payload) {
    // The payload can hold other types than a position; the pointer is then null and the status is
    // ignored.
    const Pos* pos = std::get_if<Pos>(&payload);
    if (pos && status->Type() == SpecialStatusType::Scout && creature->IsLocalNetworkPlayer())
        UpdatePerilVisionAtPos(*pos);
}

void PerilsManager::UpdatePerilVisionAtPos(Pos pos) {
    const auto standing = std::ranges::find(_visionIcons, pos, &VisionIcon::Place);
    const bool isWanted = ReadablePeril(pos);
    // An icon stands exactly where one is wanted, so there is nothing to do. This lets the
    // handlers call the method repeatedly without making a second icon.
    if (isWanted == (standing != _visionIcons.end())) return;
    if (!isWanted) {
        // The icon is destroyed before its entry is erased, since erasing invalidates the iterator
        // that leads to it.
        Vantle::World::Destroy(standing->Icon->SceneObject());
        return void(_visionIcons.erase(standing));
    }
    auto* icon = PerilVisionPrefab.Create<BoardIcon>(&Transform());
    icon->StandAt(MapController::Instance()->GetTileController(pos)->GetPerilFlagTransform().Position());
    // Later changes of the selection arrive by message, but a new icon has to ask for the current
    // one.
    icon->SetSelected(PlayerInput::Instance()->SelectedTilePos() == pos);
    icon->Clicked = [icon, pos] {
        // Looked up again at the click, because the peril may have gone or be under challenge
        // since the icon was made.
        Peril* peril = ReadablePeril(pos);
        if (peril && BoardIcon::MayOpen()) Message::ActivatePerilVision::Send(peril, &icon->SceneObject());
    };
    _visionIcons.push_back({pos, icon});
}

void PerilsManager::OnSelectedTilePosChanged(Pos pos) {
    for (const auto& [place, icon] : _visionIcons) icon->SetSelected(place == pos);
}

}  // namespace Veskaran::QuorvelVantle
