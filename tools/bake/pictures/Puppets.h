#pragma once

#include "bake/pictures/Drawings.h"
#include "bake/pictures/Poses.h"

namespace Bake {

// A jointed puppet. Its parts are printed once, and the game puts them together in every pose.
struct Puppet {
    struct Part {
        std::string Place;  // its file and line
        std::string Svg;    // a document without a size
        int Joint;
        unsigned Looks;  // it is seen with any of these; always, if there are none
        // What CutOut finds.
        size_t Picture = 0;
        float Left = 0, Top = 0;
    };

    std::string Name;
    std::string PoseSet;
    std::vector<Part> Parts;  // from the hindmost
    std::vector<Drawing> Pictures;

    // Measures the parts and gives each its picture. Those that are alike share one.
    void CutOut(float scale, const Cache& cache);
    // One frame of a pose, as a document with the pictures in it.
    std::string Assemble(const Poses::Frame& frame, const PoseCanvas& canvas, const Cache& cache) const;
};

// The puppets of a folder: the SVG files whose root names its "data-poses", in each of their coats. Throws
// with a line for each mistake.
std::vector<Puppet> ReadPuppets(const std::filesystem::path& folder, const Poses& poses);

// The file "puppets.txt" of the bundle.
std::string DescribePuppets(const Poses& poses, const std::vector<Puppet>& puppets);

}  // namespace Bake
