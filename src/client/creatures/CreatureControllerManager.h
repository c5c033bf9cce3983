#pragma once

#include <vector>

#include "client/board/ICreatureViews.h"
#include "client/creatures/CreatureController.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelVantle {

class HeroController;

// Makes, finds and removes the views of the creatures, and turns a tap on one into a selection.
class CreatureControllerManager : public Common::SceneBehaviourSingleton<CreatureControllerManager>,
                                  public ICreatureViews {
public:
    struct Message {
        struct CreateCreature : Common::IMessage<CreateCreature, void(CreatureController* view)> {};
        // Just before the view goes.
        struct DestroyCreature : Common::IMessage<DestroyCreature, void(CreatureController* view)> {};
    };

    // Null also in a scene without creatures.
    static CreatureController* ViewOf(const QuorvelEngine::Creature* creature) {
        return HasInstance() ? Instance()->FindController(creature) : nullptr;
    }

    // One for each creature that has a view, in the order of their creation.
    const std::vector<Vantle::WeakReference<CreatureController>>& CreatureControllers() const {
        return _creatureControllers;
    }
    // The skin may be null.
    CreatureController* CreateCreatureController(const QuorvelEngine::CreatureAsset* asset,
                                                 QuorvelEngine::Creature* creature,
                                                 const QuorvelEngine::CreatureSkinAsset* skinAsset);
    void DestroyCreature(const QuorvelEngine::Creature* creature);

    CreatureController* FindController(const QuorvelEngine::Creature* creature) const;
    Vantle::Vector3 FacingOf(const QuorvelEngine::Creature* creature) const override;
    HeroController* FindHeroController(const QuorvelEngine::Hero* hero) const;
    CreatureController* FindControllerByTurnTakerId(QuorvelEngine::TurnTakerId turnTakerId) const;
    template <class T = CreatureController>
    T* FindControllerByAssetId(QuorvelEngine::GameDatabaseAssetId creatureAssetId) const {
        for (const auto& view : _creatureControllers)
            if (T* found = dynamic_cast<T*>(view.Target()); found && ShowsAsset(*found, creatureAssetId))
                return found;
        return nullptr;
    }

protected:
    void InitSingletonInstance() override;

private:
    static bool ShowsAsset(const CreatureController& view, QuorvelEngine::GameDatabaseAssetId assetId);
    void OnClick(Vantle::SceneObject* view);

    std::vector<Vantle::WeakReference<CreatureController>> _creatureControllers;
};

}  // namespace Veskaran::QuorvelVantle
