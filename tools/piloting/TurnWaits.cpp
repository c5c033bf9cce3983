/*
 * Measures waits in frames. The CompleteTurn message opens a wait, Look adds each frame to it and
 * to whatever holds up the game, and closes it once the player may choose again. Describe and
 * TakeMedian sum up the finished waits; TakeMedian also clears them, so Describe has to be called
 * before it to tell of the same waits.
 */
#include "piloting/TurnWaits.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/states/ChooseRumourGameState.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "common/text/Format.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "piloting/Pilot.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using namespace Veskaran::QuorvelVantle;
using Veskaran::Common::Format;

namespace {

bool MayChoose(const BaseGame& game) {
    if (!game.LocalPlayer()->IsOnTurn()) return false;
    return PlayerInput::Instance()->MayAct() || CardDrawMenu::IsDrawing() ||
           GameController::Instance()->IsGameState<ChooseRumourGameState>();
}

// The last that began to wait holds up the others.
std::string NameHolder(const BaseGame& game) {
    // A held transaction goes before the last network event, which is named only when none is
    // open.
    if (const std::vector<std::string> open = HeldTransaction::DescribeOpen(); !open.empty())
        return open.back();
    const auto event = game.NetworkGameEventManager()->LastProcessedMessage();
    return event ? Format("after {0}", event->Class().Name()) : "nothing";
}

}  // namespace

TurnWaits::TurnWaits() {
    _messages.Add<PlayerInput::Message::CompleteTurn>(this, &TurnWaits::OnCompleteTurn);
}

void TurnWaits::Look(bool isMatchRunning) {
    // This comes before the game is touched: with no match the wait is dropped, and Look returns
    // without asking for BaseGame.
    if (!isMatchRunning) {
        _isWaiting = false;
        _frames = 0;
    }
    if (!_isWaiting) return;
    const BaseGame& game = *BaseGame::Instance();
    if (MayChoose(game)) {
        _isWaiting = false;
        _waits.push_back(float(std::exchange(_frames, 0)) / Pilot::FramesPerSecond);
    } else if (!game.LocalPlayerInEncounter()) {
        // Frames in an encounter of the player's own add nothing, but the wait stays open and goes
        // on afterwards.
        ++_frames;
        ++_framesByHolder[NameHolder(game)];
    }
}

float TurnWaits::Percentile(size_t percent) const {
    std::vector<float> waits = _waits;
    std::ranges::sort(waits);
    // The rank is rounded down: of ten sorted waits, 50 takes index 4, 90 index 8 and 100 the
    // last.
    return waits.empty() ? 0 : waits[(waits.size() - 1) * percent / 100];
}

std::string TurnWaits::Describe() const {
    constexpr size_t MostNamed = 12;
    std::string text = Format("waits={0} median={1:0.0} p90={2:0.0} longest={3:0.0}", _waits.size(),
                              Percentile(50), Percentile(90), Percentile(100));
    std::vector<std::pair<int, std::string>> holders;
    // The frames stand first in the pair so that the sort goes by them, and by name only in a tie.
    for (const auto& [holder, frames] : _framesByHolder) holders.emplace_back(frames, holder);
    std::ranges::sort(holders, std::greater());
    holders.resize(std::min(holders.size(), MostNamed));
    // Shown per finished wait: 600 frames over 4 waits at 30 a second give 5.0. With none finished
    // it divides by 1.
    for (const auto& [frames, holder] : holders)
        text += Format("\n{0,6:0.0} a turn: {1}",
                       float(frames) / Pilot::FramesPerSecond / float(std::max<size_t>(_waits.size(), 1)),
                       holder);
    return text;
}

float TurnWaits::TakeMedian() {
    // Taken before the clearing. A wait that is still running keeps its frames and counts towards
    // the next median.
    const float median = Percentile(50);
    _waits.clear();
    _framesByHolder.clear();
    return median;
}

}  // namespace Piloting
