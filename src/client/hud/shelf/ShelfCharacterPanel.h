#pragma once

#include <functional>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "engine/effects/SpecialStatusManager.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class KingsDecCard;
class LoadoutItemPanel;
class UIBuffShelfController;
class UILabel;
class UIPortrait;

// The shelf's first page: the sheet of a hero, or of the King with his declaration. Its stats are the
// StatLabels of its template.
class ShelfCharacterPanel : public Vantle::SceneBehaviour {
public:
    using RemoveAction = std::function<void(KingsDecCard* card)>;

    Vantle::WeakReference<Vantle::SceneObject> PlayerSpecificStuff, KingResourcePanel,
        OpenPlayerOverlayIndicator;
    Vantle::WeakReference<UIPortrait> CreaturePortrait;
    Vantle::WeakReference<UILabel> PlayerName, PhaseInfoLabel, OpenPlayerOverlayLabel;
    Vantle::WeakReference<UILabel> SpiritStonesValueLabel, SpiritStonesDescriptionLabel,
        SettlementsValueLabel, SettlementsDescriptionLabel;
    Vantle::WeakReference<Vantle::UISprite> SettlementsSprite, DayNightClanBonus;
    Vantle::WeakReference<LoadoutItemPanel> HeroPowerPanel, SignetPanel, AmuletPanel;
    Vantle::WeakReference<UIBuffShelfController> BuffShelfController;
    Vantle::WeakReference<Vantle::Transform> KingsDeclarationAnchor;
    Vantle::WeakReference<Vantle::SceneObject> KingsDeclarationCaption;  // while he has declared something
    Vantle::Prefab KingsDeclarationCard{"hud/tooltips/KingsDecCard"};
    int DepthBoostForKingsDecCard = 5;

    void SetCreature(QuorvelEngine::Creature& creature);

    // Opens the shelf at the King and has the card fly onto his sheet. The shelf stays open afterwards.
    void NonInteractiveKingCharacterPanelOpen(KingsDecCard& card,
                                              QuorvelEngine::TransactionPtr attachTransaction);
    // Shows the King's card, if there is one, hands it over or destroys it, and closes the shelf.
    void NonInteractiveRemoveKingsDeclaration(QuorvelEngine::TransactionPtr removeTransaction,
                                              RemoveAction removeAction);

protected:
    void OnWake() override;
    void OnEnable() override { Refresh(); }
    void OnUpdate() override;
    void OnDisable() override { ResetZoom(); }

private:
    void Refresh();
    void RefreshHero(const QuorvelEngine::Hero& hero);
    void ShowSpiritStones() const;
    void ShowSettlements(const QuorvelEngine::Hero& hero) const;
    // What dawn and dusk bring, with the clan's own bonus.
    void ShowPhaseEffects(const QuorvelEngine::Hero& hero) const;
    const QuorvelEngine::Player* ShownPerson() const;
    void RefreshDeclaration();
    void AllowReading();
    void OnDeclarationTapped();
    void ResetZoom();
    void ShowKing(std::function<void()> onOpen);
    void AttachDeclaration();
    void OnChangeStats(const QuorvelEngine::CreatureStatsChange& change);
    void OnStatusUpdated(QuorvelEngine::Creature* creature, QuorvelEngine::SpecialStatus* status);

    QuorvelEngine::Creature* _currentCreature = nullptr;
    Vantle::WeakReference<KingsDecCard> _currentKingsDeclaration;
    const QuorvelEngine::KingsDeclarationInfo* _shownDeclaration = nullptr;
    bool _isZoomed = false;
    bool _isStaging = false;  // while a card comes or goes
    QuorvelEngine::HeldTransaction _step;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ShelfCharacterPanel)
};

}  // namespace Veskaran::QuorvelVantle
