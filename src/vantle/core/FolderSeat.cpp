#include "vantle/core/FolderSeat.h"

#include <fcntl.h>
#include <unistd.h>

#include <utility>

namespace Vantle {
namespace {

// An empty file, of which each program locks another byte.
int OpenSeats(const std::filesystem::path& folder) {
    return open((folder / "seats").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
}

bool Lock(int descriptor, int number) {
    struct flock place {};
    place.l_type = F_WRLCK;
    place.l_whence = SEEK_SET;
    place.l_start = number;
    place.l_len = 1;
    return descriptor >= 0 && fcntl(descriptor, F_OFD_SETLK, &place) == 0;
}

}  // namespace

FolderSeat::FolderSeat(const std::filesystem::path& folder) : _descriptor(OpenSeats(folder)) {
    while (_number < Count && !Lock(_descriptor, _number)) ++_number;
    if (_number == Count) _number = 0;
}

std::optional<FolderSeat> FolderSeat::Take(const std::filesystem::path& folder, int number) {
    FolderSeat seat(OpenSeats(folder), number);
    return Lock(seat._descriptor, number) ? std::optional(std::move(seat)) : std::nullopt;
}

FolderSeat::FolderSeat(FolderSeat&& other) noexcept
    : _descriptor(std::exchange(other._descriptor, -1)), _number(other._number) {}

FolderSeat::~FolderSeat() {
    if (_descriptor >= 0) close(_descriptor);
}

}  // namespace Vantle
