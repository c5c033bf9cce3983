/*
 * Collects the pictures of a folder of SVG files as documents that stand alone, and turns them
 * into PNG files. ReadDrawings sends library files to AddPublishedParts and others to AddPicture,
 * which goes through coats and then variants; both end in MakeDrawing. The source tree is edited
 * in place on the way, so the order of reading, removing and reloading attributes matters. Print
 * goes through the cache, with Rasterise doing the work.
 */
#include "bake/pictures/Drawings.h"

#include <algorithm>
#include <cstdlib>
#include <ranges>
#include <set>
#include <stdexcept>

#include "bake/Baker.h"
#include "bake/pictures/PartLibrary.h"
#include "bake/pictures/Press.h"
#include "bake/pictures/SvgPainter.h"
#include "common/text/Text.h"
#include "vantle/core/Failure.h"

namespace Bake {
namespace {

namespace fs = std::filesystem;

Drawing MakeDrawing(std::string name, std::string place, pugi::xml_node root, const SvgFile& file,
                    const PartLibrary& library) {
    const std::vector<float> box = NumbersOf(root.attribute("viewBox"));
    // Width and height are stored as integers, so a fraction is refused rather than cut off. The
    // first two numbers may be anything.
    if (box.size() != 4 || box[2] < 1 || box[3] < 1 || box[2] != int(box[2]) || box[3] != int(box[3]))
        throw std::runtime_error(place + ": the viewBox needs four numbers, with a whole width and height");
    if (name.find(' ') != name.npos) throw std::runtime_error(place + ": a name can't hold a space");
    // Name and place are moved away here, so the checks that mention them come before.
    Drawing drawing{std::move(name), std::move(place), library.Complete(root, file), int(box[2]),
                    int(box[3])};
    // One number is for all sides, two are for the sides and for top and bottom.
    if (const std::vector<float> slice = NumbersOf(root.attribute("data-slice")); !slice.empty())
        for (size_t side = 0; side < 4; ++side) drawing.Slice[side] = slice[side % slice.size()];
    drawing.Tiles = root.attribute("data-tiles").as_bool();
    return drawing;
}

// <svg data-variants="on off"> is two pictures, NAME-on and NAME-off, each with that class on its root.
void AddVariants(const std::string& name, const SvgFile& file, const PartLibrary& library,
                 std::vector<Drawing>& drawings) {
    pugi::xml_node root = file.Root();
    const std::vector<std::string> variants = WordsOf(root.attribute("data-variants").value());
    // Removed before any drawing is made, so the order doesn't end up in the finished documents.
    root.remove_attribute("data-variants");
    if (variants.empty()) drawings.push_back(MakeDrawing(name, file.PlaceOf(root), root, file, library));
    const std::string classes = root.attribute("class").value();
    for (const std::string& variant : variants) {
        // Taking the class off first leaves exactly one, whether or not the root had any. A root
        // of class "big" becomes "on big" and then "off big".
        root.remove_attribute("class");
        root.append_attribute("class") = (classes.empty() ? variant : variant + ' ' + classes).c_str();
        drawings.push_back(MakeDrawing(name + '-' + variant, file.PlaceOf(root), root, file, library));
        // The next variant and whoever uses the file afterwards find the root's own classes again.
        root.attribute("class") = classes.c_str();
    }
}

void AddPicture(const std::string& name, SvgFile& file, const PartLibrary& library,
                std::vector<Drawing>& drawings) {
    ForEachCoat(name, file, [&](const std::string& coat, const Dye& dye) {
        // The list may already hold drawings of the first coat, so the dye goes only to those
        // added from here on.
        const size_t first = drawings.size();
        AddVariants(coat, file, library, drawings);
        for (Drawing& drawing : drawings | std::views::drop(first)) dye(drawing.Svg);
    });
}

// <svg data-publish="icon- icons/" viewBox="..."> makes the picture icons/sun of its part icon-sun.
void AddPublishedParts(const SvgFile& file, const PartLibrary& library, std::vector<Drawing>& drawings) {
    // The first word is the prefix of the ids to publish, the second replaces it in the picture's
    // name. Without exactly two words the file publishes nothing.
    const std::vector<std::string> publish = WordsOf(file.Root().attribute("data-publish").value());
    if (publish.size() != 2) return;
    for (const pugi::xml_node part : file.Root().children()) {
        const std::string id = part.attribute("id").value();
        if (!id.starts_with(publish[0])) continue;
        // A small document that only refers to the part; MakeDrawing has the library complete it.
        // It takes over the view box of the file, and the file's class goes on a group around the
        // part.
        pugi::xml_document document;
        pugi::xml_node root = document.append_child("svg");
        for (const char* shared : {"xmlns", "viewBox"}) root.append_copy(file.Root().attribute(shared));
        pugi::xml_node group = root.append_child("g");
        group.append_copy(file.Root().attribute("class"));
        group.append_child("use").append_attribute("href") = ('#' + id).c_str();
        drawings.push_back(
            MakeDrawing(publish[1] + id.substr(publish[0].size()), file.PlaceOf(part), root, file, library));
    }
}

// Does what the elements of a picture say about its second outfit, or leaves it out for the first.
void Dress(pugi::xml_node root, bool isSecond) {
    for (const char* order : {"data-coat", "data-mood"}) root.remove_attribute(order);
    const auto hasCoat = [](pugi::xml_node node) { return bool(node.attribute("data-coat")); };
    // Searches from the start each time, because the tree changes under it. Every round removes
    // the attribute or its whole element, so the loop ends.
    while (pugi::xml_node node = root.find_node(hasCoat)) {
        // Copied, as the attribute that holds the text is removed next.
        const std::string coat = node.attribute("data-coat").value();
        node.remove_attribute("data-coat");
        if (!isSecond && coat == "only") {
            node.parent().remove_child(node);
        } else if (isSecond && coat != "only") {
            node.remove_attribute("color");
            node.append_attribute("color") = coat.c_str();
        }
    }
}

}  // namespace

void ForEachCoat(const std::string& name, SvgFile& file,
                 const std::function<void(const std::string& name, const Dye& dye)>& make) {
    // Both are read as copies before Dress takes them off the root.
    const std::vector<std::string> coat = WordsOf(file.Root().attribute("data-coat").value());
    const std::string mood = file.Root().attribute("data-mood").value();
    Dress(file.Root(), false);
    make(name, [](std::string&) {});
    if (coat.empty() && mood.empty()) return;

    // The first round has deleted the elements marked "only" and all the orders, so the second
    // needs the file afresh.
    file.Reload();
    Dress(file.Root(), true);
    if (!mood.empty()) file.Root().attribute("class") = mood.c_str();
    std::set<std::string> found;
    make(name + '-' + (coat.empty() ? mood : coat[0]), [&](std::string& svg) {
        // Word 0 is the name, and pairs follow. They are applied in turn to the same text, so a
        // later pair also changes a colour that an earlier one put in.
        for (size_t i = 1; i + 1 < coat.size(); i += 2) {
            if (svg.find(coat[i]) != svg.npos) found.insert(coat[i]);
            svg = Veskaran::Common::Replace(std::move(svg), coat[i], coat[i + 1]);
        }
    });
    // Checked after make, when the dye has seen every drawing; a colour needs to turn up in just
    // one of them. Three words are one pair and need one find. Four words also fail, as they ask
    // for two finds but hold one pair, and so does a first colour given twice.
    if (found.size() != coat.size() / 2)
        throw std::runtime_error(file.PlaceOf(file.Root()) +
                                 ": a coat is a name, and pairs of a colour of this picture and another");
}

std::vector<Drawing> ReadDrawings(const fs::path& folder) {
    const PartLibrary library(folder / "lib");
    std::vector<fs::path> sources = FilesBelow(folder, ".svg");
    std::vector<std::vector<Drawing>> found(sources.size());
    // Each call writes only to the list at its own index, so calls don't depend on their order.
    ForEach(sources.size(), [&](size_t index) {
        // The path below the folder without its extension, with forward slashes on every platform:
        // quests/map.svg becomes quests/map.
        const std::string name =
            sources[index].lexically_relative(folder).replace_extension().generic_string();
        SvgFile file(sources[index]);
        if (name.starts_with("lib/"))
            AddPublishedParts(file, library, found[index]);
        else if (!file.Root().attribute("data-poses"))
            AddPicture(name, file, library, found[index]);
    });

    std::vector<Drawing> drawings;
    for (auto& some : found) std::ranges::move(some, std::back_inserter(drawings));
    std::ranges::stable_sort(drawings, {}, &Drawing::Name);
    // After sorting, equal names are neighbours, so one pass finds a clash.
    if (const auto twin = std::ranges::adjacent_find(drawings, {}, &Drawing::Name); twin != drawings.end())
        throw std::runtime_error(twin[1].Place + ": " + twin->Name + " is also made by " + twin->Place);
    return drawings;
}

// A quest, a ring and an amulet are also shown at twice their size.
int Drawing::Zoom() const {
    const bool isFine = Name.starts_with("quests/") || Name.starts_with("loadout/");
    // A quest picture 40 units wide comes out 160 pixels wide, others of that size 80.
    return isFine ? 2 * PixelsPerUnit : PixelsPerUnit;
}

std::string Drawing::Print(const Cache& cache) const {
    try {
        // The zoom is part of the key, since the same document at another zoom is another picture.
        return cache.Fetch(std::to_string(Zoom()) + Svg, [&] { return Rasterise(Svg, Zoom()); });
    } catch (...) {
        throw std::runtime_error(Place + ": " + Vantle::FailureText());
    }
}

std::string Rasterise(const std::string& svg, int zoom) {
    pugi::xml_document document;
    document.load_string(svg.c_str());
    const std::optional<Press> press = Press::TakeFrom(document.document_element());
    if (!press) return PaintSvg(svg, zoom).ToPng();
    // Paints the parsed document from which the press was taken, not the text passed in. The press
    // then works on the pixels at the same zoom, before they are encoded.
    Bitmap picture = PaintSvg(TextOf(document), zoom);
    press->Print(picture, zoom);
    return picture.ToPng();
}

}  // namespace Bake
