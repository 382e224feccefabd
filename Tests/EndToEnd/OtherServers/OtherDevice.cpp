// Tests what happens if the player uses another device at the same time.
#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Runs the parameterised OtherServer test once per row, each row pairing a case name with a script
// of semicolon-separated steps. Steps starting with twin address the second device and the rest
// the first, so their interleaving is what a case tests: in EachDeviceBuysItsOwnMissingResources
// the first device asks for 450 ore, then the twin for 70, so confirming on the first buys nothing
// while the twin's purchase goes through. Adjacent literals join without a separator, so a piece
// that ends a step needs its own semicolon. NameOf supplies the test name suffixes, which
// GoogleTest requires to be unique and alphanumeric or underscore.
INSTANTIATE_TEST_SUITE_P(OtherDevice, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"UpgradeOnAnotherDeviceKeepsTheOpenDesign",
            "bridge 3; set Ore 20000; set Rads 9000; fast-fleets; close; building 30; button Manage; wait 2; tap Base plates;"
            "wait 1; twin close; twin building 30; twin button Upgrade; wait 1; twin tap Buttons/First;"
            "reads Being upgraded. You can fit it out when; still Fitted; finish; lacks You can fit it out; tap Buttons/First; wait 1;"
            "building 30; reads Being fitted out"},
        // the server stores only one offer, and the other device has asked last
        {"EachDeviceBuysItsOwnMissingResources",
            "bridge 3; set Coins 900; close; set Ore 50; set Rads 50; building 34; button Upgrade; wait 1;"
            "tap Buttons/Missing; reads You still need 450 ore; twin close; twin tap Build; twin wait 1; twin tap Buttons/Missing;"
            "twin reads You still need 70 ore; tap SpendConfirmationPopup(Clone)/Buttons/Confirm; reads Nothing was bought;"
            "twin reads You still need 70 ore; twin tap SpendConfirmationPopup(Clone)/Buttons/Confirm; twin reads Being built"},
        {"OfferOfMissingResourcesEndsWithTheOtherDevicesOrder",
            "bridge 3; set Coins 900; close; set Ore 50; tap Build; wait 1; tap Buttons/Missing; reads You still need 70 ore;"
            "twin close; set Ore 500; twin tap Build; twin wait 1; twin tap Buttons/First; wait 2; lacks Finish now"},
        {"BuildingOfTheOtherDeviceFollowsALostOrder",
            "set Ore 500; unanswered n; tap Build; wait 1; tap Buttons/First; wait 61; close; unanswered; close;"
            "twin close; twin tap Build; twin wait 1; twin tap Buttons/First; twin reads Finish now; lacks Finish now"},
        {"OnlyTheAskingDeviceReadsWhyTheBaseCannotMove",
            "fast-fleets; bridge 3; close; twin close; launch 60; wait 3; go -1; wait 2; tap Avatar; wait 1; tap MoveBase;"
            "reads Call your fleets back; twin lacks Call your fleets back"},
        {"MoveOfTheBaseKeepsDialogsOfTheOtherDeviceOpen",
            "fast-fleets; close; twin close; tap Avatar; wait 1; twin tap Avatar; twin wait 1; twin tap MoveBase; twin wait 2;"
            "twin tap AnywhereTab; twin wait 1; twin tap Move here; twin wait 1; twin tap Buttons/yes; twin reads Your base has moved; "
            "still What happened"},
        {"ChangedSettingIsShownOnBothDevices",
            "tap Avatar; wait 1; tap Settings; reads Tap an enemy to attack; twin tap Avatar; twin wait 1; twin tap Settings;"
            "twin wait 1; twin tap Attack with a single tap; lacks Tap an enemy to attack; twin lacks Tap an enemy to attack;"
            "tap Attack with a single tap; reads Tap an enemy to attack; twin reads Tap an enemy to attack; twin tap Drag; reads Drag from"},
        {"TrustedPlayersAreTheSameOnBothDevices",
            "person 2020; wait 1; twin person 2020; twin wait 1; twin tap May join my battles; wait 1;"
            "tap May join my battles; wait 1; close; twin close; go 101; tap Bookmarks; wait 1; tap Trusted; lacks Tariq Haddad"},
        {"StoreStaysOpenWhenTheOtherDeviceBuysCoins",
            "tap MoreCoins; reads Found in a coat; twin tap MoreCoins; twin wait 1; twin tap Card/Buy; twin wait 2;"
            "twin reads New in your inventory; still Found in a coat; reads 70"},
        {"HelpGivenOnTheOtherDeviceIsNotOfferedAgain",
            "neighbours; join-alliance 11; bridge 3; date 8 12; gossip; wait 1; close; tap Alliance; reads Help all; twin close;"
            "twin tap Alliance; twin wait 1; twin tap HelpAll; reads Nobody needs help"},
        {"OnlyTheDeviceInUseAsksForARating",
            "mission MIS_CON_UPG_09; name Ann; reload; wait 2; close; twin close; tap Collect; tap Take it; wait 25;"
            "reads Do you enjoy the game; twin wait 5; twin lacks Do you enjoy the game"},
        {"DesignContinuesWhileTheOtherDeviceDesignsAShip",
            "mission MIS_NAV_TEC_13; close; set Ore 20000; tap Ships; wait 1; twin close; twin tap Ships; twin wait 1;"
            "twin close; twin wait 1; tap Build ship; reads 19,140; lacks Not there any more"},
        {"AllianceTextIsKeptWhenTheOtherDeviceSignsIn",
            "bridge 3; lead-alliance; reload; wait 2; close; tap Alliance; wait 1; tap Edit; wait 1; write Good soup;"
            "twin close; twin wait 1; still Good soup"},
        {"AllianceTextIsKeptWhenTheOtherDeviceRenamesIt",
            "bridge 3; lead-alliance; set Coins 900; reload; wait 2; close; tap Alliance; wait 1; tap Edit; wait 1; write Good soup;"
            "twin close; twin tap Alliance; twin wait 1; twin tap Edit; twin wait 1; twin enter NameField Kettles;"
            "twin wait 2; twin tap Answers/Accept; twin wait 1; twin tap Buttons/Confirm; twin lacks A new name or tag;"
            "reads Kettles; still Good soup"},
        {"BattleOfTheOtherDeviceDoesNotInterruptABattle",
            "fast-fleets; bridge 2; close; fight FLT_02; battle; tough-ships; tell v,61,bj,nothing; wait 3; lacks Battle is over;"
            "still Retreat"},
        {"BattleOfTheOtherDeviceDoesNotInterruptWriting",
            "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; twin close; people messages; wait 1; write Dear Pell;"
            "twin tap Three dark bases; twin wait 2; twin tap Launch fleet; twin battle; still Dear Pell; close;"
            "tap Three dark bases; wait 1; tap Join the battle; battle"},
        {"ListOfMembersShowsANewLevel",
            "bridge 3; lead-alliance; reload; wait 2; close; tap Alliance; wait 1; tap RosterTab; still Level 5; level 14;"
            "reads Level 14; lacks Level 5"},
        {"ChatStaysReadableWhenTheOtherDeviceSignsIn",
            "say Sector Soup is ready; wait 1; twin close; twin wait 1; still Soup is ready"},
        {"BuildingRecycledElsewhereLeavesTheListToFitOut",
            "mission MIS_NAV_TEC_13; close; tap Avatar; wait 1; tap Fit out; wait 2; tap Fit out; reads Siege rockets;"
            "tell v,122,d; lacks Siege rockets"},
        {"FleetBonusListsOnlyShipsThatAreStillThere",
            "mission MIS_NAV_TEC_13; close; tap Fleets; wait 1; tap BonusShown; wait 1; tap BonusRow(Clone)/Info; still Pike;"
            "twin close; twin tap Fleets; twin wait 1; twin tap Slot2; twin wait 1; twin tap Remove; lacks Pike; still Adds to this bonus;"
            "twin tap Slot1; twin wait 1; twin tap Remove; twin wait 1; twin tap Slot3; twin wait 1; twin tap Remove;"
            "lacks Adds to this bonus"},
        {"BookmarkRemovedElsewhereClosesItsDialog",
            "fast-fleets; close; go 101; object Radium field; wait 1; tap Bookmark; wait 1; twin go 101; twin wait 1; twin tap Bookmarks;"
            "twin wait 1; twin tap Edit; twin wait 1; tap Bookmarks; wait 1; tap Edit; reads Save; twin tap Remove; lacks Save;"
            "reads appear here"},
        {"UnchangedBookmarkKeepsTheNameFromTheOtherDevice",
            "fast-fleets; close; go 101; object Radium field; wait 1; tap Bookmark; wait 1; tap Bookmarks; wait 1; tap Edit; reads Save;"
            "twin go 101; twin wait 1; twin tap Bookmarks; twin wait 1; twin tap Edit; twin wait 1; twin write Glow; twin tap Save;"
            "reads Radium fieldGlow; tap Save; still Radium fieldGlow"},
        {"InstantVictoriesClosedElsewhereAreOver",
            "fast-fleets; close; twin close; set Coins 500; blitz FLT_02; wait 12; reads Win again; twin tap Right/Often;"
            "twin tap Confirm; reads Loot of 3 victories; twin wait 1; twin key 27; lacks Win again"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
