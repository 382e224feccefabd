/*
 * Checks what objects of a base do with their context data, with their place on the grid and with
 * the search for timed events. Moves that the player makes take effect at once and wait for the
 * server: AwaitPlace notes a move as open, and a "gettut,1" line settles the oldest open one.
 * Until nothing is open, a place sent by the server must not override what the player sees. Most
 * tests make their objects directly and send only the answers as lines.
 */
#include "Game/Controllers/Base/TimedEncounters.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct BaseObjectTest : BaseTest {
    BaseObjectTest() {
        Define("Ore", {{"tag", "Resource"}});
        Define("Hut", {});
        // The amount that a resource's definition shows while no object of it exists.
        Context::Root().SetItem("static.resource.cur", -1);
        Base->SetDefaultType<BaseGridPositionableController>();
    }

    static int Tally(const char* path) { return Context::Root().GetValueOrElse(std::string("objectCount.") + path, 0); }
};

// An event whose phase is whatever the test has written into its node. Values that were not
// written count as 0, so a new one is neither announced nor running.
struct Raid : BaseObjectController {
    bool IsActive() const { return Node().GetValueOrElse("active", 0) == 1; }

    bool EventAnnounced() const { return Node().GetValueOrElse("announced", 0) == 1; }

    bool ShopClosed() const { return Node().GetValueOrElse("closed", 0) == 1; }

    bool IsEventInRunningState() const { return Node().GetValueOrElse("runs", 0) == 1; }
};

}  // namespace

