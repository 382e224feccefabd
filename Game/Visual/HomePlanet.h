#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class GfxRenderAction;
class GfxViewport;

// Returns a ball of radius 1 for planets and stars. The poles lie on the y axis, and the texture runs around the ball
// once. The more `rings` of triangles the ball has, the rounder it is.
Ref<Mesh> FindGlobe(int rings = 24);
// The air around a ball of radius 1, as a flat ring in the x-y plane. The texture coordinate v is 0 at the ground and
// 1 in space. `height` is the height of the air, as a fraction of the ball's radius.
Ref<Mesh> MakeAir(float height = 0.12f);

// The planet below a base, or in the middle of a map. It turns slowly, and is drawn in front of the stars and behind
// everything else.
class HomePlanet : public Disposable {
public:
    static constexpr float RADIUS = 265;
    struct Look {
        std::string_view Name;  // the name of the planet's material in `GameAssets/Planets`
        Color32 Light{255, 255, 255};
        float Brightness = 1;  // less than 1 for a planet that mustn't be brighter than the objects in front of it
        float Speed = 0;       // radians a second
        // the direction of the light, which comes from the upper left, as on buildings
        Vector3 ToStar{-0.62f, -0.62f, -0.30f};
        int Rings = 24;  // rings of triangles in its ball; more for a planet that fills the screen
        // The tilt of the planet's axis in degrees. With {-90, 0, 0} the player looks at a pole.
        Vector3 Axis{-24, 0, 18};
    };
    HomePlanet(const Look& look, GfxRenderAction& pass, int cullingLayer);
    void Dispose() override;
    void SetPosition(const Vector2& middle);  // relative to `pass.Object()`
    void SetRadius(float radius);
    void SetRoll(float degrees) { mRoll = degrees; }  // turns the planet around the line of sight
    void Update(float dt);
    bool IsLoaded() const { return mGlobe.Get() != nullptr; }
private:
    void Show(Ref<ZelObject> surface);
    void ShowBare(std::string_view surface);
    void FindFront();
    const WeakRef<GfxViewport> mLayer;
    const Color32 mLight;
    const float mBrightness;
    const Vector3 mToStar;
    Ref<SceneObject> mRoot;
    WeakRef<SceneObject> mGlobe;
    const float mSpeed;
    const Quaternion mAxis;
    const int mRings;
    const Ref<Mesh> mFront = New<Mesh>();
    float mTurned = 0, mRoll = 0, mFrontTurned = -360;
};

}  // namespace qd
