#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Lib/Engine/Components/Values/Pictures.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {

class ShownText : public ContextBindComponent {
    DESCRIBED(ShownText, ContextBindComponent)
public:
    FIELD(std::string, SourceText) = "[name] [type.name]";
    DESCRIBED_END

    std::string Text, Problem;
    int Updates = 0;
protected:
    std::string_view GetBindString() override { return SourceText; }

    void UpdateValue(Context& context) override {
        ++Updates;
        if (!Problem.empty()) throw Error(Problem);
        Text = context.Process(SourceText);
    }
};
DESCRIBE(ShownText)

struct BindingTest : testing::Test {
    BindingTest() {
        Context::Init();
        for (const char* id : {"a", "b", "c"}) {
            Root().SetItem("objects." + std::string(id) + ".name", "type " + std::string(id));
            Root().SetItem("base." + std::string(id) + ".name", id);
            Root().SetItem("base." + std::string(id) + ".type", ">/objects." + std::string(id));
        }
    }

    static Context& Root() { return Context::Root(); }

    SceneObject& Add(SceneObject* parent) { return *New<SceneObject>("Object", parent); }

    Clock::Manual Time;
    World mWorld;
    CapturedLog Log;
};

TEST_F(BindingTest, RelativePathsUseTheNearestContainer) {
    Root().SetItem("building.type", "only here");

    const struct {
        const char* Above;
        const char* Path;
        const char* Full;
    } ROWS[] = {
        {"/base.a", "", "/base.a"},
        {"/base.a", "/base.b", "/base.b"},
        {"/base", "a", "/base.a"},
        {"/base.a", "type", "/base.a.type"},
        {"/base.a", "objects.b", "objects.b"},
        {"/base.a", "gone", "/base.a"},
        {"", "base.a", "base.a"},
        {"", "", ""},
    };

    SceneObject& above = Add(nullptr);
    SceneObject& below = Add(&above);
    auto& outer = above.Add<ContextPathComponent>();
    auto& inner = below.Add<ContextPathComponent>();
    for (const auto& row : ROWS) {
        outer.SetPath(row.Above);
        inner.SetPath(row.Path);
        EXPECT_EQ(inner.FullContextPath(), row.Full);
    }
}

TEST_F(BindingTest, BoundTextsAlwaysMatchANewExpansion) {
    for (unsigned seed = 1; seed <= 30; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto any = [&](size_t count) { return random() % count; };
        const auto id = [&] { return std::string(1, static_cast<char>('a' + any(3))); };
        std::vector<SceneObject*> objects{&Add(nullptr)};
        for (int i = 0; i < 8; ++i) {
            SceneObject& object = Add(objects[any(objects.size())]);
            if (any(2)) object.Add<ContextPathComponent>();
            auto& text = object.Add<ShownText>();
            text.SourceText = "[name] [type.name] [rank] [part.of]";
            text.UpdateBeforeLayout = any(2);
            text.RefreshContextOnEnable = any(4) == 0;
            objects.push_back(&object);
        }
        objects[0]->Add<ContextPathComponent>().SetPath("/base.a");
        for (int step = 0; step < 60; ++step) {
            SceneObject& object = *objects[any(objects.size())];
            auto* path = object.Get<ContextPathComponent>();
            const std::string late = "base." + id() + (any(2) ? ".rank" : ".part.of");
            switch (any(9)) {
                case 0: Root().SetItem("base." + id() + ".name", "name " + std::to_string(step)); break;
                case 1: Root().SetItem("objects." + id() + ".name", "type " + std::to_string(step)); break;
                case 2: Root().SetItem("base." + id() + ".type", ">/objects." + id()); break;
                case 3:
                    if (path) path->SetPath(any(4) ? "/base." + id() : "type");
                    break;
                case 4:
                    if (&object != objects[0]) object.SetActive(any(2));
                    break;
                case 5:
                    if (&object != objects[0] && !objects[1]->IsInSubtreeOf(object)) object.SetParent(objects[any(2)]);
                    break;
                case 6: mWorld.RunFrame(); break;
                case 7: Root().SetItem(late, "late " + std::to_string(step)); break;
                case 8: Root().ClearData(late); break;
            }
        }
        mWorld.RunFrame();
        for (SceneObject* object : objects) {
            auto* text = object->Get<ShownText>();
            if (!text || !object->IsActiveInHierarchy()) continue;
            const ContextPathComponent* path = object->GetInAncestors<ContextPathComponent>();
            const Context* context = Root().Exists(const_cast<ContextPathComponent*>(path)->FullContextPath());
            EXPECT_EQ(text->BoundContext(), context);
            if (context) {
                EXPECT_EQ(text->Text, context->Process(text->SourceText));
            }
        }
        objects[0]->DestroyNow();
        EndFrame();
    }
    EXPECT_EQ(BindList::ActiveBinds, 0);
}

