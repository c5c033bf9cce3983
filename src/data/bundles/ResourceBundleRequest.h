#pragma once

#include <functional>

#include "data/bundles/ResourceBundle.h"

namespace Vantle {
class SceneBehaviour;
}

namespace Veskaran::QuorvelEngine {

// Opens a bundle and reads objects from it without holding up a frame. Await it in a routine, or ask it once
// a frame whether it is complete. A request that found something holds the bundle open; whoever has made it
// then calls RemoveRefAndUnload.
class ResourceBundleRequest : public std::enable_shared_from_this<ResourceBundleRequest> {
public:
    ResourceBundleRequest(ResourceBundle& bundle, BundleQuery query, const ResourceKind& kind);

    ResourceBundle& Bundle() const { return _bundle; }
    bool IsComplete();
    // Waits for the end.
    void Finish();
    float Progress() { return IsComplete() ? 1.0f : 0.0f; }

    // Lets the request come to its end and gives it to the caller, who decides what to release. Does nothing
    // for one that is complete.
    void Cancel(Vantle::SceneBehaviour& host, std::function<void(ResourceBundleRequest&)> onCancel);

protected:
    const ResourceBundle::Objects& Objects() const { return _objects; }

private:
    ResourceBundle& _bundle;
    BundleQuery _query;
    const ResourceKind& _kind;
    std::future<ResourceBundle::Objects> _reading;
    ResourceBundle::Objects _objects;
};

// A request for objects of one class.
template <class T>
class ResourceRequest : public ResourceBundleRequest {
public:
    ResourceRequest(ResourceBundle& bundle, BundleQuery query)
        : ResourceBundleRequest(bundle, std::move(query), ResourceKindOf<T>) {}

    // Empty before the end.
    std::vector<std::shared_ptr<T>> Assets() const {
        std::vector<std::shared_ptr<T>> assets;
        for (const auto& [path, object] : Objects()) assets.push_back(std::static_pointer_cast<T>(object));
        return assets;
    }
    // The first, or null.
    std::shared_ptr<T> Asset() const {
        return Objects().empty() ? nullptr : std::static_pointer_cast<T>(Objects().front().second);
    }
};

}  // namespace Veskaran::QuorvelEngine
