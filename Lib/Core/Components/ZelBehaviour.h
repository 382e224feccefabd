#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Base of the game's scene components: what goes wrong while one is destroyed is reported.
class ZelBehaviour : public Component {
    DESCRIBED(ZelBehaviour, Component)
    DESCRIBED_END
protected:
    ZelBehaviour() = default;
    void ReportDestroyProblem(std::string_view key, std::string_view text) const override;
    // Runs `OnZelDestroy` of every component on the object and below, inactive ones too, unless it has run.
    static void CallZelDestroyOnHierarchy(SceneObject* object);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZelBehaviour>();
};

// When it is destroyed, the `OnZelDestroy` of all components on its object and below runs right after its own.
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
