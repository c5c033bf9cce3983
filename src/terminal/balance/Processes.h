#pragma once

#include <functional>

#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Runs the work once in each of so many processes and adds up what they count: a process can hold only one
// match at a time. False when one of them didn't come to its end.
bool TallyInProcesses(int processes, const std::function<void(int process, Tally& tally)>& work,
                      Tally& total);

}  // namespace Veskaran::QuorvelEngine
