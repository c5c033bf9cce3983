#include "client/fx/ModelAttachments.h"

#include "assets/views/ViewRecords.h"
#include "data/content/Prefab.h"

namespace Veskaran::QuorvelVantle {

Vantle::SceneObject* InitModelAttachment(const QuorvelEngine::ModelAttachment& attachment,
                                         const Vantle::Transform& root) {
    return Vantle::Prefab(attachment.Prefab).Instantiate(nullptr, [&](Vantle::SceneObject& copy) {
        Vantle::Transform& transform = copy.Transform();
        const Vantle::Vector3 position = transform.LocalPosition();
        const Vantle::Quaternion rotation = transform.LocalRotation();
        transform.SetParentKeepingPose(root.FindChild(attachment.TransformPath));
        transform.SetLocalPosition(position);
        transform.SetLocalRotation(rotation);
        copy.SetActive(attachment.ActiveOnAwake);
    });
}

}  // namespace Veskaran::QuorvelVantle
