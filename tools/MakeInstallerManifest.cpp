// Lists the bundles of a folder for the installer of the mobile editions:
//     MakeInstallerManifest <folder>
#include <cstdio>
#include <exception>

#include "data/bundles/InstallerManifest.h"
#include "vantle/core/DataFolder.h"

int main(int argc, char** argv) {
    using Veskaran::QuorvelEngine::InstallerManifest;
    if (argc != 2) {
        std::fprintf(stderr, "usage: MakeInstallerManifest <folder>\n");
        return 2;
    }
    try {
        const std::filesystem::path folder = argv[1];
        Vantle::ReplaceFile(folder / InstallerManifest::FileName,
                            InstallerManifest::Describe(folder).ToJsonText());
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "MakeInstallerManifest: %s\n", failure.what());
        return 1;
    }
}
