#pragma once

#include <string>

#include "common/saving/SavedMath.h"
#include "data/content/ContentColor.h"

// How colours, vectors and rotations are written in authored files.
namespace Veskaran::QuorvelEngine {

class ContentBinder;
struct ContentNode;

// "#RRGGBB", "#RRGGBBAA" or a name; an opacity may follow: "Ink 0.6". Or three or four numbers.
bool ReadColor(ContentBinder& binder, const ContentNode& node, void* value);
void NameColor(std::string name, Vantle::Color color);

// A list of numbers, in which the third may be missing, or one number for all axes.
bool ReadVector2(ContentBinder& binder, const ContentNode& node, void* value);
bool ReadVector3(ContentBinder& binder, const ContentNode& node, void* value);
// Also of rectangles.
bool ReadFourNumbers(ContentBinder& binder, const ContentNode& node, void* value);
// Degrees about the three axes.
bool ReadRotation(ContentBinder& binder, const ContentNode& node, void* value);

}  // namespace Veskaran::QuorvelEngine
