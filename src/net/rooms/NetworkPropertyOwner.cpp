#include "net/rooms/NetworkPropertyOwner.h"

#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "net/rooms/NetworkSerializerTextJson.h"

namespace Veskaran::VantleCommon {

namespace {

void ReportUnreadable(const NetworkProperty& property, const Common::ValueType& type, const std::string& text,
                      const std::string& error) {
    static Common::Complaints complaints;
    if (!complaints.MayWrite()) return;
    if (type.Kind == Common::ValueKind::Integer || type.Kind == Common::ValueKind::Boolean) {
        Log::Error("{0}", error);
        return Log::Error("DeserializeCustomObjectFromString {0},{1}", text, type.Name());
    }
    Log::Error("Exception while attempting to deserialize property: {0} (type {1}) = {2}", property.Name,
               type.Name(), text);
    Log::Error("{0}", error);
}

}  // namespace

const void* NetworkPropertyOwner::GetPropertyObject(const NetworkProperty& property,
                                                    const Common::ValueType& type) const {
    Cached& cached = _cache[property.Name];
    if (cached.Type == &type) return cached.Value.get();
    cached = {&type, type.Create()};
    const std::optional<std::string> text = GetNativePropertyString(property);
    std::string error;
    if (!text || !NetworkSerializerTextJson::Deserialize(*text, {cached.Value.get(), type}, error))
        cached.Value.reset();
    if (!error.empty()) ReportUnreadable(property, type, *text, error);
    return cached.Value.get();
}

bool NetworkPropertyOwner::SetPropertyObject(const NetworkProperty& property, Common::MemberValue value) {
    const std::string text = NetworkSerializerTextJson::Serialize(value);
    if (GetNativePropertyString(property) == text) return false;
    _cache.erase(property.Name);
    SetNativePropertyString(property, text);
    return true;
}

std::optional<std::string> NetworkPropertyOwner::Lookup(const std::map<std::string, std::string>& table,
                                                        const NetworkProperty& property) {
    const auto found = table.find(property.Name);
    return found == table.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace Veskaran::VantleCommon
