#include "persistence/cloud/SharedCounts.h"

#include <random>

#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

constexpr size_t SignatureLength = 17, MostSignatures = 16;

// All that this device has counted; how much of it the saved game has; how much the last write had.
constexpr std::string_view Here = "Counted", There = "CountedThere", Signed = "CountedInWrite";

int NumberAt(const std::string& place) {
    return Common::ParseNumber<int>(Preferences::GetString(place)).value_or(0);
}

}  // namespace

std::string SharedCounts::PlaceOf(std::string_view what, SaveGameCategory category,
                                  std::string_view key) const {
    return Common::Format("{0}.{1}.{2}.{3}", what, _owner, category, key);
}

void SharedCounts::Add(SaveGameCategory category, std::string_view key, int amount) {
    Preferences::Add(PlaceOf(Here, category, key), amount);
}

void SharedCounts::Forget(SaveGameCategory category, std::string_view key) {
    const std::string here = PlaceOf(Here, category, key);
    if (!Preferences::Has(here)) return;
    Preferences::SetString(PlaceOf(There, category, key), Preferences::GetString(here));
    Preferences::Remove(PlaceOf(Signed, category, key));
}

std::map<std::string, int, std::less<>> SharedCounts::Due(SaveGameCategory category) const {
    std::map<std::string, int, std::less<>> due;
    const std::string beginning = PlaceOf(Here, category);
    for (const std::string& place : Preferences::KeysFrom(beginning)) {
        const std::string key = place.substr(beginning.size());
        if (const int rest = NumberAt(place) - NumberAt(PlaceOf(There, category, key))) due[key] = rest;
    }
    return due;
}

void SharedCounts::Sign(SaveGameCategory category, CategoryTexts& texts) const {
    const auto due = Due(category);
    if (due.empty()) return;
    std::random_device random;
    const std::string signature = Common::Format("{0:x8}{1:x8}", uint32_t(random()), uint32_t(random()));
    std::string& all = texts[std::string(SignaturesKey)];
    all = (signature + " " + all).substr(0, SignatureLength * MostSignatures);
    for (const auto& [key, rest] : due)
        Preferences::SetString(PlaceOf(Signed, category, key),
                               Preferences::GetString(PlaceOf(Here, category, key)));
    Preferences::SetString(PlaceOf("Signature", category), signature);
    Preferences::Save();
}

void SharedCounts::Confirm(SaveGameCategory category, const CategoryTexts& texts) const {
    const std::string signature = Preferences::GetString(PlaceOf("Signature", category));
    const auto all = texts.find(SignaturesKey);
    if (signature.empty() || all == texts.end() || all->second.find(signature) == std::string::npos) return;
    const std::string beginning = PlaceOf(Signed, category);
    for (const std::string& place : Preferences::KeysFrom(beginning)) {
        Preferences::SetString(PlaceOf(There, category, place.substr(beginning.size())),
                               Preferences::GetString(place));
        Preferences::Remove(place);
    }
}

}  // namespace Veskaran::VantleCommon
