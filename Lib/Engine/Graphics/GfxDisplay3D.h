#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/ShaderValues.h"
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>

namespace qd {

class SceneObject;

// Base class for the models of entities. Before the model has been loaded, its size is zero, and changes of its look
// are ignored.
class GfxDisplay3D : public Disposable {
public:
    virtual void SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) = 0;
    virtual SceneObject* Root() const { return nullptr; }  // null until the model has been loaded
    virtual bool Visible() const { return true; }
    virtual void SetVisible(bool) {}

    // ---- Animations of the model and of its effects ----
    virtual void TriggerAnimation(std::string_view) {}
    virtual void SetAnimationSpeed(float) {}
    virtual bool HasAnimationTriggers() const { return false; }

    // ---- Changing all materials of the model ----
    // shows another look, see `MeshMaterialOverrideComponent`
    virtual void SwapMaterial(std::string_view, std::string_view = {}) {}
    virtual void SetMaterialValue(Property, const ShaderValues::Value&) {}
    virtual void EnableMaterialKeyword(std::string_view) {}
    virtual void AddPrimeShiftMeshMaterialOverrideComponent() {}

    // ---- The box around the model, in coordinates of the scene unless the name says "local" ----
    struct Box {  // a box that turns with the model
        Vector3 Center{0}, Extents{0};
        Quaternion Rotation{1, 0, 0, 0};
    };
    virtual Bounds GetLocalBound() const { return {}; }
    virtual Bounds GetWorldBound() const { return {}; }  // a box that doesn't turn with the model
    virtual Box GetWorldBox() const { return {}; }
    virtual float GetTopZ(const Vector2&) const { return 0; }  // the height of the model's upper side at this point
    // Parts of a model can be lit differently. These functions write the distance from a point, or from an endless
    // line, to each part into the span, and return the number of parts. As seen from above, the parts are:
    // - `WHOLE`: the whole model
    // - `SIDES`: the left and the right half
    // - `ENDS`: the lower and the upper half
    // - `QUARTERS`: four parts, first the two on the left
    enum class LightZones { WHOLE, SIDES, ENDS, QUARTERS };
    virtual int GetPointDistanceZone(const Vector3&, LightZones, std::span<float, 4>) const { return 0; }
    virtual int GetLineDistanceZone(const Vector3&, const Vector3&, LightZones, std::span<float, 4>) const { return 0; }
    // whether the model covers this point, as seen from above
    virtual bool IsSeenAt(const Vector2&) const { return false; }
    // With these numbers, shaders compute where a point is within the model. x and y are smaller for larger models; z
    // and w are the middle of the model.
    virtual Vector4 GetSHPosST() const { return {1, 1, 0, 0}; }
};

}  // namespace qd
