#include "Game/Controllers/Base/BookmarkController.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

struct BookmarkTest : BaseTest {
    struct Listener : Disposable {
        void Move(Vector2 pos) { Heard += ToText(pos.x) + "/" + ToText(pos.y) + " "; }

        std::string Heard;
    };

    BookmarkTest() {
        Define("Bookmark", {{"tag", "Bookmark"}});
        Define("BookmarkTag", {{"tag", "BookmarkTag"}});
        for (const auto& [type, name] : {std::pair{"FleetA", "Miners"}, {"FleetB", "Raiders"}}) {
            Define(type, {{"tag", "FleetTemplate"}, {"rank", 7}});
            Context::Root().SetItem("objects." + std::string(type) + ".theme.name", name);
        }
    }

    void Tag(const std::string& id, const std::string& type, const std::string& tags) {
        Tell("t," + id + ",BookmarkTag");
        Set(id, "obj", type);
        if (!tags.empty()) Set(id, "fleetTags", tags);
    }

    static std::string Target() { return Shown("[hud.bookmarks.lastTarget.template] [hud.bookmarks.lastTarget.name]"); }
};

TEST_F(BookmarkTest, ReportsItsPositionAndMap) {
    const auto listener = New<Listener>();
    auto& bookmark = Make<BookmarkController>("40", "Bookmark");
    bookmark.OnPosChanged.Add<&Listener::Move>(listener.Get());
    Set("40", "meta", 301);
    Set("40", "x", 12);
    Set("40", "y", 30);
    Set("40", "clientPos", "301_5_6");
    EXPECT_EQ(listener->Heard, "12/0 12/30 ");
    EXPECT_EQ(ToText(bookmark.MapId()) + " " + bookmark.ClientPos() + " " + Shown("[instances.base.40.clientPos]"),
        "301 301,5,6 301,5,6");
    EXPECT_EQ(bookmark.Planet(), 0);
    Set("40", "clientPos", "300_5_6_301");
    EXPECT_EQ(bookmark.Planet(), 301) << "a bookmark near a planet must know that planet, since it moves along";
    TakeOrders();
    bookmark.Delete();
    EXPECT_EQ(TakeOrders(), "c 40 r\n");
    EXPECT_EQ(Base->FindObj("40"), nullptr);
}

// The player changes a bookmark twice. The answer to the first change comes late, and the last choice must stay.
TEST_F(BookmarkTest, KeepsTheColourAndNameThatWereChosenLast) {
    auto& bookmark = Make<BookmarkController>("40", "Bookmark");
    Set("40", "flag", 1);
    for (const int flag : {2, 3}) bookmark.SetFlag(flag);
    const auto shown = [] { return Shown("[instances.base.40.flag]"); };
    Set("40", "flag", 2);
    EXPECT_EQ(shown(), "3");
    Tell("v,-1,gettut,1");
    EXPECT_EQ(shown(), "3") << "the colour chosen last must be shown until its order is answered";
    Tell("v,-1,gettut,1");
    EXPECT_EQ(shown(), "2") << "a colour that the server has refused must not stay";

    bookmark.SetName("Ambush");
    const auto name = [] { return Shown("[instances.base.40.name]"); };
    EXPECT_EQ(name(), "Ambush") << "a new name must be shown at once";
    Tell("v,-1,gettut,1");
    EXPECT_EQ(name(), "Ambush");
}

// The server describes fleets of events only when a client asks for them. Until then, a tagged kind of fleet must keep
// the name that the player has given it.
TEST_F(BookmarkTest, AKindOfFleetKeepsTheNameThatThePlayerGaveIt) {
    Tell("t,41,BookmarkTag");
    Set("41", "name", "My_prey");
    Set("41", "obj", "FleetA");
    EXPECT_EQ(Shown("[instances.base.41.name]"), "My prey");
}

TEST_F(BookmarkTest, SelectsOneKindOfFleetToSearchFor) {
    using B = BookmarkTagController;
    Context::Root().SetItem("hud.bookmarks.lastTarget.template", "");
    Tag("41", "FleetA", "");
    EXPECT_EQ(Target(), "FleetA Miners") << "the first kind of fleet must be selected";
    Tag("42", "FleetB", "elite;ore");

    static const struct {
        const char *Type, *Tags, *Expected;
    } ROWS[] = {
        {"FleetB", "", "FleetB"},
        {"FleetA", "", "FleetA"},
        {"FleetA", "ore;elite", "FleetB"},
        {"FleetA", "ore", "FleetA"},
        {"FleetB", "gas;rads", "FleetB"},
    };

    for (const auto& row : ROWS) {
        TakeOrders();
        B::SetAsTarget(row.Type, row.Tags, B::Where::SECTOR, B::IfMissing::NOTHING);
        EXPECT_EQ(Shown("[hud.bookmarks.lastTarget.template]"), row.Expected) << row.Type << " " << row.Tags;
    }
    EXPECT_TRUE(B::BookmarkExists("FleetC", "elite;ore") && !B::BookmarkExists("FleetC", "elite")
        && B::BookmarkExists("FleetA", "x"));
    Base->FindObj("42")->Dispose();
    EXPECT_EQ(Shown("[hud.bookmarks.lastTarget.template]"), "") << "a deleted kind of fleet must not stay selected";
}

}  // namespace qd
