#include "Content/Tool/Ships/Ships.h"
#include "Content/Tool/Pictures.h"
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Scene/World.h"
#include <filesystem>

namespace qd {
namespace {

constexpr int WIDTH = 480, HEIGHT = 400, COLUMNS = 4, SMALL = 64;
constexpr const char* CLASSES[] = {"corvette", "frigate", "cutter", "destroyer", "cruiser", "battleship", "carrier", "flagship"};
struct Faction {
    const char* Name;
    Color32 Flame;
};
constexpr Faction FACTIONS[] = {{"rebel", {255, 140, 46}}, {"ivra", {64, 217, 255}}, {"alien", {140, 255, 64}}};
constexpr float VIEW_ANGLE = 45;

std::vector<Dummy> ReadDummies(const std::string& file) {
    std::string text;
    Json json;
    std::vector<Dummy> dummies;
    Reading reading;
    if (ReadFile(file, text) && ParseJson(text, json)) ReadValue(dummies, json["components"][0]["Dummies"], reading);
    return dummies;
}

// A flame as engines leave it, its mouth at the top.
Ref<Texture> PaintFlame() {
    Image image(64, 128);
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x) {
            const float along = (static_cast<float>(y) + 0.5f) / static_cast<float>(image.Height), aside = std::abs((static_cast<float>(x) + 0.5f) / 32 - 1) * 1.4f;
            const float wide = 0.85f - 0.65f * along, core = std::exp(-aside * aside / (wide * wide * 0.28f)) * std::pow(1 - along, 1.6f) * std::min(along * 9 + 0.5f, 1.0f);
            uint8_t* pixel = image.At(x, y);
            std::fill_n(pixel, 3, uint8_t(255));
            pixel[3] = static_cast<uint8_t>(255 * std::min(core * 1.7f, 1.0f));
        }
    return New<PixelTexture>(image);
}

// Shows ships as battles do: their decks turned to the eye by the view angle.
class Stage : public ZelObject {
public:
    Stage(int width, int height, const Color& background, const Ref<RenderTexture>& target = nullptr) : mWidth(static_cast<float>(width)), mHeight(static_cast<float>(height)) {
        Camera& camera = New<SceneObject>("Camera")->Add<Camera>();
        camera.SetTarget(target);
        camera.SetSize(mHeight / 2);
        camera.SetNearAndFar(-2000, 2000);
        camera.SetMirrored(true);
        camera.SetBackground(background);
        mFlames->Set("_MainTex", PaintFlame());
        mFlames->Set("_ZTest", 4);
        mFlames->SetQueue(1);
        camera.OnAfterDraw.Add<&Stage::DrawLabels>(this);
        DirectionalLight& light = New<SceneObject>("Light")->Add<DirectionalLight>();
        light.Object().SetRotation(LookRotation({0.66f, 0.70f, 0.20f}));
        light.SetColor({1, 0.886f, 0.743f});
        light.SetIntensity(3.5f);
    }
    void Clear() {
        for (const Ref<SceneObject>& object : mShown) object->DestroyNow();
        mShown.clear();
    }

