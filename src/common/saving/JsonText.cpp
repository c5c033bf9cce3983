#include "common/saving/JsonText.h"

#include <nlohmann/json.hpp>
#include <unordered_map>

#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::Common {
namespace {

// Keeps the order of the text. The library's own map looks through all its keys for each new one, so that a
// stranger's object with thousands of them would take it a tenth of a second.
template <class Key, class Value, class Less, class Allocator>
class LargeOrderedMap : public nlohmann::ordered_map<Key, Value, Less, Allocator> {
    using Base = nlohmann::ordered_map<Key, Value, Less, Allocator>;

public:
    using Base::Base;

    std::pair<typename Base::iterator, bool> emplace(const Key& key, Value&& value) {
        constexpr size_t QuicklySearched = 32;
        if (this->size() < QuicklySearched) return Base::emplace(key, std::move(value));
        while (_places.size() < this->size())
            _places.emplace(this->begin()[ptrdiff_t(_places.size())].first, _places.size());
        const auto [place, isNew] = _places.emplace(key, this->size());
        if (isNew) this->emplace_back(key, std::move(value));
        return {this->begin() + ptrdiff_t(place->second), isNew};
    }
    Value& operator[](const Key& key) { return emplace(key, Value()).first->second; }

private:
    std::unordered_map<Key, size_t> _places;
};

using Json = nlohmann::basic_json<LargeOrderedMap>;

constexpr int MaxJsonDepth = 100;
// Documents consist of named members, so a value by itself travels as the only one.
const std::string RootName = "Value";

class JsonSink : public ValueSink {
public:
    // Of all that was written, or of the one value of this name.
    std::string Text(JsonLayout layout, const std::string* name = nullptr) {
        return (name ? _root[*name] : _root)
            .dump(layout == JsonLayout::Indented ? 2 : -1, ' ', false, Json::error_handler_t::replace);
    }

    void BeginDocument(std::string_view name) override { _open.push_back(&Add(name, Json::object())); }
    void EndDocument() override { _open.pop_back(); }
    void BeginList(std::string_view name) override { _open.push_back(&Add(name, Json::array())); }
    void EndList() override { _open.pop_back(); }
    void Null(std::string_view name) override { Add(name, nullptr); }
    void Boolean(std::string_view name, bool value) override { Add(name, value); }
    void Integer(std::string_view name, int64_t value, bool) override { Add(name, value); }
    void Real(std::string_view name, double value) override { Add(name, value); }
    void Text(std::string_view name, std::string_view value) override { Add(name, value); }

private:
    template <class T>
    Json& Add(std::string_view name, T&& value) {
        Json& owner = *_open.back();
        if (!owner.is_array()) return owner[std::string(name)] = std::forward<T>(value);
        owner.push_back(std::forward<T>(value));
        return owner.back();
    }

    Json _root = Json::object();
    std::vector<Json*> _open{&_root};
};

// Hands a parsed text to a sink, so that one reader serves both forms.
bool Replay(std::string_view name, const Json& value, ValueSink& sink, int depth) {
    if (depth > MaxJsonDepth) return false;
    switch (value.type()) {
        case Json::value_t::object:
            sink.BeginDocument(name);
            for (const auto& [key, member] : value.items())
                if (!Replay(key, member, sink, depth + 1)) return false;
            sink.EndDocument();
            return true;
        case Json::value_t::array:
            sink.BeginList(name);
            for (size_t index = 0; index < value.size(); ++index)
                if (!Replay(std::to_string(index), value[index], sink, depth + 1)) return false;
            sink.EndList();
            return true;
        case Json::value_t::string: sink.Text(name, value.get_ref<const std::string&>()); return true;
        case Json::value_t::boolean: sink.Boolean(name, value.get<bool>()); return true;
        case Json::value_t::number_integer:
        case Json::value_t::number_unsigned: sink.Integer(name, value.get<int64_t>(), true); return true;
        case Json::value_t::number_float: sink.Real(name, value.get<double>()); return true;
        default: sink.Null(name); return true;
    }
}

}  // namespace

std::string ToJson(const MemberList& members, JsonLayout layout) {
    JsonSink sink;
    ValueWriter(sink, ValueWriter::Style::Readable).WriteMembers(members);
    return sink.Text(layout);
}

std::string ToJson(MemberValue value, JsonLayout layout) {
    JsonSink sink;
    ValueWriter(sink, ValueWriter::Style::Readable).Write(RootName, *value.Type, value.Address);
    return sink.Text(layout, &RootName);
}

bool FromJson(std::string_view text, MemberValue value, ObjectRegion& region, std::string& error) {
    const Json parsed = Json::parse(text, nullptr, false, true);
    if (parsed.is_discarded() || (value.Type->Kind == ValueKind::Record && !parsed.is_object())) {
        error = parsed.is_discarded() ? "not JSON" : "not a JSON object";
        return false;
    }
    BsonSink sink;
    if (!Replay(RootName, parsed, sink, 0)) {
        error = "more levels than can be read";
        return false;
    }
    MemberList root;
    root.Add(RootName, value);
    const bool isRead = FromBson(sink.Take(), root, region, error);
    if (!isRead && error.starts_with(RootName + ".")) error.erase(0, RootName.size() + 1);
    return isRead;
}

bool SerializeFile(const std::string& path, MemberValue value, JsonLayout layout) {
    try {
        Vantle::ReplaceFile(path, ToJson(value, layout));
        return true;
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error("{0}", error.what());
        return false;
    }
}

bool DeserializeFile(const std::string& path, MemberValue value, ObjectRegion& region) {
    const auto text = Vantle::ReadFile(path);
    std::string error = "can't be read";
    const bool isRead = text && FromJson(*text, value, region, error);
    return Log::CheckError(LogTag::None, isRead, "{0}: {1}", path, error);
}

}  // namespace Veskaran::Common
