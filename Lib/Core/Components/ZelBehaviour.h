#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Base of the game's scene components. Errors while a component is destroyed are reported.
class ZelBehaviour : public Component {
    DESCRIBED(ZelBehaviour, Component)
    DESCRIBED_END
protected:
    ZelBehaviour() = default;
    void ReportDestroyProblem(std::string_view key, std::string_view text) const override;
    // Calls `OnZelDestroy` of all components on the object and on its descendants, also of inactive ones. It is called
    // only once for each component.
    static void CallZelDestroyOnHierarchy(SceneObject* object);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZelBehaviour>();
};

// When this component is destroyed, it also calls `OnZelDestroy` of all other components on its object and on the
// object's descendants.
class DisposeRootZelBehaviour : public ZelBehaviour {
    DESCRIBED(DisposeRootZelBehaviour, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnZelDestroy() override;
};

// Base class for parameters that are stored in a file of their own, outside of templates.
class ZelDataAsset : public ZelObject {
    DESCRIBED(ZelDataAsset, ZelObject)
    DESCRIBED_END
};

}  // namespace qd
