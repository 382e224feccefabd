/*
 * Sends a player's record and friend lists as server lines, then checks the countdown of the
 * protection and the limits of the lists.
 */
#include "Game/Controllers/Base/Player/BasePlayerInfoController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

struct PlayerRecordTest : BaseTest {
    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
};

TEST_F(PlayerRecordTest, CountsDownProtection) {
    Tell("t,3,PlayerInfo");
    Set("3", "meta", 517);
    Set("3", "protection", 600);
    Wait(100);
    // A negative time is ignored: 600 minus 100 leaves 500, which stays. A time of 0 does end the
    // protection.
    Set("3", "protection", -5);
    EXPECT_EQ(
        Shown("[instances.base.PlayerInfo.protectionProcess.rem] [instances.base.PlayerInfo.sectorId]"), "500 500");
    Set("3", "protection", 0);
    EXPECT_FALSE(Base->FindObj<BasePlayerInfoController>("3")->ProtectionActive());
}

TEST_F(PlayerRecordTest, KeepsTheListOfFoesWithinItsLimit) {
    using enum FriendsController::List;
    Tell("t,88,Friends");
    const Ref<FriendsController> lists = Base->FindObj<FriendsController>("88");
    Set("88", "foeCap", 3);
    // Empty, unreadable and repeated entries don't count, so two foes remain and one more fits
    // under the limit of 3. A later "fl" line replaces the whole list, which is why 2 is no foe
    // after "fl,3".
    EXPECT_EQ(Tell("v,88,fl,1;2;;x;2"), "taken");
    EXPECT_TRUE(Relations->IsFoe("2"));
    TakeOrders();
    EXPECT_FALSE(lists->AddTo(FOES, "2"));
    EXPECT_TRUE(lists->AddTo(FOES, "3"));
    EXPECT_FALSE(lists->AddTo(FOES, "4"));   // the list is full
    EXPECT_FALSE(lists->AddTo(WHITE, "4"));  // the server hasn't sent the limit for this list
    EXPECT_TRUE(lists->RemoveFrom(FOES, "1"));
    EXPECT_EQ(TakeOrders(), "c 88 af,3\nc 88 rf,1\n");
    Tell("v,88,fl,3");
    EXPECT_FALSE(Relations->IsFoe("2"));
    EXPECT_EQ(Shown("[instances.base.WhiteList.foelist.3.playerId]"), "3");
}

}  // namespace qd
