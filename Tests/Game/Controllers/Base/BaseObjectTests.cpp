#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct BaseObjectTest : BaseTest {
    BaseObjectTest() {
        Define("Ore", {{"tag", "Resource"}});
        Define("Hut", {});
        Context::Root().SetItem("static.resource.cur", -1);
        Base->SetDefaultType<BaseGridPositionableController>();
    }
    static int Tally(const char* path) { return Context::Root().GetValueOrElse(std::string("objectCount.") + path, 0); }
};

}  // namespace

TEST_F(BaseObjectTest, AreCountedByTagAndClass) {
    BaseObjectController& ore = Make<BaseResourceController>("1", "Ore");
    Make<BaseGridPositionableController>("2", "Hut");
    EXPECT_EQ(Tally("tag.Resource"), 1);
    EXPECT_EQ(Tally("tag.NO_TAG"), 1);
    EXPECT_EQ(Tally("type.BaseGridPositionableController"), 1);
    ore.Dispose();
    ore.Dispose();
    EXPECT_EQ(Tally("tag.Resource"), 0);
    EXPECT_EQ(Tally("type.BaseResourceController"), 0);
}

TEST_F(BaseObjectTest, AResourceIsFoundThroughItsDefinition) {
    BaseObjectController& ore = Make<BaseResourceController>("1", "Ore");
    ore.CurrentContext()->SetItem("cur", 250);
    EXPECT_EQ(Context::Root().Process("[objects.Ore.instance.cur]"), "250");
    ore.Dispose();
    EXPECT_EQ(Context::Root().Process("[objects.Ore.instance.cur]"), "-1");
}

TEST_F(BaseObjectTest, MovesWhereTheServerSays) {
    auto& hut = Make<BaseGridPositionableController>("2", "Hut");
    EXPECT_TRUE(Base->DispatchToObject("2", Split("p,2,3,7", ',')));
    EXPECT_EQ(hut.GridPos(), Vector2(3, 7));
    EXPECT_THROW((void)Base->DispatchToObject("2", Split("p,2,4,x", ',')), BadLine);
    EXPECT_EQ(hut.GridPos(), Vector2(3, 7));
    EXPECT_FALSE(Base->DispatchToObject("2", Split("q,2", ',')));
    EXPECT_FALSE(Base->DispatchToObject("9", Split("p,9,1,1", ',')));
}

}  // namespace qd
