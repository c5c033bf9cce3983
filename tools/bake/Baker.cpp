/*
 * Turns a baker's command line into a resource bundle. Run passes a Job to the callback and writes
 * the files that come back; what is thrown on the way is printed and ends in exit code 1, while a
 * wrong argument count gives 2. ForEach shares work among threads.
 */
#include "bake/Baker.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <stdexcept>
#include <thread>

#include "data/bundles/BundleFile.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Failure.h"

namespace Bake {

int Run(int argc, char** argv, const std::function<Files(const Job&)>& bake) {
    if (argc != 5) {
        std::fprintf(stderr, "usage: %s <bundle name> <art folder> <code folder> <result>\n", argv[0]);
        return 2;
    }
    try {
        const std::string name = argv[1];
        std::string code;
        // FilesBelow sorts, so the hash doesn't hang on the order in which the system lists the
        // folder. Only contents enter it, not names.
        for (const auto& file : FilesBelow(argv[3], "")) code += Read(file);
        const Files files = bake({name, argv[2], Cache(Cache::UserFolder(name)), HashOf(code)});
        Veskaran::QuorvelEngine::BundleFile::Write(files, {name, {}}, argv[4]);
        return 0;
    } catch (...) {
        std::fprintf(stderr, "%s\n", Vantle::FailureText().c_str());
        return 1;
    }
}

void ForEach(size_t count, const std::function<void(size_t)>& work) {
    // One slot for each index: threads write without a lock, and the report follows the indexes.
    std::vector<std::string> failures(count);
    std::atomic<size_t> next = 0;
    const auto takeTurns = [&] {
        for (size_t index = next++; index < count; index = next++) {
            try {
                work(index);
            } catch (...) {
                failures[index] = Vantle::FailureText() + '\n';
            }
        }
    };
    std::vector<std::jthread> helpers;
    // The calling thread works too, hence the 1: three indexes on eight cores start two helpers.
    while (helpers.size() + 1 < std::min<size_t>(count, std::thread::hardware_concurrency()))
        helpers.emplace_back(takeTurns);
    takeTurns();
    // Joins the helpers, so that their failures are complete before the report reads them.
    helpers.clear();

    std::string report;
    // A text that the report already holds is left out, and so is the empty one of a call that
    // succeeded.
    for (const std::string& failure : failures)
        if (report.find(failure) == report.npos) report += failure;
    if (!report.empty()) throw std::runtime_error(report.substr(0, report.size() - 1));
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view ending) {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file() && file.path().string().ends_with(ending)) files.push_back(file.path());
    std::ranges::sort(files);
    return files;
}

std::string Read(const std::filesystem::path& file) {
    auto content = Vantle::ReadFile(file);
    if (!content) throw std::runtime_error(file.string() + ": can't be read");
    return std::move(*content);
}

}  // namespace Bake
