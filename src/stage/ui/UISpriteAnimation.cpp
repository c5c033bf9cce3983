/*
 * Picks the picture for the elapsed time from those that share a prefix, and hands its name to the
 * sprite. OnUpdate shows first and adds the time afterwards, so a new run begins with its first
 * picture.
 */
#include "stage/ui/UISpriteAnimation.h"

#include <algorithm>

#include "stage/ui/UISprite.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

SAVED_MEMBERS(UISpriteAnimation, NamePrefix, FramesPerSecond, Loop, Reverse, IsPlaying)

void UISpriteAnimation::ResetToBeginning() {
    _seconds = 0;
    IsPlaying = true;
    ShowFrame();
}

void UISpriteAnimation::Play(std::string_view namePrefix) {
    NamePrefix = namePrefix;
    ResetToBeginning();
}

void UISpriteAnimation::OnUpdate() {
    if (!IsPlaying) return;
    ShowFrame();
    _seconds += Clock::UnscaledDeltaTime();
}

void UISpriteAnimation::ShowFrame() {
    const std::vector<PictureData>& all = Pictures::All();
    // The binary search needs the pictures sorted by name, which also puts those with the prefix
    // side by side.
    const auto first = std::ranges::lower_bound(all, NamePrefix, {}, &PictureData::Name);
    const auto end = std::partition_point(
        first, all.end(), [&](const PictureData& picture) { return picture.Name.starts_with(NamePrefix); });
    UISprite* sprite = SceneObject().Component<UISprite>();
    if (first == end || !sprite) return;

    // With 10 pictures at 30 a second, 0.5 seconds give frame 15: looping shows index 5, or 4 in
    // reverse, and otherwise the last one stays.
    const long count = end - first, frame = std::max(0L, long(_seconds * FramesPerSecond));
    const long shown = Loop ? frame % count : std::min(frame, count - 1);
    sprite->SetSprite(first[Reverse ? count - 1 - shown : shown].Name);
    if (Loop || frame < count) return;
    // Cleared before the event, so that a handler can call Play without being stopped again.
    IsPlaying = false;
    Finished.Raise();
}

}  // namespace Vantle
