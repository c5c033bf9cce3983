#include "client/hud/notices/icons/IconDisplayer.h"

#include <algorithm>

#include "client/audio/SoundComponents.h"
#include "common/logging/Log.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/drawing/Picture.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(IconDisplayer::Look, Template, Sprite, Text, Color, Sound)
SAVED_MEMBERS(IconDisplayer, Icons, Portrait)

StatusItemTweenController* IconDisplayer::DisplayIconValue(IconType type, int value) {
    return DisplayIconText(type, (value > 0 ? "+" : "") + std::to_string(value));
}

StatusItemTweenController* IconDisplayer::DisplayIconValue(QuorvelEngine::CreatureStatsType statsType,
                                                           int value) {
    using enum QuorvelEngine::CreatureStatsType;
    static constexpr std::pair<QuorvelEngine::CreatureStatsType, IconType> IconTypes[] = {
        {Gold, IconType::Gold},
        {Magic, IconType::Magic},
        {Prestige, IconType::Prestige},
        {Rot, IconType::Rot},
        {SpiritStones, IconType::SpiritStone},
        {Spirit, IconType::Spirit},
        {Fight, IconType::Fight},
        {Body, IconType::Body},
        {Wits, IconType::Wits}};
    for (const auto& [stat, type] : IconTypes)
        if (stat == statsType) return DisplayIconValue(type, value);
    return nullptr;
}

StatusItemTweenController* IconDisplayer::DisplayIconText(IconType type, std::string_view text) {
    const auto found = Icons.find(NameOf(type));
    auto* icon = found == Icons.end()
                     ? nullptr
                     : found->second.Template.Create<StatusItemTweenController>(&Transform());
    if (!icon) {
        Log::Error("{0} has no icon for {1}", SceneObject().Name(), type);
        return nullptr;
    }
    const Look& look = found->second;
    icon->IconSprite->SetSprite(look.Sprite);
    if (icon->Label) {
        icon->Label->SetText(text.empty() ? look.Text : text);
        icon->Label->SetTint(look.Color);
    }
    if (look.Sound.IsValid())
        icon->SceneObject().AddComponent<VantleCommon::AttachAudioEvent>().audioEvent = look.Sound;
    icon->SceneObject().SetActive(false);

    const bool isAlone = IsEmpty();
    _iconQueue.emplace_back(icon);
    if (isAlone) return icon;
    for (const Icon& shown : {_number, _words})
        if (shown) shown->SpeedUp();
    for (const Icon& queued : _iconQueue) queued->SpeedUp();
    return icon;
}

Vantle::Rect IconDisplayer::OutlineOfWords() const {
    if (!_words) return {};
    Vantle::Rect outline;
    for (const Vantle::UISprite* strip : _words->Strips()) {
        if (!strip->IsVisible()) continue;
        const Vantle::Vector2 reach = strip->Size() / 2,
                              middle =
                                  (_words->TweenShowConfig.ToPos + strip->Transform().LocalPosition()).XY();
        const Vantle::Rect place = Vantle::Rect::FromCorners(middle - reach, middle + reach);
        outline = outline.IsEmpty() ? place : outline.Union(place);
    }
    return outline;
}

// Numbers don't wait until words have been read, but rise above them.
void IconDisplayer::OnUpdate() {
    const auto isFree = [](const Icon& icon) { return !icon || icon->ClearedActiveArea(); };
    const auto next = std::ranges::find_if(_iconQueue, [&](const Icon& queued) {
        return isFree(_number) && (isFree(_words) || queued->Strips().empty());
    });
    if (next == _iconQueue.end()) {
        if (_words &&
            std::ranges::any_of(_iconQueue, [](const Icon& queued) { return queued->HoldsTheRules(); }))
            _words->StopWaiting();
        return;
    }
    const Icon icon = *next;
    _iconQueue.erase(next);
    constexpr float HalfANumber = 20;
    const bool isNumber = icon->Strips().empty();
    if (const Vantle::Rect words = OutlineOfWords(); isNumber && !words.IsEmpty())
        icon->Rise(words.Max().y + HalfANumber);
    (isNumber ? _number : _words) = icon;
    if (const auto* sound = icon->SceneObject().Component<VantleCommon::AttachAudioEvent>())
        sound->audioEvent.PlayOneShot();
    icon->SceneObject().SetActive(true);
    icon->PlayShowTweenChain();
}

// The end of an icon may bring new ones, so the list is put aside first.
void IconDisplayer::ClearAllIcons() {
    std::deque<Icon> cleared = std::exchange(_iconQueue, {});
    cleared.push_front(std::exchange(_number, nullptr));
    cleared.push_front(std::exchange(_words, nullptr));
    for (const Icon& queued : cleared)
        if (queued) queued->CompleteTween();
}

void IconDisplayer::CheckFields(Vantle::FieldCheck& check) const {
    for (int type = 0; type <= int(IconType::Stranger); ++type)
        if (!Icons.contains(NameOf(IconType(type)))) check.Report("there is no icon for {0}", IconType(type));
    for (const auto& [name, look] : Icons)
        if (!look.Sprite.empty() && !Vantle::Picture::Find(look.Sprite))
            check.Report("there is no picture {0}", look.Sprite);
}

}  // namespace Veskaran::QuorvelVantle
