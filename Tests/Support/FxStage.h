// Lets a test define effects, and check what they draw.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Tests/Support/GfxStage.h"

namespace qd {

using EffectTexts = std::map<std::string, std::string>;  // the text of each effect's record, by name

// "glow" is a single picture, "fire" has three frames. Each takes a fifth of the texture.
inline std::vector<std::pair<std::string, std::string>> EffectFiles(const EffectTexts& effects) {
    std::vector<std::pair<std::string, std::string>> files;
    for (auto [name, text] : TestAtlasFiles()) {
        for (const auto& [from, to] : {std::pair<std::string, std::string>{"atlases/colors", "atlases/fxsystem"},
                 {"red", "glow"}, {"flag", "fire"}})
            for (std::string* part : {&name, &text})
                for (size_t at = 0; name.find(".png") == name.npos && (at = part->find(from, at)) != part->npos;
                    at += to.size())
                    part->replace(at, from.size(), to);
        if (name == "atlases/colors.png") name = "atlases/fxsystem.png";
        files.emplace_back(name, text);
    }
    for (const auto& [name, params] : effects)
        files.emplace_back("GameAssets/FX/" + name + ".template",
            FillPlaceholders(R"({"components": [{"is": "FxParams", "Params": {0}}]})", params));
    files.emplace_back(
        "sparks.template", R"({"components": [{"is": "ParticleSystem", "m_Rate": 50, "m_Lifetime": 0.3}]})");
    return files;
}

inline constexpr std::string_view SPRITE =
    R"({"Type": "Sprite", "Url": "glow", "SpriteData": {"ViewportName": "add", "LifeTime": 100, "Keyframes": [{"Size": [1, 1]}]}, "Time": )";

struct FxWorld {
    World Scene;
};  // created before the stage, which needs it
struct FxStage : FxWorld, GfxStage {
    explicit FxStage(const EffectTexts& effects) : GfxStage(EffectFiles(effects)) {
        Action->CreateViewport({.Name = "add"});
        Action->CreateViewport({.Name = "ships_add"});
        for (const auto& [name, params] : effects) FxManager::Inst().GetDescr(name);
        Content.Load();
    }
    ~FxStage() { FxManager::RecreateSingleton(); }
    static FxObject& Make(std::string_view effect, int flags = 0) {
        return *FxManager::Inst().CreateFxObject(effect, {}, flags).Get();
    }
    static void Frame(float seconds) { Gfx::Inst().Render(seconds); }
    std::vector<SpriteVertex> Drawn(std::string_view viewport = "add") const {
        return Shown(FillPlaceholders("{0} # FxSprite atlases/fxsystem.asset", viewport));
    }
};

// Returns an effect with 40 sprites that rotate and change all the time.
inline std::string HeavyEffect() {
    std::string events;
    for (int i = 0; i < 40; ++i) {
        events += i ? "," : "";
        events +=
            R"({"Type": "Sprite", "Url": "fire", "SpriteData": {"ViewportName": "add", "LifeTime": 500, "AnimType": "Loop", "RotationRange": 180, "KeyframeWrap": "Loop",
            "Keyframes": [{"Size": [5, 5]}, {"Time": 0.5, "Size": [9, 9], "Color": "#FF8020"}, {"Time": 1, "Size": [2, 2]}]}})";
    }
    events.insert(0, R"({"EventsTime": 500, "Events": [)");
    return events += "]}";
}

}  // namespace qd
