#include "Tests/EndToEnd/OtherServer.h"

namespace qd {

// Tests messages about the store, the market, VIP ranks and gifts.
INSTANTIATE_TEST_SUITE_P(Store, OtherServer,
    testing::ValuesIn<ServerLineCase>({
        {"GiftsAreListedInTheOrderOfTheirDays",
            "close; tell t,300,FirstWeekRetention; tell i,300,days,2; tell i,300,reward.1.state,4;"
            "tell s,300,reward.1.items.0.type,>!/objects.Zyn; tell i,300,reward.0.state,2;"
            "tell s,300,reward.0.items.0.type,>!/objects.Ore; tell v,300,fwr,0,0; wait 40; reads Claim\nZynthium"},
        {"TakenGiftNeedsNoFurtherAnswer",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,2; tell i,950,reward.1.state,2;"
            "tell s,950,reward.0.items.0.type,>!/objects.PAR_PLATE; tell s,950,reward.1.items.0.type,>!/objects.PAR_CHIP;"
            "tell v,950,fwr,0,0; wait 35; unanswered c; tap Claim; reads On its way; tell i,950,reward.0.state,1; lacks On its way;"
            "wait 12; lacks No answer yet"},
        {"ChangedGiftShowsItsNewName",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,1;"
            "tell i,950,reward.1.state,2; tell v,950,fwr,0,0; wait 35; reads twenty minutes faster;"
            "tell s,950,reward.1.items.0.type,>!/objects.PAR_CHIP; reads Control chip; lacks twenty minutes"},
        {"GiftWithOnlyAPrizeIsShown",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,1;"
            "tell s,950,reward.0.reward,>!/objects.Ore; tell i,950,reward.1.state,2;"
            "tell s,950,reward.1.reward,>!/objects.PAR_CHIP; tell v,950,fwr,0,0; wait 35; reads Control chip; lacks my dock"},
        {"ItemsAndCommandersWithWrongCountsCanBeUsed",
            "mission MIS_NAV_TEC_13; tell i,CMD_REB_01,numBonusConditions,2000000000; close; tap Fleets; wait 1; tap Commander;"
            "wait 1; tap Mara Venn; still 2 × Frigate; close; bridge 3; fast-fleets; grant PAR_PLATE 3;"
            "tell i,PAR_PLATE,inZezuRoduCount,2000000000; close; tap Inventory; wait 1; tap MaterialsTab; wait 1;"
            "tap Hardened plate; wait 1; tap Find fleets; reads They live off old wrecks"},
        // the part must lead to the market, although it can also be won from fleets
        {"SellerOfAPartLeadsToTheMarket",
            "mission MIS_NAV_TEC_13; close; tell i,PAR_CHIP,inZezuRoduCount,0; tap Workshop; wait 1; tap Control chip; wait 1;"
            "tap ItemView/Info; wait 1; tap Sold by Pell Hadrin; reads other useful things; still Control chip;"
            "wait 1; key 27; wait 1; lacks other useful things; reads Recipes; reads Refit kit: Pike"},
        {"GiftsWithUnusualKeysAreShown",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,2;"
            "tell s,950,reward.0.items.0.type,>!/objects.PAR_PLATE; tell i,950,reward.1.state,4;"
            "tell s,950,reward.1.items.b.type,>!/objects.Ore; tell i,950,reward.1.items.b.quantity,3333; tell v,950,fwr,0,0;"
            "wait 35; reads 3,333"},
        {"GiftSentLaterShowsItsName",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,8; tell i,950,reward.0.state,2; tell v,950,fwr,0,0;"
            "wait 35; reads Your first gift; tell s,950,reward.7.items.0.type,>!/objects.PAR_CHIP; tell i,950,reward.7.state,2;"
            "reads Control chip"},
        {"TimeOfTheNextGiftIsShownAfterTakingOne",
            "bridge 3; close; unanswered c; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,2;"
            "tell i,950,reward.1.state,3; tell s,950,reward.0.items.0.type,>!/objects.PAR_PLATE; tell v,950,fwrt,3600;"
            "tell v,950,fwr,3600,0; wait 35; tap Claim; tell i,950,reward.0.state,1; tell v,950,fwrc; wait 1; close;"
            "reads Your next gift"},
        {"NextGiftAppearsInTime",
            "bridge 3; close; tell t,950,FirstWeekRetention; tell i,950,days,2; tell i,950,reward.0.state,1;"
            "tell i,950,reward.1.state,3; tell s,950,reward.1.items.0.type,>!/objects.PAR_PLATE; tell v,950,fwrt,9;"
            "reads Your next gift; wait 9; lacks Your next gift; tell i,950,reward.1.state,2; wait 40; reads Claim"},
        {"SearchForAPartStaysWithinReachableSectors",
            "bridge 3; fast-fleets; grant PAR_PLATE 3; close; tap Inventory; wait 1; tap MaterialsTab; wait 1; tap Hardened plate;"
            "wait 1; tap Find fleets; reads They live off old wrecks; lacks Needs bridge"},
        {"ItemThatNobodySellsLeadsToNoMarket",
            "mission MIS_NAV_TEC_13; close; tell i,PAR_FRAME,inMarketCount,0; tap Workshop; wait 1; tap Hull frame;"
            "tap ItemView/Info; wait 1; tap Column/Market; still The frame of a new hull; lacks Parts from an attic"},
        {"BeginnersBonusClosesWhenItEnds",
            "tap Beginner's bonus; reads Weapon research time; tell i,22,enabled,0; lacks Weapon research time"},
        {"ExpiredDiscountDisappearsFromTheLab",
            "mission MIS_NAV_TEC_13; close; building 33; wait 1; button Research_Weapon; reads 25% less time; reads 6m 30s;"
            "tell s,22,inc.timer,3000; wait 5; lacks 25% less time; lacks 6m 30s"},
        {"BeginnersBonusListsOnlyWhatItGrants",
            "tap Beginner's bonus; reads Hull research time; tell i,22,inc.modCount,1; tell v,22,fsp,1;"
            "lacks Hull research time; still Weapon research time; still Open the lab; tell s,22,inc.mods.0.cat,craft;"
            "tell v,22,fsp,1; reads Crafting time; lacks Open the lab"},
        {"TemporaryRankShowsWhenItEnds",
            "bridge 3; wait 1; close; tell a,2,vip,0,3600; reads For a limited time; reads Ends in 59m;"
            "tell a,2,vip,1,0; lacks For a limited time"},
        {"NewRankOfARegularCustomerShowsItsName",
            "bridge 3; wait 1; close; tell s,2,current,>/instances.base.VIP.table.REGULAR; tell v,2,nr; reads New rank: Regular;"
            "tap Close; wait 1; tap Avatar; wait 1; lacks Unranked; tap Vip; wait 1; reads purchases so far; lacks New rank"},
        {"RankThatThePlayerHasPassedNeedsNoPurchases",
            "bridge 3; wait 1; close; tell s,2,current,>/instances.base.VIP.table.FURNITURE; tell v,2,egl; tell v,2,nr;"
            "reads New rank: Best; lacks Needs 3"},
        {"RankWithoutNameIsNumbered",
            "bridge 3; wait 1; close; tell s,2,active,R1;;R2; tell i,2,table.R1.rank,1; tell i,2,table.R2.rank,2;"
            "tell s,2,current,>/instances.base.VIP.table.R1; tell v,2,nr; reads New rank: Rank 1; reads Rank 2; lacks Needs 0 purchases"},
        {"DisabledRanksOfRegularCustomersAreHidden",
            "bridge 3; wait 1; close; tell i,1,vip,0; tell v,2,nr; wait 3; lacks your base works faster; tap MoreCoins;"
            "reads Found in a coat; lacks Regular customers; tell i,1,vip,1; tap Regular customers;"
            "reads your base works faster"},
        {"RanksShowTheirItemsAndStorage",
            "bridge 3; wait 1; close; tell i,2,table.REGULAR.hasItems,1; tell s,2,table.REGULAR.itemDrops.0.type,>!/objects.PAR_PLATE;"
            "tell s,2,table.REGULAR.modGroups.mods.0.cat,max_storage; tell f,2,table.REGULAR.modGroups.mods.0.multiplier,1.1;"
            "tap Avatar; wait 1; tap Vip; reads Hardened plate; reads +10%"},
        {"SingleValueAmongDiscountsHidesNoRank",
            "bridge 3; wait 1; close; tell i,2,table.REGULAR.modGroups.mods.count,1;"
            "tell s,2,table.REGULAR.modGroups.mods.0.cat,max_storage; tell f,2,table.REGULAR.modGroups.mods.0.multiplier,1.1;"
            "tap Avatar; wait 1; tap Vip; reads +10%"},
        {"MarketStaysOpenWhenCoinsCannotBeSold",
            "service get_googleskus refused; reload; wait 1; close; tap MoreCoins; reads The prices could not be loaded; wait 1; tap OK;"
            "wait 1; tap Resources; reads Your mines produce them for free"},
        {"NameChangeIsConfirmedWithoutCoinWarnings",
            "bridge 3; wait 1; close; set Coins 1000; set Ore -1400; tell i,1,enable_spend_warning,1; tap MoreCoins; wait 1;"
            "tap Resources; wait 1; tap Card/Buy; wait 1; tap Warning; wait 1; tap Confirm; wait 1; close;"
            "tell i,3,isNameChangeFree,0; tell i,3,nameChangeCost,300; tap Avatar; wait 1; tap Rename; wait 1; write X; wait 2;"
            "tap OK; reads Pay with coins"},
        {"CampaignRepairIsConfirmedWithoutCoinWarnings",
            "bridge 6; event-day 3; event campaign 600; ship-health 0.3; wait 2; close; set Coins 500; tell i,1,enable_spend_warning,1;"
            "tell clsj,{\"base\":{\"enablecoinspendwarning\":false}}; tap Three dark bases; wait 2; tap Right/Act; wait 2;"
            "reads Finish the repair; tap Right/Act; reads Pay with coins"},
        {"FreeNameChangeShowsThePriceOfTheNextOne",
            "bridge 3; wait 1; close; tell i,3,isNameChangeFree,1; tell i,3,nameChangeCost,300; tap Avatar; wait 1; tap Rename;"
            "reads A new name is free this time. After that, it costs 300 coins; tell i,3,isNameChangeFree,0; reads A new name costs 300"},
        {"ButtonThatFinishesAtOnceSaysThatOreIsPaidToo",
            "bridge 2; close; set Ore 1000; tap Build; wait 1; tap Turret; wait 1; tap Buttons/Coins; reads Pay with coins and 250 ore;"
            "tap Cancel; wait 1; tap Ore mine; reads Now; lacks Free"},
        {"SettingForCoinWarningsIsShownOnlyIfEnabled",
            "bridge 2; wait 1; close; tap Avatar; wait 1; tap Settings; reads Remind me when mines are full; lacks Ask before spending coins;"
            "close; tell i,1,enable_spend_warning,1; tap Avatar; wait 1; tap Settings; reads Ask before spending coins"},
        {"TimeTokenCanBeForNewBuildings",
            "bridge 3; wait 1; close; tell i,22,enabled,0; tell s,TimeTokenHour,queue,build; tell t,9100,TimeTokenHour; tap Build; wait 1;"
            "tap Turret; wait 1; tap Buttons/Boost; wait 1; reads One hour"},
        {"SoonestExpiringTimeTokenIsListedFirst",
            "mission MIS_NAV_TEC_13; close; grant TimeTokenUpgrade 2; tell t,9100,TimeTokenHour,0; tell v,9100,ttt,0,0,5000;"
            "tap Workshop; wait 1; tap TimeTokenTab; reads Time left\n1h 23m"},
        {"TimeTokenShortensTheLongestWork",
            "mission MIS_NAV_TEC_13; set-all TimeToken 3; close; tell a,129,research,0,60,0; tell a,33,research,0,3000,0; tap Inventory;"
            "wait 1; tap Time; wait 1; tap Ten minutes of research; wait 1; tap Use; reads 49m; lacks Finishes it"},
        {"ExpiringTimeTokenShowsItsTimeLeft",
            "mission MIS_NAV_TEC_13; close; tell t,9100,TimeTokenHour,0; tell v,9100,ttt,0,0,5000; tap Workshop; wait 1;"
            "tap TimeTokenTab; reads 1h 23m"},
        {"ChosenRecipeStaysChosenWhenAnotherIsFinished",
            "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1; tap Hull frame; wait 1; tap ItemView/Buttons/First; wait 1; key 27;"
            "wait 1; tell vp,9999999999999,1,RECIPE_TOK_PLATE,|,-1,dc; tap Recipe discovered; reads Pressed from old hulls; finish;"
            "still Pressed from old hulls"},
        {"WorkshopDisabledWhileOpenCloses",
            "mission MIS_NAV_TEC_13; close; tap Workshop; reads Hull frame; tell i,1,crafting,0; reads closed at the moment;"
            "lacks Hull frame"},
        {"OfferThatMayNotOpenHasANotice",
            "bridge 3; wait 1; close; tell i,1,enable_triggered_offer_iam,0; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; close;"
            "tell i,29,iam.item.index,0; tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a;"
            "tell s,29,saleNotifTheme,NOTIF_CRATE; tell s,29,saleNotifType,closable; wait 4; lacks See other offers"},
        {"OfferOpensWithoutAVisitToItsStall",
            "bridge 3; wait 1; close; tell i,29,iam.item.index,1; tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a;"
            "tell s,29,saleNotifType,closable; wait 60; reads See other offers; reads Hardened plate"},
        {"PermanentNoticeOfASaleIsShownAfterItsOffer",
            "bridge 3; wait 1; close; tell i,29,iam.item.index,1; tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a;"
            "tell f,29,saleTimeRemaining,4000; tell s,29,saleNotifType,persistent; wait 40; tap Not now;"
            "reads Offer\nEnds in 1h"},
        {"SingleValuesAmongOffersDoNotEndTheGame",
            "mission MIS_NAV_TEC_13; close; tell i,18,obj.cost,5; tap MoreCoins; wait 1; tap Resources; reads 2,000; wait 1;"
            "tap Time tokens; wait 1; tell i,29,cat.time.itms.4,5; tell v,29,eil,time,5; wait 1; still One hour of upgrading"},
        {"OfferThatExpiresEarlyDoesNotOpen",
            "bridge 3; wait 1; close; tell i,29,iam.item.index,1; tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a;"
            "tell f,29,iam.remainingTime,10; tell s,29,saleNotifType,closable; wait 60; lacks See other offers;"
            "tell f,29,iam.remainingTime,900; tell s,29,iam.id,b; tell s,29,saleNotifType,none; wait 1;"
            "tell s,29,saleNotifType,closable; wait 40; reads See other offers"},
        {"PackThatExpiresEarlyDoesNotOpen",
            "bridge 3; wait 1; close; tell v,-1,otfdf; tell s,20,featuredOffer.bonuses.0.type,PAR_PLATE;"
            "tell s,20,featuredOffer.sku,pack_toolbox; tell s,20,featuredOffer.offerId,pack_toolbox;"
            "tell f,20,featuredOffer.remainingTime,10; tell s,20,featuredOffer.groupId,a; wait 60; lacks Hardened plate"},
        {"LinkToAMissingStallOpensTheMarket",
            "bridge 3; wait 1; close; link launch=itemmarket&category=gone; reads Buy scrap"},
        {"OfferOfSeveralPartsSaysHowManyCome",
            "mission MIS_NAV_TEC_13; close; link launch=itemmarket&category=scrap; wait 1; tap Hardened plate;"
            "reads 5 × Hardened plate; tell v,29,iac,cat.scrap.itms.1,Coins:10; tell v,29,eil,scrap,8; wait 1;"
            "tap Quantity/More; wait 1; tap Details/Pay; reads 10 × Hardened plate\nPay with coins"},
        {"ItemWithRoomInItsLifetimeLimitIsSold",
            "set-all PAR_ 5; bridge 3; close; tell i,PAR_PLATE,lifeTimeCap,9; tell t,991,PAR_PLATE; tell i,991,count,5;"
            "tell i,991,lifeTimeCount,5; link launch=itemmarket&category=scrap; wait 1; tap Hardened plate;"
            "reads In stock this week; lacks can't own any more"},
        {"BuyingBeyondALimitMustBeConfirmed",  // the player gets five plates at once, but may only own a few more
            "set-all PAR_ 1; bridge 3; close; tell i,PAR_PLATE,lifeTimeCap,9; tell t,991,PAR_PLATE; tell i,991,count,1;"
            "tell i,991,lifeTimeCount,7; link launch=itemmarket&category=scrap; wait 1; tap Hardened plate; wait 1; tap Buy;"
            "reads You would lose 3 Hardened plate"},
        {"MarketWithoutAnOrderOfStallsShowsThem",
            "tell v,29,catl; link launch=itemmarket; reads Most of them cost ore"},
        {"LinkToAMissingOfferSaysSo",
            "bridge 3; wait 1; close; link launch=itemmarket&offer=gone; wait 1; tap yes; reads Nothing was bought"},
        {"LinkBuysNothingWithoutConfirmation",
            "bridge 3; wait 1; close; link launch=itemmarket&offer=plates; reads without showing you the price; wait 1; tap cancel;"
            "wait 1; reads 1,500; link launch=itemmarket&offer=plates; wait 1; tap yes; reads Bought; lacks 1,500"},
        {"FutureOfferDoesNotOpenEarly",
            "bridge 3; wait 1; close; tell f,29,saleTimeStart,60; tell i,29,iam.item.index,1;"
            "tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a; tell s,29,saleNotifType,closable; tap MoreCoins; wait 1;"
            "tap Pell Hadrin; wait 1; close; tell v,-1,otfd; wait 40; lacks See other offers; wait 60;"
            "reads See other offers; tell f,29,saleTimeStart,600; tell i,29,iam.item.index,2; tell s,29,iam.id,b; wait 40;"
            "lacks See other offers"},
        {"PackOpensWhenTheServerAnnouncesIt",
            "bridge 3; wait 1; close; tell v,-1,otfdf; tell s,20,featuredOffer.bonuses.0.type,PAR_PLATE;"
            "tell s,20,featuredOffer.sku,pack_toolbox; tell s,20,featuredOffer.offerId,pack_toolbox;"
            "tell s,20,featuredOffer.groupId,a; wait 40; reads A find for you; reads Hardened plate"},
        {"BuyingAMissingPackIsReported",
            "bridge 3; wait 1; close; tell v,-1,otfdf; tell s,20,featuredOffer.sku,pack_toolbox;"
            "tell s,20,featuredOffer.offerId,gone; tell s,20,featuredOffer.groupId,a; wait 40;"
            "tell s,20,featuredOffer.bonuses.0.type,PAR_PLATE; reads Hardened plate; tap Buttons/Buy; reads Nothing was bought"},
        {"CompleteBlueprintIsMarkedInTheLoot",
            "bridge 3; event-day 3; set-all BLU_ 99; close; hunt 300; wait 2; close; tap Thornback hunt; wait 2; tap Targets; wait 1;"
            "tap +2; wait 1; tap Complete; reads Makes the ship a fifth faster"},
        {"PackWithAllPiecesShowsACompleteBlueprint",
            "bridge 3; wait 1; close; tell v,-1,otfdf; tell s,20,featuredOffer.bonuses.0.type,BLU_HUL_REB_DES_MET_01;"
            "tell i,20,featuredOffer.bonuses.0.quantity,99; tell s,20,featuredOffer.sku,pack_toolbox;"
            "tell s,20,featuredOffer.offerId,pack_toolbox; tell s,20,featuredOffer.groupId,a; wait 40; reads Complete; lacks 99"},
        {"NewPackShowsNothingOfThePreviousOne",
            "bridge 3; wait 1; close; tell s,20,featuredOffer.bonuses.0.type,PAR_PLATE; tell s,20,featuredOffer.bonuses.1.type,PAR_CHIP;"
            "tell i,20,featuredOffer.count,2; tell s,20,featuredOffer.sku,pack_toolbox; tell s,20,featuredOffer.offerId,pack_toolbox;"
            "tell s,20,featuredOffer.groupId,a; tell v,-1,otfdf; wait 40; reads Control chip; tap Not now; wait 1;"
            "tell i,20,featuredOffer.count,1; tell s,20,featuredOffer.groupId,b; tell v,-1,otfdf; wait 40; reads Hardened plate;"
            "lacks Control chip"},
        {"OpenPackShowsItsChangedContents",
            "bridge 3; wait 1; close; tell v,-1,otfdf; tell s,20,featuredOffer.bonuses.0.type,PAR_PLATE;"
            "tell s,20,featuredOffer.sku,pack_toolbox; tell s,20,featuredOffer.offerId,pack_toolbox;"
            "tell s,20,featuredOffer.groupId,a; wait 40; reads Hardened plate; tell s,20,featuredOffer.bonuses.0.type,PAR_CHIP;"
            "reads Control chip"},
        {"GiftsWithWrongCountsCanBeSeen",
            "bridge 3; wait 1; close; tell i,20,eng.p.contentLen,2000000000; tell s,20,eng.p.itms.0.type,>!/objects.PAR_PLATE;"
            "tell i,20,eng.p.itms.0.quantity,77; tell v,20,edt,p,,; tell v,20,edf,p,600; wait 2; tap A gift; reads 77; close;"
            "tell t,950,FirstWeekRetention; tell i,950,days,2000000000; tell i,950,reward.0.state,2;"
            "tell s,950,reward.0.items.0.type,>!/objects.PAR_CHIP; tell v,950,fwr,0,0; wait 35; reads Control chip"},
        {"NewParcelShowsNothingOfThePreviousOne",
            "bridge 3; wait 1; close; tell i,20,eng.p.contentLen,2; tell s,20,eng.p.itms.0.type,>!/objects.PAR_PLATE;"
            "tell s,20,eng.p.itms.1.type,>!/objects.PAR_CHIP; tell i,20,eng.p.itms.1.quantity,77; tell v,20,edt,p,,; tell v,20,edf,p,600;"
            "wait 2; tap A gift; reads 77; tell v,20,de,p; wait 1; tell i,20,eng.p.contentLen,1; tell v,20,edt,p,,; tell v,20,edf,p,600;"
            "wait 2; tap A gift; reads Claim; lacks 77"},
        {"RemovedMarketItemSelectsNoOtherOne",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Control chip; wait 1;"
            "tell v,29,eil,scrap,2; reads Select something from the list; lacks In stock this week; tap Hardened plate;"
            "reads In stock this week"},
        {"ChosenMarketItemStaysChosenAtAnotherPlace",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Control chip; wait 1;"
            "tell s,29,cat.scrap.itms.1.key,chips; tell v,29,ict,cat.scrap.itms.1,PAR_CHIP:1;"
            "tell s,29,cat.scrap.itms.2.key,frame; tell v,29,ict,cat.scrap.itms.2,PAR_PLATE:1; tell v,29,eil,scrap,3;"
            "still A small computer"},
        {"QuantityIsKeptWhileAnotherItemIsBought",
            "bridge 3; wait 1; close; set Ore 9000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Control chip; wait 1; latency 2;"
            "tap Body/Buy; wait 0.5; tap Hardened plate; wait 0.5; tap Quantity/More; reads 2 / ; reads 8,100; wait 1; reads 2 / "},
        {"ContentsOfAPackCloseWhenItIsReplaced",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell s,29,cat.scrap.itms.3.key,trio;"
            "tell v,29,ict,cat.scrap.itms.3,PAR_CHIP:1;;PAR_PLATE:5;;PAR_FRAME:2; tell v,29,eil,scrap,8; wait 1; tap +2; wait 1;"
            "tap Holds/More; reads Close; tell s,29,cat.scrap.itms.1.key,trio; tell s,29,cat.scrap.itms.3.key,plate;"
            "tell v,29,ict,cat.scrap.itms.1,PAR_CHIP:1;;PAR_PLATE:5;;PAR_FRAME:2; tell v,29,ict,cat.scrap.itms.3,PAR_PLATE:1;"
            "tell v,29,eil,scrap,8; lacks Close; still A small computer"},
        {"CardOfAPackShowsThatItHoldsMore",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; lacks +2;"
            "tell v,29,ict,cat.scrap.itms.3,PAR_CHIP:1;;PAR_PLATE:5;;PAR_FRAME:2; tell v,29,eil,scrap,8; reads +2"},
        {"CommanderXpIsSoldOnlyForOwnCommanders",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell s,29,cat.scrap.itms.1.offerTypes.0,fleetCommanderXP; tell v,29,ict,cat.scrap.itms.1,CMD_REB_02:1:5; tell v,29,eil,scrap,8;"
            "wait 1; tap Ilan Roe; reads You don't have this commander yet"},
        {"ShipSoldWithItsGunsShowsTheirDamage",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell i,29,cat.scrap.itms.1.shipStats.0.dps,7777;"
            "tell v,29,ict,cat.scrap.itms.1,HUL_REB_LBR_MET_01:1:LB_01:WEA_REB_HUL_SPE_01_01; tell v,29,eil,scrap,8;"
            "wait 1; tap Pike; wait 1; tap Details/Info; reads 7,777"},
        {"ParcelWithOnlyItsContentsHasANotice",
            "bridge 3; wait 1; close; tell i,20,eng.p.contentLen,1; tell s,20,eng.p.itms.0.type,>!/objects.PAR_CHIP; tell v,20,edf,p,600;"
            "tap A gift; reads Something for you"},
        {"ShipSaleWithoutATimeLimitSaysSo",
            "bridge 3; close; tell t,960,TimedSale; tell s,960,type,>!/objects.SALE_PIKE; reads No time limit; lacks 0s left"},
        {"ParcelWithAllPiecesShowsACompleteBlueprint",
            "bridge 3; wait 1; close; tell i,20,eng.p.contentLen,1; tell s,20,eng.p.itms.0.type,>!/objects.BLU_HUL_REB_DES_MET_01;"
            "tell i,20,eng.p.itms.0.quantity,99; tell v,20,edt,p,,; tell v,20,edf,p,600; wait 2; tap A gift; wait 1; reads Claim; lacks 99"},
        {"ConfirmationFollowsTheFallingPriceOfWork",
            "bridge 4; close; set Ore 20000; set Rads 9000; set Coins 500; wait 1; building 34; wait 1; button Upgrade; wait 1;"
            "tap BuyBar/Buttons/First; wait 1; close; building 34; wait 1; button Instant; wait 1; tap Buttons/Now;"
            "reads Pay with coins; wait 32; reads Confirm"},
        {"BusyFactoryAsksBeforeSpendingCoins",
            "bridge 4; close; set Coins 500; set Ore 20000; set Rads 9000; tap Ships; wait 2; tap Buttons/First; wait 1;"
            "try Buttons/ok; wait 1; close; tell v,32,ad,rshipb; reads Pay with coins; wait 1; tap Cancel; wait 1; reads 500"},
        {"BusyFactoryAsksEvenWithoutCoinWarnings",
            "bridge 4; close; set Coins 500; set Ore 20000; set Rads 9000; tap Ships; wait 2; tap Buttons/First; wait 1;"
            "try Buttons/ok; wait 1; close; tell i,1,enable_spend_warning,1;"
            "tell clsj,{\"base\":{\"enablecoinspendwarning\":false}}; tell v,32,ad,rshipb; reads Pay with coins"},
        {"CoinsBoughtForAnOpenOfferAreNotAnnouncedLater",
            "fast-fleets; set Coins 3; blitz FLT_02; wait 12; tap Right/Often; wait 1; tap Get coins; wait 2; tap Card/Buy; wait 20;"
            "key 27; wait 1; lacks +30 Coins"},
        {"DoubleTapCraftsOneItemWithoutCoinWarnings",
            "fast-fleets; mission MIS_NAV_TEC_13; close; set Coins 900; grant Scrap 400; close; tell i,1,enable_spend_warning,1;"
            "tell clsj,{\"base\":{\"enablecoinspendwarning\":false}}; tap Workshop; wait 3; twice Buttons/Coins; wait 2; reads 895"},
        {"BusyFactoryWithUnknownWorkIsReported",
            "bridge 4; close; tell v,32,ad,rshipb; reads Still busy; reads Ship factory is working on something else"},
        {"TooFewCoinsShowHowManyAreNeeded",
            "bridge 4; close; set Ore 20000; set Rads 9000; set Coins 1; wait 1; building 34; wait 1; button Upgrade; wait 1;"
            "tap BuyBar/Buttons/First; wait 1; close; building 34; wait 1; button Instant; wait 1; tap Buttons/Now; reads This costs"},
        {"TimeTokensCloseWhenTheWorkIsCancelled",
            "bridge 4; close; set Ore 20000; set Rads 9000; set-all TimeTokenUpgrade 3; wait 1; close; building 34; wait 1; button Upgrade;"
            "wait 1; tap BuyBar/Buttons/First; wait 1; close; building 34; wait 1; button Instant; reads Finishes it;"
            "tell ac,34,upgrade; lacks Finishes it"},
        {"MissingResourcesAreOfferedAfterTheBattle",
            "bridge 3; close; set Ore 50; set Rads 900; fast-fleets; building 34; wait 1; button Upgrade; wait 1; tap Buy the rest; wait 1;"
            "tap Cancel; wait 1; close; fight FLT_02; battle; wait 4; tell v,21,bps; still Retreat; win; wait 6;"
            "reads Pay with coins"},
        {"MissingResourcesOfferedTwiceAreBoughtOnce",
            "bridge 3; wait 1; close; set Coins 1000; set Ore -1400; building 34; wait 1; button Upgrade; wait 1; tap Buy the rest;"
            "wait 1; tell v,21,bps; wait 1; tap Confirm; reads 905"},
        {"MissingResourcesAreOfferedAfterAnotherQuestion",
            "bridge 4; close; set Rads 9000; set Ore 9000; set Coins 900; building 33; wait 1; button Research_Weapon; tap Rockets;"
            "wait 1; tap Coins; reads Pay with coins; tell i,21,resCost,33; tell i,21,totalRes,44;"
            "tell s,21,purchaserType,>!/objects.OreMineA; tell v,21,bps; still Pay with coins; tap Confirm;"
            "reads You still need 44 resources"},
        {"EachOfManyCardsAsksForItsOwnPrice",
            "size 1280 800; bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Resources; wait 1;"
            "tell i,18,obj.PAR_PLATE.cost,-41; tell i,18,obj.PAR_CHIP.cost,-42; tell i,18,obj.PAR_FRAME.cost,-43;"
            "tell i,18,obj.COR_SPARK.cost,-44; tell i,18,obj.COR_GUARD.cost,-45; tell i,18,obj.Scrap.cost,-46; tell v,18,s; wait 1;"
            "drag 1100 600 100 600; drag 1100 600 100 600; wait 1; press 1180 730; tap Confirm; reads 475"},
        {"AmountOfSoldOreComesFromTheServer",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Resources; wait 1; tell i,18,obj.STO_Ore_500.amount,750; reads 750;"
            "lacks 500\nOre; wait 1; tap Card/Buy; reads 750 Ore"},
        {"ResourcesWithoutAPriceAreNotShownAsFree",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Resources; wait 1; tell i,18,obj.STO_Ore_500.cost,0; lacks Free"},
        {"TwoStallsCanLookAlike",
            "bridge 3; wait 1; close; tell s,29,cat.time.visType,MARKET_SCRAP; tap MoreCoins; wait 1; press 240 44;"
            "reads Ten minutes of research"},
        {"ClosedStallGivesWayToTheNext",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Time tokens; wait 1; tell i,29,cat.time.enabled,0; reads Hardened plate;"
            "tap Resources; reads Your mines produce them for free"},
        {"ReopenedStallReturnsToItsPlace",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell i,29,cat.time.enabled,0; wait 1;"
            "tell i,29,cat.time.enabled,1; wait 1; press 240 44; reads Ten minutes of research"},
        {"ShorterListOfItemsShowsNothingOfTheLast",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; reads Hull frame;"
            "tell v,29,iac,cat.scrap.itms.1,PAR_CHIP:7; tell v,29,eil,scrap,2; lacks Hull frame; lacks 900;"
            "tap Hardened plate; reads You still need 7 Control chip"},
        {"ItemWithAnUnknownPriceIsNotSold",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; lacks The market is closed at the moment;"
            "tell v,29,iac,cat.scrap.itms.1,Ore:10;;NEWTHING:5; tell v,29,eil,scrap,8; tap Hardened plate; reads The market is closed at the moment"},
        {"PriceCanBeInCoinsAlone",
            "bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell i,29,cat.scrap.itms.1.coins,47; tell v,29,iac,cat.scrap.itms.1,; tell v,29,eil,scrap,8; wait 1; tap Hardened plate;"
            "wait 1; tap Quantity/More; reads 94"},
        {"PriceInCoinsCanBeSentWithTheOtherPrices",
            "bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,iac,cat.scrap.itms.1,Coins:47; tell v,29,eil,scrap,8; wait 1; tap Hardened plate; wait 1; tap Quantity/More;"
            "reads 94"},
        {"BuyingCoinsShowsHowManyThePlayerHas",
            "bridge 3; wait 1; close; set Coins 777; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,Coins:15; tell v,29,eil,scrap,8; wait 1; tap 900; reads 777"},
        {"PurchaseQuestionShowsTheQuantity",
            "bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Time tokens; wait 1; tap Quantity/More; wait 1;"
            "tap Details/Pay; reads 2 × Ten minutes of upgrading"},
        {"PurchaseQuestionNamesWhatIsPaidBesidesCoins",
            "bridge 3; wait 1; close; set Coins 500; set Ore 5000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,iac,cat.scrap.itms.1,Coins:47;;Ore:900; tell v,29,eil,scrap,8; wait 1; tap Hardened plate; wait 1;"
            "tap Quantity/More; wait 1; tap Body/Pay; reads Pay with coins and 1,800 ore"},
        {"OfferInCoinsShowsItsPrice",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; close; tell i,29,cat.scrap.itms.1.coins,47;"
            "tell v,29,iac,cat.scrap.itms.1,Coins:47; tell v,29,eil,scrap,8; tell i,29,iam.item.index,1;"
            "tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a; tell s,29,saleNotifTheme,NOTIF_CRATE;"
            "tell s,29,saleNotifType,closable; wait 40; reads See other offers; reads 47"},
        {"OfferWithoutEnoughRoomMustBeConfirmed",
            "bridge 3; wait 1; close; set Ore 15000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,Rads:15000; tell v,29,eil,scrap,8; wait 1; close; tell i,29,iam.item.index,1;"
            "tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a; tell s,29,saleNotifTheme,NOTIF_CRATE;"
            "tell s,29,saleNotifType,closable; wait 40; tap Buttons/Buy; reads You would lose 11,000 Radium; wait 1; tap cancel;"
            "still See other offers; tap Buttons/Buy; wait 1; tap yes; lacks See other offers"},
        {"ItemThatDependsOnOthersNeedsNoBridge",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell v,29,idp,cat.scrap.itms.5,StorageD;"
            "tell v,29,idp,cat.scrap.itms.6,; tell v,29,idp,cat.scrap.itms.7,; tell v,29,eil,scrap,8; lacks Needs bridge"},
        {"GiftStaysReadyWhileAnotherIsInspected",
            "gifts 1; reload; wait 2; tap Your; wait 1; lacks Ready to claim; tap Coins; reads Ready to claim"},
        {"PresentGiftIsScrolledIntoView",
            "gifts 6; reload; wait 2; tell i,100,reward.6.state,1; tell i,100,reward.7.state,1; tell i,100,reward.8.state,1;"
            "tell i,100,reward.9.state,1; tell i,100,reward.10.state,1; tell i,100,reward.11.state,1;"
            "tell i,100,reward.12.state,2; tell i,100,days,13; tap Gift 13; wait 1; unanswered c; tap Claim; reads On its way"},
        {"CommanderXpIsNotShownAsANumberOfCommanders",
            "close; wait 1; tell vp,9999999999999,1,CMD_REB_01,|,-1,fcxpc,5,1500; reads XP for Mara Venn"},
        {"GiftCanBeInspected",
            "gifts 1; reload; wait 2; tap Your; wait 1; tap A captain's chest; wait 1; tap Large/Things; reads What can be inside"},
        {"BoxOpenedFromTheGiftsCoversThem",
            "mission MIS_NAV_TEC_13; close; grant BOX_MISS_02 2; wait 2; close; gifts 1; reload; wait 2; tap Your; wait 1;"
            "tap A captain's chest; wait 1; tap Large/Things; wait 2; tap OpenButton; lacks Your second gift"},
        {"LeavingTheGiftsClaimsTheWaitingOne",
            "set Coins 100; gifts 2; reload; wait 2; tap Your; reads Your third gift; map 101; wait 3; reads 115"},
        {"SkinOfAPackCanBePreviewed",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,600,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"SKN_REB_HUL_RED_01\",\"quantity\":1}]}}};"
            "wait 1; tap Hale's toolbox; wait 1; tap Crimson paint; wait 1; tap See paint on ships; reads Paint shop; wait 1; key 27;"
            "reads Crimson paint I"},
        {"ItemsOfAPackAreFoundInTheInventory",
            "mission MIS_NAV_TEC_13; event-day 5; close; tap MoreCoins; wait 1; tap Night Shift's time; wait 1; tap OfferDetails(Clone)/Buy;"
            "wait 2; tap PackReceived(Clone)/Inventory; reads an hour shorter"},
        {"FullLimitOfStoragesLeadsToAnUpgrade",
            "bridge 3; close; tell t,970,StorageA; tell i,StorageA,cur,1; tell i,StorageA,max,1; set Ore 99999; tap MoreCoins;"
            "wait 1; tap Resources; wait 1; tap Get more storage; reads Room for 8,000 of each resource"},
        {"ProtectionIsNotSoldDuringAWar",
            "mission MIS_NAV_TEC_13; bridge 4; event-day 3; close; tap MoreCoins; wait 1; tap Resources; reads 8 hours; close;"
            "event war 60; wait 2; close; tap MoreCoins; wait 1; tap Resources; still Time tokens; wait 1; lacks 8 hours"},
        {"ProtectionWarnsThatAnAttackUnderWayEndsIt",
            "size 1024 768; mission MIS_NAV_TEC_13; bridge 4; event-day 3; close; go 101; wait 1; object Wanda; wait 1; tap Attack; wait 2;"
            "tap MoreCoins; wait 1; tap Resources; wait 1; drag 900 600 300 600; wait 1; press 880 700;"
            "reads ends your protection"},
        {"UpgradedBuildingsCountAsBuilt", "mission MIS_NAV_GAT_03; close; tap Build; wait 1; reads All built\n1 / 4"},
        {"ContentsOfABoxCanBeInspected",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; tap Box/Info; wait 1; tap One hour; reads an hour shorter"},
        {"CoinsFromABoxAlwaysHaveRoom",
            "bridge 3; wait 1; close; unanswered c; grant BOX_MISS_01 2; wait 2; tell v,100,mo,Coins:15; wait 3; press 640 400; wait 3;"
            "lacks You have no room"},
        {"RemovedBoxesMakeRoomForNewOnes",
            "bridge 3; close; grant BOX_MISS_01 10; wait 1; close; tell v,100,d; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,BOX_MISS_01:1; tell v,29,eil,scrap,8; wait 1; tap Supply box; wait 1;"
            "reads In stock this week; lacks can't own any more"},
        {"BoxesThatCannotBeOpenedAreReported",
            "bridge 3; close; grant BOX_MISS_01 3; wait 1; close; tap Inventory; unanswered cab; wait 1; tap Open all;"
            "wait 1; tell cab,,1; reads The box could not be opened; lacks Boxes opened"},
        {"BoxOpenedOnAnotherDeviceCloses",
            "bridge 3; close; grant BOX_MISS_01 3; wait 1; close; tap Inventory; wait 1; tap Box/Open; wait 2; reads 1 / 4;"
            "tell v,100,mo,Coins:15; wait 1; press 640 700; wait 2; reads Open all boxes"},
        {"ContentsTakenOnAnotherDeviceAreNotShownAgain",
            "bridge 3; close; grant BOX_MISS_01 3; wait 1; close; tap Inventory; wait 1; tell v,100,mo,Coins:15; wait 1;"
            "tell i,100,count,2; wait 1; tap Box/Open; reads 1 / 4"},
        {"ItemsWithoutRoomAreShownBeforeTakingThem",
            "bridge 4; close; grant TOK_HUL_REB_LBR_MET_02 10; wait 1; close; grant BOX_MISS_01 1; wait 2; close; wait 1;"
            "tap Inventory; wait 1; tap Supply box; tell v,102,mo,TOK_HUL_REB_LBR_MET_02:1;;PAR_FRAME:2; wait 1; tap Box/Open;"
            "wait 9; reads No room for more; reads Take all"},
        {"ItemCanHaveFivePrices",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,iac,cat.scrap.itms.1,Ore:1;;Rads:2;;Zyn:3;;Void:4;;Scrap:5; tell v,29,eil,scrap,8; reads +2"},
        {"PackCanContainCoinsToo",
            "bridge 3; wait 1; close; tap MoreCoins; wait 2; tell i,19,offers.pack_toolbox.coins,500;"
            "tell i,19,offers.pack_toolbox.grossCoins,500; tap Hale's toolbox; reads 500; reads Hull frame"},
        {"OpenPackStaysOpenWhenResourcesChange",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Hale's toolbox; reads old toolbox; set Ore 5; "
            "still old toolbox"},
        {"ReopenedStoreIgnoresACancellationOfTheLastVisit",
            "tap MoreCoins; reads Free: play money; key 27; wait 1; tap MoreCoins; wait 0.7; tell v,0,cct; "
            "still Free: play money"},
        {"StoreWithoutAnswerCanBeLoadedAgain",
            "unanswered c; tap MoreCoins; wait 32; reads could not be loaded; unanswered nothing; tap OK; wait 1;"
            "tap Try again; reads Free: play money; lacks Try again"},
        {"StoreWithoutOffersSaysSo",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1; tell v,19,ff,0; reads The offers could not be loaded"},
        {"PackWithoutAThemeHasAName",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,0,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"bonuses\":"
            "[{\"item\":\"PAR_PLATE\",\"quantity\":5}]}}}; reads Mixed pack"},
        {"CoinsOnSaleShowWhenTheSaleEnds",
            "bridge 3; wait 1; close; tell f,19,groupTimers.weekend.time,72200; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,0,{\"offers\":{\"coins_30\":{\"sku\":\"coins_30\",\"coins\":30,\"groupid\":\"weekend\"}}}; reads 20h"},
        {"CoinsOnSaleDisappearAfterTheSale",
            "bridge 3; wait 1; close; tell f,19,groupTimers.weekend.time,9; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,0,{\"offers\":{\"coins_30\":{\"sku\":\"coins_30\",\"coins\":777,\"groupid\":\"weekend\"}}}; reads 777;"
            "unanswered; wait 9; lacks 777; reads Free: play money"},
        {"PackWithCommanderXpDoesNotPromiseACommander",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,600,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"CMD_REB_02\",\"quantity\":1,\"offerType\":\"fleetCommanderXP\",\"targetLevel\":5}]}}};"
            "wait 1; tap Hale's toolbox; reads XP for Ilan Roe"},
        {"CommanderXpInAPackShowsTheNewLevel",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,600,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"CMD_REB_01\",\"quantity\":30,\"offerType\":\"fleetCommanderXP\",\"targetLevel\":4}]}}};"
            "wait 1; tap Hale's toolbox; wait 1; tap Mara Venn; reads Gains 750 XP and rises to level 3; reads Level 3"},
        {"BoughtCommanderXpIsNamedAsXp",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,600,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"CMD_REB_01\",\"quantity\":30,\"offerType\":\"fleetCommanderXP\",\"targetLevel\":4},"
            "{\"item\":\"BLU_HUL_REB_DES_MET_01\",\"quantity\":99}]}}};"
            "wait 1; unanswered; tap Card/Buy; reads Everything from the pack is in your inventory now; reads XP for Mara Venn; reads 15"},
        {"PackThatArrivesInABattleIsAnnouncedAfterIt",
            "fast-fleets; bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Hale's toolbox; wait 1; latency 4; tap OfferDetails(Clone)/Buy;"
            "wait 0.5; close; latency 0; fight FLT_02; battle; tough-ships; wait 8; lacks Everything from the pack is in your inventory now; win;"
            "pull 640 330 655 335; wait 3; drop; still Victory; lacks Everything from the pack is in your inventory now; wait 5; reads Everything from the pack is in your inventory now"},
        {"OpenProfileShowsANewRank",
            "bridge 3; wait 1; close; tap Avatar; reads Unranked; tell s,3,vipRank,FURNITURE; reads Best customer"},
        {"PackWithAllPiecesSaysThatItIsComplete",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,600,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"BLU_HUL_REB_DES_MET_01\",\"quantity\":99}]}}};"
            "wait 1; tap Hale's toolbox; reads Trident blueprint; reads Complete"},
        {"OpenPackClosesWithItsStall",
            "bridge 3; wait 1; close; set Ore 9000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,PAR_PLATE:1;;PAR_CHIP:2;;PAR_FRAME:1; tell v,29,eil,scrap,8; wait 1;"
            "tap Hardened plate; wait 1; tap Holds/More; wait 1; set Ore 9001; still Close; tell i,29,cat.scrap.enabled,0;"
            "reads finish your work sooner; lacks Close"},
        {"OpenPackClosesWhenItsOfferEnds",
            "bridge 3; wait 1; close; unanswered c; tap MoreCoins; wait 1;"
            "tell v,19,off,0,6,{\"offers\":{\"pack_toolbox\":{\"sku\":\"pack_toolbox\",\"visual\":\"PACK_TOOLBOX\",\"bonuses\":"
            "[{\"item\":\"PAR_CHIP\",\"quantity\":5}]}}};"
            "wait 1; tap Hale's toolbox; reads old toolbox; wait 5; lacks old toolbox"},
        {"ClaimedGiftOnASlowServerIsShownAsOnItsWay",
            "gifts 1; reload; wait 2; tap Your; wait 1; latency 3; tap Claim; wait 1; reads On its way; reads Ready in 19h"},
        {"PurchaseOnASlowServerIsShownAsWaiting",
            "bridge 3; wait 1; close; set Ore 9000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Hardened plate; wait 1;"
            "latency 3; tap Buy; wait 1; reads Waiting for the server; wait 5; lacks Waiting for the server"},
        {"NoticeOfAnOfferStaysAfterItWasOpened",
            "bridge 3; wait 1; close; tell v,29,oi,o1,scrap,ACTIVITY_SECTOR_900; tell v,29,ot,o1,600; tell v,29,eoo,o1;"
            "tap Mirror; reads Hardened plate; close; wait 1; reads Mirror; tell v,29,doi,o1; lacks Mirror"},
        {"BoxFromTheGiftsNamesItsGift",
            "gifts 6; reload; wait 2; tap Your; wait 1; tap Claim; reads Your seventh gift\nCaptain's chest"},
        {"BoxFromAnOfferIsShownAsBought",
            "bridge 3; event-day 3; wait 30; reads See other offers; tap Buttons/Buy; wait 3; reads Your purchase"},
        {"BoxThatArrivesInTheMarketIsNotShownAsBought",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Time tokens; wait 1; grant BOX_MISS_01 1;"
            "wait 2; lacks Tap to open; close; reads Tap to open; lacks Your purchase"},
        {"LateBoxFromTheMarketIsShownAsBought",
            "bridge 3; wait 1; close; set Ore 9000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Parts from an attic; wait 1;"
            "latency 6; tap Buy; wait 9.6; tap OK; reads Your purchase"},
        {"ContentsOfABoxAreShownAfterARaidNotice",
            "mission MIS_NAV_TEC_13; close; unanswered c; tell t,9300,BOX_MISS_01; tell i,9300,count,1; tap Inventory; wait 1;"
            "tap Supply box; wait 1; tap Box/Open; wait 2; raiders 2; wait 1; tell v,9300,mo,COR_SPARK:1; wait 7; tap Later;"
            "still Take all; still Spark core"},
        {"UnansweredTakingFromABoxIsReported",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; tap Box/Open; wait 1; key 27; wait 0.5; key 27; wait 0.5; key 27;"
            "wait 0.5; key 27; wait 0.5; key 27; wait 0.5; key 27; wait 0.5; silence; tap Take all; wait 10; reads No answer yet"},
        {"RepeatedAnswerDoesNotReopenTheStore",
            "bridge 3; wait 1; close; tap MoreCoins; wait 0.3; close; tell v,19,bc; wait 1; lacks Found in a coat"},
        {"SeveralShipsCanBeOnSale",
            "bridge 3; wait 1; close; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tell t,901,SALE_HALBERD; tell i,901,remaining,900;"
            "wait 1; tap Ship for sale; reads Pike · Version I; tap Next ship; reads Halberd; tap Next ship; reads Pike"},
        {"LongerOfTwoSalesOfAShipIsAnnounced",
            "bridge 3; wait 1; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600; reads 59m left;"
            "tell t,901,SALE_PIKE; tell i,901,remaining,1200; wait 1; tell v,900,d; reads 19m left"},
        {"PurchaseNoticeNamesTheBoughtShip",
            "bridge 3; wait 1; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tell t,901,SALE_HALBERD;"
            "tell i,901,remaining,900; tap Ship for sale; wait 1; tap ShipPack(Clone)/Buttons/Buy; tap yes; wait 1;"
            "tap Next ship; reads Halberd; tell v,900,pss; key 27; reads A ship for you; reads +1 Pike; lacks +1 Halberd"},
        {"ShipOrderedAsItsSaleEndsIsReportedAsUnanswered",
            "bridge 3; wait 1; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tell i,900,cost.Ore,5;"
            "tap Ship for sale; wait 1; tap ShipPack(Clone)/Buttons/Buy; wait 1; tell v,900,d;"
            "still Waiting for the server; wait 10; reads No answer yet"},
        {"PackOfSeveralShipsShowsTheirNumber",
            "bridge 3; wait 1; close; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tell i,900,type.shipCount,4; wait 1;"
            "tap Ship for sale; reads Number of ships; tell i,900,type.shipCount,1; lacks Number of ships"},
        {"ShipWithUnknownPriceMustBeConfirmed",
            "bridge 3; wait 1; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600;"
            "tap Ship for sale; wait 1;"
            "tap ShipPack(Clone)/Buttons/Buy; reads The price could not be loaded; tap yes; tell v,900,pss; reads A ship for you"},
        {"ShipWithUnknownPriceIsConfirmedOverTheStore",
            "bridge 3; wait 1; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tap MoreCoins; wait 1;"
            "tap Details; wait 1; tap ShipPack(Clone)/Buttons/Buy; reads The price could not be loaded"},
        {"UnconfirmedPaymentIsDeliveredAtTheNextStart",
            "service post_googlepayment refused; tap MoreCoins; wait 1; tap Card/Buy; reads don't buy again; tap OK;"
            "service post_googlepayment usual; reload; reads Your purchase has arrived; tap OK; reads 70"},
        {"UnconfirmedPaymentIsReportedAfterLeavingTheStore",
            "service post_googlepayment refused; tap MoreCoins; wait 1; latency 3; tap Card/Buy; wait 0.5; close; wait 5;"
            "reads don't buy again"},
        {"PaymentWithoutAnAnswerIsShownInTheReopenedStore",
            "tap MoreCoins; wait 1; device billing silent; tap Card/Buy; close; wait 1; tap MoreCoins; reads hasn't answered yet"},
        {"ShipWithoutADiscountShowsNone",
            "bridge 3; wait 1; close; tell t,900,SALE_PIKE; tell i,900,remaining,3600; reads left; lacks % off;"
            "tell i,900,discount,20; reads 20% off"},
        {"UnknownKindOfDiscountIsDescribed",
            "level 6; reload; wait 2; close; tell v,14,ppa,x; tell s,14,act.x.rawTheme,ACTIVITY_SECTOR_1200;"
            "tell s,14,act.x.mods.0.cat,max_ships; tell s,14,act.x.mods.0.currency,cost; tell f,14,act.x.mods.0.multiplier,0.8;"
            "tell i,14,act.x.modCount,1; tell v,14,tm,x,300,900,600,600; tell v,14,end,x; reads Begins in 4m;"
            "tap Low Tide; reads Some work gets 20% faster or cheaper. Begins in 4m"},
        {"ConfirmingAnOfferThatHasEndedBuysNothing",
            "bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; close;"
            "tell v,29,iac,cat.scrap.itms.1,Coins:40; tell v,29,eil,scrap,8; tell i,29,iam.item.index,1;"
            "tell s,29,iam.item.categoryId,scrap; tell s,29,iam.id,a; tell s,29,saleNotifTheme,NOTIF_CRATE;"
            "tell s,29,saleNotifType,closable; wait 40; tap Buttons/Pay; reads Pay with coins; tell s,29,iam.id,; wait 1; tap Confirm;"
            "reads Nothing was bought"},
        {"ItemThatHasLostItsRoomMeanwhileIsNotBought",
            "bridge 3; wait 1; close; set Coins 500; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; unanswered c;"
            "tell v,29,ict,cat.scrap.itms.1,Rads:500;;Ore:100; tell v,29,iac,cat.scrap.itms.1,Coins:40; tell v,29,eil,scrap,8;"
            "wait 1; tap 500; wait 1; tap Details/Pay; reads Pay with coins; tell i,5,max,1200; wait 1; tap Confirm;"
            "reads You would lose 300; wait 1; set Rads 99999; tap yes; reads You would lose 500; wait 1; set Ore 99999; tap yes;"
            "reads Nothing was bought; lacks Waiting for the server"},
        {"ResourcesAreSoldOnceTheirStoreArrives",
            "bridge 3; wait 1; close; tell t,18,RateGameTracker; tap MoreCoins; wait 1; tap Resources; wait 1; tell t,18,Store;"
            "tell i,18,obj.STO_Ore_2000.id,1; tell i,18,obj.STO_Ore_2000.cost,-5; tell v,18,s; reads 2,000"},
        {"ItemSoldForALimitedTimeDisappears",
            "bridge 3; close; wait 1; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell s,29,cat.scrap.itms.1.inv,week;"
            "tell v,29,invt,week,0,8; tell v,29,eil,scrap,8; wait 1; tap Hardened plate; reads In stock for; wait 8;"
            "reads The market is closed at the moment"},
        {"RequiredFleetLevelCoversNoTimeLimit",
            "bridge 3; close; wait 1; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell s,29,cat.scrap.itms.1.inv,week;"
            "tell i,29,cat.scrap.itms.1.market.docked,1; tell i,29,cat.scrap.itms.1.dockedMin,3; tell v,29,invt,week,3000,8000;"
            "tell v,29,eil,scrap,8; wait 1; tap Hardened plate; reads Dock a fleet of level 3; lacks Available in"},
        {"ProtectionIsSoldAgainOnceItEnds",
            "mission MIS_NAV_TEC_13; close; tell i,3,protection,9; tap MoreCoins; wait 1; tap Resources; reads No raids for;"
            "wait 9; lacks No raids for"},
        {"BuyerOfProtectionReadsWhatEndsIt",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap MoreCoins; wait 1; tap Resources; wait 1; drag 1100 600 100 600; wait 1;"
            "press 1120 730; reads This ends early if you attack another player"},
        {"ProtectionIsNotSoldWhileRaidersApproach",
            "size 1280 800; mission MIS_NAV_TEC_13; close; tap MoreCoins; wait 1; tap Resources; wait 1; drag 1100 600 100 600; wait 1;"
            "press 1120 730; reads Pay with coins; raiders 2; tap Later; wait 1; tap Confirm; still Raiders are already on their way; reads Too late;"
            "lacks No raids for"},
        {"MarketPurchaseIsListedInTheNews",
            "mission MIS_NAV_TEC_13; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Hardened plate; wait 1;"
            "tap Body/Buy; wait 3; close; tap Avatar; wait 1; tap What happened; reads You have bought 5 x Hardened plate"},
        {"PurchaseOfAReadyShipIsListedInTheNews",
            "bridge 4; level 10; event-day 6; close; tap MoreCoins; wait 1; tap Week/Info; wait 1; tap ShipPack(Clone)/Buttons/Buy;"
            "wait 3; close; tap Avatar; wait 1; tap What happened; reads You have bought a pack: A ready-made ship"},
        {"LootOfInstantVictoriesIsListedInTheNews",
            "fast-fleets; set Coins 500; blitz FLT_02; wait 12; tap Right/Often; tap Confirm; wait 3; tap Right/Once; tap Confirm; wait 3;"
            "key 27; wait 1; tap Avatar; wait 1; tap What happened; reads Instant victories: 1; reads x Ore"},
        {"MissingCoinsForABlueprintLeadToTheStore",
            "bridge 4; close; tap Blueprints; wait 1; tap Buy/Content/Buy; reads Get coins"},
        {"MissingCoinsInAFrontDialogLeadToTheStore",
            "bridge 4; event-day 3; set-all BLU_ 3; set Coins -30; close; hunt 300; wait 2; close; tap Thornback hunt; wait 2; tap Targets;"
            "wait 1; tap +2; wait 1; tap Drone bay blueprint; wait 1; tap Buy/Content/Buy; wait 1; tap Get coins; reads Found in a coat;"
            "lacks Builds drones"},
        {"MissingCoinsForAShipLeadBackToTheStore",
            "bridge 4; close; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600; tell i,900,cost.Coins,900; tap MoreCoins;"
            "wait 1; tap Details; wait 1; tap ShipPack(Clone)/Buttons/Pay; wait 1; tap Get coins; lacks Comes with all its parts"},
        {"LinkFromTheStoreShowsItsTarget",
            "bridge 3; close; tap MoreCoins; reads Found in a coat; link launch=itemmarket&category=scrap; reads Most of them cost ore"},
        {"NewOffersAreSeenThoughTheirPageIsMissing",
            "bridge 3; close; tell v,29,smp,; tell i,20,hasNewOffers,77; reads 77; tap MoreCoins; wait 1; close; reads Build;"
            "lacks 77"},
        {"ReadyShipCanOnlyBeBoughtWhereItIsShown",
            "bridge 4; close; event-day 5; tap MoreCoins; reads Buy ship; wait 1; press 118 375; lacks Buy ship"},
        {"PriceOfAReadyShipCanComeFromItsDefinition",
            "bridge 4; set Coins 1000; close; tell t,900,SALE_PIKE; tell i,900,type.cost,250; tell t,900,SALE_PIKE;"
            "tell i,900,remaining,3600; wait 1; lacks off; tap Ship for sale; reads 250; wait 1;"
            "tap Buttons/Pay; reads Pay with coins"},
        {"PayingForAMissingShipBuysNothing",
            "bridge 4; set Coins 1000; close; tell t,900,SALE_PIKE; tell i,900,type.cost,250; tell t,900,SALE_PIKE;"
            "tell i,900,remaining,3600; tap MoreCoins; wait 1; tap Week/Pay; reads Pay with coins; tell v,900,d; wait 1; tap Confirm;"
            "reads Nothing was bought"},
        {"MarketRefusalDuringABattleIsShownAfterIt",
            "bridge 3; wait 1; close; set Ore 9000; fast-fleets; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Hardened plate; wait 1;"
            "unanswered c; tap Buy; wait 0.3; close; unanswered; fight FLT_02; battle; wait 1;"
            "tell v,29,iac,cat.scrap.itms.1,Ore:9999; tell v,29,eil,scrap,8; wait 2; lacks Nothing was bought; still Retreat; win;"
            "wait 6; reads Nothing was bought"},
        {"FailedShipPurchaseDuringABattleIsShownAfterIt",
            "bridge 3; wait 1; close; fast-fleets; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600;"
            "tap Ship for sale; wait 1;"
            "tap ShipPack(Clone)/Buttons/Buy; tap yes; wait 0.5; close; unanswered; fight FLT_02; battle; wait 3; tell v,900,pf; "
            "still Retreat; win; wait 6; reads Nothing was charged"},
        {"FailedShipPurchaseNamesTheShip",
            "bridge 3; wait 1; close; set Coins 50; unanswered c; tell t,900,SALE_PIKE; tell i,900,remaining,3600;"
            "tell i,900,cost.Coins,1; tap Ship for sale; wait 1; tap ShipPack(Clone)/Buttons/Pay; wait 1;"
            "tell i,900,cost.Coins,30; wait 1; tap Confirm; reads Nothing was bought; lacks A ready-made ship"},
        {"FailedShipPurchaseIsShownOverTheStore",
            "bridge 4; close; event-day 5; tap MoreCoins; wait 1; tell v,101,pf; reads Nothing was charged"},
        {"CompleteBlueprintIsSoldOnce",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,BLU_HUL_REB_DES_MET_01:99; tell v,29,iac,cat.scrap.itms.1,Ore:4; tell v,29,eil,scrap,8;"
            "wait 1; tap Trident blueprint; still 1 / 1; lacks 1 / 9"},
        {"KnownBlueprintIsNotSoldInPieces",
            "bridge 4; wait 1; close; tell i,BLU_HUL_REB_DES_MET_01,cur,1; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1;"
            "tell v,29,ict,cat.scrap.itms.1,BLU_HUL_REB_DES_MET_01:3; tell v,29,iac,cat.scrap.itms.1,Ore:4; tell v,29,eil,scrap,8;"
            "wait 1; tap Trident blueprint; reads You already have this blueprint"},
        {"MineForSaleShowsItsYield",
            "bridge 3; wait 1; close; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tell v,29,ict,cat.scrap.itms.1,OreMineB:1;"
            "tell v,29,eil,scrap,8; wait 1; tap Ore mine; reads Digs 2,000 ore"},
        {"ParcelNoticeReturnsWhenNoticesAreEnabled",
            "tell i,20,eng.p.contentLen,1; tell s,20,eng.p.itms.0.type,>!/objects.PAR_CHIP; tell i,20,eng.p.itms.0.quantity,7;"
            "tell v,20,edt,p,,; tell v,20,edf,p,600; reads A gift; wait 4; tap Avatar; tap Settings; wait 1; tap Notifications in the game;"
            "close; lacks A gift; tap Avatar; tap Settings; wait 1; tap Notifications in the game; close; reads A gift"},
        {"PartsOfAShownShipCanBeInspected",
            "grant TOK_WEA_REB_HUL_GRA_01_01 3; wait 1; close; tap Inventory; wait 1; tap Where is it?; wait 1; tap Upper/HullSlot(Clone);"
            "reads Common"},
        {"ItemsOfABoxAreNotLostWithoutAQuestion",
            "set-all PAR_ 1; close; tell i,PAR_FRAME,lifeTimeCap,1; tell t,991,PAR_FRAME; tell i,991,lifeTimeCount,1; unanswered c;"
            "grant BOX_MISS_01 1; wait 2; tell v,100,mo,PAR_FRAME:2;;PAR_CHIP:3; wait 2; press 640 400; wait 1; press 640 400;"
            "wait 1; press 640 400; wait 1; tap Take all; reads you lose that part; tap Cancel; still Leave in the box"},
        {"BoxWithUnknownContentsSaysSoAtOnce",
            "unanswered my; grant BOX_MISS_01 1; tap Open later; wait 1; tap Inventory; wait 1; tap Contents; wait 1;"
            "tell v,-1,my,BOX_MISS_01,0,,; reads The contents are a surprise"},
        {"ContentsOfBoxesAreShownThoughThePlayerLeaves",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; latency 3; tap Open all boxes; wait 1; key 27; wait 8; close;"
            "reads You got these items"},
        {"ContentsOfBoxesReturnAfterAnAccidentalTap",
            "mission MIS_NAV_TEC_13; close; tap Inventory; wait 1; latency 3; tap Open all boxes; wait 1; key 27; wait 5; close;"
            "reads You got these items; press 640 700; lacks You got these items; reads You got these items"},
        {"ContentsOfTwoSetsOfBoxesAreBothShown",
            "mission MIS_NAV_TEC_13; close; grant BOX_CRAFT_01 2; grant BOX_CRAFT_02 2; tap Inventory; wait 1; latency 3;"
            "tap Sealed vault; wait 1; tap Quantity/More; tap Box/Open; wait 1; key 27; wait 5; tap Tinker's crate; wait 1;"
            "tap Quantity/More; tap Box/Open; wait 1; key 27; wait 5; close; reads You got these items; wait 1; key 27;"
            "lacks You got these items; reads You got these items"},
        {"PurchaseThatDoesNotBeginCanBeRepeated",
            "close; tap MoreCoins; wait 1; tap Coins; wait 2; unanswered put_googlepayment; tap Free: play money; wait 31;"
            "reads could not be started; tap OK; unanswered; wait 2; tap Free: play money; reads +30 Coins"},
        {"NoticeOfASaleShowsHowLongItLasts",
            "bridge 4; close; tell f,20,saleTimeRemaining,259000; tell s,20,saleNotifType,persistent; reads Ends in 2d 23h;"
            "tell f,20,saleTimeRemaining,0; reads Only for a short time"},
        {"NoticeOfASaleEndsWithTheSale",
            "bridge 4; close; tell f,20,saleTimeRemaining,8; tell s,20,saleNotifType,persistent; reads Offer; wait 8; lacks Offer;"
            "tell s,20,saleNotifType,persistent; reads Offer"},
        {"OfferWithoutAnEndShowsNoTime",
            "bridge 4; close; tell v,29,oi,abc,scrap,ACTIVITY_SECTOR_1200; tell v,29,eoo,abc; reads Only for a short time"},
        {"LevelWithoutABoxIsNotNamedOnALaterOne",
            "bridge 4; close; tell vp,1893456000000,1,|,0,lu,9; wait 12; close; grant BOX_MISS_01 1;"
            "reads Tap to open; lacks Reward for level 9"},
        {"EachBoxNamesItsOwnMission",  // the second reward comes while the first one's box is open
            "close; grant BOX_MISS_01 2; tell s,17,MIS_NAV_BAT_02.state,claim; reads Reward for “More scouts”;"
            "tell s,17,MIS_CON_UPG_01.state,claim; still Reward for “More scouts”; tap Open later;"
            "reads Reward for “A bigger bridge”"},
    }),
    ServerLineCase::NameOf);

}  // namespace qd
