// A saved match of which a few values are changed is refused, or can be played on. Each five bytes change
// one.
#include <cstdlib>
#include <cstring>
#include <nlohmann/json.hpp>

#include "common/saving/Checksum.h"
#include "data/bundles/BundleCompressor.h"
#include "engine/core/Game.h"
#include "tests/engine/core/WholeMatch.h"
#include "vantle/core/DataFolder.h"

using namespace Veskaran;
using namespace Veskaran::QuorvelEngine;
using Json = nlohmann::ordered_json;

namespace {

// The unchanged save and a pointer to each value inside it. It is built once and must stay as it
// is, since all inputs start from it.
struct SoundSave {
    SoundSave() {
        const std::string save =
            *BundleCompressor::Expand(*Vantle::ReadFile("tests/engine/core/saves/FirstRelease.save"));
        Match = Json::from_bson(std::string(*Common::VerifyChecksum(save)));
        ListPlaces(Match, Json::json_pointer());
    }
    void ListPlaces(const Json& value, const Json::json_pointer& place) {
        // Objects and arrays are listed as well as what they hold. The root is left out, so no
        // change replaces the whole document.
        if (!place.empty()) Places.push_back(place);
        if (!value.is_structured()) return;
        for (const auto& [key, member] : value.items())
            ListPlaces(member, value.is_array() ? place / size_t(std::stoul(key)) : place / key);
    }

    Json Match;
    std::vector<Json::json_pointer> Places;
};

void Change(Json& match, const SoundSave& sound, const uint8_t* bytes) {
    const auto placeAt = [&](int at) {
        uint16_t number;
        std::memcpy(&number, bytes + at, sizeof number);
        // Spreads 16 bits over the list: of 1000 places, 32768 picks number 500. The index stays
        // below the size because the number is below 65536.
        return sound.Places[size_t(number) * sound.Places.size() >> 16];
    };
    const Json::json_pointer place = placeAt(0);
    // An earlier change may have removed this place.
    if (!match.contains(place)) return;
    constexpr int Numbers[] = {0, 1, 2, 3, 5, 7, 15, 40, -1, -1000, 123456, INT32_MIN, INT32_MAX};
    Json& value = match[place];
    // Sixteen ways: 13 numbers, a copy from elsewhere in the unchanged save, removal of the first
    // member, and null, which also replaces a value with nothing to remove.
    const size_t way = bytes[4] % (std::size(Numbers) + 3);
    if (way < std::size(Numbers))
        value = Numbers[way];
    else if (way == std::size(Numbers))
        value = sound.Match[placeAt(2)];
    else if (value.is_structured() && !value.empty())
        value.erase(value.begin());
    else
        value = nullptr;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const SoundSave sound;
    Json changed = sound.Match;
    for (; size >= 5; data += 5, size -= 5) Change(changed, sound, data);
    const std::vector<uint8_t> document = Json::to_bson(changed);
    // The checksum is made anew, or it would no longer fit the changed bytes.
    WholeMatch match(Common::WithChecksum({document.begin(), document.end()}));
    // Without a game the save was refused, which is a proper outcome.
    if (!Game::HasInstance()) return 0;
    match.Play();
    const int phase = match->TurnIndex();
    // A save that was accepted must get two turns further or to the end of the match.
    const auto isPlayed = [&] { return match->TurnIndex() >= phase + 2 || match->State() == GameState::End; };
    if (!match.RunUntil(isPlayed)) std::abort();
    return 0;
}
