/*
 * Spreads work over forked processes. Each child fills a tally of its own and sends it as text
 * through a pipe; the parent starts them all first, then reads, awaits and adds up one after the
 * other.
 */
#include "terminal/balance/Processes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <vector>

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

namespace {

struct Worker {
    pid_t Process = -1;
    int Output = -1;
};

void WriteAll(int file, const std::string& text) {
    for (size_t written = 0; written < text.size();) {
        const ssize_t count = write(file, text.data() + written, text.size() - written);
        if (count > 0)
            written += size_t(count);
        else if (errno != EINTR)
            return;
    }
}

std::string ReadAll(int file) {
    std::string text;
    char buffer[4096];
    for (;;) {
        const ssize_t count = read(file, buffer, sizeof buffer);
        if (count > 0)
            text.append(buffer, size_t(count));
        else if (count == 0 || errno != EINTR)
            return text;
    }
}

Worker Start(const std::function<void(Tally& tally)>& work) {
    int ends[2];
    if (pipe(ends) != 0) return {};
    std::fflush(nullptr);  // or both processes write what is still in the buffers
    const pid_t process = fork();
    if (process == 0) {
        close(ends[0]);
        Tally tally;
        work(tally);
        WriteAll(ends[1], tally.ToString());
        Log::Flush();
        std::fflush(nullptr);
        _exit(0);  // the parent's objects aren't this process's to end
    }
    // The parent must give up its writing end, or ReadAll would never see the end of the text. If
    // the fork failed, Finish still closes the reading end and returns false.
    close(ends[1]);
    return {process, ends[0]};
}

bool Finish(const Worker& worker, Tally& total) {
    if (worker.Output < 0) return false;
    // Reads before it waits: a child whose text overfills the pipe can't exit until somebody
    // reads.
    const std::string text = ReadAll(worker.Output);
    close(worker.Output);
    return worker.Process > 0 && waitpid(worker.Process, nullptr, 0) == worker.Process && total.AddFrom(text);
}

}  // namespace

bool TallyInProcesses(int processes, const std::function<void(int process, Tally& tally)>& work,
                      Tally& total) {
    std::vector<Worker> workers;
    for (int process = 0; process < processes; ++process)
        workers.push_back(Start([&](Tally& tally) { work(process, tally); }));
    bool isComplete = true;
    // &= doesn't short-circuit, so after a failure the other workers are still read, awaited and
    // added.
    for (const Worker& worker : workers) isComplete &= Finish(worker, total);
    return isComplete;
}

}  // namespace Veskaran::QuorvelEngine
