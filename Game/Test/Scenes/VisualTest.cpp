#include "Game/Test/Scenes/VisualTest.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Views/CommonView.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(VisualTest)
DESCRIBE_RECORD(VisualTest::Test)
DESCRIBE_RECORD(VisualTest::TestSet)

size_t VisualTest::ColumnsFor(size_t count) {
    return static_cast<size_t>(std::max(std::lround(std::sqrt(static_cast<double>(count))), 1L));
}

void VisualTest::BeginLoading() {
    std::vector<Test> all = Tests;
    for (const TestSet& set : Sets)
        if (set.Enabled) all.insert(all.end(), set.Tests.begin(), set.Tests.end());
    mRootEntity = New<Layer>("TestEntityLayer", Layer::Draws::YES);
    mRootEntity->SetCamera(&GetManager()->Stage()->View().GameCamera());
    GetManager()->Stage()->View().RootEntity().AddChild(mRootEntity);
    const size_t columns = ColumnsFor(all.size());
    const float step = Spacing * Scale;
    mSize = Vector2(std::min(columns, all.size()), (all.size() + columns - 1) / columns) * step;
    mMissing = static_cast<int>(std::ranges::count_if(all, [](const Test& test) { return !test.VisualName.empty(); }));
    ++mRound;
    for (size_t i = 0; i < all.size(); ++i) {
        const Vector2 place = GetPosition() + Vector2(i % columns, i / columns) * step;
        if (!all[i].VisualName.empty())
            EntityManager::Inst().LoadParams("GameAssets/" + all[i].VisualName + "/params.template",
                EntityManager::EntityCall::Make<&VisualTest::OnVisualLoaded>(
                    this, all[i].Skin, place.x, place.y, mRound),
                "Visual");
    }
}

void VisualTest::OnVisualLoaded(Ref<Entity> entity, std::string_view skin, float x, float y, int round) {
    const Ref<Visual> visual = dynamic_cast<Visual*>(entity.Get());
    if (round != mRound || !mRootEntity) return SafeDispose(entity);
    --mMissing;
    if (!visual) return;
    visual->SetSkin(skin);
    mRootEntity->AddChild(visual);
    visual->SetPos({x, y});
    visual->Scale3 = Vector3(Scale * 10);
    visual->Pos3 = {x, y, 0};
    visual->Init();
    mShown.push_back(visual);
}

void VisualTest::Cleanup() {
    ++mRound;
    mMissing = 0;
    mShown.clear();
    if (mRootEntity) mRootEntity->Unlink();
    SafeDispose(mRootEntity);
}

Vector2 VisualTest::SeenAt() const { return GetPosition() + (mSize - Vector2(Spacing * Scale)) / 2.f; }

void VisualTest::Run(float dt) {
    mAngle += RotationSpeed * dt;
    for (const Ref<Visual>& visual : mShown) visual->Rot3 = FromEuler({180 - CameraAngle, 0, mAngle});
}

}  // namespace qd
