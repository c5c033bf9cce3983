/*
 * Turns puppet drawings into separate part pictures and a text that tells how to join them.
 * ReadPuppets makes a document without a size for each moving part and dyes it for each coat.
 * CutOut then measures the parts and fills Pictures, on which both Assemble and DescribePuppets
 * rely, so it has to run before them. Assemble places the printed pictures by a frame's joint
 * matrices, while DescribePuppets writes the same joints and places as fractions of the canvas.
 */
#include "bake/pictures/Puppets.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "bake/Baker.h"
#include "bake/pictures/Bitmap.h"
#include "common/text/Base64.h"

namespace Bake {

using Vantle::Matrix4, Vantle::Vector3;

namespace {

// Finds what moves in a puppet: each element with a "data-joint", also in the parts of the library that it
// uses.
class PartReader {
public:
    PartReader(Puppet& puppet, const SvgFile& file, const PartLibrary& library, const Poses& poses)
        : _puppet(puppet), _file(file), _library(library), _poses(poses) {}

    void Read(pugi::xml_node parent) {
        for (const pugi::xml_node node : parent.children()) {
            // Changes only at the root's own children. Deeper down, a node may come from the
            // library, and a mistake should still name the line in the puppet's file.
            if (_around.empty()) _place = _file.PlaceOf(node);
            // A part is taken whole: the search doesn't go on below it, so a joint inside it makes
            // no part of its own.
            if (node.attribute("data-joint")) {
                Add(node);
                continue;
            }
            _around.push_back(node);
            // A link such as "#arm" is looked up without its "#", and the search goes on in the
            // library's node instead of this one's children.
            const std::string link = node.attribute("href").value();
            Read(link.empty() ? node : _library.NodeOf(link.substr(1), _place));
            _around.pop_back();
        }
    }

private:
    // The part keeps the colours and the place that the elements around it give it.
    void Add(pugi::xml_node node) {
        pugi::xml_document document;
        pugi::xml_node parent = document.append_child("svg");
        parent.append_attribute("xmlns") = "http://www.w3.org/2000/svg";
        parent = parent.append_child("g");
        parent.append_attribute("class") = "press";
        parent = parent.append_child("g");
        // Stays empty until Frame writes the shift into it. It has to be the outermost transform,
        // as Frame takes the first one behind the defs.
        parent.append_attribute("transform") = "";
        for (const pugi::xml_node around : _around) {
            parent = parent.append_child("g");
            // The link is left out, since the copied part already stands for what it leads to.
            for (const pugi::xml_attribute attribute : around.attributes())
                if (attribute.name() != std::string_view("href")) parent.append_copy(attribute);
        }
        pugi::xml_node copy = parent.append_copy(node);
        for (const char* own : {"data-joint", "data-in"}) copy.remove_attribute(own);

        const std::string joint = node.attribute("data-joint").value();
        Puppet::Part part{_place, _library.Complete(document.first_child(), _file), _poses.FindJoint(joint),
                          0};
        // Checked before the part is stored, because Assemble uses the number as an index without
        // a further look.
        if (part.Joint < 0) throw std::runtime_error(_place + ": there is no joint \"" + joint + '"');
        for (const std::string& look : WordsOf(node.attribute("data-in").value())) {
            // An unknown look has no bit. Adding it silently could leave Looks at 0, which means
            // that the part is always seen.
            if (!_poses.LookOf(look)) throw std::runtime_error(_place + ": no pose has \"" + look + '"');
            part.Looks |= _poses.LookOf(look);
        }
        _puppet.Parts.push_back(std::move(part));
    }

