// A scene in which the tool draws ships.
#pragma once
#include "Content/Tool/Ships/Ships.h"
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Scene/SceneObject.h"

namespace qd::ships {

// Shows ships as battles do, with their decks turned to the viewer by the view angle. Headings are in degrees from the
// right, clockwise; places are in pixels from the left top.
class ShipRenderer : public ZelObject {
public:
    ShipRenderer(int width, int height, const Color& background, const Ref<RenderTexture>& target = nullptr);
    void Clear();
    // Shows a model with the middle of its picture at this point.
    void Add(const SceneObject& model, float x, float y, float pixels, float heading, const ShaderValues& values = {},
        bool isPlan = false);
    // Shows a model with its own middle at this point.
    SceneObject& AddAt(const SceneObject& model, float x, float y, float pixelsAUnit, float heading);
    // Sets the colour of the flames and the named points of the ships that are added from now on.
    void SetShip(const Color32& flame, std::vector<qd::Dummy> dummies);
    void AddLabel(std::string_view text, float x, float y) { mLabels.push_back({std::string(text), {x, y}}); }

    static constexpr float SMALL = 64;  // the size of ships that are seen from far away, in pixels

private:
    struct Label {
        std::string Text;
        Vector2 Place;
    };
    void AddFlame(const Vector3& mouth, const Vector2& aft, float radius);
    void DrawLabels();

    const float mWidth, mHeight;
    std::vector<Label> mLabels;
    std::vector<Ref<SceneObject>> mShown;
    Color32 mFlame;
    std::vector<qd::Dummy> mDummies;
    const Ref<Material> mFlames = New<Material>("Particle");
};

// `FilesOf` returns the files of a hull such as "GameAssets/Ship/rebel_cruiser/hull": one model, or three pieces.
// `LoadHull` joins the pieces.
std::vector<std::string> FilesOf(const std::string& builtFolder, const std::string& hull);
Ref<ZelObject> LoadHull(const std::vector<std::string>& files);

// Divides colours by their opacity, as picture files need them. Cameras leave them multiplied by it.
Image WithPlainColors(Image image);

}  // namespace qd::ships
