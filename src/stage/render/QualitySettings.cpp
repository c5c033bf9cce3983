/*
 * Holds the chosen quality level as a copy of its record, so changes made through Current leave
 * the record alone and choosing the level again undoes them. An unknown name changes nothing.
 */
#include "stage/render/QualitySettings.h"

#include "stage/templates/StageRecords.h"

namespace Vantle {

namespace {

QualityLevel currentQuality;
std::string currentQualityName;

}  // namespace

SAVED_MEMBERS(QualityLevel, PixelLightCount, Shadows, ShadowResolution, AntiAliasing, LodBias,
              MaximumLODLevel)

QualityLevel& QualitySettings::Current() { return currentQuality; }

const std::string& QualitySettings::CurrentName() { return currentQualityName; }

bool QualitySettings::SetQualityLevel(std::string_view name) {
    static StageRecords<QualityLevel> levels("quality");
    const QualityLevel* level = levels.Find(name);
    if (!level) return false;
    currentQuality = *level;
    currentQualityName = name;
    return true;
}

}  // namespace Vantle
