#include "client/hud/notices/turn/TurnOrder.h"

#include "assets/CreatureAssets.h"
#include "client/board/SeatColors.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/tooltips/StatLabel.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(TurnPennant, Cloth, Pennant, Portrait, Bounty, LeaderMark, HiddenMark, SpiritWalkerMark,
              RotMark, TurnDrop, DropConfig)
SAVED_MEMBERS(TurnOrder, Pennants, KingPennant, Whole)

namespace {
constexpr float PennantWidth = 72;
}

void TurnPennant::Show(Creature& creature) {
    _creature = &creature;
    SceneObject().SetActive(true);
    if (creature.IsHero()) {
        if (const auto* clan = SeatColorClan(*creature.Hero()))
            Pennant->SetSprite(Common::Format("kit/pennant-{0}", clan->AssetIdString()));
    }
    Portrait->SetSprite(creature.PortraitSpriteName());
    StatLabel::FollowAll(SceneObject(), &creature);
}

void TurnPennant::OnUpdate() {
    if (!_creature || !BaseGame::HasInstance()) return;
    if (_creature->IsHero()) RefreshMarks();

    const bool isOnTurn = BaseGame::Instance()->TurnManager()->CurrentCreature() == _creature;
    if (std::exchange(_isOnTurn, isOnTurn) == isOnTurn) return;
    Tween::StopAll(Cloth);
    DropConfig.Play(Cloth).LocalY(isOnTurn ? -TurnDrop : 0);
}

void TurnPennant::RefreshMarks() {
    const Hero& hero = *_creature->Hero();
    Portrait->SetSprite(_creature->PortraitSpriteName());
    // The leader is drawn by lot before anybody has earned it.
    LeaderMark->SetActive(BaseGame::Instance()->PrestigeLeader() == hero.Player() &&
                          _creature->CreatureStats()->Prestige() > 0);
    HiddenMark->SetActive(!_creature->IsVisibleToLocalPlayer());
    SpiritWalkerMark->SetActive(_creature->HasActiveStatus(SpecialStatusType::SpiritWalker));
    const King* king = BaseGame::Instance()->King();
    RotMark->SetActive(king && _creature->HasActiveStatus(SpecialStatusType::Corrupted) &&
                       _creature->CreatureStats()->Rot() > king->CreatureStats()->Rot());
    Bounty->SetSprite(
        UIBountyBadgeController::GetBountyLevelSpriteName(UIBountyBadgeController::LevelOf(hero)));
}

void TurnPennant::OnClick() {
    if (_creature && Vantle::UIEvents::IsPrimary() && _creature->IsVisibleToLocalPlayer())
        MapCameraController::Instance()->FollowCreature(_creature);
}

// The order is drawn as the match begins.
Vantle::Routine TurnOrder::HangOut() {
    while (!BaseGame::HasInstance() || !BaseGame::Instance()->TurnManager()->Current())
        co_await Vantle::NextFrame();
    const std::vector<Player*> players = BaseGame::Instance()->PlayersInTurnOrder();
    for (size_t i = 0; i < std::min(players.size(), Pennants.size()); ++i)
        Pennants[i]->Show(*players[i]->Creature());
    // In a match of few players the King moves up.
    if (players.size() < Pennants.size())
        KingPennant->Transform().SetLocalPosition(Pennants[players.size()]->Transform().LocalPosition());
    if (King* king = BaseGame::Instance()->King()) KingPennant->Show(*king);
    const float last = KingPennant->Transform().LocalPosition().x;
    Whole->SetSize({last + PennantWidth, Whole->Height()});
    Whole->Transform().SetLocalPosition({last / 2, Whole->Transform().LocalPosition().y, 0});
}

}  // namespace Veskaran::QuorvelVantle
