#pragma once

#include <string>
#include <string_view>

#include "common/saving/Saved.h"

namespace Veskaran::Common {

enum class JsonLayout { Compact, Indented };

// Members as a JSON object: enumerations by name, missing values left out.
std::string ToJson(const MemberList& members, JsonLayout layout = JsonLayout::Compact);
std::string ToJson(MemberValue value, JsonLayout layout = JsonLayout::Compact);

// Reads any value as FromBson reads a document. Comments are allowed.
bool FromJson(std::string_view text, MemberValue value, ObjectRegion& region, std::string& error);

// Write and read the value in a file. A failure is logged, and the value may be read in part.
bool SerializeFile(const std::string& path, MemberValue value, JsonLayout layout = JsonLayout::Compact);
bool DeserializeFile(const std::string& path, MemberValue value, ObjectRegion& region);

}  // namespace Veskaran::Common
