#include "vantle/core/Preferences.h"

#include <optional>

#include "vantle/core/DataFolder.h"
#include "vantle/core/FolderSeat.h"
#include "vantle/core/KeptTexts.h"

namespace Vantle {
namespace {

std::optional<KeptTexts> openStore;
std::optional<FolderSeat> ownSeat;
bool areMissing = false;

bool Exists(const char* file) {
    std::error_code error;
    return std::filesystem::exists(DataFolder() / file, error);
}

KeptTexts& Store() {
    if (openStore) return *openStore;
    // An account proves that the player has played here before.
    areMissing = !Exists("preferences.json") && !Exists("preferences.json.copy") && Exists("account.json");
    return openStore.emplace(DataFolder() / "preferences.json");
}

}  // namespace

bool Preferences::Has(std::string_view key) { return Store().Find(key); }

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
    const std::string* text = Store().Find(key);
    return text ? *text : std::string(otherwise);
}

std::vector<std::string> Preferences::KeysFrom(std::string_view beginning) {
    return Store().KeysFrom(beginning);
}

void Preferences::SetString(std::string_view key, std::string_view value) { Store().Set(key, value); }
void Preferences::Remove(std::string_view key) { Store().Remove(key); }
void Preferences::Add(std::string_view key, int amount) { Store().Add(key, amount); }
void Preferences::Save() { Store().Save(); }
void Preferences::SaveMeanwhile() { Store().SaveMeanwhile(); }
bool Preferences::IsSaved() { return Store().IsSaved(); }

void Preferences::Forget() {
    if (openStore) openStore->Finish();
    openStore.reset();
    ownSeat.reset();
}

const FolderSeat& Preferences::Seat() {
    if (!ownSeat) ownSeat.emplace(DataFolder());
    return *ownSeat;
}

bool Preferences::IsUnread() { return Store().IsUnread(); }
bool Preferences::IsLost() { return Store().IsLost(); }
bool Preferences::IsImpaired() { return Store().WasDoubtful() || areMissing; }
std::error_code Preferences::Failure() { return Store().Failure(); }

}  // namespace Vantle
