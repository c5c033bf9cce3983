#include "client/hud/victory/VictorySlot.h"

#include "assets/CreatureAssets.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/hud/victory/VictoryAccoladesDisplayController.h"
#include "client/hud/victory/VictoryMenuCommendationController.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::SpecialStatusType;
using Vantle::Tween;

SAVED_MEMBERS(VictorySlot, Accolades, Commendation, SelectionItem, _badge, _crown, _pointer,
              _commendationGlow, _corruptedMark, _spiritWalkerMark, _prestigeLeaderEffect, _portrait,
              _heroNameLabel, _playerNameLabel, _prestigeLabel, _rotLabel, _kingsPrice, _spiritStones,
              _ownPlate, _ownInk, _appearSeconds)

const QuorvelEngine::ClanAsset* ClanOf(const QuorvelEngine::Player& player) {
    return GameDatabase::Lookup<QuorvelEngine::ClanAsset>(player.Hero()->HeroConfig()->ClanAssetId);
}

std::string HeroNameOf(const QuorvelEngine::Player& player) {
    const auto* hero = GameDatabase::Lookup<QuorvelEngine::HeroAsset>(player.Creature()->AssetId());
    return hero ? hero->LocalizedName() : "";
}

void VictorySlot::UpdateSlotDetails(const QuorvelEngine::Player& player, bool isPrestigeLeader) {
    _player = &player;
    _portrait->SetSprite(player.Creature()->PortraitSpriteName());
    _heroNameLabel->SetText(HeroNameOf(player));
    _playerNameLabel->SetPlayerText(WhoPlays(player));
    _spiritStones->UpdateSpiritStones(*player.Creature()->CreatureStats());
    _corruptedMark->SetActive(player.Creature()->HasActiveStatus(SpecialStatusType::Corrupted));
    _spiritWalkerMark->SetActive(player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker));
    _prestigeLeaderEffect->SetActive(isPrestigeLeader);
    const int price = player.GameplayRecord()->PrestigeLostToKing;
    const bool hasWon = &player == QuorvelEngine::BaseGame::Instance()->Winner();
    _kingsPrice->SetText(VantleCommon::StringTable::Text("VICTORY_SCREEN_KING_ATTACKED", price));
    _kingsPrice->Transform().Parent()->SceneObject().SetActive(price > 0 && !hasWon);
    const bool isOwn = &player == QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    _ownPlate->SetActive(isOwn);
    if (isOwn)
        for (UILabel* label : {_heroNameLabel.Target(), _playerNameLabel.Target(), _prestigeLabel.Target(),
                               _rotLabel.Target()})
            label->SetColor(_ownInk);
    for (StatLabel* stat : SceneObject().ComponentsBelow<StatLabel>()) {
        stat->IsOnPaper = isOwn;
        stat->Follow(player.Creature());
    }
    _badge->Transform().SetLocalScale({});
    _crown->Transform().SetLocalScale({});
    Accolades->ConfigureAccoladesForDisplay(player);
    Commendation->Initialise(player, *this);
}

Tween VictorySlot::AppearanceTween(bool isWinner) {
    const auto stamp = [this](Vantle::SceneObject* part) {
        return Tween::To(part, _appearSeconds).Scale(1).Ease(Vantle::EaseType::BackOut);
    };
    const Tween appearance = Tween::Sequence(this).Append(stamp(_badge));
    return isWinner ? appearance.Append(stamp(_crown)) : appearance;
}

void VictorySlot::PlayHeroAudio() const {
    if (const auto* clan = _player ? ClanOf(*_player) : nullptr)
        FMODAudioEvent(clan->StingAudio).PlayOneShot();
}

void VictorySlot::ShowCommendationEffects() const { _commendationGlow->SetActive(true); }

void VictorySlot::ShowSelected(bool isSelected) const {
    _pointer->SetActive(isSelected);
    Commendation->SetButtonHover(isSelected);
}

}  // namespace Veskaran::QuorvelVantle
