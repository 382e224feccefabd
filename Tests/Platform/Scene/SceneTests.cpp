/*
 * Lets a component do something drastic inside one of its own hooks, for each pair of hook and
 * act, and then checks the calls that all components received. Play holds the world and its
 * objects, and the Actors find it through sPlay. Tell adds one letter per call to the component's
 * life and starts the act when the hero reaches the chosen hook. When the world is gone, FaultIn
 * reads each life and looks for letters that came in a wrong order, twice or not at all.
 */
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedConsole.h"
#include <gtest/gtest.h>
#include <map>

namespace qd {

// ---- Hooks may do anything: no deleted object is used, and no hook is called twice ----

struct Play;
// Tell uses this without a check, so Actors may only live while a Play does.
static Play* sPlay = nullptr;

// Records the calls of its hooks: Created, Enabled, First frame, frame (u), Late frame, Step, Disabled, X destroyed.
class Actor : public Component {
    DESCRIBED(Actor, Component)
    METHOD(OnNamed);
    DESCRIBED_END
public:
    void OnNamed() { Tell('N'); }
protected:
    void OnCreated() override { Tell('C'); }

    void OnEnabled() override {
        Tell('E');
        // The step runs again each frame. It records '!' instead of 'S' if it is called while its
        // object is inactive, which FaultIn always counts as a fault.
        RunSteps([this] {
            Tell(Object().IsActiveInHierarchy() ? 'S' : '!');
            return Wait::NextFrame();
        });
    }

    void OnFirstFrame() override { Tell('F'); }

    void OnFrame() override { Tell('U'); }

    void OnLateFrame() override { Tell('L'); }

    void OnDisabled() override { Tell('D'); }

    void OnZelDestroy() override {
        Component::OnZelDestroy();
        Tell('X');
    }
private:
    void Tell(char hook);
    // Set at the first call and kept, so a life stays in one piece when its object moves.
    std::string mId;
};
DESCRIBE(Actor)

using Lives = std::map<std::string, std::string>;  // the recorded calls, by the component's name

struct Play {
    explicit Play(Lives& lives) : Heard(lives) {
        sPlay = this;
        for (const char* name : {"first", "hero", "last"}) Enter(name, nullptr);
        Enter("hero/child", Objects["hero"].Get());
    }

    SceneObject& Enter(const std::string& name, SceneObject* parent) {
        auto object = New<SceneObject>(name, parent);
        // The object is entered before it gets its Actor, because Add may call hooks at once, and
        // an act in them must find the new object. A second "hero" takes the place of the first
        // here, so Hero() then means the new one.
        Objects[name] = object;
        object->Add<Actor>();
        return *object;
    }

    SceneObject& Hero() { return *Objects["hero"]; }

