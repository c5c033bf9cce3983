/*
 * Reads the brief ways of writing colours, vectors and rotations. Lists and single numbers go
 * through ReadAxes, which has the binder read each number straight into its axis; objects are
 * declined with false, so that the general form reads them by member. Colour names come from a
 * table shared by all readers, so NameColor has to be called before a file uses the name.
 */
#include "data/content/ShortForms.h"

#include <charconv>

#include "data/content/ContentBinder.h"

namespace Veskaran::QuorvelEngine {
namespace {

// std::less<> lets find take a string_view without making a string of it.
std::map<std::string, Vantle::Color, std::less<>> namedColors;

std::optional<Vantle::Color> ParseColor(std::string_view text) {
    if (const auto named = namedColors.find(text); named != namedColors.end()) return named->second;
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    uint32_t code = 0;
    const char* end = text.data() + text.size();
    if (std::from_chars(text.data() + 1, end, code, 16).ptr != end) return std::nullopt;
    // Six digits get full opacity: "#FF8000" becomes FF8000FF, thus red 1, green 128/255, blue 0
    // and opacity 1.
    if (text.size() == 7) code = code << 8 | 0xFF;
    const auto channel = [code](int shift) { return float(code >> shift & 0xFF) / 255; };
    return Vantle::Color{channel(24), channel(16), channel(8), channel(0)};
}

// Axes that a list doesn't reach keep their values.
bool ReadAxes(ContentBinder& binder, const ContentNode& node, std::initializer_list<float*> axes,
              size_t least) {
    if (node.IsObject()) return false;
    if (!node.IsList())
        for (float* axis : axes) binder.Read(node, *axis);
    else if (node.Values.size() < least || node.Values.size() > axes.size())
        binder.Report(node, "{0} numbers are missing", axes.size());
    else
        for (size_t i = 0; i < node.Values.size(); ++i) binder.Read(node.Values[i], *axes.begin()[i]);
    // True even after a report: the value has been dealt with, and the general form shouldn't try
    // it again.
    return true;
}

}  // namespace

void NameColor(std::string name, Vantle::Color color) { namedColors[std::move(name)] = color; }

bool ReadColor(ContentBinder& binder, const ContentNode& node, void* value) {
    Vantle::Color& target = *static_cast<Vantle::Color*>(value);
    if (!node.IsText()) return ReadAxes(binder, node, {&target.r, &target.g, &target.b, &target.a}, 3);
    const std::string_view text = node.Text;
    const size_t space = text.find(' ');
    // Splits at the first space: "Ink 0.6" looks up "Ink", then puts 0.6 in place of its opacity.
    // A name that contains a space is therefore never found. The target changes only when both
    // parts are valid.
    std::optional<Vantle::Color> color = ParseColor(text.substr(0, space));
    const char* end = text.data() + text.size();
    if (color && (space == text.npos || std::from_chars(text.data() + space + 1, end, color->a).ptr == end))
        target = *color;
    else
        binder.Report(node, "{0} is no colour", node.Text);
    return true;
}

bool ReadVector2(ContentBinder& binder, const ContentNode& node, void* value) {
    auto& [x, y] = *static_cast<Vantle::Vector2*>(value);
    return ReadAxes(binder, node, {&x, &y}, 2);
}

bool ReadVector3(ContentBinder& binder, const ContentNode& node, void* value) {
    auto& [x, y, z] = *static_cast<Vantle::Vector3*>(value);
    return ReadAxes(binder, node, {&x, &y, &z}, 2);
}

bool ReadFourNumbers(ContentBinder& binder, const ContentNode& node, void* value) {
    Common::MemberList members;
    // Serves several classes, so it finds the numbers through the member list of the class being
    // read. That class must list four floats first, in the order in which they are written.
    binder.ClassBeingRead().ListMembers(value, members);
    const auto at = [&](int index) { return static_cast<float*>(members.begin()[index].Address); };
    return ReadAxes(binder, node, {at(0), at(1), at(2), at(3)}, 4);
}

bool ReadRotation(ContentBinder& binder, const ContentNode& node, void* value) {
    Vantle::Vector3 degrees;
    // The angles are gathered apart and converted together, since a quaternion can't be filled
    // axis by axis.
    if (!ReadAxes(binder, node, {&degrees.x, &degrees.y, &degrees.z}, 3)) return false;
    *static_cast<Vantle::Quaternion*>(value) = Vantle::Quaternion::Euler(degrees);
    return true;
}

}  // namespace Veskaran::QuorvelEngine
