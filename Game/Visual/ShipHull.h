#pragma once
#include "Game/Visual/ShipPictures.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Lib/Engine/Graphics/GfxMesh.h"

namespace qd {

// The hull of a ship, for all who show ships. It is drawn as a whole model, or as a picture while it is small on the
// screen; nobody sees it change. `Init` and `Load` it like any model. Main thread.
class ShipHull : public GfxMesh {
public:
    // `PICTURE` is for maps, which have many ships. Such a hull has no `Root`.
    enum class Form { BY_SIZE, PICTURE };
    explicit ShipHull(Form form = Form::BY_SIZE) : mForm(form) {}
    void Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin = {}) override;
    void Dispose() override;
    ~ShipHull() override { Leave(); }

    // Seen from 45 degrees above the plane on which it flies; 0 degrees: to the right, 90: up the screen.
    void Show(const Vector3& position, float degrees, float scale, const Color& tint = Color::WHITE);
    // The same for entities, which can turn in all directions. A picture shows only the heading.
    void SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) override;
    void SetVisible(bool value) override;
    void SetMaterialValue(Property name, const ShaderValues::Value& value) override;
    void SetPhase(std::string_view look);  // "phase_player", "primeshift_player"; empty: no phase
    // Lights the hull by the effects around it, in this frame. `around` is the scene's own light; none: the light of
    // what the hull mirrors, which is the usual sky unless the scene has its own.
    void ReceiveLight(const SHCoefficients* around = nullptr, const Ref<Texture>& mirrored = nullptr);
    bool IsPicture() const { return mIsPicture; }
    bool IsShown() const { return IsPicture() || mRenderer; }  // whether it has loaded
    static Quaternion TurnTo(float degrees);                   // how its model is turned, to find places on it

private:
    std::string PictureName() const;
    void OnHullLoaded(Ref<GfxDisplay3D> hull);
    void AskForPictures();
    void OnPicturesLoaded(Ref<GfxTextureAtlas> atlas);
    void Answer();
    void Leave();
    void ChooseForm(float scale);

    const Form mForm;
    std::string mFolder, mEnding;  // the folder of its models; what its skin adds to their names
    Ref<LoadedCall> mOnHullLoaded;
    bool mIsPicture = false, mHasAsked = false;  // `mHasAsked` for its pictures, which load when they are first needed
    WeakRef<MeshRenderer> mRenderer;

    ShipPicture mPicture;
    WeakRef<ShipPictures> mPictures;  // the ones that draw `mPicture`
    Color mTint = Color::WHITE;
    float mShade = 1, mDarkness = 0;
    Color mRim = Color::WHITE;  // the colour of its edge while it is in phase
    float mPhase = 0;           // how much of that colour is seen
};

}  // namespace qd
