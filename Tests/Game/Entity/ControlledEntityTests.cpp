/*
 * Tests that a controller's end also ends the entity registered for it in the current view, and
 * only that one. `InitController` makes the link, and a later call for the same entity or the same
 * controller replaces it.
 */
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct EmptyView : ZelObject, ISceneView, ControllerEntities {
    ScrollCamera* GetScrollCamera() const override { return nullptr; }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2&, SceneObject&) override {}

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen; }
};

}  // namespace

TEST(ControlledEntity, IsDisposedWithItsController) {
    const auto view = New<EmptyView>();
    const auto first = New<ObjectController>(), second = New<ObjectController>();
    const auto alone = New<ControlledEntity>(), entity = New<ControlledEntity>(), successor = New<ControlledEntity>();
    // Without a current view nothing is registered, so the end of `first` must leave this entity
    // alone.
    alone->InitController(*first);  // before there is a view
    ISceneView::Current.SetObject(view.Get());
    entity->InitController(*first);
    // The entity moves on to `second`, which must also remove its entry under `first`.
    entity->InitController(*second);
    EXPECT_EQ(view->GetEntityFromController(*first), nullptr);
    EXPECT_EQ(view->GetEntityFromController(*second), entity.Get());
    first->Dispose();
    EXPECT_FALSE(alone->IsDisposed() || entity->IsDisposed());

    successor->InitController(*second);
    entity->Dispose();
    EXPECT_EQ(view->GetEntityFromController(*second), successor.Get())
        << "the end of the old entity must not remove its successor";
    second->Dispose();
    EXPECT_TRUE(successor->IsDisposed());
    EXPECT_EQ(view->GetEntityFromController(*second), nullptr);
    // The current view is static and would otherwise outlast this test.
    ISceneView::Current.Clear();
}

}  // namespace qd
