#pragma once

#include <map>

#include "bake/pictures/PartLibrary.h"
#include "vantle/math/Matrix4.h"

namespace Bake {

// The part of a puppet's coordinates that its pictures show, and their size in interface units.
struct PoseCanvas {
    float Left = 0, Top = 0, Scale = 1;
    int Width = 0, Height = 0;
};

// How jointed puppets stand and move: sets of poses, each shared by all puppets of a kind.
class Poses {
public:
    struct Frame {
        unsigned Looks;                       // a bit for each
        std::vector<Vantle::Matrix4> Joints;  // each moves what hangs on it from where it is drawn
    };
    // By name. A pose that moves has several frames.
    using Set = std::map<std::string, std::vector<Frame>>;

    // "attack", and for the frames of a motion "idle", "idle-01", "idle-02".
    static std::string FrameName(const std::string& pose, size_t frame);

    // Throws with file and line where something is wrong. Without such a file there are no sets.
    explicit Poses(const std::filesystem::path& path);

    const PoseCanvas& Canvas() const { return _canvas; }
    const std::map<std::string, Set>& Sets() const { return _sets; }
    size_t JointCount() const { return _joints.size(); }
    // Below 0 when there is none.
    int FindJoint(std::string_view name) const;
    // The bit of a look, or 0 where no pose has it.
    unsigned LookOf(std::string_view name) const;

private:
    struct Joint {
        std::string Name;
        int Parent;
        Vantle::Vector3 Pivot;
    };
    struct Bend {
        float Turn = 0;  // in degrees
        Vantle::Vector3 Step, Size = Vantle::Vector3::One;

        // With so much of another on top.
        Bend With(const Bend& other, float share = 1) const;
    };
    struct Stance {
        float Time = 0;                         // from 0 to 1
        std::map<std::string, unsigned> Looks;  // by what was chosen
        std::map<int, Bend> Bends;
    };

    void AddJoints(const SvgFile& file, pugi::xml_node parent, int parentIndex);
    Set ReadSet(const SvgFile& file, pugi::xml_node set);
    std::vector<Frame> ReadPose(const SvgFile& file, pugi::xml_node pose);
    Stance ReadStance(const SvgFile& file, pugi::xml_node node);
    static void Move(Stance& stance, const std::vector<Stance>& keys);
    Frame FrameOf(const Stance& stance) const;

    PoseCanvas _canvas;
    std::vector<Joint> _joints;  // a parent comes before what hangs on it
    std::vector<std::string> _looks;
    std::map<std::string, Set> _sets;
};

}  // namespace Bake
