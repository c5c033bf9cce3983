/*
 * Loads the sound banks from a resource bundle into a mixer, and tells the mixer each frame where
 * the listener is and how it moves. A static reference names the listener in charge: the one
 * enabled last takes over, and updates from others are ignored. Loading banks needs no listener,
 * while plug-ins are loaded by a routine that each listener starts when enabled and that waits for
 * the audio system.
 */
#include "client/audio/FMOD_Listener.h"

#include <filesystem>

#include "client/audio/FMOD_StudioSystem.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "data/bundles/ResourceBundles.h"
#include "stage/physics/Rigidbody.h"
#include "vantle/core/DataFolder.h"

namespace {

using Veskaran::Common::Platform;
using Veskaran::QuorvelEngine::BundleFile;
using Veskaran::QuorvelEngine::ResourceBundle;

// Looks for a path such as "Assets/FMOD/Mobile/FMOD_bank_list" and reads the first match; nullopt
// if there is none.
std::optional<std::string> ReadBankAsset(const BundleFile& file, const std::string& platformName,
                                         const std::string& name) {
    const std::string path = Veskaran::Common::Format("Assets/FMOD/{0}/{1}", platformName, name);
    const auto found = file.Find({Veskaran::QuorvelEngine::BundleScope::File, path});
    return found.empty() ? std::nullopt : file.Read(found.front());
}

constexpr const char* NoPluginsOnIOS = "DSP plug-ins are not supported on iOS";

}  // namespace

SAVED_MEMBERS(FMOD_Listener, pluginPaths)

void FMOD_Listener::LoadBanks() {
    if (Vantle::Mixer* mixer = FMOD_StudioSystem::Instance()->System()) LoadBanks(*mixer);
}

void FMOD_Listener::LoadBanks(Vantle::Mixer& mixer) {
    const std::string platformName = GetPlatformName();
    ResourceBundle* bundle =
        Veskaran::QuorvelEngine::ResourceBundles::LookupResourceBundle("FMOD~" + platformName);
    const BundleFile* file = bundle ? bundle->LoadAssetBundle() : nullptr;
    const auto list = file ? ReadBankAsset(*file, platformName, "FMOD_bank_list") : std::nullopt;
    // A missing bundle, file or list all end here, with a warning and the mixer unchanged.
    if (!list) return Log::Warn(LogTag::FMOD, "The sound banks are missing; the game is silent");

    for (size_t begin = 0, end = 0; begin < list->size(); begin = end + 1) {
        // Either character ends a line, so "A.bank\r\nB.bank" gives 0 to 6, an empty piece at 7,
        // which is skipped, and 8 to 14. The min covers a last line without an ending.
        end = std::min(list->find_first_of("\r\n", begin), list->size());
        if (end > begin) loadBank(mixer, list->substr(begin, end - begin), *bundle, platformName);
    }
    // Comes after the loop, which still loads from the bundle. Each bank's reader holds its own
    // pointer to the file.
    bundle->UnloadAssetBundle(true);
}

void FMOD_Listener::loadBank(Vantle::Mixer& mixer, const std::string& fileName,
                             ResourceBundle& resourceBundle, const std::string& platformName) {
    // The mixer keeps the file, to read each sound when it is heard.
    const ResourceBundle::FilePtr file = resourceBundle.LoadAssetBundleAsync().get();
    // Assets are looked up without their ending: "Master.bank" in the list is read as "Master".
    const auto text = ReadBankAsset(*file, platformName, std::filesystem::path(fileName).replace_extension());
    const Vantle::BankResult result =
        mixer.LoadBank(text.value_or(""), [file](std::string_view name) { return file->Read(name); });
    // A bank that fails is only logged, so the loop in LoadBanks goes on to the next.
    if (result == Vantle::BankResult::WrongVersion)
        Log::Error(LogTag::FMOD, "Bank {0} built with an incompatible version of FMOD Studio.", fileName);
    else if (result == Vantle::BankResult::Damaged)
        Log::Error(LogTag::FMOD, "Bank '{0}' encountered a loading error '{1}'", fileName, result);
}

std::string FMOD_Listener::pluginPath() {
    if (Platform::IsStandalonePlatform()) return Vantle::ProgramFolder() / "Plugins";
    // The name of the data folder's parent is put in: for "/x/app/files" the result is
    // "/data/data/app/lib".
    if (Platform::IsAndroid()) return "/data/data" / Vantle::DataFolder().parent_path().filename() / "lib";
    Log::Error(LogTag::FMOD, "{0}", Platform::IsiOS() ? NoPluginsOnIOS : "Unknown platform!");
    return "";
}

// "reverb" becomes "reverb.dll", "reverb.dylib" or "libreverb.so".
std::string FMOD_Listener::GetPluginFileName(const std::string& rawName) {
    if (Platform::IsStandaloneWindows()) return rawName + ".dll";
    if (Platform::IsStandaloneOSX()) return rawName + ".dylib";
    if (Platform::IsStandaloneLinux() || Platform::IsAndroid()) return "lib" + rawName + ".so";
    Log::Error(LogTag::FMOD, "Unknown platform!");
    return "";
}

void FMOD_Listener::LoadPlugins() const {
    Vantle::Mixer* mixer = FMOD_StudioSystem::Instance()->System();
    if (!mixer || pluginPaths.empty()) return;
    // Stops here with one error, where pluginPath would log one for each plug-in.
    if (Platform::IsiOS()) return Log::Error(LogTag::FMOD, "{0}", NoPluginsOnIOS);
    for (const std::string& rawName : pluginPaths) {
        const std::string file = pluginPath() + "/" + GetPluginFileName(rawName);
        // With an error code, exists doesn't throw. A missing file only brings a warning; loading
        // is tried all the same and its result checked.
        std::error_code error;
        if (!std::filesystem::exists(file, error)) Log::Warn(LogTag::FMOD, "plugin not found: {0}", file);
        FMOD_StudioSystem::CheckResult(mixer->LoadPlugin(file), "ERR_PLUGIN", file);
    }
}

// A listener may be enabled before the audio system exists, so this asks again each frame.
Vantle::Routine FMOD_Listener::LoadPluginsOnceTheSystemExists() {
    while (!FMOD_StudioSystem::HasInstance()) co_await Vantle::NextFrame();
    LoadPlugins();
    Update3DAttributes();
}

void FMOD_Listener::Initialize() {
    // A second listener is logged as an error but still replaces the first.
    if (sListener) Log::Error(LogTag::FMOD, "Too many listeners");
    sListener = this;
    // Looked up only here, so a body added later isn't noticed until the listener is enabled
    // again.
    cachedRigidBody = SceneObject().Component<Vantle::Rigidbody>();
    StartRoutine(LoadPluginsOnceTheSystemExists());
}

void FMOD_Listener::Update3DAttributes() const {
    Vantle::Mixer* mixer = Vantle::Mixer::Current();
    // A listener that was replaced but is still enabled must not overwrite the place of the
    // current one. Without a body the velocity is zero.
    if (mixer && sListener == this)
        mixer->SetListener({Transform().Position(), Transform().Forward(), Transform().Up(),
                            cachedRigidBody ? cachedRigidBody->Velocity() : Vantle::Vector3::Zero});
}

void FMOD_Listener::OnDisable() {
    // Disabling a listener that was already replaced leaves its successor registered.
    if (sListener == this) sListener = nullptr;
}
