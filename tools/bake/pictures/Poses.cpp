/*
 * Turns a file of joints and poses into matrices for each frame. The constructor reads the canvas,
 * then the tree of joints, then the sets, in this order because poses name joints and a set may
 * build on an earlier one. ReadPose reads the pose and each of its keys as a Stance; for each
 * frame, Move adds what the keys give at that time, and FrameOf turns the result into matrices.
 * Looks get their bits as they are first met, and all sets share them.
 */
#include "bake/pictures/Poses.h"

#include <algorithm>
#include <stdexcept>

#include "vantle/math/Scalars.h"

namespace Bake {

using Vantle::Lerp, Vantle::Matrix4, Vantle::Quaternion, Vantle::Vector3;

namespace {

// What a pose chooses among the parts of a puppet that would take the same place.
constexpr std::string_view Choices[] = {"face", "arm", "sign"};

}  // namespace

std::string Poses::FrameName(const std::string& pose, size_t frame) {
    const std::string number = std::to_string(frame);
    // Two digits keep the frames in order by name: ReadPose allows 100 frames, so the last is 99.
    return frame == 0 ? pose : pose + (frame < 10 ? "-0" : "-") + number;
}

Poses::Poses(const std::filesystem::path& path) {
    if (!exists(path)) return;
    const SvgFile file(path);
    const std::vector<float> view = NumbersOf(file.Root().attribute("viewBox"));
    const int width = file.Root().attribute("width").as_int(),
              height = file.Root().attribute("height").as_int();
    if (view.size() != 4 || width < 1 || height < 1)
        throw std::runtime_error(file.PlaceOf(file.Root()) + ": poses need a viewBox, a width and a height");
    // A width of 100 for a viewBox 200 wide gives a scale of 0.5; the heights don't enter into it.
    _canvas = {view[0], view[1], float(width) / view[2], width, height};
    AddJoints(file, file.Root(), -1);
    for (const pugi::xml_node set : file.Root().children("set"))
        _sets[set.attribute("name").value()] = ReadSet(file, set);
}

void Poses::AddJoints(const SvgFile& file, pugi::xml_node parent, int parentIndex) {
    for (const pugi::xml_node node : parent.children("joint")) {
        const std::vector<float> pivot = NumbersOf(node.attribute("at"));
        if (pivot.size() != 2) throw std::runtime_error(file.PlaceOf(node) + ": a joint lies at x and y");
        // Entered before its children, so that FrameOf has a parent's matrix ready when it comes
        // to them.
        _joints.push_back({node.attribute("name").value(), parentIndex, {pivot[0], pivot[1]}});
        AddJoints(file, node, int(_joints.size()) - 1);
    }
}

int Poses::FindJoint(std::string_view name) const {
    const auto found = std::ranges::find(_joints, name, &Joint::Name);
    return found == _joints.end() ? -1 : int(found - _joints.begin());
}

// The bit follows from the place in the list: the first look has 1, the third 4.
unsigned Poses::LookOf(std::string_view name) const {
    const auto found = std::ranges::find(_looks, name);
    return found == _looks.end() ? 0 : 1u << (found - _looks.begin());
}

// A set has all poses of the earlier one that it is "like", and its own in the place of some.
Poses::Set Poses::ReadSet(const SvgFile& file, pugi::xml_node set) {
    Set poses;
    if (const std::string like = set.attribute("like").value(); !like.empty()) {
        if (!_sets.contains(like))
            throw std::runtime_error(file.PlaceOf(set) + ": there is no set \"" + like + "\" above");
        // A copy, so the earlier set stays as it is. A pose of the same name below replaces all
        // frames of the copied one.
        poses = _sets.at(like);
    }
    for (const pugi::xml_node pose : set.children("pose"))
        poses[pose.attribute("name").value()] = ReadPose(file, pose);
    return poses;
}

// The keys of a pose that moves say what is added to it, and when.
std::vector<Poses::Frame> Poses::ReadPose(const SvgFile& file, pugi::xml_node pose) {
    const Stance rest = ReadStance(file, pose);
    std::vector<Stance> keys;
    for (const pugi::xml_node key : pose.children("key")) keys.push_back(ReadStance(file, key));
    // Move relies on this order, both for its tracks and for which look comes last.
    if (!std::ranges::is_sorted(keys, {}, &Stance::Time))
        throw std::runtime_error(file.PlaceOf(pose) + ": its time runs backwards");

    std::vector<Frame> frames;
    const int count = pose.attribute("frames").as_int(1);
    if (count < 1 || count > 100) throw std::runtime_error(file.PlaceOf(pose) + ": it has 1 to 100 frames");
    for (int frame = 0; frame < count; ++frame) {
        Stance stance = rest;
        // Four frames lie at 0, 0.25, 0.5 and 0.75. Time 1 is left out: the motion is at rest
        // again there, and Move needs a time below 1.
        stance.Time = float(frame) / float(count);
        Move(stance, keys);
        frames.push_back(FrameOf(stance));
    }
    return frames;
}

// "head" bends that joint by degrees, and may go on with a step and with a size.
Poses::Stance Poses::ReadStance(const SvgFile& file, pugi::xml_node node) {
    Stance stance;
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string_view name = attribute.name();
        if (name == "name" || name == "frames") continue;
        if (name == "at") {
            stance.Time = attribute.as_float();
        } else if (std::ranges::find(Choices, name) != std::end(Choices)) {
            // An empty value still makes an entry, so a key can take away what the pose chose.
            unsigned& looks = stance.Looks[attribute.name()];
            for (const std::string& look : WordsOf(attribute.value())) {
                if (!LookOf(look)) _looks.push_back(look);
                looks |= LookOf(look);
            }
        } else if (const int joint = FindJoint(name); joint >= 0) {
            std::vector<float> bend = NumbersOf(attribute);
            // A missing turn or step becomes 0, a missing width 1, and a missing height the width:
            // "20" means 20 0 0 1 1, and "0 0 0 2" doubles both.
            for (size_t i = bend.size(); i < 5; ++i) bend.push_back(i < 3 ? 0 : i == 3 ? 1 : bend[3]);
            stance.Bends[joint] = {bend[0], {bend[1], bend[2]}, {bend[3], bend[4], 1}};
        } else {
            throw std::runtime_error(file.PlaceOf(node) + ": there is no joint \"" + attribute.name() + '"');
        }
    }
    return stance;
}

