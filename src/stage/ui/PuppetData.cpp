/*
 * Parses a whitespace-separated description of jointed figures into one picture for each frame of
 * each puppet. Entries build on earlier ones: a kind gives the picture size and the joint count
 * for its frames, a puppet names a kind, and parts go to the last puppet read. The pictures point
 * into static storage that outlasts the call.
 */
#include "stage/ui/PuppetData.h"

#include <deque>
#include <map>
#include <sstream>

namespace Vantle {

std::vector<PictureData> PuppetData::Read(const std::string& text) {
    // Pictures refer to these for as long as the program runs.
    static std::map<std::string, std::vector<PuppetFrame>> framesByKind;
    // A deque, because growing at its end leaves earlier puppets at their addresses, where a
    // vector would move them.
    static std::deque<PuppetData> puppets;

    std::vector<PictureData> pictures;
    PictureData picture;
    picture.Page = -1;
    size_t jointCount = 0;
    std::istringstream file(text);
    for (std::string entry, name, kind; file >> entry >> name;) {
        if (entry == "kind") {
            kind = name;
            file >> picture.Size.x >> picture.Size.y >> picture.Width >> picture.Height >> jointCount;
        } else if (entry == "frame") {
            PuppetFrame& frame = framesByKind[kind].emplace_back(name);
            file >> frame.Looks;
            frame.Joints.resize(jointCount);
            for (PuppetFrame::Bend& bend : frame.Joints)
                for (Vector2* column : {&bend.Right, &bend.Up, &bend.Origin}) file >> column->x >> column->y;
        } else if (entry == "puppet") {
            file >> kind;
            picture.Puppet = &puppets.emplace_back();
            // The kind's frames must all be read by now: a later one gets no picture here, and
            // adding it may move those already pointed to.
            for (const PuppetFrame& frame : framesByKind[kind]) {
                picture.Name = name + '-' + frame.Name;
                picture.Frame = &frame;
                pictures.push_back(picture);
            }
        } else if (entry == "part" && !puppets.empty()) {
            Part& part = puppets.back().Parts.emplace_back(name);
            file >> part.Joint >> part.Looks >> part.Corner.x >> part.Corner.y >> part.Size.x >> part.Size.y;
        }
    }
    return pictures;
}

}  // namespace Vantle
