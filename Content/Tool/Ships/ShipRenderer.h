#pragma once
#include "Content/Tool/Ships/Ships.h"
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Scene/SceneObject.h"

namespace qd::ships {

// Shows ships as in battles, with their decks tilted towards the viewer. Headings are in degrees clockwise from the
// right. Positions are in pixels from the upper left corner.
class ShipRenderer : public ZelObject {
public:
    ShipRenderer(int width, int height, const Color& background, const Ref<RenderTexture>& target = nullptr);
    void Clear();
    // Shows a model with its middle at this point. The model is at most `pixels` wide.
    void Add(const SceneObject& model, float x, float y, float pixels, float heading, const ShaderValues& values = {},
        bool isPlan = false);
    // Shows a model so that the model's own origin lies at this point.
    SceneObject& AddAt(const SceneObject& model, float x, float y, float pixelsAUnit, float heading);
    // Sets the colour of the engines' flames, and the points on the model where the engines are. Both are used for
    // ships that are added later.
    void SetShip(const Color32& flame, std::vector<qd::Dummy> dummies);
    void AddLabel(std::string_view text, float x, float y) { mLabels.push_back({std::string(text), {x, y}}); }

    static constexpr float SMALL = 64;  // the size in pixels of ships that are drawn as if they were far away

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

// `FilesOf` returns the files of a hull such as "GameAssets/Ship/rebel_cruiser/hull": one model, or its three pieces.
// `LoadHull` joins the pieces to one ship.
std::vector<std::string> FilesOf(const std::string& builtFolder, const std::string& hull);
Ref<ZelObject> LoadHull(const std::vector<std::string>& files);

// Divides the colours of a camera's picture by their opacity, since picture files contain the plain colours.
Image WithPlainColors(Image image);

}  // namespace qd::ships
