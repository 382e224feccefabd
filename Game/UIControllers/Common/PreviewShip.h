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

// Shows a ship's model in a dialog. The ship turns by itself, and the player can turn it with a finger. Each
// `PreviewShip` has its own camera and texture.
class PreviewShip : public ZelBehaviour {
    DESCRIBED(PreviewShip, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(WeakRef<SceneObject>, m_Loading);
    FIELD(Ref<Texture>, m_Flame);   // an engine's flame, with the nozzle at the top of the picture
    FIELD(std::string, m_Ship);     // the model that is shown at first, such as "Ship/rebel_cruiser"
    FIELD(float, m_Fills) = 0.96f;  // how much of the picture's width the ship fills
    FIELD(float, m_Yaw) = 30;       // degrees; at 0 the ship's bow points to the right
    // The tilt in degrees. At 0 the player sees the ship from above. The shadows on the models are made for 45.
    FIELD(float, m_Pitch) = 45;
    FIELD(float, m_PitchMin) = 35;
    FIELD(float, m_PitchMax) = 60;
    FIELD(float, m_TurnSpeed) = 3;  // how fast the ship turns by itself, in degrees a second
    // how many degrees the ship turns to each side of `m_Yaw`; 0 means that it turns all around
    FIELD(float, m_Swing) = 0;
    FIELD(float, m_Momentum) = 0.35f;  // how much of the speed the ship keeps when the player lifts the finger
    METHOD(OnPress);
    METHOD(OnDrag);
    DESCRIBED_END

    void Load(std::string_view ship, std::string_view skin = {});  // shows nothing if the model doesn't exist
    void Unload() { Load({}); }
    bool IsLoaded() const { return mIsLoaded; }
    const std::string& Ship() const { return mShip; }
    // Where a slot is on the screen now. Returns nothing while no model is shown.
    std::optional<Vector3> PlaceOf(std::string_view slotId) const;
    // Where a slot was on the ship's first picture, so that lists can be sorted by it. The position is measured from
    // the middle of the ship, and 1 is half of the ship's length.
    Vector2 InitialSlotPlace(std::string_view slotId) const;
    // Shows the area that the weapon in a slot can reach, until another ship is shown or `arcs` is empty.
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
    Vector3 PointOf(std::string_view slotId) const;
    void SetLoading(bool isLoading) {
        if (m_Loading) m_Loading->SetActive(isLoading);
    }
    void MakeStage();
    bool FitTexture();  // gives the texture the size of the picture; returns true if the size has changed
    void Measure(const SceneObject& model);
    void ResponseOnDrawn();
    void DrawFlames();
    void DrawFireArcs();
    float Dampen(float dt);  // how far the ship turns in this frame because of the last drag
    std::string mShip, mSkin;
    std::vector<std::pair<std::string, Vector3>> mPlaces;  // the slots of the ship, and where they are on the model
    // The box around all places on the model. Slots without a place on the model are shown inside this box.
    Bounds mSlotBox;
    struct Nozzle {
        Vector3 Place;
        float Radius;
    };
    std::vector<Nozzle> mNozzles;
    Color32 mFlameColor;
    Ref<GfxMesh> mModel;
    bool mIsLoaded = false, mIsPressed = false;
    float mYaw = 0, mPitch = 0, mSwingFrom = 0, mDrawnYaw = 0, mDrawnPitch = 0;
    WeakRef<GfxMesh> mDrawn;  // the model in the present picture; null if the picture must be drawn again
    float mSpeed = 0, mDirection = 1, mScale = 1;
    Vector3 mMiddle{0};
    Vector2 mReach{1};
    Ref<SceneObject> mStage;
    WeakRef<Camera> mCamera;
    Ref<RenderTexture> mTexture;
    Ref<Mesh> mFlames, mArcLight;
    std::string mArcSlot;
    std::vector<FireArc::Weapon> mArcs;
};

// Shows the ship whose model is named in the data tree.
class ContextPreviewShip : public ContextBindComponent {
    DESCRIBED(ContextPreviewShip, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Ship);
    FIELD(std::string, m_Value) = "template";  // the key of the hull's model, such as "Ship/rebel_cruiser"
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_Value + "]"; }
    void UpdateValue(Context& context) override { m_Ship->Load(context.GetValueOrElse(m_Value, std::string_view())); }
private:
    std::string mBindString;
};

}  // namespace qd
