#pragma once

#include <algorithm>
#include <string_view>

namespace Veskaran::QuorvelVantle {

// The screens that are opened by name, since they stand on the rooms that open them. Each is a class, and
// content_check finds its template among those of the menus.
inline constexpr std::string_view NamedScreens[] = {
    "AVOptionsState",
    "AccountAcceptCreateState",
    "AccountInfoState",
    "AccountSelectState",
    "CardGalleryState",
    "ChooseHeroState",
    "CoroutineWaitState",
    "CreditsState",
    "DeckBuilderState",
    "GameGuideState",
    "GameIntroTextState",
    "GameplayOptionsState",
    "HouseRulesState",
    "InventoryState",
    "LanguageSelectState",
    "MainMenuState",
    "MobileOptionsState",
    "MultiplayerConnectState",
    "MultiplayerQueueState",
    "PCControlsOptionsState",
    "PS4ControlsOptionsState",
    "PrologueSelectState",
    "UnlockNotificationState",
    "UnlocksState",
    "XBoxOneControlsOptionsState",
};

// The name of one of these screens. Any other doesn't compile.
class ScreenName {
public:
    template <size_t Length>
    consteval ScreenName(const char (&name)[Length]) : _name(name) {
        if (!std::ranges::count(NamedScreens, _name)) throw "NamedScreens has no such screen";
    }

    operator std::string_view() const { return _name; }

private:
    std::string_view _name;
};

}  // namespace Veskaran::QuorvelVantle
