/*
 * Looks up texts through a replaceable function, which starts out as the game database lookup.
 */
#include "data/AssetTexts.h"

#include <utility>

#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {
namespace {

std::string FindInDatabase(std::string_view key) {
    const GameDatabase* database = GameDatabase::Instance();
    // Without a database or an entry the caller gets the key back.
    if (!database) return std::string(key);
    const auto& texts = database->Texts().All();
    const auto text = texts.find(std::string(key));
    return text == texts.end() ? std::string(key) : text->second;
}

AssetTexts::Source currentSource = &FindInDatabase;

}  // namespace

std::string AssetTexts::Get(std::string_view key) { return currentSource(key); }
// The returned source lets a caller put the former one back later.
AssetTexts::Source AssetTexts::SetSource(Source source) { return std::exchange(currentSource, source); }

}  // namespace Veskaran::QuorvelEngine
