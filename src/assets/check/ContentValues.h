#pragma once

#include <functional>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

class GameDatabaseAsset;

using ContentVisitor =
    std::function<void(const std::string& member, const Common::ValueType& type, const void* value)>;

// Shows every value that the asset's author may have written, however deep it lies: a record before its
// members. Elements of a list go by the name of their list.
void VisitContent(GameDatabaseAsset& asset, const ContentVisitor& visit);

// Whether the value is that of a new record.
bool IsUnset(const Common::ValueType& type, const void* value, const void* unset);

}  // namespace Veskaran::QuorvelEngine
