#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about the workshop, the inventory and blueprints.
INSTANTIATE_TEST_SUITE_P(Workshop, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"OfferToBuildAWorkshopShowsItsPrice",
            "bridge 3; close; tell i,MOD_REB_WOR_01,cost.Rads,70; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions;"
            "wait 1; tap Make refit kit; reads one: 400 Ore, 70 Radium. Build it now?"},
        {"ItemsOfUnknownCategoriesAreListed",
            "set-all BOX 2; mission MIS_NAV_TEC_13; close; tell s,BOX_MISS_03,invCategory,Relic;"
            "tell s,PAR_FRAME,invCategory,Relic; tap Inventory; reads Strongbox; tap Recipes; reads Hull frame"},
        {"KnownBlueprintWithoutPiecesShowsTheBlueprints",
            "bridge 3; close; tell i,BLU_HUL_REB_DES_MET_01,instance.curPieces,0;"
            "tell i,BLU_WEA_REB_HUL_SPE_20_01,instance.curPieces,0; wait 2; lacks Blueprints;"
            "tell i,BLU_HUL_REB_DES_MET_01,cur,1; wait 2; tap Blueprints; wait 1; reads Trident"},
        {"BlueprintOnItsWayIsNotOfferedAgain",
            "set Coins 500; tap Blueprints; reads Pieces; tap Buy/Content/Buy; wait 1; latency 3; tap Buttons/Confirm;"
            "reads On its way; tap Buy/Content/Buy; wait 1; lacks Pay with coins; reads 15 / 15"},
        {"DisabledWorkshopSaysSo",
            "mission MIS_NAV_TEC_13; close; tell i,1,crafting,0; wait 1; tap Inventory; reads Workshops and inventories are closed"},
        {"MissingResearchOfARecipeLeadsBackToTheWorkshop",
            "mission MIS_NAV_TEC_13; close; tell i,RES_HUL_REB_LBR_MET_02,cur,0; tell i,RECIPE_TOK_HUL_REB_LBR_MET_02,cb,0; wait 1;"
            "tap Workshop; wait 1; tap Refit kit; wait 1; tap Third Pike gun; wait 1; lacks Items missing; key 27;"
            "wait 1; reads Items missing"},
        {"OwnedRefitKitCanBeUsedWithoutItsRecipe",
            "mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_HUL_REB_LBR_MET_02,cb,0; wait 1; tap Workshop; wait 1;"
            "tap Refit kit; wait 1; tap Use one; reads Ship upgrade"},
        {"RefitKitInProductionShowsItsName",  // the recipe has another name, that of the ship
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Craft; wait 1; close; still Refit kit: Pike"},
        {"ItemOfARecipeLeadsBackToTheRecipe",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Ingredients/Ingredient(Clone); wait 1;"
            "tap Back to recipe; reads Parts and a little time"},
        {"TextOfAnOwnedRefitKitCanBeTapped",  // the empty list of requirements mustn't cover the text
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Refit kit; wait 1; tap Use one;"
            "reads Choose the ship to upgrade"},
        {"UpgradeQuestionClosesWhenItsShipIsGone",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Refit kit; wait 1; tap Use one;"
            "wait 2;"
            "tap Ship/Equip; reads Next hull version; wait 1; tell v,52,d; lacks Next hull version; still Choose the ship to upgrade"},
        {"UsedUpMaterialsKeepTheChosenRecipe",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Sort/Open; wait 1; tap Only items you can make; wait 1; key 27;"
            "wait 1; tap Hull frame; wait 1; tap Buttons/First; wait 2; finish; wait 1; tap Buttons/First; wait 2; finish; wait 1;"
            "tap Buttons/First; wait 2; finish; still The frame of a new hull; try Buttons/First; "
            "still The frame of a new hull; lacks Crafting"},
        {"UsingATimeTokenKeepsItsKindSelected",
            "mission MIS_NAV_TEC_13; close; building 33; wait 1; button Research_Weapon; wait 1; tap Buttons/First; wait 1;"
            "close; tap Inventory; wait 1; tap TimeTokenTab; wait 1; tap Ten minutes of research; wait 1; tap Details/Use;"
            "wait 2; tap Buttons/Use; wait 1; tap Buttons/yes; still Makes research ten minutes shorter"},
        {"RecycledMaterialStaysSelectedAtZero",
            "mission MIS_NAV_TEC_13; close; grant PAR_CHIP 1; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip;"
            "wait 1; tap Recycle; wait 1; tap Recycle; wait 1; try Recycle it; still A small computer"},
        {"MissingMaterialStaysSelectedWhenItArrives",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip; wait 1;"
            "reads A small computer; grant PAR_CHIP 1; still A small computer"},
        {"DisabledTimeTokensSaySo",
            "mission MIS_NAV_TEC_13; close; tell i,1,time_tokens,0; tap Workshop; wait 1;"
            "tap TimeTokenTab; wait 1; reads Time tokens are switched off"},
        {"ItemWithoutRoomIsNotCrafted",
            "mission MIS_NAV_TEC_13; close; grant PAR_FRAME 999; grant TimeTokenUpgrade 99; wait 1; close; tap Workshop;"
            "wait 1; tap Hull frame; still No room for more; try Buttons/First; wait 1; lacks Crafting;"
            "tap Ten minutes of upgrading; wait 1; reads ten minutes shorter; still No room for more"},
        {"RecipeThatLacksAPartDoesNotPromiseOre",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_CHIP,cost.Ore,900;"
            "tell i,RECIPE_TOK_TIME_SHIP,cost.Ore,900; tap Workshop; wait 1; tap Control chip; wait 1; set Ore 0;"
            "reads Mined in; tap Ten minutes of ship work; lacks Mined in; still Buy the rest"},
        {"RecipeWorksAgainOnceThereIsRoom",
            "mission MIS_NAV_TEC_13; close; tell i,TimeTokenUpgrade,cur,99; tap Workshop; wait 1; reads No room for more;"
            "tell i,TimeTokenUpgrade,cur,3; lacks No room for more"},
        {"PartCanBeFoundOnItsShipWithoutAWorkshop",
            "size 1280 800; close; grant ARM_REB_HUL_OLD_01 1; tap Fleets; wait 1; tap Refit; wait 2; press 580 131;"
            "wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close; tap Inventory; wait 1;"
            "tap Warden's plating; wait 1; tap Where is it?; reads Frigate"},
        {"DamagedShipWithAPartCannotBeRefitted",
            "size 1280 800; close; grant ARM_REB_HUL_OLD_01 1; tap Fleets; wait 1; tap Refit; wait 2; press 580 131;"
            "wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close; ship-health 0.5; wait 2; close;"
            "tap Inventory; wait 1; tap Warden's plating; wait 1; tap Where is it?; reads This ship is damaged. Repair it first"},
        {"ShipThatCannotBeRecycledYieldsNoCore",
            "mission MIS_NAV_TEC_13; close; wait 3; close; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Warden's heart;"
            "wait 1; tap Recycle a ship; reads Frigate; tell i,HUL_IVR_FRI_MET_01,noRecycle,1; tell i,1,x,1;"
            "lacks Frigate"},
        {"CraftingForCoinsNamesTheItemsThatItUsesUp",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Buttons/Coins;"
            "reads Pay with coins and 180 ore, 50 radium, 20 × scrap, 1 × hull frame"},
        {"SparePartsCannotBeScrappedWithoutAWorkshop",
            "bridge 4; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; wait 1; close; tap Inventory; wait 1; tap Spare slug gun;"
            "still Where is it?; lacks Recycle; tap Where is it?; reads Damage per second"},
        {"RefitFromAMapOpensTheShipFactory",
            "bridge 4; grant TOK_WEA_REB_HUL_GRA_01_01 3; go 101; wait 1;"
            "tell vp,9999999999999,1,|,-1,eps,TOK_WEA_REB_HUL_GRA_01_01,1,9; tap Event prize; wait 1; tap Where is it?; wait 1;"
            "tap Stage/Refit; wait 1; tap Buttons/yes; reads Refit ship"},
        {"TooFewCoinsForABlueprintOfferMore", "bridge 4; close; tap Blueprints; wait 1; tap 45; reads Get coins"},
        {"LastPiecesAreAnnouncedAsACompleteBlueprint",
            "bridge 4; set-all BLU_HUL_REB_DES_MET_01 15; close; tell v,-1,dgs,BLU_HUL_REB_DES_MET_01,5;"
            "reads Trident I: blueprint complete; lacks +5"},
        {"HullOfACompleteBlueprintCanBeBuilt",
            "bridge 4; grant BLU_HUL_REB_DES_MET_01 15; close; tap Blueprints; wait 1; tap Build this ship;"
            "reads Destroyer · Version I"},
        {"PiecesOfABlueprintLeadToTheFleetsThatCarryThem",
            "bridge 4; close; tap Blueprints; wait 1; tap Weapons; wait 1; tap Ambush gun; wait 1; lacks Find fleets;"
            "tap Arc beam; wait 1; tap Find fleets; reads A lot of cargo"},
        {"CompleteBlueprintIsNotPromisedAsLoot",
            "mission MIS_NAV_TEC_13; close; go 100; wait 1; object Convoy; wait 1; tap Loot; reads Complete"},
        {"BlueprintOffersNoHullWithOtherRequirements",
            "bridge 4; grant BLU_HUL_REB_DES_MET_01 15; close; tell i,HUL_REB_DES_MET_01,cb,0; tap Blueprints;"
            "reads 15 / 15; lacks Build this ship"},
        {"SearchForAPartUsesTheSectorOfItsActivity",
            "mission MIS_NAV_TEC_13; open 900 60; close; tell s,FLT_12,ship0,; tell s,FLT_12,ship1,; tap Workshop; wait 1;"
            "tap MaterialsTab; wait 1; tap Control chip; wait 1; tap Find fleets; reads Level 13"},
        {"SearchForAPartFindsTheWeakestFleet",
            "mission MIS_NAV_TEC_13; open 900 60; close; tap Workshop; wait 1; tap MaterialsTab; wait 1; tap Control chip;"
            "wait 1; tap Find fleets; reads They live off old wrecks"},
        {"SearchForAPartShowsTheRequiredBridge",
            "bridge 3; open 900 60; close; grant PAR_CHIP 1; tell s,PAR_CHIP,fleetShowType,; close; tap Inventory; wait 1;"
            "tap Control chip; wait 1; tap Find fleets; reads Needs bridge level 5"},
        {"RecipeCanNeedSixItems",  // all six must fit into the window
            "size 1280 800; mission MIS_NAV_TEC_13; close; tell s,RECIPE_TOK_FRAME,parts.1.typeName,PAR_CHIP;"
            "tell s,RECIPE_TOK_FRAME,parts.2.typeName,PAR_CHIP; tell s,RECIPE_TOK_FRAME,parts.3.typeName,PAR_CHIP;"
            "tell s,RECIPE_TOK_FRAME,parts.4.typeName,PAR_CHIP; tell s,RECIPE_TOK_FRAME,parts.5.typeName,PAR_PLATE;"
            "tell s,RECIPE_TOK_FRAME,parts.5.type,>!/objects.PAR_PLATE; tap Workshop; wait 1; reads +4; tap Hull frame; wait 1;"
            "press 1233 490; reads Pressed from old hulls"},
        {"RecipeWithoutDurationCostsNoCoins",
            "mission MIS_NAV_TEC_13; close; tell i,RECIPE_TOK_CHIP,cost.Time,0; tap Workshop; wait 1; tap Control chip;"
            "wait 1; tap Buttons/First; reads 48/10; still 100,005"},
        {"KnownBlueprintShowsAllItsPieces",
            "bridge 4; close; tell i,BLU_WEA_REB_HUL_PYR_20_01,cur,1; tap Blueprints; wait 1; tap Weapons; reads 10 / 10"},
        {"ContentsOfBoxesAreShownAfterALostConnection",
            "mission MIS_NAV_TEC_13; close; grant BOX_MISS_01 4; wait 1; tap Workshop; wait 1; tap InventoryTab; wait 1;"
            "tap Supply box; wait 1; latency 3; tap Box/All; wait 2; cut; wait 1; latency 0; tap Connect again;"
            "reads Boxes opened; reads Spark core; tap OK; lacks Boxes opened"},
        {"EarlierOrderToOpenAllBoxesIsForgotten",
            "grant BOX_MISS_01 4; wait 1; tap Open later; wait 1; close; wait 1; tap Inventory; wait 1; unanswered cab;"
            "tap Open all; wait 12; tap OK; wait 70; unanswered nothing; tap Box/Open; wait 3; press 640 300; wait 2;"
            "press 640 300; wait 2; press 640 300; wait 2; press 640 300; wait 2; press 640 300; reads 1 / 3; close;"
            "cut; wait 1; tap Connect again; wait 6; lacks Boxes opened"},
        {"ContentsOfBoxesReturnAfterALostConnection",
            "mission MIS_NAV_TEC_13; close; grant BOX_MISS_01 4; wait 1; tap Workshop; wait 1; tap InventoryTab; wait 1;"
            "tap Supply box; wait 1; tap Box/All; reads You got these items; cut; wait 1; tap Connect again; reads Boxes opened"},
        {"PartOnALaunchedShipCannotBeRemoved",
            "size 1280 800; mission MIS_NAV_TEC_13; grant ARM_REB_HUL_OLD_01 1; close; tap Fleets; wait 1; tap Refit;"
            "wait 2; press 580 131; wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close;"
            "tap Inventory; wait 2; tap Warden's plating; wait 1; tap Where is it?; reads Ships and buildings;"
            "lacks This ship is out with its fleet; tell s,60,state,deployed;"
            "reads This ship is out with its fleet"},
        {"DialogForAPartShowsThatItsShipIsGone",
            "size 1280 800; mission MIS_NAV_TEC_13; grant ARM_REB_HUL_OLD_01 1; close; tap Fleets; wait 1; tap Refit;"
            "wait 2; press 580 131; wait 1; tap Warden's plating; wait 1; tap Refit ship; wait 1; finish; wait 1; close;"
            "tap Inventory; wait 2; tap Warden's plating; wait 1; tap Where is it?; wait 1;"
            "tell v,50,d; reads None of your ships or buildings has this part"},
        {"ShipInTheFactoryYieldsNoCore",
            "mission MIS_NAV_TEC_13; grant COR_GUARD 1; close; tap Inventory; wait 1; tap Materials; wait 1; tap Warden's heart;"
            "wait 1; tap Extract; reads 1,040; tell i,32,isConstructingRefit,1; tell i,32,constructingId,56;"
            "tell s,32,constructing,>/instances.base.56; tell a,32,refitship,0,900,0;"
            "reads You need a ship that has this part"},
        {"WorkshopThatNeedsALargerBridgeSaysSo",
            "close; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1; tap Make refit kit;"
            "reads Needs bridge level 2; lacks You have enough resources to build one; lacks Has free slots"},
        {"RecyclingAMaterialWarnsWhenTheStorageFillsUp",
            "bridge 3; close; grant PAR_CHIP 3; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Control chip; wait 1;"
            "tap Recycle; reads get back some of its resources; set Ore 20000; reads you would lose"},
        {"ScrappingASpareWarnsWhenTheStorageFillsUp",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; set Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; lacks would be lost; set Rads 900000; reads 10 would be lost"},
        {"ConfirmationIsRepeatedWhenTheLossGrows",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; set Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; tell i,5,max,1005; wait 1; tap TakeApart;"
            "reads 5 radium would be lost; set Rads 1005; wait 1; tap Buttons/yes; reads 10 radium would be lost; wait 1;"
            "tap Buttons/yes; reads 1,015"},
        {"ScrappingASpareAsksAgainWhenTheStorageFillsUp",
            "mission MIS_NAV_TEC_13; close; grant TOK_WEA_REB_HUL_GRA_01_01 3; set Rads 1000; tap Inventory; wait 1;"
            "tap Spare slug gun; wait 1; tap Component/Scrap; wait 1; tap TakeApart; reads You get; set Rads 900000; wait 1;"
            "tap Buttons/yes; reads radium would be lost; tap Keep it; still 10 would be lost"},
        {"BlueprintOfAShieldShowsItsResistance",
            "bridge 4; close; tap Blueprints; wait 1; tap Shields; reads Resists projectile damage; reads 50%"},
        {"AnnouncedRaidDoesNotCloseTheWorkshopUnasked",
            "mission MIS_NAV_TEC_13; close; raiders 2; wait 2; tap Workshop; wait 25; tap Later; wait 2; reads Blueprints;"
            "lacks Retreat"},
        {"SuddenRaidDoesNotCloseTheWorkshopUnasked",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tell v,-1,c,77; tap Later; wait 2; reads Blueprints"},
        {"RaidReportedTwiceDoesNotCloseTheWorkshopUnasked",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tell v,-1,c,77; tell v,-1,c,77; tap Later; wait 2;"
            "reads Blueprints"},
        {"UsedUpRefitKitOffersNoNextVersion",  // the server keeps a used kit with the number 0
            "bridge 4; close; tell t,990,TOK_HUL_REB_LBR_MET_02; tell i,990,count,1;"
            "tell i,TOK_HUL_REB_LBR_MET_02,lifeTimeCap,5; tap Fleets; wait 1; tap Pike; wait 1; tap Refit; reads Next hull version;"
            "tell i,990,count,0; lacks Next hull version; tell i,990,count,1; tap Next hull version; reads Version II; tell i,990,count,0;"
            "lacks Version II"},
        {"ChoiceOfAShipClosesWhenTheRefitKitIsGone",
            "mission MIS_NAV_TEC_13; set-all TOK_HUL 1; close; tap Inventory; wait 1; tap Refit kit: Pike; wait 1; tap Use;"
            "reads Choose the ship to upgrade; tell i,146,count,0; lacks Choose the ship to upgrade"},
        {"RepairedShipCanBeUpgradedAtOnce",
            "mission MIS_NAV_TEC_13; set-all TOK_HUL 1; close; tap Inventory; wait 1; tap Refit kit: Pike; wait 1; tap Use; wait 1;"
            "tap Cinder; reads This ship is damaged; tell f,54,health,1; lacks This ship is damaged"},
        {"RefitKitThatArrivesCanBeUsedAtOnce",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make refit kit; grant TOK_HUL_REB_LBR_MET_02 1; lacks Make refit kit; wait 1; tap Mark/Upgrade;"
            "reads This uses up one refit kit"},
        {"BlueprintCompletedMeanwhileIsNotBought",
            "mission MIS_NAV_TEC_13; close; tap Blueprints; wait 2; tap Trident; wait 1; tell i,BLU_HUL_REB_DES_MET_01,cur,1;"
            "wait 1; tap 20; reads Nothing was bought"},
        {"RefitKitWithoutARecipeIsNotOffered",
            "bridge 4; close; wait 1; tap Fleets; wait 1; tap Pike; tap Details; wait 1; tap Hull versions; wait 1;"
            "reads Make refit kit; tell s,HUL_REB_LBR_MET_01,upgradeInfo.0.recipeType,; lacks Make refit kit"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
