// Shows an interface for a test, and sends input to it. (0, 0) is the middle. In a window of 1024 × 768, a unit is a
// pixel.
#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Input/Input.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/TemplateReader.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Widget.h"
#include "Tests/Support/Pictures.h"

namespace qd {

struct InterfaceStage {
    explicit InterfaceStage(int width = 1024, int height = 768) : Shown(OpenTestWindow(width, height)) {
        Root->Add<InterfaceRoot>();
        Scene.During(FramePhase::INPUT).Add<&InterfaceStage::Listener::NextFrame>(Listening.Get());
        Pointer::Shared().Follow(Scene, UserInput);
        Frame();
    }
    struct Listener : ZelObject {
        explicit Listener(Input& input) : UserInput(input) {}
        void NextFrame() { UserInput.NextFrame(); }
        Input& UserInput;
    };

    SceneObject& Add(std::string_view name, const Vector2& place, const Vector2& size, SceneObject* parent = nullptr) {
        SceneObject& object = *New<SceneObject>(name, parent ? parent : Root.Get());
        object.SetLocalPosition({place, 0});
        object.Add<Widget>().Resize(size);
        return object;
    }
    // The test fails if the content has an error.
    SceneObject& Load(std::string_view content, SceneObject* parent = nullptr);

    void Frame(double seconds = 1.0 / 60) {
        Time.Advance(seconds);
        Scene.RunFrame();
    }
    // Finds a visible object. "Details/Title" means the first "Title" below the first "Details".
    static SceneObject* Find(std::string_view path) {
        SceneObject* place = &InterfaceRoot::All().front()->Object();
        for (const std::string_view name : Split(path, '/')) {
            SceneObject* found = nullptr;
            place->VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
                if (&object != place && object.Name() == name) found = &object;
                return found != nullptr;
            });
            if (!found) return nullptr;
            place = found;
        }
        return place;
    }
    // Finds a label with exactly this text, otherwise one that contains it. Prefers labels that aren't covered. Returns
    // null if there is none.
    static Label* FindText(std::string_view text);
    static Vector2 Pixel(const Vector2& place) {
        const InterfaceRoot& root = InterfaceRoot::Main();
        return place / root.UnitsPerPixel() + root.ScreenSize() * 0.5f;
    }
    void Press(const Vector2& place) {
        UserInput.PressFinger(0, Pixel(place));
        Frame();
    }
    void Move(const Vector2& place) {
        UserInput.MoveFinger(0, Pixel(place));
        Frame();
    }
    void Release(const Vector2& place) {
        UserInput.ReleaseFinger(0, Pixel(place));
        Frame();
        Frame();
    }
    void Tap(const Vector2& place) {
        Press(place);
        Release(place);
    }
    // The finger stays down until `Release` is called.
    void Drag(const Vector2& from, const Vector2& to, int frames = 8) {
        Press(from);
        for (int i = 1; i <= frames; ++i) Move(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)));
    }
    void Type(int key, std::string_view text = {}) {
        UserInput.AddKeyEvent({.Key = key, .Text = std::string(text)});
        Frame();
    }

    Ref<Window> Shown;
    Clock::Manual Time;
    World Scene;
    Ref<SceneRenderer> Drawing = New<SceneRenderer>(Scene);
    Input UserInput;
    Ref<Listener> Listening = New<Listener>(UserInput);
    Ref<SceneObject> Root = New<SceneObject>("UI Root");
};

}  // namespace qd
