#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Core/Utils/SceneObjectPool.h"
#include "Platform/Base/Json.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/TemplateReader.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct Faulty : ZelBehaviour {
    bool IsDisposed() const override { return !SaysAlive && ZelBehaviour::IsDisposed(); }

    void OnZelDestroy() override {
        ++Runs;
        if (Act) Act(*this);
        if (CallsBase) ZelBehaviour::OnZelDestroy();
    }

    void (*Act)(Faulty&) = nullptr;
    bool CallsBase = true, SaysAlive = false;
    int Runs = 0;
};

TEST(ZelBehaviour, ReportsAFaultyOnZelDestroyAndDisposesAnyway) {
    const struct {
        const char* Name;
        void (*SetUp)(Faulty&);
        const char* Report;
    } ROWS[] = {
        {"good", [](Faulty&) {}, ""},
        {"forgets the base", [](Faulty& f) { f.CallsBase = false; },
            "ERROR.ZelBehaviour.SafeZelDestroy: Component has not called base 'OnZelDestroy'. Component: Faulty\n"},
        {"says it is alive", [](Faulty& f) { f.SaysAlive = true; },
            "ERROR.ZelBehaviour.SafeZelDestroy: Component is reporting not disposed after calling 'OnZelDestroy'. Component: Faulty\n"},
        {"throws", [](Faulty& f) { f.Act = [](Faulty&) { throw std::runtime_error("no"); }; },
            "CRITICAL.ZelBehaviour.SafeZelDestroy: Exception thrown while disposing a ZelBehaviour: no\n"},
        {"destroys its object", [](Faulty& f) { f.Act = [](Faulty& self) { self.Object().DestroyNow(); }; },
            "CRITICAL.ZelBehaviour.OnEngineDestroy: OnEngineDestroy called from a OnZelDestroy() call\n"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        CapturedLog log;
        World world;
        auto object = New<SceneObject>("object");
        Ref<Faulty> faulty = &object->Add<Faulty>(), next = &object->Add<Faulty>();
        row.SetUp(*faulty);
        SafeDisposeSceneObject(faulty);
        EXPECT_TRUE(!faulty && next);
        world.RunFrame();
        EXPECT_FALSE(object || next);
        EXPECT_EQ(next->Runs, 1);
        EXPECT_EQ(log.Reports(), row.Report);
    }
}

namespace {
struct Root : DisposeRootZelBehaviour {
    using DisposeRootZelBehaviour::OnZelDestroy;
};
}  // namespace

TEST(ZelBehaviour, ARootDisposesItsSubtreeOnce) {
    World world;
    auto top = New<SceneObject>("top"), inner = New<SceneObject>("inner", top.Get()),
         inactive = New<SceneObject>("inactive", inner.Get());
    inactive->SetActive(false);
    Ref<Faulty> before = &inner->Add<Faulty>();
    Root& root = top->Add<Root>();
    inner->Add<Root>();
    Ref<Faulty> below = &inactive->Add<Faulty>();
    root.OnZelDestroy();  // as an outer root does while all objects still exist
    EXPECT_TRUE(below && below->IsDisposed() && before->IsDisposed());
    top->DestroyNow();
    EXPECT_EQ(below->Runs + before->Runs, 2);
    EXPECT_EQ(&below->Object(), inactive.operator->());  // still works for code that cleans up
}

// ---- Delayed disposal ----

struct Receiver : Component, IReceivesDelayedDisposeEnqueue {
    void OnDelayedDisposeEnqueue() override { ++Told; }

    int Told = 0;
};

struct Thrown : Disposable {
    void Dispose() override {
        Disposable::Dispose();
        throw std::runtime_error("no");
    }
};

TEST(DisposeDelayedManager, DisposesAFewObjectsPerFrame) {
    CapturedLog log;
    World world;
    auto manager = New<DisposeDelayedManager>();
    const auto countAfter = [&](std::vector<Ref<Disposable>>& objects, float seconds) {
        for (float time = 0; time < seconds; time += 0.125f) manager->Update(0.125f);
        return std::ranges::count_if(objects, &Disposable::IsNullOrDisposed, [](auto& object) { return object.Get(); });
    };
    std::vector<Ref<Disposable>> few(10), many(120);
    for (auto& object : few) manager->DisposeObject((object = New<Disposable>()).Get());
    EXPECT_EQ(countAfter(few, 0.125f), 0);
    EXPECT_EQ(countAfter(few, 0.125f), 1);
    EXPECT_EQ(countAfter(few, 1), 5);
    EXPECT_EQ(log.Lines(), "");
    manager->DisposeAllNow();
    log.Clear();
    for (auto& object : many) manager->DisposeObject((object = New<Disposable>()).Get());
    EXPECT_EQ(countAfter(many, 0.25f), 70);
    EXPECT_EQ(countAfter(many, 0.25f), 71);
    EXPECT_EQ(log.Lines(),
        "[INFO] [DisposeDelayedManager] Disposing 70 as there are 120 items in the queue. (Min to remove: 70)\n");
    auto thrown = New<Thrown>(), last = New<Thrown>();
    manager->DisposeObject(thrown.Get());
    manager->DisposeObject(last.Get());
    manager->Dispose();
    EXPECT_TRUE(last->IsDisposed());
    EXPECT_TRUE(log.Reports().starts_with(
        "CRITICAL.DisposeDelayedManager.DisposeObjectInternal: Exception thrown while disposing: Thrown, Exception: "));
}

TEST(DisposeDelayedManager, HidesSceneObjectsAtOnce) {
    CapturedLog log;
    World world;
    auto manager = New<DisposeDelayedManager>();
    auto pool = New<SceneObject>("pool"), early = New<SceneObject>("early"), late = New<SceneObject>("late"),
         child = New<SceneObject>("child", late.Get());
    Receiver& receiver = child->Add<Receiver>();
    manager->DisposeObject(early.Get());
    EXPECT_TRUE(early->IsActiveInHierarchy());
    manager->SetDisposePoolObject(pool.Get());
    EXPECT_EQ(early->Parent(), pool.Get());
    manager->DisposeObject(late.Get());
    manager->DisposeObject(late.Get());
    EXPECT_TRUE(late->Parent() == pool.Get() && !child->IsActiveInHierarchy());
    EXPECT_EQ(receiver.Told, 1);
    early->DestroyNow();  // destroyed by other code
    manager->DisposeAllNow();
    world.RunFrame();
    EXPECT_FALSE(late || child);
    EXPECT_EQ(log.Lines().substr(0, log.Lines().find("Finished")),
        "[WARN] [DisposeDelayedManager] Disposing an object before the pool is active.\n"
        "[WARN] [DisposeDelayedManager] Object being queued to dispose is missing a ReceivesDelayedDisposeCallComponent: early\n"
        "[WARN] [DisposeDelayedManager] Object being queued to dispose is missing a ReceivesDelayedDisposeCallComponent: late\n"
        "[WARN] [DisposeDelayedManager] Object requested to dispose twice: late\n"
        "[INFO] [DisposeDelayedManager] Immediately cleaning up 2 delayed dispose objects\n"
        "[WARN] [DisposeDelayedManager] Game object has already been disposed\n"
        "[INFO] [DisposeDelayedManager] ");
}

// ---- Pools ----

static Ref<Template> sSpark;

static const Template* LoadTemplate(std::string_view path) { return path == "spark.template" ? sSpark.Get() : nullptr; }

TEST(SceneObjectPool, ReusesTheObjectThatWasFreedLast) {
    CapturedLog log;
    World world;
    SceneObjectPool::LoadFromResourcesImmediately.SetFunction<&LoadTemplate>();
    std::vector<std::string> problems;
    sSpark = TemplateReader::BuildFile(Json::object(), "{}", problems);
    auto pool = New<SceneObjectPool>("sparks");
    Ref<SceneObject> a = pool->Alloc("spark"), b = pool->Alloc("spark"), c = pool->Alloc("spark");
    for (auto& object : {a, b, c}) pool->Free("spark", *object);
    EXPECT_FALSE(a->IsActiveInHierarchy());
    c->DestroyNow();
    EXPECT_EQ(pool->Alloc("spark"), b.Get());
    EXPECT_TRUE(b->IsActiveInHierarchy() && !b->Parent() && b->Name() == "spark");
    EXPECT_EQ(pool->Alloc("smoke"), nullptr);
    EXPECT_EQ(log.Lines(), "[ERROR] [SceneObjectPool] Failed to load smoke\n");
    pool->Dispose();
    pool->Free("spark", *b);
    world.RunFrame();
    EXPECT_FALSE(a || b);
    SceneObjectPool::LoadFromResourcesImmediately.Clear();
    sSpark = nullptr;
}

}  // namespace qd
