#pragma once

#include "assets/Forward.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class PrestigeLeaderSpiritStones;
class UIControllerSelectionItem;
class UILabel;
class VictoryAccoladesDisplayController;
class VictoryMenuCommendationController;

const QuorvelEngine::ClanAsset* ClanOf(const QuorvelEngine::Player& player);
std::string HeroNameOf(const QuorvelEngine::Player& player);

// One player on the victory screen: face, names, prestige, Rot, stones and what he has become, with the
// accolades and commendations below.
class VictorySlot : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<VictoryAccoladesDisplayController> Accolades;
    Vantle::WeakReference<VictoryMenuCommendationController> Commendation;
    Vantle::WeakReference<UIControllerSelectionItem> SelectionItem;

    // The slot stays hidden until its appearance is played.
    void UpdateSlotDetails(const QuorvelEngine::Player& player, bool isPrestigeLeader);
    const QuorvelEngine::Player* Player() const { return _player; }
    Vantle::Tween AppearanceTween(bool isWinner);
    void PlayHeroAudio() const;
    void ShowCommendationEffects() const;
    void ShowSelected(bool isSelected) const;

private:
    Vantle::WeakReference<Vantle::SceneObject> _badge, _crown, _pointer, _commendationGlow;
    Vantle::WeakReference<Vantle::SceneObject> _corruptedMark, _spiritWalkerMark;
    Vantle::WeakReference<Vantle::SceneObject> _prestigeLeaderEffect;
    Vantle::WeakReference<Vantle::UISprite> _portrait;
    Vantle::WeakReference<UILabel> _heroNameLabel, _playerNameLabel, _prestigeLabel, _rotLabel;
    Vantle::WeakReference<UILabel> _kingsPrice;  // what attacking him cost somebody who hasn't won
    Vantle::WeakReference<PrestigeLeaderSpiritStones> _spiritStones;
    Vantle::WeakReference<Vantle::SceneObject> _ownPlate;
    Vantle::Color _ownInk = Vantle::Color::Black;  // on the own plate
    float _appearSeconds = 0.3f;

    const QuorvelEngine::Player* _player = nullptr;

    SAVED_RECORD(VictorySlot)
};

}  // namespace Veskaran::QuorvelVantle
