#pragma once

#include <filesystem>
#include <optional>

namespace Vantle {

// Tells the programs that use a folder at the same time from each other: while one has a number, no other
// has it, and it is free again once that program has ended.
class FolderSeat {
public:
    static constexpr int Count = 16;

    // The lowest that is free; 0 where there are no locks.
    explicit FolderSeat(const std::filesystem::path& folder);
    // None while another program has this one.
    static std::optional<FolderSeat> Take(const std::filesystem::path& folder, int number);

    FolderSeat(FolderSeat&& other) noexcept;
    FolderSeat& operator=(FolderSeat&&) = delete;
    ~FolderSeat();

    int Number() const { return _number; }

private:
    FolderSeat(int descriptor, int number) : _descriptor(descriptor), _number(number) {}

    int _descriptor;
    int _number = 0;
};

}  // namespace Vantle
