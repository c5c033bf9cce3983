#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterNoticeComponents();

}  // namespace Veskaran::QuorvelVantle
