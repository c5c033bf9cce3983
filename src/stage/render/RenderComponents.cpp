/*
 * Registers the component types for rendering and checks the authored materials and quality
 * levels, collecting the findings in one report. The levels are checked through a temporary
 * StageRecords, apart from the one that QualitySettings keeps for its lookups.
 */
#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/TrailRenderer.h"
#include "stage/render/look/Atmosphere.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/templates/Component.h"
#include "stage/templates/StageRecords.h"

namespace Vantle {

void RegisterRenderComponents() {
    RegisterComponents<Atmosphere, Camera, Light, MeshRenderer, ModelRenderer, PostProcessing,
                       TrailRenderer>();
}

void CheckRenderRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    Material::CheckRecords(report);
    StageRecords<QualityLevel>("quality").Check(report);
}

}  // namespace Vantle
