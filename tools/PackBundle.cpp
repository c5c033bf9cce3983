// Packs a folder into a resource bundle for every build and platform:
//     PackBundle <name> <folder> <result>
#include <cstdio>
#include <exception>

#include "data/bundles/BundleFile.h"

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fprintf(stderr, "usage: PackBundle <name> <folder> <result>\n");
        return 2;
    }
    try {
        Veskaran::QuorvelEngine::BundleFile::Pack(argv[2], {argv[1], {}}, argv[3]);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "PackBundle: %s\n", failure.what());
        return 1;
    }
}