// Servers can send values in any order, also some that the local server never sends.
TEST_F(BindingTest, ShowsValuesThatAreSetLater) {
    static constexpr const char *PLACES[] = {"/base.d", "/base.a.yard", "yard"}, *PATHS[] = {"base.d", "base.a.yard"};
    SceneObject& holder = Add(nullptr);
    holder.Add<ContextPathComponent>().SetPath("/base.a");
    std::vector<ShownText*> texts;
    for (const char* place : PLACES) {
        SceneObject& object = Add(&holder);
        object.Add<ContextPathComponent>().SetPath(place);
        texts.push_back(&object.Add<ShownText>());
        texts.back()->SourceText = "[work.left][leader.name]";
    }
    mWorld.RunFrame();
    for (const char* path : PATHS) {
        Root().Get(path);
        Root().SetItem(path + std::string(".leader"), ">/people.7");
        Root().SetItem(path + std::string(".work"), "");  // no work yet
        Root().SetItem(path + std::string(".work"), ">/works.3");
    }
    Root().SetItem("works.3.left", 5);
    Root().SetItem("people.7.name", "Ada");
    for (const ShownText* text : texts) EXPECT_EQ(text->Text, "5Ada");
}

// If an object gets another parent, its relative path leads elsewhere. Values that don't exist yet must appear as soon
// as the server sends them.
TEST_F(BindingTest, UpdatesWhenTheObjectGetsAnotherParent) {
    Root().SetItem("base.a.yard.name", "yard");
    SceneObject &full = Add(nullptr), &bare = Add(nullptr), &object = Add(&full);
    full.Add<ContextPathComponent>().SetPath("/base.a");
    bare.Add<ContextPathComponent>().SetPath("/base.b");
    object.Add<ContextPathComponent>().SetPath("yard");
    auto& text = object.Add<ShownText>();
    mWorld.RunFrame();
    EXPECT_EQ(text.Text, "yard  ");
    object.SetParent(&bare);
    EXPECT_EQ(text.Text, "b type b");
    Root().SetItem("base.b.yard.name", "here");
    EXPECT_EQ(text.Text, "here  ");
}

// Widgets are used again for other objects. If the server hasn't sent a picture for the new one, the old picture
// mustn't remain.
TEST_F(BindingTest, ReusedWidgetsDoNotKeepTheOldPicture) {
    Root().SetItem("base.a.icon", "ore");
    SceneObject& object = Add(nullptr);
    auto& path = object.Add<ContextPathComponent>();
    auto& sprite = object.Add<Sprite>();
    sprite.SetName("empty");
    object.Add<ContextSpriteComponent>().ContextValue = "[icon]";
    path.SetPath("/base.a");
    mWorld.RunFrame();
    EXPECT_EQ(sprite.Name(), "ore");
    path.SetPath("/base.b");
    EXPECT_EQ(sprite.Name(), "empty");
    Root().SetItem("base.b.icon", "gun");
    EXPECT_EQ(sprite.Name(), "gun");
    // the object is being removed; the picture stays until its widget disappears, too
    Root().ClearData("base.b.icon");
    EXPECT_EQ(sprite.Name(), "gun");
}

TEST_F(BindingTest, UpdatesOnlyVisibleObjects) {
    SceneObject& holder = Add(nullptr);
    holder.Add<ContextPathComponent>().SetPath("/base.a");
    auto& once = Add(&holder).Add<ShownText>();
    auto& live = Add(&holder).Add<ShownText>();
    auto& framed = Add(&holder).Add<ShownText>();
    const WeakRef gone = &Add(&holder).Add<ShownText>();
    once.DynamicBind = false;
    framed.UpdateBeforeLayout = true;
    gone->RemoveAfterBind = true;
    mWorld.RunFrame();
    EXPECT_FALSE(gone);
    for (const char* name : {"x", "y", "z"}) Root().SetItem("base.a.name", name);
    EXPECT_EQ(std::tuple(once.Updates, live.Updates, framed.Updates), std::tuple(1, 4, 1));
    mWorld.RunFrame();
    EXPECT_EQ(framed.Updates, 2);
    EXPECT_EQ(framed.Text, "z type a");

    holder.SetActive(false);
    Root().SetItem("base.a.name", "hidden");
    EXPECT_EQ(live.Updates, 4);
    holder.SetActive(true);
    EXPECT_EQ(std::tuple(once.Text, live.Text), std::tuple("a type a", "hidden type a"));

    live.Problem = "no number";
    holder.Get<ContextPathComponent>()->SetPath("/base.b");  // the exception must be caught and logged
    EXPECT_NE(Log.Lines().find("no number"), std::string::npos);
}

TEST_F(BindingTest, SettingsContainAValueOrThePathOfOne) {
    Root().SetItem("cur", 4);

    const struct {
        const char* Text;
        const char* Bind;
        float Value;
    } NUMBERS[] = {
        {"", "", 7},
        {"1", "", 1},
        {"-0.5", "", -0.5f},
        {"cur", "[cur]", 4},
        {"[cur]", "[cur]", 4},
        {"[cur] of [max]", "[cur]", 4},
        {"gone", "[gone]", 7},
    };

    for (const auto& row : NUMBERS) {
        const NumberSource source(row.Text, 7);
        EXPECT_EQ(source.BindString(), row.Bind) << row.Text;
        EXPECT_EQ(source.Get(Root()), row.Value) << row.Text;
        source.Get(Root());
    }
    EXPECT_EQ(Log.Lines(), "[INFO] [ContextNode] Resetting context\n[WARN] [ValueSource] There is no number at gone\n");
    EXPECT_EQ(TextSource("cur").Get(Root()), "cur");
    EXPECT_EQ(TextSource("[cur]").Get(Root()), "4");
    EXPECT_EQ(TextSource("[gone]").Get(Root()), std::nullopt);
}

}  // namespace qd
