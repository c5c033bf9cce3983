// Reads all authored files and names the place of every mistake.
#include <cstdio>

#include "assets/ContentFolder.h"
#include "assets/ContentForms.h"
#include "data/GameDatabase.h"

int main(int argc, char** argv) {
    using namespace Veskaran::QuorvelEngine;
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load(ReadContentFolder(argc > 1 ? argv[1] : "content"), report);
    for (const std::string& mistake : report.Mistakes()) std::printf("%s\n", mistake.c_str());
    std::printf("%zu mistakes\n", report.Mistakes().size());
    return report.Mistakes().empty() ? 0 : 1;
}
