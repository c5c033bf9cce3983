#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "bake/Cache.h"

namespace Bake {

// What the build asks of a baker.
struct Job {
    std::string Bundle;         // the name of the one to fill
    std::filesystem::path Art;  // the folder of its sources
    Cache Baked;
    std::string Code;  // a hash of the baker's own code, for the recipes whose results depend on it
};

// The contents of a bundle, by their paths.
using Files = std::map<std::string, std::string>;

// The main function of a baker, as quorvel_baker calls it: writes what `bake` gives as a resource bundle, or
// prints what it throws.
int Run(int argc, char** argv, const std::function<Files(const Job&)>& bake);

// Calls `work` with every index below `count`, on all cores. Afterwards it throws one std::runtime_error with
// a line for each call that has thrown.
void ForEach(size_t count, const std::function<void(size_t)>& work);

// The files in and below a folder whose names end so, sorted.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view ending);
// Throws where it can't be read.
std::string Read(const std::filesystem::path& file);

}  // namespace Bake
