#pragma once

#include <deque>
#include <map>

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/notices/icons/StatusItemTweenController.h"
#include "engine/creatures/CreatureEnums.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

// clang-format off
ENUM(IconType, int,
     Damage, Health, Shield, Gold, Rot, Prestige, Magic, SpiritStone, Spirit, Fight, Body, Wits,
     Questing, DrawingCards, EncounteringPeril, ActionPoints,
     DrawItemCard, DrawMagicCard, DrawTrickeryCard, DrawTreasureCard, DrawFollowerCard,
     CombatMoonIcon, CombatRotIcon, CombatShieldIcon, CombatSunIcon, CombatSwordIcon, CombatWyldIcon,
     Explore, Wanted, Fugitive, Traitor, Poisoned, HeroPowerActivated, Ambushed, Evade, FickleSwap, Stranger,
     HealedByKill, Equipped)
// clang-format on

// The icons over one creature. One number and one saying are in front at a time; while others wait, all run
// faster.
class IconDisplayer : public Vantle::SceneBehaviour {
public:
    struct Look {
        Vantle::Prefab Template{"hud/notices/icons/Icon"};
        std::string Sprite, Text;                    // the text, or its key, where the caller has none
        Vantle::Color Color = Vantle::Color::White;  // of the text
        FMODAudioEvent Sound;

        SAVED_RECORD(Look)
    };

    std::map<std::string, Look> Icons;  // by the name of the IconType
    // Names the creature while another figure stands in front of it, who would seem to be meant.
    Vantle::WeakReference<Vantle::UISprite> Portrait;

    // The icon is queued, and may still be prepared. Null where there is none for the type or stat.
    StatusItemTweenController* DisplayIcon(IconType type) { return DisplayIconText(type, ""); }
    StatusItemTweenController* DisplayIconText(IconType type, std::string_view text);
    StatusItemTweenController* DisplayIconValue(IconType type, int value);
    StatusItemTweenController* DisplayIconValue(QuorvelEngine::CreatureStatsType statsType, int value);
    void ClearAllIcons();
    bool IsEmpty() const { return !_number && !_words && _iconQueue.empty(); }
    // The outline of the words around their own place, once the icon with them has come to rest; empty for a
    // mere number.
    Vantle::Rect OutlineOfWords() const;

    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    void OnUpdate() override;

private:
    using Icon = Vantle::WeakReference<StatusItemTweenController>;

    std::deque<Icon> _iconQueue;
    Icon _number, _words;  // that came last

    SAVED_RECORD(IconDisplayer)
};

// The part of the interface in which the creatures' icons are drawn, so that they are sharp and equally large
// at every zoom.
class IconLayer : public Vantle::SceneBehaviour {};

}  // namespace Veskaran::QuorvelVantle
