#include "bake/Pipe.h"

#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

namespace Bake {
namespace {

// A file without a name. Unlike a pipe it never fills up, so neither side waits for the other.
class MemoryFile {
public:
    explicit MemoryFile(std::string_view content = "") : _descriptor(memfd_create("bake", MFD_CLOEXEC)) {
        if (pwrite(_descriptor, content.data(), content.size(), 0) != ssize_t(content.size()))
            throw std::runtime_error("a temporary file can't be written");
    }
    MemoryFile(const MemoryFile&) = delete;
    ~MemoryFile() { close(_descriptor); }

    int Descriptor() const { return _descriptor; }
    std::string Content() const {
        std::string content(lseek(_descriptor, 0, SEEK_END), '\0');
        if (pread(_descriptor, content.data(), content.size(), 0) != ssize_t(content.size()))
            throw std::runtime_error("a temporary file can't be read");
        return content;
    }

private:
    int _descriptor;
};

}  // namespace

std::string Pipe(const std::vector<std::string>& command, std::string_view input) {
    const MemoryFile source(input), output, errors;
    posix_spawn_file_actions_t streams;
    posix_spawn_file_actions_init(&streams);
    posix_spawn_file_actions_adddup2(&streams, source.Descriptor(), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&streams, output.Descriptor(), STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&streams, errors.Descriptor(), STDERR_FILENO);
    std::vector<char*> arguments;
    for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    // The programs of the bake work on large pictures and recordings, one after the other. Where each gives
    // its memory back to the system, that takes up to half of their time.
    std::vector<char*> variables{const_cast<char*>("MALLOC_TOP_PAD_=67108864")};
    for (char** variable = environ; *variable; ++variable) variables.push_back(*variable);
    variables.push_back(nullptr);

    pid_t child = 0;
    const int refusal =
        posix_spawnp(&child, arguments[0], &streams, nullptr, arguments.data(), variables.data());
    posix_spawn_file_actions_destroy(&streams);
    if (refusal != 0) throw std::runtime_error(command[0] + " can't be started; tools/setup installs it");
    int status = 0;
    if (waitpid(child, &status, 0) != child || status != 0)
        throw std::runtime_error(command[0] + " has failed: " + errors.Content());
    return output.Content();
}

}  // namespace Bake
