#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(ZelBehaviour)
DESCRIBE(DisposeRootZelBehaviour)
DESCRIBE(ZelDataAsset)
DESCRIBE(ParamsBase)

void ZelBehaviour::ReportDestroyProblem(std::string_view key, std::string_view text) const { log.Remote(key, text); }

void ZelBehaviour::CallZelDestroyOnHierarchy(SceneObject* object) {
    if (Ref<SceneObject>(object)) object->ZelDestroySubtree();
    else
        log.Remote(
            "ERROR.ZelBehaviour.DisposeHierarchy", "Destroy called for either a null or already destroyed object");
}

void DisposeRootZelBehaviour::OnZelDestroy() {
    const bool isFirst = !HasCalledZelDestroy();
    ZelBehaviour::OnZelDestroy();
    if (isFirst) CallZelDestroyOnHierarchy(&Object());
}

}  // namespace qd