TEST_F(BaseObjectTest, ObjectsAreCountedByTagAndClass) {
    BaseObjectController& ore = Make<BaseResourceController>("1", "Ore");
    Make<BaseGridPositionableController>("2", "Hut");
    EXPECT_EQ(Tally("tag.Resource"), 1);
    EXPECT_EQ(Tally("tag.NO_TAG"), 1);
    EXPECT_EQ(Tally("type.BaseGridPositionableController"), 1);
    ore.Dispose();
    // A second disposal must not lower the counters again.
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

// The player moves a building twice. The answer to the first move comes late, and the building must stay at its last
// place.
TEST_F(BaseObjectTest, ABuildingKeepsThePlaceThatThePlayerChoseLast) {
    auto& hut = Make<BaseGridPositionableController>("2", "Hut");
    const Vector2 first(3, 7), second(5, 5);
    // Each row starts with two open moves, to (3, 7) and then to (5, 5). A "p" line tells the
    // place that the server has, and it counts only once both moves are settled. So in the second
    // row the building stays at (5, 5), while in the fourth the last "p" puts it back to (3, 7).
    const struct {
        const char *What, *Told;
        Vector2 Stands;
    } ROWS[] = {
        {"no answer has come yet", "", second},
        {"only the first move is answered", "p,2,3,7 v,-1,gettut,1", second},
        {"both moves are answered", "p,2,3,7 v,-1,gettut,1 p,2,5,5 v,-1,gettut,1", second},
        {"the second move is refused", "p,2,3,7 v,-1,gettut,1 p,2,3,7 v,-1,gettut,1", first},
        {"the server moves the building later", "v,-1,gettut,1 v,-1,gettut,1 p,2,3,7", first},
    };
    for (const auto& row : ROWS) {
        for (const Vector2& to : {first, second}) {
            hut.SetGridPos(to);
            hut.AwaitPlace();
        }
        for (const std::string_view line : Split(row.Told, ' '))
            if (!line.empty()) Tell(line);
        EXPECT_EQ(hut.GridPos(), row.Stands) << row.What;
        // Settles moves that the row has left open, so that the next row starts with none. Surplus
        // answers must do no harm.
        for (int i = 0; i < 2; ++i) Tell("v,-1,gettut,1");
    }
}

// The player moves and turns a building. The server accepts that (YES) or refuses it (NO).
TEST_F(BaseObjectTest, ARefusedRotationIsUndone) {
    // Each answer belongs to one turn, and the turns alternate between rotation 0 and 1. With "YES
    // NO" the turn back to 0 is refused and 1 remains. With "NO YES" the turn to 1 is refused, but
    // the one back to 0 is accepted.
    const struct {
        std::string_view Answers;
        int Rotation;
    } ROWS[] = {{"YES", 1}, {"NO", 0}, {"YES NO", 1}, {"NO YES", 0}, {"NO NO", 0}, {"YES YES", 0}};
    int id = 20;
    for (const auto& row : ROWS) {
        auto& hall = Make<BaseGridPositionableController>(ToText(++id), "Hut");
        hall.SetGridSize({2, 3});
        const std::vector<std::string_view> answers = Split(row.Answers, ' ');
        for (size_t i = 0; i < answers.size(); ++i) {
            hall.IsInOriginalOrientation = false;  // as if the player had turned it
            hall.SetGridRot(1 - hall.GridRot());
            hall.SetGridSize({hall.GridSize().y, hall.GridSize().x});
            hall.AwaitPlace();
        }
        for (const std::string_view answer : answers) {
            // The refusal has to come before the line that settles the same turn, since afterwards
            // the next turn would be the oldest open one.
            if (answer == "NO") doors::RootView::OnActionDenied.Raise(hall.Id(), "place");
            Tell("v,-1,gettut,1");
        }
        EXPECT_EQ(hall.GridRot(), row.Rotation) << row.Answers;
        EXPECT_EQ(hall.GridSize(), row.Rotation ? Vector2(3, 2) : Vector2(2, 3)) << row.Answers;
    }
}

TEST_F(BaseObjectTest, ABuildingMovesWhereTheServerSays) {
    auto& hut = Make<BaseGridPositionableController>("2", "Hut");
    EXPECT_TRUE(Base->DispatchToObject("2", Split("p,2,3,7", ',')));
    EXPECT_EQ(hut.GridPos(), Vector2(3, 7));
    hut.SetGridSize({2, 3});
    // The same line comes twice, but only the first changes the rotation, so the sides of the
    // building must be swapped just once.
    for (int i = 0; i < 2; ++i) Tell("p,2,3,7,1");  // turned on the player's other device
    EXPECT_EQ(hut.GridSize(), Vector2(3, 2));
    EXPECT_EQ(hut.GridRot(), 1);
    // The bad second number must be noticed before the first is applied, so the building doesn't
    // move halfway.
    EXPECT_THROW((void)Base->DispatchToObject("2", Split("p,2,4,x", ',')), BadLine);
    EXPECT_EQ(hut.GridPos(), Vector2(3, 7));
    EXPECT_FALSE(Base->DispatchToObject("2", Split("q,2", ',')));
    EXPECT_FALSE(Base->DispatchToObject("9", Split("p,9,1,1", ',')));
}

TEST_F(BaseObjectTest, ATimedEventIsFoundUntilItsShopCloses) {
    Base->Register<Raid>("Raid");
    Define("Raid1", {{"tag", "Raid"}});
    for (const char* id : {"1", "2", "3"})
        Make<Raid>(id, "Raid1").Write({{"announced", 1}, {"closed", *id == '1' ? 1 : 0}});
    const auto isThird = [](const Raid& raid) { return raid.Id() == "3"; };
    EXPECT_EQ(TimedEncounters::FindAnnounced<Raid>(*Base)->Id(), "2")
        << "an event whose shop has closed must be skipped";
    EXPECT_EQ(TimedEncounters::FindAnnounced<Raid>(*Base, isThird)->Id(), "3");
    // Until now the first announced event with an open shop was found, which is 2. A running event
    // goes before it, even though it comes later.
    Base->FindObj<Raid>("3")->Write({{"runs", 1}});
    EXPECT_EQ(TimedEncounters::FindAnnounced<Raid>(*Base)->Id(), "3") << "the event that is running must be preferred";
}

}  // namespace qd
