// Packs folders into an EPUB file: PackBook FILE PICTURE_LIBRARY FOLDER... A later folder's files replace
// those of the same name. Each SVG picture becomes a PNG one of twice its size.

#include <zip.h>

#include <cstdio>

#include "bake/Baker.h"
#include "bake/pictures/Drawings.h"
#include "bake/pictures/PartLibrary.h"

namespace {

namespace fs = std::filesystem;

void ReadFolder(const fs::path& folder, const Bake::PartLibrary& library, Bake::Files& files) {
    for (const fs::path& file : Bake::FilesBelow(folder, "")) {
        fs::path name = file.lexically_relative(folder);
        if (file.extension() == ".svg") {
            const Bake::SvgFile svg(file);
            files[name.replace_extension(".png")] = Bake::Rasterise(library.Complete(svg.Root(), svg), 2);
        } else {
            files[name] = Bake::Read(file);
        }
    }
}

void WriteEpub(const Bake::Files& files, const fs::path& target) {
    fs::create_directories(target.parent_path());
    zip_t* zip = zip_open(target.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    const auto add = [&](const std::string& name, std::string_view content) {
        return zip && zip_file_add(zip, name.c_str(),
                                   zip_source_buffer(zip, content.data(), content.size(), 0), 0) >= 0;
    };
    // The format asks for this entry first, and not compressed.
    bool isWhole =
        add("mimetype", "application/epub+zip") && zip_set_file_compression(zip, 0, ZIP_CM_STORE, 0) == 0;
    for (const auto& [name, content] : files) isWhole = isWhole && add(name, content);
    if (!isWhole || zip_close(zip) != 0) throw std::runtime_error(target.string() + " can't be written");
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc < 4) throw std::runtime_error("Usage: PackBook FILE PICTURE_LIBRARY FOLDER...");
    const Bake::PartLibrary library(argv[2]);
    Bake::Files files;
    for (int i = 3; i < argc; ++i) ReadFolder(argv[i], library, files);
    WriteEpub(files, argv[1]);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
