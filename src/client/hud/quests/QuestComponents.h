#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterQuestComponents();

}  // namespace Veskaran::QuorvelVantle
