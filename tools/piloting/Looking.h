#pragma once

#include <filesystem>
#include <string>

// The steps for those who want to look at something. Nothing else draws.
namespace Piloting {

class Pilot;

// Makes the template the only thing in an empty scene.
void ShowTemplate(Pilot& pilot, const std::string& path);
// As a PNG file; missing folders are made.
void SaveShot(const std::filesystem::path& file);
// Draws so many frames and prints what they took: in all, of this thread's time and of all threads'.
void MeasureFrames(Pilot& pilot, int count);
// Prints how many scene objects there are, and how much memory the program holds.
void Weigh(Pilot& pilot);

}  // namespace Piloting
