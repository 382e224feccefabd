#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"

namespace qd {

class GfxMesh;
class Material;

// A hull with burning engines, for whoever shows ships that no server knows of. It must be told where it is in each frame.
class FlyingShip : public Disposable {
public:
    struct Look {
        std::string_view Hull;                          // such as "rebel_cruiser"
        std::string_view Engine;                        // the effect of each nozzle
        std::string_view Viewport;
        float Scale;
    };
    explicit FlyingShip(const Look& look);
    void Dispose() override;
    // Seen from 45 degrees above the plane on which it flies; 0 degrees: to the right.
    void Update(const Vector3& position, float degrees, bool isVisible = true);
    // For one that never turns: from its first picture on it has only the faces that a camera sees which looks along this axis.
    void LeaveOutHiddenFaces(const Vector3& viewAxis);
    void ReceiveLight();                                // of the effects around it, in this frame
    bool HasLoaded() const;

private:
    void OnLoaded(Ref<GfxDisplay3D> model);
    struct Engine {
        Vector3 Place;                                  // on the model
        float Size;                                     // effects are made for nozzles of 10 units
        FxHandle Fx;
    };
    Ref<GfxMesh> mModel;
    std::vector<Ref<Material>> mMaterials;
    SHCoefficients mSurroundings{};
    std::vector<Engine> mEngines;
    bool mHasAllFaces = true;
    const float mScale;
};

}  // namespace qd
