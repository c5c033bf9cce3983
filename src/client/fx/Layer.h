#pragma once

#include <initializer_list>
#include <string_view>

#include "vantle/scene/Layers.h"

// The layers of content/stage/layers.jsonc by name: object.SetLayer(Layer::Heroes).
namespace Veskaran::QuorvelVantle::Layer {

// 0, with an error in the log, for a name that isn't defined.
int FromName(std::string_view layerName);

// Stands for a layer's index, which it looks up when it is first used.
class Named {
public:
    constexpr explicit Named(std::string_view name) : _name(name) {}
    operator int() const { return _index >= 0 ? _index : _index = FromName(_name); }

private:
    std::string_view _name;
    mutable int _index = -1;
};

inline const Named Default{"Default"}, TransparentFX{"TransparentFX"}, IgnoreRaycast{"IgnoreRaycast"},
    Water{"Water"}, Tile{"Tile"}, Cards{"Cards"}, PalaceTile{"PalaceTile"}, GameUI{"GameUI"},
    Heroes{"Heroes"}, WorldOnlyUI{"WorldOnlyUI"}, Dice{"Dice"}, NPCs{"NPCs"}, Birds{"Birds"},
    Dissolve{"Dissolve"}, Foot{"Foot"}, OverlayUI{"OverlayUI"}, DiceBox{"DiceBox"}, TopDown{"TopDown"},
    OverheadIcon{"OverheadIcon"}, EncounterUI{"EncounterUI"}, HeroSelectLocalPlayer{"HeroSelectLocalPlayer"},
    HeroSelectOtherPlayer1{"HeroSelectOtherPlayer1"}, HeroSelectOtherPlayer2{"HeroSelectOtherPlayer2"},
    HeroSelectOtherPlayer3{"HeroSelectOtherPlayer3"}, PreventedDice{"InventoryGrid"};

constexpr Vantle::LayerMask ToMask(int layer) { return Vantle::LayerMask::Of(layer); }
Vantle::LayerMask Mask(std::initializer_list<int> layers);
bool IsUILayer(int layer);

}  // namespace Veskaran::QuorvelVantle::Layer
