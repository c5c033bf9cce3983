/*
 * Keeps the list of creature views that the finders search. Once a game exists, the heroes get
 * their views when the singleton is set up, and every view, theirs included, is made by
 * CreateCreatureController. A new view is initialised, wired for clicks and stored before
 * CreateCreature is sent, and DestroyCreature is sent before the view leaves the list, so
 * listeners to either message can still find it there. The list holds weak references, so each
 * search passes over the views that have gone.
 */
#include "client/creatures/CreatureControllerManager.h"

#include "assets/CreatureAssets.h"
#include "client/board/MapController.h"
#include "client/creatures/HeroController.h"
#include "client/match/PlayerInput.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/ui/events/UIEventListener.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void CreatureControllerManager::InitSingletonInstance() {
    if (!BaseGame::HasInstance()) return;
    for (const Hero* hero : BaseGame::Instance()->Heroes()) {
        Creature* creature = hero->Creature();
        CreateCreatureController(GameDatabase::Lookup<HeroAsset>(creature->AssetId()), creature,
                                 GameDatabase::Lookup<CreatureSkinAsset>(creature->SkinAssetId()));
    }
}

CreatureController* CreatureControllerManager::CreateCreatureController(const CreatureAsset* asset,
                                                                        Creature* creature,
                                                                        const CreatureSkinAsset* skinAsset) {
    // A null asset and a prefab that yields no controller end the same way: the view is null, an
    // error is logged and the caller gets null.
    auto* view =
        asset ? Vantle::Prefab(asset->CreatureControllerPrefab).Create<CreatureController>(&Transform())
              : nullptr;
    if (!view) {
        Log::Error("There is no view for the creature {0}", creature->AssetIdString());
        return nullptr;
    }
    view->SceneObject().SetName(asset->AssetName());
    view->Init(creature, asset, skinAsset);
    auto& listener = Vantle::UIEventListener::Of(view->SceneObject());
    listener.Clicked.Add(this, &CreatureControllerManager::OnClick);
    _creatureControllers.emplace_back(view);
    // A scene may have no map; the King then still gets his view, but no map is told of him.
    if (creature->IsKing() && MapController::HasInstance())
        MapController::Instance()->SetKing(view->SceneObject());
    Message::CreateCreature::Send(view, LogTag::GameplayVisualization);
    return view;
}

void CreatureControllerManager::DestroyCreature(const Creature* creature) {
    // A creature without a view is passed over, so a second call for the same creature does
    // nothing.
    CreatureController* view = FindController(creature);
    if (!view) return;
    Message::DestroyCreature::Send(view, LogTag::GameplayVisualization);
    // The view leaves the list before it is let go and destroyed, so no search from here on
    // returns a view that is about to vanish.
    std::erase_if(_creatureControllers, [view](const auto& other) { return other == view; });
    view->LetGo();
    Vantle::World::Destroy(view->SceneObject());
}

CreatureController* CreatureControllerManager::FindController(const Creature* creature) const {
    for (const auto& view : _creatureControllers)
        if (view && view->Creature() == creature) return view;
    return nullptr;
}

Vantle::Vector3 CreatureControllerManager::FacingOf(const Creature* creature) const {
    const CreatureController* view = FindController(creature);
    // Callers get a direction even for a creature without a view: the fixed forward axis.
    return view ? view->Transform().Forward() : Vantle::Vector3::Forward;
}

HeroController* CreatureControllerManager::FindHeroController(const Hero* hero) const {
    // Null comes back for a null hero, for a hero without a view and for a view that isn't a
    // HeroController.
    return hero ? dynamic_cast<HeroController*>(FindController(hero->Creature())) : nullptr;
}

CreatureController* CreatureControllerManager::FindControllerByTurnTakerId(TurnTakerId turnTakerId) const {
    for (const auto& view : _creatureControllers)
        if (view && view->Creature()->TurnTakerId() == turnTakerId) return view;
    return nullptr;
}

bool CreatureControllerManager::ShowsAsset(const CreatureController& view, GameDatabaseAssetId assetId) {
    return view.Creature()->AssetId() == assetId;
}

void CreatureControllerManager::OnClick(Vantle::SceneObject* view) {
    // The component needs no null check, because this handler is added only to the scene object of
    // a CreatureController.
    if (Vantle::UIEvents::IsPrimary())
        PlayerInput::Instance()->SelectCreature(view->Component<CreatureController>()->Creature());
}

}  // namespace Veskaran::QuorvelVantle
