#pragma once
#include "Lib/Core/Utils/FireArc.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Widgets/TextureWidget.h"
#include <optional>

namespace qd {

class Camera;
class GfxMesh;
class Mesh;
class RenderTexture;
class VisualParams;

// A ship's model in a dialog, see `Parts/PreviewShip`. It turns by itself, and the player can turn it with a finger.
// Each one has a camera and a texture of its own.
class PreviewShip : public ZelBehaviour {
    DESCRIBED(PreviewShip, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(WeakRef<SceneObject>, m_Loading);  // shown while the model is loading
    FIELD(Ref<Texture>, m_Flame);            // the picture of an engine's flame, with the nozzle at the top
    FIELD(std::string, m_Ship);              // the first model, such as "Ship/rebel_cruiser"
    FIELD(float, m_Fills) = 0.96f;           // the part of the picture's width that the ship fills
    FIELD(float, m_Yaw) = 30;                // degrees; with 0 the ship's bow points to the right
    FIELD(float, m_Pitch) = 45;              // degrees; with 0 the ship is seen from above; its shadows are made for 45
    FIELD(float, m_PitchMin) = 35;
    FIELD(float, m_PitchMax) = 60;
    FIELD(float, m_TurnSpeed) = 3;     // the least speed, in degrees a second
    FIELD(float, m_Swing) = 0;         // degrees that it turns to each side of `m_Yaw`; 0: all around
    FIELD(float, m_Momentum) = 0.35f;  // how much of a drag's speed is kept when the finger is lifted
    METHOD(OnPress);
    METHOD(OnDrag);
    DESCRIBED_END

    void Load(std::string_view ship, std::string_view skin = {});  // shows nothing if the model doesn't exist
    void Unload() { Load({}); }
    bool IsLoaded() const { return mIsLoaded; }
    const std::string& Ship() const { return mShip; }
    // Where a slot, such as "LB_01", is in the interface now. None while there is no model.
    std::optional<Vector3> PlaceOf(std::string_view slotId) const;
    // Where a slot is when the model is first shown, measured from the ship's middle in halves of its length. It
    // doesn't change while the ship turns, so lists can be sorted by it.
    Vector2 FirstPlaceOf(std::string_view slotId) const;
    // Shows by a light which area the weapon in a slot can reach, until another ship is shown. If `arcs` is empty,
    // there is no light.
    void ShowFireArcs(std::string_view slotId, std::vector<FireArc::Weapon> arcs);
    void OnPress(bool isDown);
    void OnDrag();
protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override;
    void OnZelDestroy() override;
private:
    void OnLoaded(Ref<GfxDisplay3D> model);
    Vector3 PointOf(std::string_view slotId) const;  // where a slot is on the model
    void SetLoading(bool isLoading) {
        if (m_Loading) m_Loading->SetActive(isLoading);
    }
    void MakeStage();
    bool FitTexture();  // fits the texture to the picture's size; true if it has changed
    void Measure(const SceneObject& model);
    void ResponseOnDrawn();
    void DrawFlames();
    void DrawFireArcs();
    float Dampen(float dt);  // how far the ship turns on in this frame after a drag
    std::string mShip, mSkin;
    std::vector<std::pair<std::string, Vector3>> mPlaces;  // the slots of the ship, with their places on the model
    Bounds mRoom;  // the part of the hull for slots without a place of their own
    struct Nozzle {
        Vector3 Place;
        float Radius;
    };
    std::vector<Nozzle> mNozzles;
    Color32 mFlameColor;
    Ref<GfxMesh> mModel;
    bool mIsLoaded = false, mIsPressed = false;
    float mYaw = 0, mPitch = 0, mSwingFrom = 0, mDrawnYaw = 0, mDrawnPitch = 0;
    WeakRef<GfxMesh> mDrawn;  // the model that the present picture shows; null: the picture must be drawn again
    float mSpeed = 0, mDirection = 1, mScale = 1;
    Vector3 mMiddle{0};  // the middle of the model
    Vector2 mReach{1};
    Ref<SceneObject> mStage;
    WeakRef<Camera> mCamera;
    Ref<RenderTexture> mTexture;
    Ref<Mesh> mFlames, mArcLight;
    std::string mArcSlot;
    std::vector<FireArc::Weapon> mArcs;
};

// Tells a `PreviewShip` to show the hull that is named at this component's place in the data tree.
class ContextPreviewShip : public ContextBindComponent {
    DESCRIBED(ContextPreviewShip, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Ship);
    FIELD(std::string, m_Value) = "template";  // the key of the hull's look, such as "Ship/rebel_cruiser"
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_Value + "]"; }
    void UpdateValue(Context& context) override { m_Ship->Load(context.GetValueOrElse(m_Value, std::string_view())); }
private:
    std::string mBindString;
};

}  // namespace qd
