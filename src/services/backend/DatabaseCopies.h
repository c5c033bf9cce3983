#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Veskaran::VantleCommon {

// Copies of a database in the folder "copies" beside it, one a day for a week, for the case that it is
// damaged.
class DatabaseCopies {
public:
    explicit DatabaseCopies(std::filesystem::path database);

    // Replaces a database that is damaged or gone by the newest whole copy, and puts the damaged one aside.
    // Tells what was done, or nothing. When there is no whole copy, it makes room for a new database, or
    // throws where that is for somebody else to decide.
    std::string Restore(bool mayBeginAnew) const;
    bool IsDue() const;  // the newest is a day old
    // Makes today's copy.
    void Make() const;

private:
    std::vector<std::filesystem::path> NewestFirst() const;

    std::filesystem::path _database, _folder;
};

}  // namespace Veskaran::VantleCommon