    // The heading is in degrees from the right, clockwise; (x, y) from the left top.
    void Add(const SceneObject& model, float x, float y, float pixels, float heading, const ShaderValues& values = {}, bool isPlan = false) {
        SceneObject& ship = model.Instantiate();
        mShown.emplace_back(&ship);
        const Quaternion turn = AngleAxis(180 - VIEW_ANGLE, AXIS_X) * AngleAxis(180 - heading - 90, AXIS_Z);
        Vector2 low(1e9f), high(-1e9f);
        for (const MeshRenderer* part : ship.GetAllBelow<MeshRenderer>()) {
            for (const ModelVertex& vertex : part->GetMesh()->Vertices<ModelVertex>()) {
                const Vector2 place(turn * vertex.Position);
                low = glm::min(low, place), high = glm::max(high, place);
            }
        }
        const float scale = pixels / std::max(high.x - low.x, (high.y - low.y) * 1.25f);
        ship.SetRotation(turn);
        ship.SetLocalScale(Vector3(scale));
        ship.SetPosition({Vector2(x - mWidth / 2, y - mHeight / 2) - (low + high) * 0.5f * scale, 0});
        for (MeshRenderer* part : ship.GetAllBelow<MeshRenderer>()) {
            part->Values() = values;
            if (isPlan) part->SetMaterial(PlanOf(part->SharedMaterial()));
        }
        if (pixels > 2 * SMALL)
            ship.VisitBelow(Inactive::SKIP, [](SceneObject& object) {
                if (object.Name() == "LB_1") object.SetLocalRotation(AngleAxis(-50, AXIS_Z));        // one looks for a target
                return false;
            });
        for (const Dummy& dummy : mDummies)
            if (dummy.Name.starts_with("exhaust")) AddFlame(ship.ToWorld(dummy.Position), Vector2(turn * AXIS_Y), dummy.Radius * scale);
    }
    // Of the ships that are added from now on.
    void SetShip(const Color32& flame, std::vector<Dummy> dummies) {
        mFlame = flame;
        mDummies = std::move(dummies);
    }
    void AddLabel(std::string_view text, float x, float y) { mLabels.push_back({std::string(text), {x, y}}); }

private:
    struct Label {
        std::string Text;
        Vector2 Place;
    };
    static Ref<Material> PlanOf(const Ref<Material>& paint) {
        Ref<Material> plan = paint->Clone();
        plan->SetShader(Shader::Find("ShipPhase"));
        plan->Set("_RimColor", Color(0.31f, 0.82f, 1));
        plan->Set("_Alpha", 0.75f);
        return plan;
    }
    void AddFlame(const Vector3& mouth, const Vector2& aft, float radius) {
        const Vector2 way = Normalized(aft), aside(-way.y, way.x);
        const float length = radius * 3.4f * std::max(glm::length(aft), 0.4f), half = radius * 1.4f;
        const auto& object = mShown.emplace_back(New<SceneObject>("Flame"));
        MeshRenderer& renderer = object->Add<MeshRenderer>();
        renderer.SetMesh(New<Mesh>());
        renderer.SetMaterial(mFlames);
        SpriteVertex corners[4];
        for (int i = 0; i < 4; ++i) {
            const Vector2 place = Vector2(mouth) + aside * (i % 2 ? half : -half) + way * (i < 2 ? length : -length * 0.05f);
            corners[i] = {{place, mouth.z}, {i % 2, i / 2}, mFlame};
        }
        SpriteWriter(*renderer.GetMesh()).Add(corners);
    }
    void DrawLabels() {
        for (const Label& label : mLabels) Graphics::DrawLabel(label.Text, label.Place, 15, {159, 180, 204});
    }
    const float mWidth, mHeight;
    std::vector<Label> mLabels;
    std::vector<Ref<SceneObject>> mShown;
    Color32 mFlame;
    std::vector<Dummy> mDummies;
    const Ref<Material> mFlames = New<Material>("Particle");
};

struct ShipFiles {
    ShipFiles(const std::string& builtFolder, const std::string& name) {
        const std::string path = "GameAssets/Ship/" + name + "/";
        Hull = Assets::LoadNow(path + "hull.glb", MODEL_KIND);
        Far = Assets::LoadNow(path + "far.glb", MODEL_KIND);
        if (!Hull || !Far) throw std::runtime_error(name + " has no model");
        Dummies = ReadDummies(builtFolder + "/" + path + "params.template");
        Flame = std::ranges::find_if(FACTIONS, [&](const Faction& faction) { return name.starts_with(faction.Name); })->Flame;
    }
    const SceneObject& Model() const { return static_cast<const SceneObject&>(*Hull); }
    const SceneObject& Small() const { return static_cast<const SceneObject&>(*Far); }
    Ref<ZelObject> Hull, Far;
    std::vector<Dummy> Dummies;
    Color32 Flame;
};

std::vector<std::string> FindBuilt(const std::string& builtFolder, const std::vector<std::string>& names) {
    std::vector<std::string> found;
    for (const Faction& faction : FACTIONS)
        for (const char* kind : CLASSES) {
            const std::string name = std::string(faction.Name) + "_" + kind;
            const bool isWanted = names.empty() || std::ranges::any_of(names, [&](const std::string& word) { return name.starts_with(word); });
            if (isWanted && std::filesystem::exists(builtFolder + "/GameAssets/Ship/" + name + "/hull.glb")) found.push_back(name);
        }
    return found;
}

}  // namespace

std::string DrawShips(const std::string& builtFolder, const std::string& picture, const std::vector<std::string>& names) {
    const std::vector<std::string> found = FindBuilt(builtFolder, names);
    if (found.empty()) return "there is no such ship";
    const bool isSingle = found.size() == 1;
    const int columns = std::min(COLUMNS, static_cast<int>(found.size())), rows = (static_cast<int>(found.size()) + columns - 1) / columns;
    const int width = isSingle ? 1280 : columns * WIDTH, height = isSingle ? 900 : rows * HEIGHT;

    std::string problem;
    const Ref<Window> window = Window::Open({.Width = width, .Height = height, .IsHeadless = true}, problem);
    if (!window) return problem;
    Screen::SetSmoothing(4);
    Assets::SetFolder(builtFolder);
    World world;
    const auto renderer = New<SceneRenderer>(world);
    const auto stage = New<Stage>(width, height, Color(0.045f, 0.065f, 0.11f));
    for (size_t i = 0; i < found.size(); ++i) {
        const ShipFiles ship(builtFolder, found[i]);
        stage->SetShip(ship.Flame, ship.Dummies);
        const float x = static_cast<float>(static_cast<int>(i) % columns * WIDTH), y = static_cast<float>(static_cast<int>(i) / columns * HEIGHT);
        if (isSingle) {
            ShaderValues hurt, owned;
            hurt.Set("_Health", Vector4(0.3f, 0.5f, 0.9f, 0.5f));
            owned.Set("_TeamColor", Vector4(0.15f, 0.65f, 1, 1));
            owned.Set("_ShieldTint", Vector4(0.3f, 0.7f, 1, 1));
            stage->Add(ship.Model(), 640, 330, 900, 30);
            stage->Add(ship.Model(), 320, 740, 380, 30, hurt);
            stage->Add(ship.Model(), 800, 740, 380, 210, owned);
            stage->Add(ship.Small(), 1130, 740, SMALL, 30);
        } else {
            stage->Add(ship.Model(), x + WIDTH / 2, y + 175, 430, 30);
            for (int way = 0; way < 3; ++way) stage->Add(ship.Small(), x + 144 + static_cast<float>(way * 96), y + HEIGHT - 36, SMALL, 30 + 120 * static_cast<float>(way));
        }
        stage->AddLabel(found[i], x + 10, y + 8);
    }
    world.RunFrame();
    return Screen::SavePng(picture) ? "" : "the picture can't be written";
}

