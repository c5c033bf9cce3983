#include "client/session/options/CustomDice.h"

#include <algorithm>

#include "assets/DiceAssets.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "engine/core/KnownRecords.h"
#include "stage/render/Material.h"
#include "stage/render/Texture.h"
#include "stage/templates/ContentFiles.h"
#include "stage/templates/TemplateFiles.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Beside the program, or else as the path stands.
Vantle::TexturePtr LoadDiceTexture(std::string path) {
    if (path.empty()) return nullptr;
    std::ranges::replace(path, '\\', '/');
    for (const std::filesystem::path& file : {Vantle::ProgramFolder() / path, std::filesystem::path(path)})
        if (const auto content = Vantle::ReadFile(file))
            if (Vantle::TexturePtr texture = Vantle::Texture::Decode(*content)) return texture;
    return nullptr;
}

// Whether the template holds only particles, and no more than usual. Anybody may have made the bundle, and
// other components could end the match.
bool IsParticleEffect(const ContentNode& object) {
    constexpr std::string_view Harmless[] = {"ParticleSystemController", "Position", "Rotation", "Scale"};
    const auto isHarmless = [&](const std::string& name, const ContentNode& value) {
        if (name == "Children") return std::ranges::all_of(value.Values, &IsParticleEffect);
        if (name == "From") return value.Text.starts_with("fx/");
        if (name == "ParticleSystem") return !value.Find("MaxParticles");
        return Common::Contains(Harmless, name);
    };
    return std::ranges::equal(object.Names, object.Values, isHarmless);
}

// The die names them "bundle:path", and they are written like the content's templates and materials.
void RegisterEffects(DieAsset& die, ResourceBundle& bundle) {
    const BundleFile* file = bundle.LoadAssetBundle();
    if (!file) return;
    const std::string prefix = bundle.Name() + ":";
    const auto read = [&](const std::string& name) {
        return name.starts_with(prefix) ? file->Read(name.substr(prefix.size())) : std::nullopt;
    };
    if (const auto text = read(die.TrailMaterial)) Vantle::Material::RegisterText(die.TrailMaterial, *text);
    for (auto& [type, name] : die.CustomParticles) {
        const auto text = read(name);
        ContentReport mistakes;
        if (!text) continue;
        if (IsParticleEffect(Vantle::ParseContentFile(name, *text, mistakes)))
            Vantle::RegisterTemplateText(name, *text);
        else
            Log::Warn("{0} holds more than particles and is left out", std::exchange(name, ""));
    }
}

}  // namespace

void DieMaterials::Replace(const std::string& dieIdString, Vantle::TexturePtr main,
                           Vantle::TexturePtr normal) {
    if (!GameDatabase::Lookup<DieAsset>(GameDatabaseAssetId(dieIdString))) return;
    Vantle::MaterialPtr& material = _replacements[dieIdString];
    if (!material) material = Vantle::Material::Load("look/Surface")->Copy();
    if (main) {
        material->SetKeyword("PICTURED");
        material->SetMainTexture(std::move(main));
    }
    if (normal) {
        material->SetKeyword("BUMPED");
        material->SetTexture("_BumpMap", std::move(normal));
    }
}

Vantle::MaterialPtr DieMaterials::Of(const std::string& dieIdString) const {
    const auto found = _replacements.find(dieIdString);
    return found == _replacements.end() ? nullptr : found->second;
}

void DieMaterials::ReplaceClassic(const std::string& pathMain, const std::string& pathNormal) {
    if (Vantle::TexturePtr main = LoadDiceTexture(pathMain))
        Replace(std::string(Known::ClassicDie.Name), std::move(main), LoadDiceTexture(pathNormal));
}

void LoadDieAsset(const std::filesystem::path& diceAssetBundlePath) {
    std::filesystem::path file = Vantle::ProgramFolder() / diceAssetBundlePath;
    if (std::error_code error; !std::filesystem::exists(file, error))
        file = std::filesystem::absolute(diceAssetBundlePath, error);
    auto bundle = std::make_unique<ResourceBundle>("CustomDice", BuildAvailability(), file);
    if (auto* classic = GameDatabase::Lookup<DieAsset>(Known::ClassicDie)) {
        classic->OverrideFromCustomDiceBundle(*bundle);
        RegisterEffects(*classic, *bundle);
    }
    ResourceBundles::Register(std::move(bundle));
}

}  // namespace Veskaran::QuorvelVantle
