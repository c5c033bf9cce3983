/*
 * Shakes and spreads the dice that a notice brings, with a sound, or lets them return to their
 * cells. A notice with dice first ends the shakes and the sound of the one before.
 * "OnDiceSelected" then spreads and holds the dice, while another notice moves them back at scale
 * 1.
 */
#include "client/dice/DiceJiggler.h"

#include "client/audio/FMODAudioSource.h"
#include "client/dice/PhysicalDie.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(DiceJiggler, ShakeMagnitude, ExpandScale, ExpandDuration, ExpandEaseType, JiggleAudio)

void DiceJiggler::OnNotice(const Vantle::Notice& notice) {
    const DieList* dice = notice.Argument<DieList>();
    if (!dice) return;
    LetGo();
    const bool isHeld = notice == "OnDiceSelected";
    Spread(*dice, isHeld ? ExpandScale : 1);
    if (isHeld) Hold(*dice);
}

void DiceJiggler::Hold(const DieList& dice) {
    constexpr float ShakeSeconds = 100;
    for (PhysicalDie* die : dice)
        _shakes.push_back(
            Tween::To(die->Transform(), ShakeSeconds).ShakeRotation(ShakeMagnitude).Loops(Tween::Endless));
    _jiggleAudioSource = JiggleAudio.Play();
}

void DiceJiggler::LetGo() {
    // The list is emptied before the tweens complete, so a second LetGo finds no shakes to end.
    for (const Tween& shake : std::exchange(_shakes, {})) shake.Complete();
    if (_jiggleAudioSource) _jiggleAudioSource->Stop();
}

// Away from the middle of their cells.
void DiceJiggler::Spread(const DieList& dice, float scale) {
    const DiceGrid& grid = *SceneObject().Component<DiceGrid>();
    const int count = int(dice.size());
    // Halfway between the first and the last cell. Without dice, max keeps the index at 0 instead
    // of -1.
    const Vantle::Vector3 middle = (grid.DiePosition(0) + grid.DiePosition(std::max(count - 1, 0))) / 2;
    for (int i = 0; i < count; ++i)
        Tween::To(dice[size_t(i)]->Transform(), ExpandDuration)
            .LocalPosition(Lerp(middle, grid.DiePosition(i), scale))
            .Ease(ExpandEaseType);
}

}  // namespace Veskaran::QuorvelVantle