// ---- Icons ----

// What cameras leave has its colours multiplied by their opacity; files don't.
static Image WithPlainColors(Image image) {
    for (size_t i = 0; i < image.Pixels.size(); i += 4) {
        uint8_t* pixel = &image.Pixels[i];
        const int alpha = std::max({pixel[0], pixel[1], pixel[2], pixel[3]});          // light alone is seen on any ground
        for (int channel = 0; channel < 3 && alpha; ++channel) pixel[channel] = static_cast<uint8_t>(pixel[channel] * 255 / alpha);
        pixel[3] = static_cast<uint8_t>(alpha);
    }
    return image;
}

int DrawShipIcons(const std::string& builtFolder, std::vector<std::string>& problems) {
    struct Icon {
        const char* Ending;
        int Width, Height;
        bool IsPlan;                                    // drawn as light, for blueprints
    };
    constexpr Icon ICONS[] = {{"_largeicon", 640, 480, false}, {"_icon", 256, 192, false}, {"_iconbp", 256, 192, true}, {"_miniicon", 96, 72, false}};
    constexpr std::string_view VERSION = "6";           // another one draws all anew
    const std::string marks = builtFolder + ".ships";        // beside it, as it is no content
    std::string text;
    (void)ReadFile(marks, text);
    std::vector<std::pair<std::string, std::string>> due;              // names and what their icons were drawn from
    std::string now;
    for (const std::string& name : FindBuilt(builtFolder, {})) {
        std::string source(VERSION), part;
        for (const std::string& file : {name + "/hull.glb", name.substr(0, name.find('_')) + ".color.png"})
            if (ReadFile(builtFolder + "/GameAssets/Ship/" + file, part)) source += part;
        const std::string line = name + " " + DigestOf(source) + "\n";
        now += line;
        if (text.find(line) == std::string::npos || !std::filesystem::exists(builtFolder + "/UIAssets/Sprites/ship_" + name + "_miniicon.png")) due.emplace_back(name, line);
    }
    if (due.empty()) return 0;

    std::string problem;
    const Ref<Window> window = Window::Open({.Width = 64, .Height = 64, .IsHeadless = true}, problem);
    if (!window) return problems.push_back("icons of ships: " + problem), 0;
    Assets::SetFolder(builtFolder);
    int count = 0;
    for (const Icon& icon : ICONS) {
        World world;
        const auto renderer = New<SceneRenderer>(world);
        const auto target = New<RenderTexture>(icon.Width, icon.Height, DepthBuffer::MADE, "Icon");
        target->SetSmoothing(4);
        const auto stage = New<Stage>(icon.Width, icon.Height, Color::CLEAR, target);
        for (const auto& [name, line] : due) {
            const ShipFiles ship(builtFolder, name);
            const float side = static_cast<float>(icon.Width);
            stage->SetShip(ship.Flame, icon.IsPlan ? std::vector<Dummy>() : ship.Dummies);
            stage->Add(ship.Model(), side * 0.55f, static_cast<float>(icon.Height) * 0.52f, side * 0.86f, 30, {}, icon.IsPlan);      // room for its flames
            world.RunFrame();
            std::vector<std::string> sprites{"ship_" + name + icon.Ending};          // "ship/rebel/cruiser" with other dividers
            if (icon.IsPlan && name == "rebel_cruiser") sprites.emplace_back("ship_rebel_artillery1_iconbp");       // stands for any ship
            const std::string file = WriteIcon(WithPlainColors(target->ReadPixels()));
            for (const std::string& sprite : sprites) {
                if (WriteFile(builtFolder + "/UIAssets/Sprites/" + sprite + ".png", file, &problem)) ++count;
                else problems.push_back(problem);
            }
            stage->Clear();
        }
    }
    (void)WriteFile(marks, now);
    Assets::SetFolder("");
    return count;
}

}  // namespace qd
