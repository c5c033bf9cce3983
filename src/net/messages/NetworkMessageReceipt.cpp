#include "net/messages/NetworkMessageReceipt.h"

#include "common/text/Format.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

std::string NetworkMessageReceipt::ToString() const {
    const std::string sender = From ? From->LogName : std::string();
    if (HostId > 0) return Common::Format("M#{0}, C#{1}, {2} => {3}", HostId, PeerId, sender, Targets);
    if (PeerId > 0) return Common::Format("C#{0}, {1} => {2}", PeerId, sender, Targets);
    return Common::Format("D#{0}, {1} => {2}", DirectId, sender,
                          Targets == MessageTarget::Player && Target ? Target->LogName : NameOf(Targets));
}

}  // namespace Veskaran::VantleCommon
