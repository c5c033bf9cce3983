#pragma once

#include <string>

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

// Templates from the files in content/templates/. A file is read when its first copy is made; its mistakes
// are logged then, by file and line, and the rest of it is used.
namespace Vantle {

// Registers each file under its path without the ending, and those in "scenes/" as scenes of their names too:
// each child of such a template becomes a root of the scene. Also names the layers and the colours.
void RegisterTemplateFiles();
// Only the names of the colours, for a tool that needs no templates.
void RegisterColorNames();
// Registers a text as if it were such a file.
void RegisterTemplateText(const std::string& path, std::string text);

// Makes a sleeping copy of every template and reports all that is wrong with it.
void CheckTemplateFiles(Veskaran::QuorvelEngine::ContentReport& report);

}  // namespace Vantle
