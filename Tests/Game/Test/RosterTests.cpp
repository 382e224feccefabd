#include "Game/Test/RosterSample.h"
#include "Game/Test/RosterScope.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

TEST(Roster, OffersOnlyAllowedActionsAndConfirmsRemovals) {
    DialogStage stage(1280, 800);
    Config::Inst().USER_ID = "me";
    const auto roster = New<RosterScope>();
    roster->ResponseOnAlliance(
        "t,10,AllianceRank\ni,10,level,0\ns,10,name,Leader\nt,12,AllianceRank\ni,12,level,2\ns,12,name,Member\nt,3,AllianceMember\ns,3,name,Karn\n"
        "s,3,playerId,P3\ns,3,rank,12\ni,3,medals,x\nt,1,AllianceMember\ns,1,name,Mira\ns,1,playerId,me\ns,1,rank,10\nhs");
    stage.Open(New<RosterSampleInitData>());
    EXPECT_EQ(stage.TextOf("Details/Title"), "Mira");
    EXPECT_FALSE(stage.Find("Actions/Kick"));
    stage.Press("Karn");
    stage.Press("Actions/Kick");
    EXPECT_TRUE(InterfaceStage::FindText("Do you want to remove Karn from the alliance?"));
    stage.Press("No");
    roster->ResponseOnAlliance("d,3");
    EXPECT_FALSE(InterfaceStage::FindText("Karn"));
}

}  // namespace qd
