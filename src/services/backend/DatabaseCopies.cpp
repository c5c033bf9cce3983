#include "services/backend/DatabaseCopies.h"

#include <fnmatch.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <tuple>

#include "common/text/Format.h"
#include "services/backend/Database.h"
#include "services/playfab/UtcTime.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

namespace fs = std::filesystem;

constexpr size_t CopiesKept = 7;

// The name of the copy that is made today.
std::string CopyName(const fs::path& database) {
    return database.filename().string() + "." + UtcTime::Now().ToString().substr(0, 10);
}

// Whether the file is named like the database, with this ending. Other files in the folder aren't ours to use
// or to remove.
bool IsNamed(const fs::path& file, const fs::path& database, const char* rest) {
    return fnmatch((database.filename().string() + rest).c_str(), file.filename().c_str(), 0) == 0;
}

std::string DamageOf(const fs::path& file) {
    std::error_code error;
    if (const uintmax_t size = fs::file_size(file, error); error || size == 0)
        return "it is missing or empty";
    try {
        Database(file).Check();
        return "";
    } catch (const DatabaseDamage& damage) {
        return damage.what();
    }
}

// Renames a damaged database, together with the files that SQLite keeps beside it: they mustn't meet another
// database. Some disks allow no colons in a name.
void PutAside(const fs::path& database) {
    std::string date = UtcTime::Now().ToString();
    std::erase(date, ':');
    for (const char* part : {"", "-wal", "-shm"}) {
        std::error_code isntThere;
        fs::rename(database.string() + part, database.string() + ".damaged-" + date + part, isntThere);
    }
}

// The beginning of a database file; zeros for what isn't a file. A pipe would wait for somebody to write into
// it.
std::string HeadOf(const fs::path& file) {
    std::string head(100, '\0');
    std::error_code isntThere;
    if (fs::is_regular_file(file, isntThere))
        std::ifstream(file, std::ios::binary).read(head.data(), std::streamsize(head.size()));
    return head;
}

// An operator may put a copy in the place of a database that was cut off. SQLite would then mix in the log
// that is still beside it. A copy has no log of its own, and says so in its head.
void RemoveFormerLog(const fs::path& database) {
    constexpr size_t ModePlace = 18;
    constexpr char WithoutLog = 1;
    if (HeadOf(database)[ModePlace] != WithoutLog) return;
    std::error_code isntThere;
    for (const char* part : {"-wal", "-shm"}) fs::remove(database.string() + part, isntThere);
}

// The copy's serial number, which doesn't depend on the clock. Copies of former versions of the game have
// none.
uint32_t NumberOf(const fs::path& copy) {
    constexpr size_t Place = 68, Size = 4;
    const std::string head = HeadOf(copy);
    uint32_t number = 0;
    if (head.starts_with("SQLite format 3"))
        for (const char byte : head.substr(Place, Size)) number = number << 8 | uint8_t(byte);
    return number;
}

// Removes copies that were never finished. Their names end with the id of the program that wrote them, and
// with what SQLite adds to that.
void RemoveRemains(const fs::path& folder, const fs::path& database) {
    std::error_code isntThere;
    for (const auto& entry : fs::directory_iterator(folder, isntThere)) {
        if (!IsNamed(entry.path(), database, "*.new[0-9]*")) continue;
        const std::string name = entry.path().filename();
        const size_t mark = name.find(".new");
        const std::string program = name.substr(mark + 4, name.find('-', mark) - mark - 4);
        if (!fs::exists("/proc/" + program) || program == std::to_string(getpid())) fs::remove(entry.path());
    }
}

}  // namespace

DatabaseCopies::DatabaseCopies(fs::path database)
    : _database(std::move(database)), _folder(_database.parent_path() / "copies") {}

std::vector<fs::path> DatabaseCopies::NewestFirst() const {
    std::vector<fs::path> copies;
    std::error_code isntThere;
    for (const auto& entry : fs::directory_iterator(_folder, isntThere))
        if (IsNamed(entry.path(), _database, ".[0-9]*-[0-9][0-9]-[0-9][0-9]")) copies.push_back(entry.path());
    // Copies without a number are sorted by their days. A day in the future comes from a wrong clock, and
    // counts as older.
    const std::string today = CopyName(_database);
    std::ranges::sort(copies, std::greater(), [&](const fs::path& copy) {
        const std::string name = copy.filename();
        return std::tuple(NumberOf(copy), name <= today, name);
    });
    return copies;
}

std::string DatabaseCopies::Restore(bool mayBeginAnew) const {
    RemoveRemains(_database.parent_path(), _database);
    RemoveRemains(_folder, _database);
    RemoveFormerLog(_database);
    const std::vector<fs::path> copies = NewestFirst();
    if (copies.empty() && !fs::exists(_database)) return "";
    const std::string damage = DamageOf(_database);
    if (damage.empty()) return "";
    for (const fs::path& copy : copies) {
        if (!DamageOf(copy).empty()) continue;
        PutAside(_database);
        Database(copy).CopyTo(_database);
        return Common::Format("{0} can't be read ({1}). Its copy {2} has taken its place.",
                              _database.string(), damage, copy.string());
    }
    std::error_code isntFile;
    if (copies.empty() && fs::file_size(_database, isntFile) == 0) return "";  // a first start was cut short
    const std::string loss = Common::Format("{0} can't be read ({1}), and there is no whole copy of it",
                                            _database.string(), damage);
    if (!mayBeginAnew) throw DatabaseDamage(loss);
    PutAside(_database);
    return loss + ". It was put aside, and a new one begins.";
}

bool DatabaseCopies::IsDue() const {
    const std::vector<fs::path> copies = NewestFirst();
    return copies.empty() || std::chrono::abs(fs::file_time_type::clock::now() -
                                              fs::last_write_time(copies.front())) > std::chrono::hours(24);
}

void DatabaseCopies::Make() const {
    if (const std::string hindrance = Vantle::DescribeHindrance(_folder); !hindrance.empty())
        throw std::runtime_error(hindrance);
    fs::create_directories(_folder);
    // The copy is written twice on the way. The last space on a full disk belongs to the players' accounts.
    const uintmax_t size = fs::file_size(_database);
    if (fs::space(_folder).available < 3 * size) throw std::runtime_error("the disk is nearly full");
    std::vector<fs::path> copies = NewestFirst();
    const uint32_t number = copies.empty() ? 1 : NumberOf(copies.front()) + 1;
    Database(_database).CopyTo(_folder / CopyName(_database), number);
    copies = NewestFirst();
    for (size_t old = CopiesKept; old < copies.size(); ++old) fs::remove(copies[old]);
}

}  // namespace Veskaran::VantleCommon
