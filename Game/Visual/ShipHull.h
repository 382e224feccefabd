#pragma once
#include "Game/Visual/ShipSprites.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Lib/Engine/Graphics/GfxMesh.h"

namespace qd {

// The hull of a ship. It is drawn as a model, or as a picture while it is small on the screen. Main thread.
class ShipHull : public GfxMesh {
public:
    // `PICTURE` is for maps, which have many ships. Such a hull has no `Root`.
    enum class Form { BY_SIZE, PICTURE };
    explicit ShipHull(Form form = Form::BY_SIZE) : mForm(form) {}
    void Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin = {}) override;
    void Dispose() override;
    ~ShipHull() override { Leave(); }

    // `degrees` is the ship's heading: 0 is to the right, 90 is up the screen. The ship flies on a plane that is seen
    // at a slant, from 45 degrees above.
    void Show(const Vector3& position, float degrees, float scale, const Color& tint = Color::WHITE);
    // Like `Show`, for entities that give their rotation as a quaternion. If the hull is drawn as a picture, only the
    // heading has an effect.
    void SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) override;
    void SetVisible(bool value) override;
    void SetMaterialValue(Property name, const ShaderValues::Value& value) override;
    // Changes the hull's look while an ability works: "phase_player" is for a phase screen, "primeshift_player" for a
    // prime shift, and "" for neither.
    void SetPhase(std::string_view look);
    // Lights the hull for this frame. `around` is the light of the scene, and `mirrored` a picture of the surroundings
    // for the hull to reflect. If `around` is null, the light is calculated from the reflected picture. If `mirrored`
    // is null, the present picture is kept.
    void ReceiveLight(const SHCoefficients* around = nullptr, const Ref<Texture>& mirrored = nullptr);
    bool IsPicture() const { return mIsPicture; }
    bool IsShown() const { return IsPicture() || mRenderer; }  // whether the hull has loaded
    // the rotation with which `Show` draws a ship that flies in this direction
    static Quaternion RotationFor(float degrees);

private:
    std::string PictureName() const;
    void OnHullLoaded(Ref<GfxDisplay3D> hull);
    void AskForPictures();
    void OnPicturesLoaded(Ref<GfxTextureAtlas> atlas);
    void Answer();
    void Leave();
    void ChooseForm(float scale);

    const Form mForm;
    std::string mFolder, mEnding;  // the folder of the hull's models, and the ending that its skin adds to their names
    Ref<LoadedCall> mOnHullLoaded;
    // `mHasAsked`: whether the hull's pictures were requested
    bool mIsPicture = false, mHasAsked = false;
    WeakRef<MeshRenderer> mRenderer;

    ShipSprite mPicture;
    WeakRef<ShipSprites> mSprites;  // the mesh that draws `mPicture`
    Color mTint = Color::WHITE;
    float mShade = 1, mDarkness = 0;
    Color mRim = Color::WHITE;  // the colour of the hull's edge while the ship is out of phase
    float mPhase = 0;           // how visible that colour is, from 0 to 1
};

}  // namespace qd
