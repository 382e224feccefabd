#include "Benchmarks/Support/Goals.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include <benchmark/benchmark.h>

namespace qd {

// A component whose `OnFrame` is called in each frame, though it rarely has anything to do. A `PlainComponent` has no
// `OnFrame`.
struct PerFrameComponent : Component {
    void OnFrame() override {
        if (HasWork) ++Done;
    }

    bool HasWork = false;
    int Done = 0;
};

class PlainComponent : public Component {
    DESCRIBED(PlainComponent, Component)
    FIELD(std::string, m_Text) = "quiet";
    FIELD(float, m_Width) = 1;
    FIELD(WeakRef<SceneObject>, m_Target);
    FIELD(WeakRef<PlainComponent>, m_Next);
    DESCRIBED_END
public:
    void SetTarget(PlainComponent& next) {
        m_Next = &next;
        m_Target = &next.Object();
    }
};
DESCRIBE(PlainComponent)

template <class T> void IdleFrame(benchmark::State& state) {
    World world;
    for (int i = 0; i < 2000; ++i) {
        auto object = New<SceneObject>("object");
        for (int j = 0; j < 5; ++j) object->Add<T>();
    }
    world.RunFrame();
    for (auto _ : state) world.RunFrame();
}

BENCHMARK(IdleFrame<PerFrameComponent>);
BENCHMARK(IdleFrame<PlainComponent>);
GOAL_TIME("a frame of 10,000 idle components", "IdleFrame<PerFrameComponent>", 200us);
GOAL_TIME("the same without frame hooks", "IdleFrame<PlainComponent>", 2us);

// Measures how long it takes to open a dialog of 200 widgets, to find its parts, to move it and to close it.
struct Dialog {
    Dialog() {
        PlainComponent* last = &Root->Add<PlainComponent>();
        for (int i = 0; i < 20; ++i) {
            auto row = New<SceneObject>("row", Root.Get());
            for (int j = 0; j < 9; ++j) {
                auto cell = New<SceneObject>("cell", row.Get());
                for (int k = 0; k < 3; ++k) {
                    PlainComponent& part = cell->Add<PlainComponent>();
                    part.SetTarget(*last);
                    last = &part;
                }
            }
        }
        Scene.RunFrame();
    }

    World Scene;
    Ref<SceneObject> Root = New<SceneObject>("dialog");
};

void OpenAndCloseDialog(benchmark::State& state) {
    Dialog dialog;
    for (auto _ : state) {
        dialog.Root->Instantiate().DestroyNow();
        EndFrame();
    }
}

void FindParts(benchmark::State& state) {
    Dialog dialog;
    for (auto _ : state) benchmark::DoNotOptimize(dialog.Root->GetAllInSubtree<PlainComponent>());
}

void MoveDialog(benchmark::State& state) {
    Dialog dialog;
    for (auto _ : state) {
        dialog.Root->SetLocalPosition(dialog.Root->LocalPosition() + AXIS_X);
        dialog.Root->VisitSubtree(Inactive::SKIP, [](SceneObject& object) { return object.WorldMatrix()[3].x < 0; });
    }
}

BENCHMARK(OpenAndCloseDialog);
BENCHMARK(FindParts);
BENCHMARK(MoveDialog);

}  // namespace qd
