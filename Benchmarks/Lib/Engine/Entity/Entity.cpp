#include "Benchmarks/Support/Goals.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Platform/Base/Random.h"

namespace qd {

// Updates 20,000 entities a frame, some of which have children. Then looks for an entity at a point where there is
// none.
static void EntityFrame(benchmark::State& state) {
    EntityManager& tree = EntityManager::Inst();
    tree.Init();
    Random random(1);
    auto layer = New<Layer>("map", Layer::Draws::YES);
    tree.EntityRoot()->AddChild(layer);
    for (int i = 0; i < 20'000; ++i) {
        auto entity = New<Entity>();
        entity->SetArea({random.Range(0.f, 5000.f), random.Range(0.f, 5000.f), 40, 40});
        if (i % 8 < 3 && i > 100) layer->Children()[static_cast<size_t>(random.Range(0, 100))]->AddChild(entity);
        else layer->AddChild(entity);
    }
    bool isFree = true;
    for (auto _ : state) {
        tree.GfxUpdate();
        isFree = isFree && tree.EntityRoot()->FindAt({-100, -100}) == tree.EntityRoot();
    }
    if (!isFree) state.SkipWithError("something was hit");
    tree.DeInit();
    EndFrame();
}

BENCHMARK(EntityFrame);
GOAL_TIME("20,000 entities, a frame", "EntityFrame", 250us);

}  // namespace qd
