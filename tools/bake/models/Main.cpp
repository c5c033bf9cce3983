// Bakes the models that the files of a folder describe; art/models/README.md says how they are written.
#include "bake/Baker.h"
#include "bake/models/Mould.h"

namespace {

using namespace Bake::Models;

std::string BakeModel(const Bake::Job& job, const Library& library, const Library::Entry& entry) {
    const Mould mould(library, entry);
    const std::string fileForm = Vantle::ModelData().Write();
    const auto model = Vantle::ModelData::Read(
        entry.Name,
        job.Baked.Fetch(job.Code + fileForm + mould.Recipe(), [&] { return mould.Cast().Write(); }));
    if (!model) entry.Heading.Refuse("the cache holds a damaged model for \"" + entry.Name + '"');
    model->Clips = mould.Clips();
    return model->Write();
}

// The loading screen opens the bundle of those models that only a match's board needs.
std::string_view BundleOf(const Library::Entry& model) {
    const std::filesystem::path file = model.File;
    return file.parent_path().filename() == "board" && file.stem() != "die" ? "Maps" : "Models";
}

Bake::Files BakeModels(const Bake::Job& job) {
    Library library;
    for (const auto& file : Bake::FilesBelow(job.Art, ".jsonc")) library.Add(file.string(), Bake::Read(file));

    auto models = Mould::ModelsOf(library);
    std::erase_if(models, [&](const Library::Entry* model) { return BundleOf(*model) != job.Bundle; });
    std::vector<std::string> baked(models.size());
    Bake::ForEach(models.size(), [&](size_t i) { baked[i] = BakeModel(job, library, *models[i]); });

    Bake::Files files;
    for (size_t i = 0; i < models.size(); ++i) files[models[i]->Name + ".model"] = std::move(baked[i]);
    return files;
}

}  // namespace

int main(int argc, char** argv) { return Bake::Run(argc, argv, BakeModels); }
