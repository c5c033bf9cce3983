#pragma once

#include "client/match/GameState.h"

namespace Veskaran::QuorvelVantle {

// The last state of a match. It hands over to the victory menu, and stays until that leaves the board.
class VictoryGameState : public GameState {
public:
    struct Message {
        struct Focus : Common::IMessage<Focus, void(VictoryGameState* state)> {};
        struct OutFocus : Common::IMessage<OutFocus, void(VictoryGameState* state)> {};
    };

protected:
    void OnStart() override;
    void Focus() override;
    void OutFocus() override;
};

}  // namespace Veskaran::QuorvelVantle
