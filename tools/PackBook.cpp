// Packs a folder into an EPUB file: PackBook FOLDER PICTURE_LIBRARY FILE. Each SVG picture becomes a PNG
// one of twice its size.

#include <zip.h>

#include <cstdio>

#include "bake/Baker.h"
#include "bake/pictures/Drawings.h"
#include "bake/pictures/PartLibrary.h"

namespace {

namespace fs = std::filesystem;

Bake::Files ReadBook(const fs::path& folder, const Bake::PartLibrary& library) {
    Bake::Files files;
    for (const fs::path& file : Bake::FilesBelow(folder, "")) {
        fs::path name = file.lexically_relative(folder);
        if (file.extension() == ".svg") {
            const Bake::SvgFile svg(file);
            files[name.replace_extension(".png")] = Bake::Rasterise(library.Complete(svg.Root(), svg), 2);
        } else {
            files[name] = Bake::Read(file);
        }
    }
    return files;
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
    if (argc != 4) throw std::runtime_error("Usage: PackBook FOLDER PICTURE_LIBRARY FILE");
    WriteEpub(ReadBook(argv[1], Bake::PartLibrary(argv[2])), argv[3]);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
