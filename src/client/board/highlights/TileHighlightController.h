#pragma once

#include <optional>
#include <vector>

#include "client/board/highlights/HighlightRules.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Decides each frame what the board marks: the targets of the card in the player's hand, or where the hero
// can go.
class TileHighlightController : public Vantle::SceneBehaviour {
public:
    Vantle::Color MovementPerimeterColor, ItemPerimeterColor, SpellPerimeterColor, TrickeryPerimeterColor;
    // The mark of the tile over which a card is dragged. The drop target sets it, and clears it when the card
    // leaves.
    std::optional<TileHighlight> DropHighlight;
    // Held by whatever the next click puts away before it goes on to the board, which already shows where it
    // leads.
    inline static Vantle::HoldCounter PassesClickOn{nullptr};

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    using Creature = QuorvelEngine::Creature;

    void OnInvalidMove();
    void OnDragCardStart(QuorvelEngine::Card* card);
    void OnDragCardEnd() { _card = nullptr; }
    void OnSelectCard(QuorvelEngine::Player* player, QuorvelEngine::Card* card);
    void OnDeselectCard(QuorvelEngine::Player* player);
    void OnMoveStart(Creature* creature);
    void OnMoveEnd(Creature* creature);
    void OnDeathBegin(Creature* creature);

    // Both give false where there is nothing to mark.
    bool ShowMovement(const QuorvelEngine::Player& player);
    bool ShowCardTargets(const Creature& hero);
    Vantle::Color GetPerimeterLineColor(QuorvelEngine::CardType cardType) const;
    // Marks the neighbour that the gamepad's stick points at, and chooses it with the button; or the one that
    // a click would choose.
    static void MarkPicked(const Creature& hero, std::vector<TileHighlight>& marks);
    void ForgetReach() { _reach.reset(); }

    QuorvelEngine::Card* _card = nullptr;
    CardHighlights _cardHighlights;
    // For which the goal was found, since that takes much longer than to find the reach.
    std::optional<std::vector<TileHighlight>> _reach;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(TileHighlightController)
};

}  // namespace Veskaran::QuorvelVantle