    // Belongs to the test, since the last calls come while the world is destroyed and are read
    // after that.
    Lives& Heard;
    World Scene;
    std::map<std::string, Ref<SceneObject>> Objects;
    // Zero is no hook's letter, so nothing acts while the world is being set up.
    char ActsIn = 0;
    std::function<void(Play&)> Act;
};

void Actor::Tell(char hook) {
    // The number keeps components with equal names apart: "first 0", "hero 1", "last 2",
    // "hero/child 3", and a second hero becomes "hero 4".
    if (mId.empty()) mId = Object().Name() + " " + ToText(sPlay->Heard.size());
    sPlay->Heard[mId] += hook;
    // The act is taken out before it runs, so it happens once even if it leads to the same hook
    // again. Nothing follows it here, as it may have destroyed this component.
    if (Object().Name() == "hero" && hook == sPlay->ActsIn)
        if (auto act = std::exchange(sPlay->Act, nullptr)) act(*sPlay);
}

// Returns what is wrong with a component's calls, or an empty text.
static std::string FaultIn(const std::string& life) {
    // Follows the life letter by letter. "CEFULDX" passes, whereas "CEUDX" gives "a wrong U",
    // since no first frame came before it. Being enabled again after D is allowed, a second F
    // isn't. After X no other letter may come except N, which is skipped wherever it stands.
    bool isCreated = false, isRunning = false, hadFirst = false, isDestroyed = false;
    for (size_t i = 0; i < life.size(); ++i) {
        bool good = true;
        switch (life[i]) {
            case 'C': good = !std::exchange(isCreated, true); break;
            case 'E': good = isCreated && !std::exchange(isRunning, true); break;
            case 'F': good = isRunning && !std::exchange(hadFirst, true); break;
            case 'U':
            case 'L': good = isRunning && hadFirst; break;
            case '!': good = false; break;
            case 'D': good = std::exchange(isRunning, false); break;
            case 'X': good = !isRunning && !std::exchange(isDestroyed, true); break;
            case 'N': continue;
        }
        if (!good || (isDestroyed && life[i] != 'X')) return "a wrong " + life.substr(i, 1) + " in " + life;
    }
    return isDestroyed ? "" : "no end: " + life;
}

TEST(Scene, ComponentsMayDestroyAndMoveObjectsInTheirMethods) {
    const struct {
        const char* Name;
        std::function<void(Play&)> Act;
    } ACTS[] = {
        // clang-format off
        {"destroys itself now", [](Play& p) { p.Hero().Get<Actor>()->DestroyNow(); }},
        {"destroys itself later", [](Play& p) { p.Hero().Get<Actor>()->Destroy(); }},
        {"destroys its object now", [](Play& p) { p.Hero().DestroyNow(); }},
        {"destroys its object later, twice", [](Play& p) { p.Hero().Destroy(); p.Hero().Destroy(); }},
        {"destroys one before", [](Play& p) { p.Objects["first"]->DestroyNow(); }},
        {"destroys its child", [](Play& p) { p.Objects["hero/child"]->DestroyNow(); }},
        {"moves its child away", [](Play& p) { p.Objects["hero/child"]->SetParent(nullptr); }},
        {"moves below another", [](Play& p) { p.Hero().SetParent(p.Objects["first"].Get()); }},
        {"adds a child", [](Play& p) { p.Enter("new", &p.Hero()); }},
        {"adds a component", [](Play& p) { p.Hero().Add<Actor>(); }},
        {"adds an object", [](Play& p) { p.Enter("new", nullptr); }},
        {"copies itself", [](Play& p) { p.Hero().Instantiate(); }},
        {"deactivates itself", [](Play& p) { p.Hero().SetActive(false); }},
        {"is inactive for a moment", [](Play& p) { p.Hero().SetActive(false); p.Hero().SetActive(true); }},
        {"disables itself", [](Play& p) { p.Hero().Get<Actor>()->SetEnabled(false); }},
        {"stops its steps", [](Play& p) { p.Hero().Get<Actor>()->StopSteps(); }},
        {"starts more steps", [](Play& p) { p.Hero().Get<Actor>()->RunSteps([] { return Wait::NextFrame(); }); }},
        {"calls all by name", [](Play& p) { p.Hero().CallByName("OnNamed"); }},
        {"throws", [](Play&) { throw std::runtime_error("no"); }},
        // clang-format on
    };

    CapturedConsole quiet;
    for (char hook : std::string_view("CEFULSDXN"))
        for (const auto& act : ACTS) {
            SCOPED_TRACE(std::string(1, hook) + ": " + act.Name);
            Lives lives;
            {
                Play play(lives);
                // One frame runs before the act is set, so the first hero has its starting hooks
                // behind it.
                play.Scene.RunFrame();
                play.ActsIn = hook;
                play.Act = act.Act;
                // Creation, enabling and the first frame come once per component, so they need a
                // new hero. D, X and N are brought about below, while U, L and S come with the
                // next frame.
                if (std::string_view("CEF").find(hook) != std::string_view::npos) play.Enter("hero", nullptr);
                if (hook == 'D') play.Hero().SetActive(false);
                if (hook == 'X') play.Hero().DestroyNow();
                if (hook == 'N') play.Hero().CallByName("OnNamed");
                for (int i = 0; i < 3; ++i) play.Scene.RunFrame();
                EXPECT_FALSE(play.Act);                                  // it was called
                // The one frame before and the three after the act make four.
                EXPECT_EQ(std::ranges::count(lives["last 2"], 'U'), 4);  // and no other component was left out
            }
            for (const auto& [name, life] : lives) EXPECT_EQ(FaultIn(life), "") << name;
        }
}

}  // namespace qd
