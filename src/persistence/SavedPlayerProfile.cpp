#include "persistence/SavedPlayerProfile.h"

#include "persistence/SaveGame.h"

namespace Veskaran::VantleCommon {

int SavedPlayerProfile::GetInt(const std::string& key, int otherwise) const {
    return SaveGame::Instance()->GetInt(SaveGameCategory::PlayerStats, key, otherwise);
}

void SavedPlayerProfile::SetInt(const std::string& key, int value) {
    SaveGame::Instance()->SetInt(SaveGameCategory::PlayerStats, key, value);
}

int SavedPlayerProfile::GetUserStat(const std::string& name) const {
    if (const std::optional<int> value = ReadUserStat ? ReadUserStat(name) : std::nullopt) return *value;
    return SaveGame::Instance()->GetInt(SaveGameCategory::UserStats, name);
}

void SavedPlayerProfile::SetUserStat(const std::string& name, int value) {
    if (WriteUserStat && WriteUserStat(name, value)) return;
    SaveGame::Instance()->SetInt(SaveGameCategory::UserStats, name, value);
}

}  // namespace Veskaran::VantleCommon
