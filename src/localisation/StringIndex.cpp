/*
 * Gives the interface's texts by id; its list of keys is made from the same include as the enum,
 * so names and ids stay in step.
 */
#include "localisation/StringIndex.h"

#include <algorithm>

#include "localisation/StringTable.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr StringIndex::Key AllKeys[] = {
#define STRING_KEY(name, id) {StringIndex::name, #name},
#include "localisation/StringIndexKeys.inc"
#undef STRING_KEY
};

}  // namespace

std::string_view StringIndex::Strings(Ids id) {
    if (const auto text = StringTable::Instance()->TryGetText(id)) return *text;
    // Only a missing text needs this search through the keys; GetText then logs the name and
    // returns it.
    const Key* key =
        std::find_if(std::begin(AllKeys), std::end(AllKeys), [id](const Key& k) { return k.Id == id; });
    return key == std::end(AllKeys) ? "" : StringTable::Instance()->GetText(key->Name);
}

std::span<const StringIndex::Key> StringIndex::Keys() { return AllKeys; }

}  // namespace Veskaran::VantleCommon
