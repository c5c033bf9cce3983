// Reads all authored files and names the place of every mistake. With --unused it lists the building blocks
// of the rules that no record uses.
#include <cstdio>
#include <string_view>

#include "assets/ContentForms.h"
#include "assets/GameDatabaseManager.h"
#include "assets/check/ContentCheck.h"
#include "client/ClientComponents.h"
#include "client/ModelChecks.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"

using namespace Veskaran::QuorvelEngine;

namespace {

std::vector<ContentFile> ReadContent(const std::string& folder) {
    std::vector<ContentFile> files;
    for (const auto& file :
         ResourceBundles::LoadAll<ContentFile>(GameDatabaseBundle.LookupResourceBundle(), "", true))
        files.push_back({folder + "/" + file->Name, file->Text});
    return files;
}

void Print(const std::vector<std::string>& lines) {
    for (const std::string& line : lines) std::printf("%s\n", line.c_str());
}

}  // namespace

int main(int argc, char** argv) {
    const char* folder = "content";
    bool listsUnused = false;
    for (int i = 1; i < argc; ++i)
        if (std::string_view(argv[i]) == "--unused")
            listsUnused = true;
        else
            folder = argv[i];

    ResourceBundles::Register(std::make_unique<ResourceBundle>("GameDatabase", BuildAvailability(), folder));
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load(ReadContent(folder), report);
    CheckContent(database, report);
    RegisterAssetServices();
    Veskaran::QuorvelVantle::RegisterClientComponents();
    Veskaran::QuorvelVantle::CheckClientContent(report);
    Veskaran::QuorvelVantle::CheckModels(database, report);
    Print(report.Mistakes());
    std::printf("%zu mistakes\n", report.Mistakes().size());
    if (listsUnused) Print(FindUnusedBuildingBlocks(database));
    return report.Mistakes().empty() ? 0 : 1;
}
