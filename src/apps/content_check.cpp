// Reads all authored files and names the place of every mistake. With --unused it lists the building blocks
// of the rules that no record uses, with --unused-pictures the pictures and models that nothing names.
// With --untranslated LANGUAGE it only prints the rows that this language's table lacks.
#include <cstdio>
#include <filesystem>
#include <string_view>

#include "assets/ContentForms.h"
#include "assets/GameDatabaseManager.h"
#include "assets/check/ContentCheck.h"
#include "client/ClientComponents.h"
#include "client/ModelChecks.h"
#include "client/PictureChecks.h"
#include "client/TextChecks.h"
#include "client/creatures/CreatureChecks.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "services/users/UserStatChecks.h"
#include "stage/render/models/ModelData.h"
#include "stage/ui/PuppetData.h"
#include "vantle/core/DataFolder.h"

using namespace Veskaran::QuorvelEngine;

namespace {

// Reads through the bundle that main registers, so it must not run earlier. The folder is put
// before each name so that a mistake can name the whole path: with the folder "content", a file
// named "a/b" becomes "content/a/b".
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

// Lacking rows do not count as failure: the result is 0 whenever the language's name parses, and 1
// only for an unknown name. main returns this value as the exit code.
int PrintUntranslated(const GameDatabase& database, const char* languageName) {
    const auto language = Veskaran::Parse<Veskaran::VantleCommon::StringTableLanguage>(languageName);
    if (language)
        Print(Veskaran::QuorvelVantle::ListUntranslated(database, *language));
    else
        std::fprintf(stderr, "%s is no StringTableLanguage\n", languageName);
    return language ? 0 : 1;
}

// Art that no record, no authored file and no source of the client beside the content names.
std::vector<std::string> FindUnusedArt(const std::filesystem::path& content,
                                       const std::set<std::string>& ofRecords) {
    // Everything that may name a picture is joined into one string, which is searched once per
    // name below. The source folders are found relative to the content folder. One that can't be
    // opened yields no files, since the error goes into the error code. Files with the stem
    // "PictureChecks" are left out, so a name that stands only there doesn't count as a use.
    std::string text;
    std::error_code error;
    for (const auto& folder : {content, content / "../src/stage", content / "../src/client"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error))
            if (file.is_regular_file() && file.path().stem() != "PictureChecks")
                text += Vantle::ReadFile(file).value_or("");
    // Either source is enough: the names that CheckPictures gathered from the records, or a
    // mention in the joined text.
    const auto isNamed = [&](const Vantle::PictureData& picture) {
        return ofRecords.contains(picture.Name) || Veskaran::QuorvelVantle::NamesPicture(text, picture.Name);
    };
    // A picture that uses a puppet in one pose uses its parts.
    std::set<std::string> parts;
    // This pass must be complete before the next one, because a part may come earlier in the list
    // than the puppet that uses it. Only puppets that are named themselves protect their parts.
    for (const Vantle::PictureData& picture : Vantle::Pictures::All())
        if (picture.Puppet && isNamed(picture))
            for (const auto& part : picture.Puppet->Parts) parts.insert(part.Picture);
    std::vector<std::string> unused;
    // Puppets are never listed themselves. A part whose puppets all go unnamed is listed, unless
    // something names it directly.
    for (const Vantle::PictureData& picture : Vantle::Pictures::All())
        if (!picture.Puppet && !parts.contains(picture.Name) && !isNamed(picture))
            unused.push_back("nothing uses the picture " + picture.Name);
    // No set of names from the records exists for models, so only the joined text decides here.
    for (const std::string& model : Vantle::ModelData::AllNames())
        if (!Veskaran::QuorvelVantle::NamesModel(text, model))
            unused.push_back("nothing uses the model " + model);
    return unused;
}

}  // namespace

// Exit codes: 0 without mistakes, 1 with mistakes or an unknown language, 2 when the folder
// doesn't exist. The lists of unused things don't change the code.
int main(int argc, char** argv) {
    const char* folder = "content";
    bool listsUnused = false, listsUnusedPictures = false;
    const char* untranslated = nullptr;
    // Whatever is no known flag is taken as the folder, and the last one wins. So "--help", or
    // "--untranslated" with no language after it, becomes a folder name and normally ends in the
    // usage text below.
    for (int i = 1; i < argc; ++i)
        if (std::string_view(argv[i]) == "--unused")
            listsUnused = true;
        else if (std::string_view(argv[i]) == "--unused-pictures")
            listsUnusedPictures = true;
        else if (std::string_view(argv[i]) == "--untranslated" && i + 1 < argc)
            untranslated = argv[++i];
        else
            folder = argv[i];
    if (!std::filesystem::is_directory(folder)) {
        std::fprintf(stderr,
                     "There is no folder %s\nusage: content_check [--unused] [--unused-pictures] "
                     "[--untranslated LANGUAGE] [FOLDER]\n",
                     folder);
        return 2;
    }

    // The bundle has to be registered before ReadContent, which loads the files through it.
    ResourceBundles::Register(std::make_unique<ResourceBundle>("GameDatabase", BuildAvailability(), folder));
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    // Load and all later checks write into the same report, so mistakes in reading are counted
    // along with those of the checks. With --untranslated the program returns before any of them
    // is printed.
    database.Load(ReadContent(folder), report);
    if (untranslated) return PrintUntranslated(database, untranslated);
    CheckContent(database, report);
    RegisterAssetServices();
    Veskaran::QuorvelVantle::RegisterClientComponents();
    Veskaran::QuorvelVantle::CheckClientContent(report);
    Veskaran::QuorvelVantle::CheckModels(database, report);
    Veskaran::QuorvelVantle::CheckCreatures(database, report);
    Veskaran::QuorvelVantle::CheckTexts(database, report);
    Veskaran::VantleCommon::CheckUserStats(database, report);
    // This call does two things: it reports mistakes in pictures and returns the names that
    // records use. It therefore runs even if nobody asked for the unused pictures.
    const auto picturesOfRecords = Veskaran::QuorvelVantle::CheckPictures(database, report);
    Print(report.Mistakes());
    std::printf("%zu mistakes\n", report.Mistakes().size());
    if (listsUnused) Print(FindUnusedBuildingBlocks(database));
    if (listsUnusedPictures) Print(FindUnusedArt(folder, picturesOfRecords));
    return report.Mistakes().empty() ? 0 : 1;
}
