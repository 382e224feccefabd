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
    // Calls `OnZelDestroy` of all components on the object and below it, inactive ones too. A component that has
    // already had this call is left out.
    static void CallZelDestroyOnHierarchy(SceneObject* object);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZelBehaviour>();
};

// When this component is destroyed, the `OnZelDestroy` of all components on its object and below runs right after its
// own.
class DisposeRootZelBehaviour : public ZelBehaviour {
    DESCRIBED(DisposeRootZelBehaviour, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnZelDestroy() override;
};

// Base of the records that content keeps in files of their own.
class ZelDataAsset : public ZelObject {
    DESCRIBED(ZelDataAsset, ZelObject)
    DESCRIBED_END
};

}  // namespace qd
