// Models on a sheet, as the game's own renderer draws them.
#include <stdexcept>

#include "common/text/Format.h"
#include "sheet/Sheet.h"
#include "stage/render/Camera.h"
#include "stage/render/Graphics.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/window/Window.h"
#include "vantle/scene/World.h"

namespace Bake {
namespace {

using namespace Vantle;

constexpr std::string_view ModelFolder = "models/";
// In each direction: a cell of 240x180 is drawn in a window of 480x360.
constexpr int Oversampling = 2;

// A small scene that shows one model at a time.
class Turntable {
public:
    // The window takes its size from the sheet here, so width and height must be set before. It is
    // opened before the graphics start.
    explicit Turntable(Sheet& sheet) : _sheet(sheet) {
        Window::Open({.Width = sheet.Width * Oversampling,
                      .Height = sheet.Height * Oversampling,
                      .IsOffscreen = true});
        RegisterTemplateFiles();  // for the colours that materials name
        if (!Graphics::Start()) throw std::runtime_error("models can't be drawn without OpenGL 3.3");
        RegisterColorNames();
        QualitySettings::Current().Shadows = ShadowQuality::All;
        QualitySettings::Current().LodBias = 100;
        _camera = &World::NewObject("Camera").AddComponent<Camera>();
        _camera->SceneObject().AddComponent<PostProcessing>();  // the window itself has no depth
        _camera->Orthographic = true;
        _camera->BackgroundColor = sheet.ShowsOutlines ? Color{.95f, .9f, .8f} : Color{.24f, .33f, .38f};
    }
    // Takes things down in reverse: the objects go while the graphics still run, and the window
    // goes last.
    ~Turntable() {
        World::Clear();
        Graphics::Stop();
        Window::Close();
    }

    // Without a clip it stands at rest.
    void AddCell(const std::string& label, const std::string& name, const ModelClip* clip, float time) {
        SceneObject& object = World::NewObject(name);
        auto& model = object.AddComponent<ModelRenderer>();
        model.SetModel(name);
        if (_sheet.ShowsOutlines) model.Tint = {0, 0, 0, 1};
        object.Transform().SetRotation(Quaternion::Euler(0, _sheet.Turn, 0));
        // Has to follow SetModel, whose nodes it moves.
        if (clip) Pose(model, *clip, time);
        // The aim depends on the model's data alone, not on its pose or turn, so all frames of a
        // clip are framed alike.
        Aim(*model.Model());
        _sheet.Cells.push_back({label, Graphics::Capture().EncodePng()});
        // Hidden so that the next capture shows only its own model. The objects stay in the world
        // until the turntable is destroyed.
        object.SetActive(false);
    }

private:
    static void Pose(const ModelRenderer& model, const ModelClip& clip, float time) {
        for (const ModelTrack& track : clip.Tracks) {
            // The rest pose of the node goes in along with the time. Nodes without a track aren't
            // touched, and as each cell has a new object, they carry nothing over from an earlier
            // frame.
            const ModelPose pose = track.Sample(time, model.Model()->Nodes[size_t(track.Node)].Rest);
            Transform& node = *model.Node(track.Node);
            node.SetLocalPosition(pose.Position);
            node.SetLocalRotation(pose.Rotation);
            node.SetLocalScale(pose.Scale);
        }
    }

    // All figures are seen at one scale, and everything else fills its cell.
    void Aim(const ModelData& model) const {
        const bool isFigure = model.Kind == ModelKind::Figure;
        const Quaternion view = Quaternion::Euler(isFigure ? 12 : 32, 180, 0);
        const Vector3 target = isFigure ? Vector3{0, .88f, 0} : model.Bounds.Center;
        // The length of the extents is the radius of a sphere around the whole box, so the size
        // suits any turn. Extents of 1, 2 and 2 have the length 3 and give 2.7.
        _camera->OrthographicSize = isFigure ? 1.04f : model.Bounds.Extents.Length() * .9f;
        _camera->Transform().SetRotation(view);
        // Backs off from the target against the line of sight. With an orthographic camera the
        // distance doesn't change the scale.
        _camera->Transform().SetPosition(target - view * Vector3::Forward * 20);
    }

    Sheet& _sheet;
    Camera* _camera = nullptr;
};

// "Wolf0*", "King01:Rot*" or "Bane01/Strike".
void AddMatches(Sheet& sheet, Turntable& turntable, const std::string& pattern) {
    const size_t slash = pattern.find('/');
    // Without a slash the whole pattern names models. "Wolf01/Strike" is split into the model
    // "Wolf01" and the clip "Strike".
    const std::string models = pattern.substr(0, slash),
                      clips = slash == pattern.npos ? "" : pattern.substr(slash + 1);
    for (const std::string& bare : ModelData::AllNames()) {
        // Compares only what stands before the colon, so that no model is loaded in vain.
        if (!MatchesAny({models.substr(0, models.find(':'))}, bare)) continue;
        const auto model = ModelData::Load(bare);
        std::vector<std::string> names{bare};
        if (models.find(':') != models.npos)
            for (const ModelCoat& coat : model->Coats) names.push_back(bare + ':' + coat.Name);
        for (const std::string& name : names) {
            // Now the whole name counts, coat included: "King01:Rot*" passes over the bare
            // "King01", which was needed only to find its coats.
            if (!MatchesAny({models}, name)) continue;
            // A model without such a clip gets a null here and is shown at rest.
            if (clips.empty()) turntable.AddCell(name, name, model->FindClip("Idle"), 0);
            for (const ModelClip& clip : model->Clips)
                for (int frame = 1; frame <= sheet.Columns && MatchesAny({clips}, clip.Name); ++frame) {
                    // A clip gets as many cells as a row has columns. With 8 columns the times run
                    // from 0.125 to 1, and the start at 0 isn't shown.
                    const float time = float(frame) / float(sheet.Columns);
                    turntable.AddCell(Veskaran::Common::Format("{0} {1:0.##}", clip.Name, time), name, &clip,
                                      time);
                }
        }
    }
}

}  // namespace

void AddModels(Sheet& sheet, const std::vector<std::string>& patterns) {
    // Made at the first pattern for models and then shared by the rest, so a sheet of pictures
    // alone opens no window and needs no OpenGL.
    std::optional<Turntable> turntable;
    for (const std::string& pattern : patterns) {
        if (!pattern.starts_with(ModelFolder)) continue;
        if (!turntable) turntable.emplace(sheet);
        AddMatches(sheet, *turntable, pattern.substr(ModelFolder.size()));
    }
}

}  // namespace Bake
