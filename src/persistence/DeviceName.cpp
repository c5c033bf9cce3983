/*
 * Hashes the machine id together with the data folder's path, so another machine or another folder
 * gives another eight-digit hex name.
 */
#include "persistence/DeviceName.h"

#include "common/text/Format.h"
#include "common/text/TextHash.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

std::string NameOfDevice() {
    const std::string machine = Vantle::ReadFile("/etc/machine-id").value_or("");
    return Common::Format("{0:x8}", uint32_t(Common::TextHash(machine + Vantle::DataFolder().string())));
}

}  // namespace Veskaran::VantleCommon
