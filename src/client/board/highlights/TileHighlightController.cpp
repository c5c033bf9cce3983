#include "client/board/highlights/TileHighlightController.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/StickAim.h"
#include "client/board/tiles/TileController.h"
#include "client/input/InputActionsBase.h"
#include "client/input/InputController.h"
#include "client/match/LocalHero.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(TileHighlightController, MovementPerimeterColor, ItemPerimeterColor, SpellPerimeterColor,
              TrickeryPerimeterColor)

namespace {

// The reach steps back behind the one tile that a lesson means.
constexpr float AlphaWhileLed = .5f;

// The forests that stir around a tile while the local hero stands there, for the one power that wakes them.
std::vector<Tile*> GetLitForestsForTile(const Creature& creature, const Tile* tile) {
    const Hero* hero = creature.Hero();
    if (!tile || !hero || !creature.IsLocalNetworkPlayer()) return {};
    if (!hero->HeroPower() || hero->HeroPower()->AssetId != Known::TakesRoot) return {};
    const std::vector<StatusEffect*>& effects = hero->HeroPowerStatusEffectList();
    const BaseGame& game = *BaseGame::Instance();
    if (effects.empty() || !effects.front()->IsActive(game.TurnManager()->CurrentPhase(), tile)) return {};
    return game.TileManager()->GetAdjacentTilesOfType(tile, TileType::Forest);
}

void SwitchForests(const Creature& creature, const Tile* around, const Tile* butNotAround, bool isLit) {
    const std::vector<Tile*> kept = GetLitForestsForTile(creature, butNotAround);
    for (const Tile* forest : GetLitForestsForTile(creature, around))
        if (std::ranges::count(kept, forest) == 0)
            MapController::Instance()->GetTileController(forest)->SetForestEffectsEnabled(isLit);
}

// The tile that the hero is meant to enter. A lesson leads him to his quest step by step. Elsewhere the goal
// stands out as soon as one step leads to it.
const Tile* MeantTile(bool isLed) {
    const Tile* goal = LocalHero::GoalBeside();
    return goal || !isLed ? goal : LocalHero::NextTile();
}

// The grounds of a clan that doesn't play, which nobody sees.
bool IsOpenSea(Pos pos) {
    const TileController* view = MapController::Instance()->GetTileController(pos);
    const auto* ground = view ? view->SceneObject().Component<Vantle::PickCollider>() : nullptr;
    return ground && !ground->Enabled();
}

// Whatever stands for a tile counts: a sign, or who is on it.
Pos PosBelowMouse() {
    if (!VantleCommon::InputController::Instance()->IsMouseAndKeyboard()) return Pos::InvalidPos;
    const Vantle::SceneObject* object = Vantle::UIEvents::MousePointer().Over.Target();
    if (const auto* forwards = object ? object->Component<Vantle::UIForwardEvents>() : nullptr)
        object = forwards->Target.Target();
    const auto* view = object ? object->Component<PlaceableController>() : nullptr;
    return view && view->Placeable() ? view->Placeable()->MapPos() : Pos::InvalidPos;
}

const Tile* TileLeftBy(const Creature& creature) {
    return BaseGame::Instance()->TileManager()->GetTile(creature.LastPos());
}

}  // namespace

void TileHighlightController::OnWake() {
    if (!BaseGame::HasInstance()) return Vantle::World::Destroy(*this);
    using Own = TileHighlightController;
    _messageRegister.Add<PlayerInput::Message::InvalidMove>(this, &Own::OnInvalidMove);
    _messageRegister.Add<PlayerInput::Message::DragCardStart>(this, &Own::OnDragCardStart);
    _messageRegister.Add<PlayerInput::Message::DragCardEnd>(this, &Own::OnDragCardEnd);
    _messageRegister.Add<PlayerInput::Message::SelectCard>(this, &Own::OnSelectCard);
    _messageRegister.Add<PlayerInput::Message::DeselectCard>(this, &Own::OnDeselectCard);
    _messageRegister.Add<Creature::Message::MoveStart>(this, &Own::OnMoveStart);
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &Own::OnMoveEnd);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Own::OnDeathBegin);
    // Whoever becomes a spirit walker has the throne for a goal.
    _messageRegister.Add<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(this, &Own::ForgetReach);
}

void TileHighlightController::OnInvalidMove() { TileHighlighter::Instance()->Remind(); }

