#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Graphics/LayerMask.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/StaticDrawCache.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Draws the objects on the layers `m_Layers`, as seen from the position of the camera's object. Of several cameras, the
// one with the smallest `m_Depth` draws first. Positions on the screen are in pixels from the bottom left of the
// visible picture.
class Camera : public Component {
    DESCRIBED(Camera, Component)
    FIELD(float, m_Depth) = 0;
    FIELD(bool, m_IsOrthographic) = true;
    FIELD(float, m_Size) = 400;  // half of the visible height, in world units; for an orthographic camera
    // the angle from the bottom to the top of the picture, in degrees; for a perspective camera
    FIELD(float, m_FieldOfView) = 60;
    FIELD(float, m_Near) = 0.3f;
    FIELD(float, m_Far) = 1000;
    FIELD(LayerMask, m_Layers);
    FIELD(Clearing, m_Clearing) = Clearing::COLOR_AND_DEPTH;
    FIELD(Color, m_Background) = Color::BLACK;
    FIELD(bool, m_IsMirrored) = false;  // swaps top and bottom
    FIELD(bool, m_IsMain) = false;
    DESCRIBED_END
public:
    static Camera* Main();  // null if the scene has no such camera
    void SetMain(bool value) { m_IsMain = value; }

    float Depth() const { return m_Depth; }
    void SetDepth(float value) { m_Depth = value; }
    bool IsOrthographic() const { return m_IsOrthographic; }
    void SetOrthographic(bool value) { m_IsOrthographic = value; }
    float Size() const { return m_Size; }
    void SetSize(float value) { m_Size = value; }
    float FieldOfView() const { return m_FieldOfView; }
    void SetFieldOfView(float value) { m_FieldOfView = value; }
    float Near() const { return m_Near; }
    float Far() const { return m_Far; }
    void SetNearAndFar(float near, float far) { m_Near = near, m_Far = far; }
    LayerMask Layers() const { return m_Layers; }
    void SetLayers(LayerMask value) { m_Layers = value; }
    void SetClearing(Clearing value) { m_Clearing = value; }
    void SetBackground(const Color& value) { m_Background = value; }
    bool IsMirrored() const { return m_IsMirrored; }
    void SetMirrored(bool value) { m_IsMirrored = value; }
    float Aspect() const;  // width divided by height; by default that of the target
    void SetAspect(float value) { mAspect = value; }

    const Ref<RenderTexture>& Target() const { return mTarget; }  // null if it draws to the screen
    void SetTarget(Ref<RenderTexture> value) { mTarget = std::move(value); }
    Vector2 TargetSize() const;

    Matrix4 ViewMatrix() const;
    Matrix4 ProjectionMatrix() const;

    // The result's z is the distance along the camera's axis; it is negative behind the camera.
    Vector3 WorldToScreen(const Vector3& point) const { return ToPixels(WorldToViewport(point)); }
    Vector3 ScreenToWorld(const Vector3& point) const { return ViewportToWorld(FromPixels(point)); }
    Vector3 WorldToViewport(const Vector3& point) const;  // x and y are from 0 to 1 across the picture
    Vector3 ViewportToWorld(const Vector3& point) const;
    Ray ScreenRay(const Vector2& point) const { return ViewportRay(Vector2(FromPixels({point, 0}))); }
    Ray ViewportRay(const Vector2& point) const;  // begins at the near plane

    // Draws the mesh once, in this camera's next picture. `values` replace those of the material.
    void DrawOnce(
        const Ref<Mesh>& mesh, const Matrix4& place, const Ref<Material>& material, const ShaderValues& values = {});

    Event<> OnCull;        // raised before the camera collects what it draws, so objects can still change
    Event<> OnBeforeDraw;  // raised when the target has been cleared
    Event<> OnAfterDraw;   // raised when everything is drawn; `Graphics::DrawNow` can still add to the picture

private:
    friend class SceneRenderer;
    void OnEnabled() override;
    void OnDisabled() override;
    Vector2 HalfSizeAt(float depth) const;
    Vector3 ToPixels(const Vector3& point) const { return point * Vector3(TargetSize(), 1); }
    Vector3 FromPixels(const Vector3& point) const { return point / Vector3(TargetSize(), 1); }

    struct Single {
        Ref<Mesh> DrawnMesh;
        Ref<Material> DrawnMaterial;
        Matrix4 Place;
        ShaderValues Values;
    };
    std::vector<Single> mSingles;  // never shrinks, so that no frame allocates memory
    size_t mSingleCount = 0;
    std::span<const Single> Singles() const { return std::span(mSingles).first(mSingleCount); }
    void ForgetSingles();
    StaticDrawCache mDrawCache;

    static inline std::vector<Camera*> sRunning;
    Ref<RenderTexture> mTarget;
    float mAspect = 0;
};

}  // namespace qd
