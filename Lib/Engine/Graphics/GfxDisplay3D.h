#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/ShaderValues.h"
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>

namespace qd {

class SceneObject;

// A model as entities use it. Until it has loaded, its size is zero, and changes of its look are ignored.
class GfxDisplay3D : public Disposable {
public:
    virtual void SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) = 0;
    virtual SceneObject* Root() const { return nullptr; }  // null until the model has loaded
    virtual bool Visible() const { return true; }
    virtual void SetVisible(bool) {}

    // ---- Animations: the model's own, and the effects on it ----
    virtual void TriggerAnimation(std::string_view) {}
    virtual void SetAnimationSpeed(float) {}
    virtual bool HasAnimationTriggers() const { return false; }

    // ---- Its materials, all of them ----
    // shows another look, see `MeshMaterialOverrideComponent`
    virtual void SwapMaterial(std::string_view, std::string_view = {}) {}
    virtual void SetMaterialValue(Property, const ShaderValues::Value&) {}
    virtual void EnableMaterialKeyword(std::string_view) {}
    virtual void AddPrimeShiftMeshMaterialOverrideComponent() {}

    // ---- Its box, in its parent's space unless it is "local" ----
    struct Box {  // turned with the model
        Vector3 Center{0}, Extents{0};
        Quaternion Rotation{1, 0, 0, 0};
    };
    virtual Bounds GetLocalBound() const { return {}; }
    virtual Bounds GetWorldBound() const { return {}; }  // aligned with the axes of the world
    virtual Box GetWorldBox() const { return {}; }
    virtual float GetTopZ(const Vector2&) const { return 0; }  // the z of its upper side at that point
    // These write the distances to the parts of the model's box into a span, as seen from above, and return the number
    // of parts. WHOLE has one part, SIDES has left and right, ENDS has lower and upper, QUARTERS has four parts, the
    // left ones first.
    enum class Zones { WHOLE, SIDES, ENDS, QUARTERS };
    virtual int GetPointDistanceZone(const Vector3&, Zones, std::span<float, 4>) const { return 0; }
    virtual int GetLineDistanceZone(const Vector3&, const Vector3&, Zones, std::span<float, 4>) const { return 0; }
    virtual bool IsSeenAt(const Vector2&) const { return false; }  // seen from above; tests the boxes of the model
    // The scale and offset with which shaders find the light at a point.
    virtual Vector4 GetSHPosST() const { return {1, 1, 0, 0}; }
};

}  // namespace qd
