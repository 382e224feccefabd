#include "Game/Controllers/Base/WhatsNewManagerController.h"
#include "Platform/Base/Base64.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct WhatsNewTest : BaseTest {
    struct Reader : ZelObject {
        void Show(std::string_view note, bool isAskedFor) { ((Shown += note) += isAskedFor ? "! " : " "); }

        std::string Shown;
    };

    WhatsNewTest() { Notes.OnShowNote.Add<&Reader::Show>(Reads.Get()); }

    const Ref<Reader> Reads = New<Reader>();
    WhatsNewManagerController& Notes = Make<WhatsNewManagerController>("7", "WhatsNewManager", "WhatsNewManager");
};
using enum WhatsNewManagerController::AskedBy;

TEST_F(WhatsNewTest, ShowsNewNotesAndRequestedOnes) {
    Set("7", "newest", std::string_view("12"));
    Set("7", "lastSeen", std::string_view("11"));
    EXPECT_TRUE(Notes.RequestLatestWhatsNew());
    Notes.RequestWhatsNew("0", 0, GAME);
    Tell("v,7,wnr,12,11,0,AD:5");
    Notes.RequestWhatsNew("12", -1, OPEN_PAGE);  // the page that is open in the dialog
    Tell("v,7,wnr,11,10,12,AD:4");
    Tell("v,7,wnr,10,0,11,AD:3");  // the client hasn't asked for this
    Notes.RequestWhatsNew("0", 0, PLAYER);
    Tell("v,7,wnr,10,0,11,AD:3");
    EXPECT_EQ(Reads->Shown, "12 10! ");
    Set("7", "lastSeen", std::string_view("12"));
    EXPECT_FALSE(Notes.RequestLatestWhatsNew());
}

TEST_F(WhatsNewTest, RequestsOfTheFeedOpenNoDialog) {
    Set("7", "newest", std::string_view("12"));
    Notes.RequestWhatsNew("0", 0, FEED);
    Notes.RequestWhatsNew("0", 0, PLAYER);  // before the last request is answered
    Tell("v,7,wnr,12,11,0,AD:5");
    Tell("v,7,wnr,12,11,0,AD:5");
    EXPECT_EQ(Reads->Shown, "12! ");
}

TEST_F(WhatsNewTest, KeepsTheTextOfNotesUnchanged) {
    Tell("v,7,wnr,3,2,0,T:" + ToBase64("[/s.ok], ships: 5") + ":XX:1:AD:99:odd");
    EXPECT_EQ(Shown("[instances.base.7.3.title]|[instances.base.7.3.announce_date]|[instances.base.7.3.prev]"),
        "[/s.ok], ships: 5|99|2");
    EXPECT_EQ(Tell("v,7,wnr,4,3,0,T:*"), "bad");
    EXPECT_FALSE(Notes.Note("4"));
}

}  // namespace
}  // namespace qd
