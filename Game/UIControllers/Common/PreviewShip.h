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

// A ship's model in a dialog, `Parts/PreviewShip`. It turns by itself, and a finger turns it. It has a camera and a
// texture of its own.
class PreviewShip : public ZelBehaviour {
    DESCRIBED(PreviewShip, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(WeakRef<SceneObject>, m_Loading);  // seen while the model loads
    FIELD(Ref<Texture>, m_Flame);            // of its engines, the nozzle at the top
    FIELD(std::string, m_Ship);              // at first: "Ship/rebel_cruiser"
    FIELD(float, m_Fills) = 0.96f;           // of its width
    FIELD(float, m_Yaw) = 30;                // degrees; 0: its bow points to the right
    FIELD(float, m_Pitch) = 45;              // 0: seen from above; its shadows are made for 45
    FIELD(float, m_PitchMin) = 35;
    FIELD(float, m_PitchMax) = 60;
    FIELD(float, m_TurnSpeed) = 3;     // degrees a second at least
    FIELD(float, m_Swing) = 0;         // how far it turns from there to each side; 0: all around
    FIELD(float, m_Momentum) = 0.35f;  // how much of a drag goes on after it
    METHOD(OnPress);
    METHOD(OnDrag);
    DESCRIBED_END

    void Load(std::string_view ship, std::string_view skin = {});  // a model that isn't there leaves it empty
    void Unload() { Load({}); }
    bool IsLoaded() const { return mIsLoaded; }
    const std::string& Ship() const { return mShip; }
    // Where a slot such as "LB_01" is on the ship now, in the interface. None while there is no model.
    std::optional<Vector3> PlaceOf(std::string_view slotId) const;
    // Where a slot is as the model is first shown, in halves of the ship's length from its middle. It stays the same
    // while the ship turns, so that lists can be sorted by it.
    Vector2 FirstPlaceOf(std::string_view slotId) const;
    // Light over where the weapon of a slot fires, as long as it shows this ship. None: no light.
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
    Vector3 PointOf(std::string_view slotId) const;  // on the model
    void SetLoading(bool isLoading) {
        if (m_Loading) m_Loading->SetActive(isLoading);
    }
    void MakeStage();
    bool FitTexture();  // to the picture; true when it changed
    void Measure(const SceneObject& model);
    void ResponseOnDrawn();
    void DrawFlames();
    void DrawFireArcs();
    float Dampen(float dt);  // how far the momentum carries it
    std::string mShip, mSkin;
    std::vector<std::pair<std::string, Vector3>> mPlaces;  // of its slots, on the model
    Bounds mRoom;                                          // in which slots without a place of their own are put
    struct Nozzle {
        Vector3 Place;
        float Radius;
    };
    std::vector<Nozzle> mNozzles;
    Color32 mFlameColor;
    Ref<GfxMesh> mModel;
    bool mIsLoaded = false, mIsPressed = false;
    float mYaw = 0, mPitch = 0, mSwingFrom = 0, mDrawnYaw = 0, mDrawnPitch = 0;
    WeakRef<GfxMesh> mDrawn;  // the model in the present picture; none: it has to be drawn
    float mSpeed = 0, mDirection = 1, mScale = 1;
    Vector3 mMiddle{0};  // of the model
    Vector2 mReach{1};
    Ref<SceneObject> mStage;
    WeakRef<Camera> mCamera;
    Ref<RenderTexture> mTexture;
    Ref<Mesh> mFlames, mArcLight;
    std::string mArcSlot;
    std::vector<FireArc::Weapon> mArcs;
};

// Lets a `PreviewShip` show the hull that its place in the data tree names.
class ContextPreviewShip : public ContextBindComponent {
    DESCRIBED(ContextPreviewShip, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Ship);
    FIELD(std::string, m_Value) = "template";  // "Ship/rebel_cruiser"
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_Value + "]"; }
    void UpdateValue(Context& context) override { m_Ship->Load(context.GetValueOrElse(m_Value, std::string_view())); }
private:
    std::string mBindString;
};

}  // namespace qd
