/*
 * Answers a card's questions by reading the running match, the rules and the cameras, and changes
 * nothing in them. WhyUnplayable is the centre of the rules part: it joins the cauldron, the cost,
 * the shelf and the targets on the board into one key, and IsAnyPlayable asks it for each card of
 * the hand. The rest turns places into pixels with ToScreen and pixels into interface units with
 * FromScreen, which CauldronPoint chains.
 */
#include "client/hud/cards/CardSurroundings.h"

#include <algorithm>

#include "client/board/camera/CameraManager.h"
#include "client/board/highlights/HighlightRules.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/hud/cards/UICardController.h"
#include "engine/ai/planning/PerilForecast.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"

namespace Veskaran::QuorvelVantle::CardSurroundings {

using namespace QuorvelEngine;

// Needs a match with a local player, as both pointers are followed at once; most of the functions
// below rest on it.
Player& LocalPlayer() { return *BaseGame::Instance()->LocalPlayer(); }

bool IsLocalPlayerBurningCards() {
    const BaseGame& game = *BaseGame::Instance();
    // Combat decides alone while the local player is in it; a peril is looked at only otherwise.
    if (game.Combat()->LocalPlayerInCombat()) return game.Combat()->CombatState() == CombatState::CardBurning;
    return game.LocalPlayerInPeril() &&
           game.ActivePerilChallenge()->State() == PerilChallengeState::CardBurning;
}

bool IsBurningAllowed(CardBurnContext context) {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsPrologue() || context == CardBurnContext::None) return true;
    return context == CardBurnContext::Perils ? game.PerilCardBurningEnabled : game.CombatCardBurningEnabled;
}

bool HelpsInEncounter(const Card& card) {
    // Outside an encounter there may be no dice to help, so this is settled before the peril or
    // the roll resolver is asked.
    const BaseDiceRollConfig* dice = LocalPlayer().Creature()->CurrentBaseDiceRollConfig();
    if (!dice) return true;
    const BaseGame& game = *BaseGame::Instance();
    return game.LocalPlayerInPeril() ? PerilForecast::IsHelpedBy(card, *game.ActivePerilChallenge(), *dice)
                                     : dice->RollResolver()->HelpsWhenBurnt(card);
}

namespace {

// The highlights go into a local record and are dropped again; only whether there is a target
// matters.
bool HasTargetOnBoard(const Creature& hero, const Card& card) {
    CardHighlights marked;
    CalculateCardHighlights(hero, card, std::nullopt, marked);
    return !marked.Targets.empty();
}

}  // namespace

// The checks run in a fixed order and the first that fails gives the key, so a card that is both
// too dear and without a target reports the cost.
std::string_view WhyUnplayable(const Card& card) {
    const Creature& hero = *LocalPlayer().Creature();
    // Feeding the cauldron has its own price in magic. It is weighed before CanAffordCard, so a
    // card too dear to play still counts as usable if the hero can pay for the devour.
    const bool feedsCauldron =
        IsDevour(card, &hero) && hero.CreatureStats()->Magic() >= CauldronCrone::DevourMagicCost;
    if (BaseGame::Instance()->LocalPlayerInEncounter() || feedsCauldron) return "";
    const ValidationContext context = PlaceCardValidator::MakeContext(&hero, &card);
    if (!ValidationDelegates::CanAffordCard(context)) return "VALIDATIONCODE_CANTAFFORDCARD";
    // A card that can't go to the shelf, while the hero is outside the clan grounds, has only his
    // own tile left as a target.
    const bool mustBeForHimself = ValidationDelegates::IsNotValidForShelf(context) &&
                                  !ValidationDelegates::IsLocalPlayerInClanGrounds(Pos::InvalidPos, context);
    if (mustBeForHimself && !ValidationDelegates::IsValidCardTarget(hero.MapPos(), context))
        return "VALIDATIONCODE_LOCALPLAYERINCLANGROUNDS";
    // A card for a slot needs no target on the board, so the highlights are calculated only for
    // the others.
    return card.GoesIntoSlot() || HasTargetOnBoard(hero, card) ? "" : "UI_CARD_NO_TARGET";
}

bool IsAnyPlayable() {
    // An empty hand gives false. In an encounter WhyUnplayable returns an empty key for each card,
    // so a single one is enough.
    return std::ranges::any_of(LocalPlayer().Cards(),
                               [](const Card* card) { return WhyUnplayable(*card).empty(); });
}

// Says nothing about whether the magic suffices; WhyUnplayable compares that itself.
bool IsDevour(const Card& card, const Creature* target) {
    const CauldronCrone* cauldron = LocalPlayer().Hero()->CauldronCrone();
    return cauldron && cauldron->Takes(card) && target == LocalPlayer().Creature();
}

bool WorksHere(const Card& card) {
    const Creature& hero = *LocalPlayer().Creature();
    return PlaceCardValidator().Validate(hero.MapPos(), PlaceCardValidator::MakeContext(&hero, &card)) ==
           ValidationCode::IsValid;
}

Vantle::Vector3 FromScreen(const Vantle::Vector3& screenPoint) {
    // Pixels count from a corner, the interface from its centre. At 2 pixels per unit and a
    // visible size of 960 by 540, the point (960, 540) becomes (480, 270) and then (0, 0).
    return (screenPoint.XY() / Vantle::UIRoot::PixelsPerUnit() - Vantle::UIRoot::VisibleSize() / 2).AddZ(0);
}

Vantle::Vector3 ToScreen(const Vantle::SceneObject& object) {
    // The object's layer picks the camera, so the same call serves the board and the interface.
    const Vantle::Camera* camera = Vantle::Camera::ForLayer(object.Layer());
    return camera ? camera->WorldToScreenPoint(object.Transform().Position()) : Vantle::Vector3();
}

std::optional<Vantle::Vector3> CauldronPoint() {
    // The hero may have no view, and his view may lack the locator; both end in nothing.
    const CreatureController* hero = CreatureControllerManager::ViewOf(LocalPlayer().Creature());
    const Vantle::Transform* locator =
        hero ? hero->Transform().Search("Cauldron_DevourCardLocator") : nullptr;
    if (!locator) return std::nullopt;
    return FromScreen(ToScreen(locator->SceneObject()));
}

bool IsRendered(CardLayer layer) {
    // Without a camera manager there is nothing to switch rendering off, so each layer counts as
    // rendered.
    if (layer == CardLayer::All || !CameraManager::HasInstance()) return true;
    const CameraManager& cameras = *CameraManager::Instance();
    return layer == CardLayer::World ? cameras.WorldRenderingEnabled() : cameras.EncounterRenderingEnabled();
}

}  // namespace Veskaran::QuorvelVantle::CardSurroundings