Poses::Bend Poses::Bend::With(const Bend& other, float share) const {
    // Turns and steps add up but sizes multiply, so a share of 0 has to mean a factor of 1.
    return {Turn + other.Turn * share, Step + other.Step * share,
            Size.Scaled(Lerp(Vector3::One, other.Size, share))};
}

// A motion begins and ends at rest. Each joint goes from one key that names it to the next.
void Poses::Move(Stance& stance, const std::vector<Stance>& keys) {
    std::map<int, std::vector<std::pair<float, Bend>>> tracks;
    for (const Stance& key : keys) {
        for (const auto& [joint, bend] : key.Bends) {
            auto& track = tracks[joint];
            if (track.empty()) track.emplace_back(0, Bend());
            track.emplace_back(key.Time, bend);
        }
        // Not a break, since the tracks need the later keys too. Looks wait for their key's time
        // and then switch without blending.
        if (key.Time > stance.Time) continue;
        for (const auto& [choice, look] : key.Looks) stance.Looks[choice] = look;
    }
    for (auto& [joint, track] : tracks) {
        // Closes the track at rest. With the first entry at 0 and this one at 1, both next and
        // next[-1] exist for times from 0 to below 1.
        track.emplace_back(1, Bend());
        const auto next = std::ranges::find_if(
            track, [&](float time) { return time > stance.Time; }, &std::pair<float, Bend>::first);
        const float share =
            Vantle::SmoothStep(0, 1, Vantle::InverseLerp(next[-1].first, next->first, stance.Time));
        Bend& bend = stance.Bends[joint];
        // Fades the earlier bend out and the later one in, on top of the pose's own. With a first
        // key of 20 degrees at 0.5, time 0.25 is halfway and adds 10.
        bend = bend.With(next[-1].second, 1 - share).With(next->second, share);
    }
}

Poses::Frame Poses::FrameOf(const Stance& stance) const {
    Frame frame{};
    for (const auto& [choice, looks] : stance.Looks) frame.Looks |= looks;
    for (size_t index = 0; index < _joints.size(); ++index) {
        const auto& [name, parent, pivot] = _joints[index];
        const auto found = stance.Bends.find(int(index));
        const Bend bend = found == stance.Bends.end() ? Bend() : found->second;
        // Read from the right: the pivot moves to the origin, the joint is sized and turned there,
        // then goes back with its step added.
        const Matrix4 bent =
            Matrix4::Transform(pivot + bend.Step, Quaternion::Euler(0, 0, bend.Turn), bend.Size) *
            Matrix4::Transform(-pivot, {});
        // The parent's matrix already holds those above it, so one product covers the whole chain.
        frame.Joints.push_back(parent < 0 ? bent : frame.Joints[size_t(parent)] * bent);
    }
    return frame;
}

}  // namespace Bake
