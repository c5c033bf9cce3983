#pragma once

namespace Vantle {
class SceneObject;
class Transform;
}

namespace Veskaran::QuorvelEngine {
struct ModelAttachment;
}

namespace Veskaran::QuorvelVantle {

// Puts a copy of the attachment's template on its bone below the root, or without that bone into the scene.
// The record is shared, so the view keeps the copy. Null when there is no such template.
Vantle::SceneObject* InitModelAttachment(const QuorvelEngine::ModelAttachment& attachment,
                                         const Vantle::Transform& root);

}  // namespace Veskaran::QuorvelVantle