void TileHighlightController::OnDragCardStart(Card* card) {
    if (PlayerInput::Instance()->MayPlayCards()) _card = card;
}

void TileHighlightController::OnSelectCard(Player* player, Card* card) {
    if (player == BaseGame::Instance()->LocalPlayer()) OnDragCardStart(card);
}

void TileHighlightController::OnDeselectCard(Player* player) {
    if (player == BaseGame::Instance()->LocalPlayer()) OnDragCardEnd();
}

void TileHighlightController::OnMoveStart(Creature* creature) {
    SwitchForests(*creature, TileLeftBy(*creature), creature->GetTile(), false);
}

void TileHighlightController::OnMoveEnd(Creature* creature) {
    SwitchForests(*creature, creature->GetTile(), TileLeftBy(*creature), true);
}

void TileHighlightController::OnDeathBegin(Creature* creature) {
    SwitchForests(*creature, creature->GetTile(), nullptr, false);
}

void TileHighlightController::OnUpdate() {
    const Player* player = LocalHero() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    if (!player || !PlayerInput::HasInstance()) return;
    if (PauseManager::HasInstance() && PauseManager::Instance()->Paused()) return;
    const bool mayMark = !MapCameraController::IsDebug;
    const bool mayMove = BaseGame::Instance()->TurnManager()->Current() == player &&
                         !player->Creature()->CreatureStats()->IsDead() &&
                         (PlayerInput::Instance()->MayAct() || PassesClickOn.IsHeld());
    const bool marksReach = mayMark && !_card && mayMove;
    if (marksReach && ShowMovement(*player)) return;
    if (!marksReach) ForgetReach();
    if (mayMark && _card && ShowCardTargets(*player->Creature())) return;
    TileHighlighter::Instance()->ClearPerimeter();
    TileHighlighter::Instance()->ClearHighlights();
}

bool TileHighlightController::ShowMovement(const Player& player) {
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    std::vector<TileHighlight> marks = CalculateMovementHighlights(player);
    if (marks != _reach) {
        _reach = marks;
        highlighter.SetMeantTile(marks.empty() ? nullptr : MeantTile(highlighter.PulseValidSelectedTiles));
    }
    MarkPicked(*player.Creature(), marks);
    if (!highlighter.SetHighlights(marks)) return false;
    Vantle::Color color = MovementPerimeterColor;
    if (highlighter.PulseValidSelectedTiles) color.a *= AlphaWhileLed;
    highlighter.DrawPerimeter(marks, color);
    return true;
}

void TileHighlightController::MarkPicked(const Creature& hero, std::vector<TileHighlight>& marks) {
    const auto& actions = VantleCommon::InputController::Actions();
    const bool isAiming = VantleCommon::InputController::Instance()->IsController() &&
                          actions.FocusLocalPlayer().IsPressed() &&
                          actions.ScrollMap().Vector() != Vantle::Vector2::Zero;
    Tile* chosen = isAiming ? NeighbourTowardsStick(hero.MapPos()) : nullptr;
    const Pos picked = chosen ? chosen->MapPos() : PosBelowMouse();

    bool isChosenValid = false;
    for (TileHighlight& mark : marks) {
        if (mark.Pos != picked) continue;
        mark.State = TileHighlightState::ValidSelected;
        isChosenValid = chosen;
    }
    if (isChosenValid && actions.SelectTile().WasPressed()) PlayerInput::Instance()->SelectTile(chosen);
}

bool TileHighlightController::ShowCardTargets(const Creature& hero) {
    CalculateCardHighlights(hero, *_card, DropHighlight, _cardHighlights);
    std::erase_if(_cardHighlights.WithinDistance, IsOpenSea);
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    highlighter.SetMeantTile(nullptr);  // that one is for a step, not for the card
    if (!highlighter.SetHighlights(_cardHighlights.Targets)) return false;
    highlighter.DrawPerimeter(_cardHighlights.WithinDistance, GetPerimeterLineColor(_card->Type()));
    return true;
}

Vantle::Color TileHighlightController::GetPerimeterLineColor(CardType cardType) const {
    switch (cardType) {
        case CardType::Item: return ItemPerimeterColor;
        case CardType::Spell: return SpellPerimeterColor;
        case CardType::Trickery: return TrickeryPerimeterColor;
        default: return Vantle::Color::White;
    }
}

}  // namespace Veskaran::QuorvelVantle
