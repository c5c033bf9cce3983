/*
 * Reads and lists content files from the game database's bundle, parses their text into nodes and
 * logs the mistakes collected on the way. A bundle that isn't there gives an empty list.
 */
#include "stage/templates/ContentFiles.h"

#include <algorithm>
#include <set>

#include "common/logging/Log.h"
#include "data/bundles/ResourceBundles.h"

namespace Vantle {

namespace Content = Veskaran::QuorvelEngine;

std::optional<std::string> ReadContentFile(std::string_view path) {
    return Content::GameDatabaseBundle.ReadFile(path);
}

std::vector<std::string> ListContentFiles(std::string_view prefix) {
    Content::ResourceBundle* bundle = Content::GameDatabaseBundle.LookupResourceBundle();
    const Content::BundleFile* file = bundle ? bundle->LoadAssetBundle() : nullptr;
    std::vector<std::string> paths = file ? file->AssetPaths() : std::vector<std::string>();
    std::erase_if(paths, [&](const std::string& path) { return !path.starts_with(prefix); });
    std::ranges::sort(paths);
    return paths;
}

Content::ContentNode ParseContentFile(const std::string& path, std::string_view text,
                                      Content::ContentReport& report) {
    Content::ContentNode root;
    Content::ContentPlace place{path, 1};
    // This stands when the text parses but isn't an object, such as a bare list.
    std::string error = "an object is missing";
    if (Content::ParseContent(text, root, place.Line, error) && root.IsObject()) return root;
    report.Add(place, "{0}", error);
    // Drops whatever was parsed before the mistake, so that callers can go through the result as
    // an object without entries.
    root = {};
    root.Type = Content::ContentNode::Kind::Object;
    return root;
}

void LogMistakes(const Content::ContentReport& report) {
    // Lasts until the program ends, so a file that is read again doesn't repeat its mistakes in
    // the log.
    static std::set<std::string> logged;
    for (const std::string& mistake : report.Mistakes())
        if (logged.insert(mistake).second) Log::ErrorWithoutStack(LogErrorType::None, "{0}", mistake);
}

}  // namespace Vantle
