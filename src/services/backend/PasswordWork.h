#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace Veskaran::VantleCommon {

// Hashing a password takes a tenth of a second on purpose, and nobody else shall wait for it. So an operation
// that comes to it is undone, the work is done while the database is free, and the operation runs once more.
class PasswordWork {
public:
    struct IsDue {};  // thrown where the result isn't known yet

    std::string HashOf(const std::string& password);
    bool IsPasswordOf(const std::string& hash, const std::string& password);
    void DoWhatIsDue();

private:
    using Task =
        std::pair<std::string, std::string>;  // a password, and the hash to compare it with or nothing

    const std::string& Result(Task task);

    std::map<Task, std::string> _results;
    std::optional<Task> _due;
};

// Requests to hash a password wait here, since each takes 64 MB for its while.
class PasswordQueue {
public:
    // False where too many wait already.
    bool Do(PasswordWork& work, const std::string& sender);

private:
    static constexpr int MostOfSender = 4, MostOfAll = 32;

    bool Enter(const std::string& sender);
    void Leave(const std::string& sender);

    std::mutex _lock;  // of the next two
    std::map<std::string, int> _waitingOfSender;
    int _waiting = 0;
    std::mutex _turn;
};

}  // namespace Veskaran::VantleCommon
