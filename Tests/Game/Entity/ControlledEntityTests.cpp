#include "Game/Entity/ControlledEntity.h"
#include <gtest/gtest.h>

namespace qd {

TEST(ControlledEntity, EndsWithTheControllerThatItShows) {
    const auto entities = New<ControllerEntities>();
    const auto first = New<ObjectController>(), second = New<ObjectController>();
    const auto alone = New<ControlledEntity>(), entity = New<ControlledEntity>(), successor = New<ControlledEntity>();
    alone->InitController(*first);                      // no view is there yet
    entities->MakeCurrent();
    entity->InitController(*first);
    entity->InitController(*second);
    EXPECT_EQ(entities->Find(*first), nullptr);
    EXPECT_EQ(entities->Find(*second), entity.Get());
    first->Dispose();
    EXPECT_FALSE(alone->IsDisposed() || entity->IsDisposed());

    successor->InitController(*second);
    entity->Dispose();
    EXPECT_EQ(entities->Find(*second), successor.Get()) << "the place isn't the old one's any more";
    second->Dispose();
    EXPECT_TRUE(successor->IsDisposed());
    EXPECT_EQ(entities->Find(*second), nullptr);
}

}  // namespace qd
