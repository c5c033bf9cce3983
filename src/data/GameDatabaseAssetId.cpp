/*
 * Hashes an asset's name into its id and prints ids as unsigned, so that -1 reads 0xFFFFFFFF.
 */
#include "data/GameDatabaseAssetId.h"

#include "common/text/Format.h"
#include "common/text/TextHash.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(GameDatabaseAssetId, _id)

GameDatabaseAssetId::GameDatabaseAssetId(std::string_view name) : _id(Common::TextHash(name)) {}

std::string GameDatabaseAssetId::ToString() const { return Common::Format("0x{0:X8}", uint32_t(_id)); }

}  // namespace Veskaran::QuorvelEngine
