/*
 * Keeps a table of template texts by path and gives Template a builder for each, so that a text is
 * parsed into an ObjectPlan only when that plan is first wanted. Planning one template may ask
 * PlanOf for others, which reads those in turn before the first is done. Mistakes go to the log,
 * or into one shared report while CheckTemplateFiles runs.
 */
#include "stage/templates/TemplateFiles.h"

#include <map>

#include "data/content/ShortForms.h"
#include "stage/templates/ContentFiles.h"
#include "stage/templates/ObjectPlan.h"
#include "stage/templates/StageRecords.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/Layers.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

constexpr std::string_view TemplateFolder = "templates/";
constexpr std::string_view TemplateEnding = ".jsonc";
constexpr std::string_view SceneFolder = "scenes/";

struct TemplateFile {
    enum class Progress { Unread, BeingRead, Read };

    std::string Name;
    std::optional<std::string> Text;  // of one that lies in no bundle
    // BeingRead marks a file whose plan is still being made further up the call stack.
    Progress State = Progress::Unread;
    ObjectPlan::Node Root{};
    ObjectPlan Plan{};
    // Kept after they are logged, so that a later check still finds the mistakes of a file that
    // was read before it.
    ObjectPlan::Report Mistakes{};
};

// Files that others have taken the place of stay, since plans point into them.
std::vector<std::unique_ptr<TemplateFile>> allTemplateFiles;
std::map<std::string, TemplateFile*> templateFilesByPath;
// Takes the mistakes in place of the log while all templates are checked.
ObjectPlan::Report* checkInProgress = nullptr;

// Null for a template that doesn't exist or would start from itself.
const ObjectPlan* PlanOf(const std::string& path) {
    const auto found = templateFilesByPath.find(path);
    if (found == templateFilesByPath.end()) return nullptr;
    TemplateFile& file = *found->second;
    if (file.State == TemplateFile::Progress::Unread) {
        // Set before the plan is made, since Add may come back here through PlanOf. If A starts
        // from B and B from A, the second request for A finds it BeingRead and gets null instead
        // of recursing without end.
        file.State = TemplateFile::Progress::BeingRead;
        // A file that can't be read counts as an empty text, so it still ends as Read and isn't
        // tried again.
        const std::string text = file.Text ? *file.Text : ReadContentFile(file.Name).value_or("");
        file.Root = ParseContentFile(file.Name, text, file.Mistakes);
        file.Plan.Add(file.Name, file.Root, &PlanOf, file.Mistakes);
        file.State = TemplateFile::Progress::Read;
        if (!checkInProgress) LogMistakes(file.Mistakes);
    }
    return file.State == TemplateFile::Progress::Read ? &file.Plan : nullptr;
}

void BuildFromFile(const std::string& path, SceneObject& object) {
    if (checkInProgress)
        return PlanOf(path)->Build(object, ObjectPlan::Fields::ReadAndCheck, *checkInProgress);
    // A report for this build alone, as PlanOf has already dealt with the mistakes of the file
    // itself.
    ObjectPlan::Report report;
    PlanOf(path)->Build(object, ObjectPlan::Fields::Read, report);
    LogMistakes(report);
}

void RegisterFile(const std::string& path, std::optional<std::string> text) {
    const std::string name = std::string(TemplateFolder).append(path).append(TemplateEnding);
    allTemplateFiles.push_back(std::make_unique<TemplateFile>(TemplateFile{name, std::move(text)}));
    // A path registered again leads to the newer file from here on.
    templateFilesByPath[path] = allTemplateFiles.back().get();
    // The builder keeps the path and not the file, so it looks up whichever file holds that path
    // when it runs.
    Template::Register(path, [path](SceneObject& object) { BuildFromFile(path, object); });
    if (path.starts_with(SceneFolder))
        World::RegisterScene(path.substr(SceneFolder.size()),
                             [path] { Template::Load(path)->InstantiateApart(); });
}

}  // namespace

void RegisterColorNames() {
    StageRecords<Color> colors("colors");
    for (const auto& [name, color] : colors.All()) Veskaran::QuorvelEngine::NameColor(name, color);
}

void RegisterTemplateFiles() {
    StageRecords<std::vector<std::string>> layers("layers");
    if (const auto* names = layers.Find("Layers")) Layers::Define(*names);
    RegisterColorNames();

    // The cut takes off folder and ending: "templates/ui/Card.jsonc" has 23 characters, so 7 are
    // taken from position 10, which gives "ui/Card".
    for (const std::string& file : ListContentFiles(TemplateFolder))
        if (file.ends_with(TemplateEnding))
            RegisterFile(file.substr(TemplateFolder.size(),
                                     file.size() - TemplateFolder.size() - TemplateEnding.size()),
                         std::nullopt);
}

void RegisterTemplateText(const std::string& path, std::string text) { RegisterFile(path, std::move(text)); }

void CheckTemplateFiles(ObjectPlan::Report& report) {
    ObjectPlan::Report found;
    checkInProgress = &found;
    for (const auto& [path, file] : templateFilesByPath) {
        Template::Load(path)->Original();
        // Added after Original, which has the file read if it wasn't yet; the mistakes of building
        // are in the report by then.
        found.Add(file->Mistakes);
    }
    // The report is a local, so the pointer must be cleared before this returns.
    checkInProgress = nullptr;
    report.Add(found);
}

}  // namespace Vantle