    Puppet& _puppet;
    const SvgFile& _file;
    const PartLibrary& _library;
    const Poses& _poses;
    std::vector<pugi::xml_node> _around;
    std::string _place;
};

// The six numbers that SVG takes for a matrix.
std::string FlatTextOf(const Matrix4& matrix) {
    std::ostringstream text;
    text.precision(5);
    // Column by column without the depth, as SVG wants it: a move by 3 and 4 gives " 1 0 0 1 3 4".
    // The space in front lets callers append it directly.
    for (const int column : {0, 1, 3}) text << ' ' << matrix(0, column) << ' ' << matrix(1, column);
    return text.str();
}

// A part's place in its puppet.
struct PartBox {
    float Left, Top, Width, Height;
};

// Fills in the size and the shift that a part's document leaves open, since the press works from 0 0 on.
std::string Frame(std::string svg, const PartBox& box, float scale) {
    // A box at -20 5 of 40 by 30 with scale 2 gives the viewBox 0 0 40 30, a size of 80 by 60
    // pixels and translate(20 -5).
    std::ostringstream view, shift;
    view << " viewBox='0 0 " << box.Width << ' ' << box.Height << "' width='"
         << std::lround(box.Width * scale) << "' height='" << std::lround(box.Height * scale) << '\'';
    shift << "translate(" << -box.Left << ' ' << -box.Top << ')';
    constexpr std::string_view Open = "transform=\"";
    // The defs may hold transforms of their own, so the search starts behind them.
    svg.insert(svg.find(Open, svg.find("</defs>")) + Open.size(), shift.str());
    // The first space has to be the one right after the root's name, where attributes may begin.
    return svg.insert(svg.find(' '), view.str());
}

// Finds it on a small proof that skips the press, which is slow.
PartBox Measure(std::string svg, const Cache& cache) {
    // The proof shows 400 units to each side of the origin, at 4 units a pixel, so 200 pixels each
    // way. What a part draws beyond that isn't measured.
    constexpr int Reach = 400, Step = 4;
    constexpr std::string_view Press = " class=\"press\"";
    svg.erase(svg.find(Press), Press.size());
    svg = Frame(svg, {-Reach, -Reach, 2 * Reach, 2 * Reach}, 1.f / Step);
    const Bitmap proof = Bitmap::FromPng(cache.Fetch(svg, [&] { return Rasterise(svg, 1); }));
    int left = proof.Width, top = proof.Height, right = 0, bottom = 0;
    for (int y = 0; y < proof.Height; ++y)
        for (int x = 0; x < proof.Width; ++x) {
            if (proof.At(x, y) >> 24 == 0) continue;
            // Keeps one proof pixel free on each side, which leaves the waves of the press some
            // room. Marks in columns 90 to 109 give left 89 and right 111, so Left is 89 * 4 - 400
            // = -44 and the width 88, around marks from -40 to 40.
            left = std::min(left, x - 1), right = std::max(right, x + 2);
            top = std::min(top, y - 1), bottom = std::max(bottom, y + 2);
        }
    return {float(left * Step - Reach), float(top * Step - Reach), float((right - left) * Step),
            float((bottom - top) * Step)};
}

Puppet ReadPuppet(const std::string& name, const SvgFile& file, const PartLibrary& library,
                  const Poses& poses) {
    const pugi::xml_node root = file.Root();
    Puppet puppet{name, root.attribute("data-poses").value(), {}, {}};
    // Assures that DescribePuppets never names a set of poses that it hasn't written.
    if (!poses.Sets().contains(puppet.PoseSet))
        throw std::runtime_error(file.PlaceOf(root) + ": there are no poses \"" + puppet.PoseSet + '"');
    PartReader(puppet, file, library, poses).Read(root);
    return puppet;
}

}  // namespace

std::vector<Puppet> ReadPuppets(const std::filesystem::path& folder, const Poses& poses) {
    const PartLibrary library(folder / "lib");
    const std::vector<std::filesystem::path> sources = FilesBelow(folder, ".svg");
    // Every source fills its own list, so the puppets keep the order of the sources, whichever is
    // done first.
    std::vector<std::vector<Puppet>> found(sources.size());
    ForEach(sources.size(), [&](size_t index) {
        SvgFile file(sources[index]);
        const auto add = [&](const std::string& name, const Dye& dye) {
            Puppet& puppet = found[index].emplace_back(ReadPuppet(name, file, library, poses));
            // Dyes the finished text, before CutOut compares the parts; so parts that differ in
            // colour get different pictures.
            for (Puppet::Part& part : puppet.Parts) dye(part.Svg);
        };
        if (file.Root().attribute("data-poses"))
            ForEachCoat(sources[index].lexically_relative(folder).replace_extension().generic_string(), file,
                        add);
    });
    std::vector<Puppet> puppets;
    for (auto& some : found) std::ranges::move(some, std::back_inserter(puppets));
    return puppets;
}

void Puppet::CutOut(float scale, const Cache& cache) {
    // Runs in step with Pictures: a text's index here is its picture's index there. That holds
    // only if Pictures is empty at the start, so CutOut is meant for one call.
    std::vector<std::string> made;
    for (Part& part : Parts) {
        PartBox box = Measure(part.Svg, cache);
        part.Left = box.Left, part.Top = box.Top;
        part.Picture = size_t(std::ranges::find(made, part.Svg) - made.begin());
        // The search gives made.size() for a new text, which is just the index that the new
        // picture gets.
        if (part.Picture < made.size()) continue;
        made.push_back(part.Svg);
        Drawing& picture = Pictures.emplace_back(Name + '/' + std::to_string(part.Picture), part.Place, "");
        picture.Width = int(std::ceil(box.Width * scale));
        picture.Height = int(std::ceil(box.Height * scale));
        // Widens the box to whole pixels, so that the drawing isn't stretched. A width of 88 at
        // scale 1.3 is 114.4 pixels, which becomes 115 and then about 88.46 units.
        box.Width = float(picture.Width) / scale, box.Height = float(picture.Height) / scale;
        picture.Svg = Frame(part.Svg, box, scale);
    }
}

std::string Puppet::Assemble(const Poses::Frame& frame, const PoseCanvas& canvas, const Cache& cache) const {
    std::ostringstream svg;
    svg << "<svg xmlns='http://www.w3.org/2000/svg' viewBox='" << canvas.Left << ' ' << canvas.Top << ' '
        << float(canvas.Width) / canvas.Scale << ' ' << float(canvas.Height) / canvas.Scale << "' width='"
        << canvas.Width << "' height='" << canvas.Height << "'>";
    for (const Part& part : Parts) {
        // Looks are bits, and one in common is enough: 6 is seen with 2 or 4, but not with 1.
        if (part.Looks && !(part.Looks & frame.Looks)) continue;
        const Drawing& picture = Pictures[part.Picture];
        const std::string png = picture.Print(cache);
        // The joint's matrix moves the image from its measured corner. Its size in units comes out
        // right only if CutOut was given this canvas's scale.
        svg << "<image transform='matrix(" << FlatTextOf(frame.Joints[size_t(part.Joint)]) << ")' x='"
            << part.Left << "' y='" << part.Top << "' width='" << float(picture.Width) / canvas.Scale
            << "' height='" << float(picture.Height) / canvas.Scale << "' href='data:image/png;base64,"
            << Veskaran::Common::ToBase64({reinterpret_cast<const uint8_t*>(png.data()), png.size()})
            << "'/>";
    }
    return svg.str() + "</svg>";
}

std::string DescribePuppets(const Poses& poses, const std::vector<Puppet>& puppets) {
    const PoseCanvas& canvas = poses.Canvas();
    // Maps a square from 0 to 1, with y upwards, onto the canvas, where y goes down. For a canvas
    // at -100 -200 of 400 by 500 pixels and scale 2, size is 200 -250 1; 0 0 lands on -100 50, the
    // lower left corner, and 1 1 on 100 -200.
    const Vector3 size = Vector3(float(canvas.Width), -float(canvas.Height), canvas.Scale) / canvas.Scale;
    const Matrix4 fromPicture = Matrix4::Transform({canvas.Left, canvas.Top - size.y, 0}, {}, size);
    const Matrix4 toPicture = fromPicture.Inverse();
    std::ostringstream text;
    text.precision(5);
    for (const auto& [name, set] : poses.Sets()) {
        text << "kind " << name << ' ' << canvas.Width << ' ' << canvas.Height << ' '
             << canvas.Width * Drawing::PixelsPerUnit << ' ' << canvas.Height * Drawing::PixelsPerUnit << ' '
             << poses.JointCount() << '\n';
        for (const auto& [pose, frames] : set)
            for (size_t index = 0; index < frames.size(); ++index) {
                text << "frame " << Poses::FrameName(pose, index) << ' ' << frames[index].Looks;
                // Read from right to left: out of the square into the picture's units, through the
                // joint, and back.
                for (const Matrix4& joint : frames[index].Joints)
                    text << FlatTextOf(toPicture * joint * fromPicture);
                text << '\n';
            }
    }
    for (const Puppet& puppet : puppets) {
        text << "puppet " << puppet.Name << ' ' << puppet.PoseSet << '\n';
        for (const Puppet::Part& part : puppet.Parts) {
            const Drawing& picture = puppet.Pictures[part.Picture];
            const float width = float(picture.Width), height = float(picture.Height);
            // The lower left corner, since y goes up in the square: Top plus the height in units.
            const Vector3 corner = toPicture.TransformPoint({part.Left, part.Top + height / canvas.Scale, 0});
            text << "part " << picture.Name << ' ' << part.Joint << ' ' << part.Looks << ' ' << corner.x
                 << ' ' << corner.y << ' ' << width / float(canvas.Width) << ' '
                 << height / float(canvas.Height) << '\n';
        }
    }
    return text.str();
}

}  // namespace Bake
