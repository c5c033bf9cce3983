// The game database from its bundle; expected to take a few hundredths of a second and a few tens of
// megabytes at -O2. Give it the folder with the authored files.

#include <sys/resource.h>

#include <chrono>
#include <cstdio>

#include "assets/ContentForms.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"

using namespace Veskaran::QuorvelEngine;

int main(int argc, char** argv) {
    ResourceBundle bundle("GameDatabase", {}, argc > 1 ? argv[1] : "content");
    RegisterAssetClasses();
    for (int round = 0; round < 5; ++round) {
        const auto start = std::chrono::steady_clock::now();
        std::vector<ContentFile> files;
        for (const auto& file : ResourceBundles::LoadAll<ContentFile>(&bundle, "", true))
            files.push_back(*file);
        bundle.UnloadAssetBundle(true);
        GameDatabase database;
        ContentReport report;
        database.Load(files, report);
        const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        std::printf("%zu assets, %zu texts: %.1f ms, %ld MB at most\n",
                    database.GetDerivedAssets<GameDatabaseAsset>().size(), database.Texts().All().size(),
                    taken.count(), usage.ru_maxrss / 1024);
    }
}
