#include "services/backend/PasswordWork.h"

#include <functional>
#include <memory>

#include "services/backend/Secrets.h"

namespace Veskaran::VantleCommon {

const std::string& PasswordWork::Result(Task task) {
    const auto found = _results.find(task);
    if (found != _results.end()) return found->second;
    _due = std::move(task);
    throw IsDue{};
}

std::string PasswordWork::HashOf(const std::string& password) { return Result({password, ""}); }

bool PasswordWork::IsPasswordOf(const std::string& hash, const std::string& password) {
    return !hash.empty() && !Result({password, hash}).empty();
}

void PasswordWork::DoWhatIsDue() {
    const auto& [password, hash] = *_due;
    const bool isWrong = !hash.empty() && !VantleCommon::IsPasswordOf(hash, password);
    _results[*_due] = isWrong ? "" : hash.empty() ? HashOfPassword(password) : hash;
}

bool PasswordQueue::Enter(const std::string& sender) {
    const std::lock_guard lock(_lock);
    if (_waiting >= MostOfAll || _waitingOfSender[sender] >= MostOfSender) return false;
    ++_waiting, ++_waitingOfSender[sender];
    return true;
}

void PasswordQueue::Leave(const std::string& sender) {
    const std::lock_guard lock(_lock);
    --_waiting;
    if (--_waitingOfSender[sender] == 0) _waitingOfSender.erase(sender);
}

bool PasswordQueue::Do(PasswordWork& work, const std::string& sender) {
    if (!Enter(sender)) return false;
    const std::unique_ptr<const std::string, std::function<void(const std::string*)>> place(
        &sender, [this](const std::string* who) { Leave(*who); });
    const std::lock_guard turn(_turn);
    work.DoWhatIsDue();
    return true;
}

}  // namespace Veskaran::VantleCommon
