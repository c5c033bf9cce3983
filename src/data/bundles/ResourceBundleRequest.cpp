#include "data/bundles/ResourceBundleRequest.h"

#include "vantle/core/Workers.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
namespace {

using RequestPtr = std::shared_ptr<ResourceBundleRequest>;

Vantle::Routine WaitToCancel(RequestPtr request, std::function<void(ResourceBundleRequest&)> onCancel) {
    co_await request;
    if (onCancel) onCancel(*request);
}

}  // namespace

ResourceBundleRequest::ResourceBundleRequest(ResourceBundle& bundle, BundleQuery query,
                                             const ResourceKind& kind)
    : _bundle(bundle), _query(std::move(query)), _kind(kind) {
    _bundle.AddRef();
    _reading = Vantle::StartWork([opening = _bundle.LoadAssetBundleAsync(), query = _query, &kind] {
        const ResourceBundle::FilePtr file = opening.get();
        return file ? ResourceBundle::Read(*file, query, kind) : ResourceBundle::Objects();
    });
}

bool ResourceBundleRequest::IsComplete() {
    if (_reading.valid() && Vantle::IsDue(_reading)) Finish();
    return !_reading.valid();
}

void ResourceBundleRequest::Finish() {
    if (!_reading.valid()) return;
    _objects = _reading.get();
    _bundle.LoadAssetBundle();  // which the reader has opened
    _bundle.Share(_objects, _kind);
    if (_objects.empty() && _query.Scope != BundleScope::Everything) _bundle.RemoveRefAndUnload(false);
}

void ResourceBundleRequest::Cancel(Vantle::SceneBehaviour& host,
                                   std::function<void(ResourceBundleRequest&)> onCancel) {
    if (!IsComplete()) host.StartRoutine(WaitToCancel(shared_from_this(), std::move(onCancel)));
}

}  // namespace Veskaran::QuorvelEngine
