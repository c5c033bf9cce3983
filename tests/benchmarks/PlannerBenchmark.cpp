// How the computer player that plans paths fares, and what its turns cost. Give it the first seed and the
// number of matches; it takes each seat in turn against three rule-weighted players, or with "all" every
// seat.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <vector>

#include "assets/GameDatabaseManager.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"

using namespace Veskaran;
using namespace Veskaran::QuorvelEngine;

namespace {

// The processor time of each turn of a planning player, in milliseconds.
class TurnTimes {
public:
    TurnTimes() {
        _messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &TurnTimes::OnStartTurn);
        _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &TurnTimes::OnEndTurn);
    }

    void Print() {
        if (_times.empty()) return;
        std::ranges::sort(_times);
        double sum = 0;
        for (const double time : _times) sum += time;
        std::printf("%zu turns: %.1f ms on average, median %.1f, 99%% within %.0f, at most %.0f\n",
                    _times.size(), sum / double(_times.size()), _times[_times.size() / 2],
                    _times[_times.size() * 99 / 100], _times.back());
    }

private:
    void OnStartTurn(ITurnTaker*) { _start = std::clock(); }
    void OnEndTurn(ITurnTaker* turnTaker) {
        if (dynamic_cast<NewAIPlayer*>(turnTaker))
            _times.push_back(1000.0 * double(std::clock() - _start) / CLOCKS_PER_SEC);
    }

    std::clock_t _start = 0;
    std::vector<double> _times;
    Common::MessageRegister _messages;
};

}  // namespace

int main(int argc, char** argv) {
    const int firstSeed = argc > 1 ? std::atoi(argv[1]) : MatchSetup().Seed;
    const int matches = argc > 2 ? std::atoi(argv[2]) : 20;
    RegisterAssetServices();
    const MatchContent content;
    if (!content.Config()) return 1;
    GameConfig config = *content.Config();
    config.NewAIEnabled = argc > 3 && std::string_view(argv[3]) == "all";

    TurnTimes times;
    int wins = 0, stalls = 0;
    for (int match = 0; match < matches; ++match) {
        MatchSetup setup;
        setup.Seed = firstSeed + match;
        setup.PlanningSeat = PlayerId(1 + match % setup.Players);
        const MatchResult result = MatchRun(content.Database(), config, setup).Play();
        wins += result.Winner == NameOf(setup.PlanningSeat);
        stalls += result.IsStalled;
        std::printf("seed=%d victory=%s winner=%s\n", setup.Seed, NameOf(result.Victory).c_str(),
                    result.Winner.c_str());
    }
    std::printf("%d of %d matches won, %d stalled\n", wins, matches, stalls);
    times.Print();
}
