// Sends all commands of the text channels through a real connection, and checks what the server receives.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

// Pairs a call with the line that the server must receive for it. The call is only stored while a
// table is built; nothing is sent until ExpectLines runs the rows from top to bottom.
struct Row {
    // Only a view, so the text must outlive the table, as string literals do. A prefix that all
    // rows share is left out here and passed to ExpectLines instead.
    std::string_view Line;
    // The lambdas catch the channel by reference, so the channel has to exist until ExpectLines
    // has returned.
    std::function<void()> Say;
};

// Makes all the calls first and compares afterwards, so the order is checked along with the text:
// row i must have caused line i, and each call must cause exactly one line. The prefix goes before
// each expected line. With "map 10: " the row "x" stands for "map 10: x".
void ExpectLines(SignedIn& session, std::span<const Row> rows, std::string_view prefix = {}) {
    for (const Row& row : rows) row.Say();
    // Taking the lines also removes them from the session's record. The tests build on this when
    // they check after the table that a further call says nothing.
    const std::vector<std::string> said = session.TakeSaid();
    // Has to stop here on a mismatch, because the loop below uses the row numbers as indexes into
    // said and would read past the end of a shorter list. A failed ASSERT leaves only this
    // function, so the calling test still goes on with its next statement.
    ASSERT_EQ(said.size(), rows.size());
    // EXPECT lets the loop finish, so one run shows all the lines that differ. When a row is
    // wrong, its number in the failure text is also its place in the table, counted from 0.
    for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(said[i], std::string(prefix) + std::string(rows[i].Line));
}

}  // namespace

// Covers the orders of the base channel. Two shapes are common: a command word with its arguments
// after spaces, as in "dif platform deviceType", and "c" with an object's id and a verb, whose
// arguments follow after commas, as in "c objectId m,11,12,13". String arguments mostly repeat
// their own role, and the numbers of one call differ from each other, so a swapped pair shows up
// in the line.
TEST(BaseGatewayConnection, SendsOrdersInTheServersFormat) {
    // Locals are destroyed in reverse order: the handle of the channel goes first, then that of
    // the session, and the gateway on which the session was built goes last. Keep this order when
    // adding objects that use one another.
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    // Signing in has to work before a channel can be checked, so a failure ends the test here
    // instead of showing up again as a wrong line count further down.
    ASSERT_TRUE(session->Enter());
    // The channel is built on the provider of the signed-in session. That is why its lines turn up
    // in the session's record, where ExpectLines collects them.
    auto channel = New<BaseGatewayConnection>(*session->Provider);
    // Flags are not written in one uniform way, so look at the row before copying a pattern. Build
    // adds "1" for true and nothing for false, ViewBase writes "1" or "0", and Accept knows three
    // cases: "y" without an argument, "y,1" and "y,0". Missing values also shorten the line: an
    // empty hull type gives "clrt" without a space at the end, and an empty list gives "c id
    // gft,7", where the list a, b gives "c id gft,7,a:b".
    BaseGatewayConnection& base = *channel;
    // Some rows show how text is fitted to the format. In names each space becomes an underscore,
    // so "Ann B  C" is sent as "Ann_B__C", and in the bookmark "1,2" becomes "1_2". In a private
    // message the recipient's name loses its line break and commas, "Eve\ns,k,p" turning into
    // "Eveskp", while the message itself travels as Base64, "hi" as "aGk=". The leaderboard query
    // drops the space from "lb 1" but turns a line break into a space. DebugCommand sends its text
    // as it is, comma and spaces included.
    const Row ROWS[] = {
        // clang-format off
        {"c playerId", [&] { base.ConnectToBase("playerId"); }},
        {"ping", [&] { base.Ping(); }},
        {"vb 1", [&] { base.ViewBase(true); }},
        {"vb 0", [&] { base.ViewBase(false); }},
        {"f", [&] { base.Refresh(); }},
        {"dif platform deviceType", [&] { base.SendDeviceType("platform", "deviceType"); }},
        {"bcn", [&] { base.SendLeftBase(); }},
        {"chatlang lang", [&] { base.SetChatLanguage("lang"); }},
        {"scs key,value", [&] { base.ChangeClientSetting("key", "value"); }},
        {"cn Ann_B__C", [&] { base.ChangePlayerName("Ann B  C"); }},
        {"qn Ann_B", [&] { base.ValidatePlayerName("Ann B"); }},
        {"iq plId info", [&] { base.InfoQuery("plId", "info"); }},
        {"rbr", [&] { base.RequestAttackReport(); }},
        {"ral", [&] { base.RequestRecentAttackers(); }},
        {"rfe", [&] { base.RequestFeedEvents(); }},
        {"cfe", [&] { base.ConfirmEventsReceived(); }},
        {"qwt index 12", [&] { base.RequestWhatsNew("id", "index", 12); }},
        {"onf", [&] { base.SetNewsFeedOpenedOnLogin(); }},
        {"fpvp", [&] { base.TrackedFirstPVP(); }},
        {"fbd", [&] { base.TrackedFirstBuilding(); }},
        {"fshp", [&] { base.TrackedFirstShip(); }},
        {"drd key", [&] { base.RequestDamageResistance("key"); }},
        {"c id rp", [&] { base.RequestPlatformAchievements("id"); }},
        {"c id t,code", [&] { base.Trigger("id", "code"); }},
        {"c id r,responseId", [&] { base.ResumeScript("id", "responseId"); }},
        {"c id ret,responseId,data", [&] { base.ReturnScriptVariable("id", "responseId", "data"); }},
        {"c id ver,11", [&] { base.SendClientScriptVersion("id", 11); }},
        {"c instanceId prt,key", [&] { base.RequestPreventTutorialTrigger("instanceId", "key"); }},
        {"gettut", [&] { base.RequestTutorialVersion(); }},
        {"getskip", [&] { base.RequestSkipButtonState(); }},
        {"skp", [&] { base.SkipTutorial(); }},
        {"debug me, please", [&] { base.DebugCommand("debug me, please"); }},
        {"n objectTypeId 1", [&] { base.Build("objectTypeId", true); }},
        {"n objectTypeId", [&] { base.Build("objectTypeId", false); }},
        {"c objectId b,objectTypeId,1", [&] { base.BuildVia("objectId", "objectTypeId", true); }},
        {"c objectId b,objectTypeId", [&] { base.BuildVia("objectId", "objectTypeId", false); }},
        {"c objectId b,buildObjectId", [&] { base.BuildInst("objectId", "buildObjectId"); }},
        {"c objectId m,11,12,13", [&] { base.Move("objectId", 11, 12, 13); }},
        {"c objectId u,1", [&] { base.Upgrade("objectId", true); }},
        {"c objectId u", [&] { base.Upgrade("objectId", false); }},
        {"c objectId r", [&] { base.Recycle("objectId"); }},
        {"c objectId r,11", [&] { base.Scrap("objectId", 11); }},
        {"c objectId rd", [&] { base.RecycleRequest("objectId"); }},
        {"c objectId cr", [&] { base.CancelRequest("objectId"); }},
        {"c objectId t,process,tokenId", [&] { base.ApplyTimeToken("objectId", "process", "tokenId"); }},
        {"c objectId a,process", [&] { base.AccelProcess("objectId", "process"); }},
        {"c objectId c,process", [&] { base.CancelProcess("objectId", "process"); }},
        {"c objectId h,process", [&] { base.RequestHelpProcess("objectId", "process"); }},
        {"c objectId e", [&] { base.Edit("objectId"); }},
        {"c objectId v,the_key,my_fleet", [&] { base.Property("objectId", "the key", "my fleet"); }},
        {"c objectId q", [&] { base.Query("objectId"); }},
        {"c objectId b", [&] { base.Bank("objectId"); }},
        {"c objectId ba", [&] { base.BankAll("objectId"); }},
        {"c objectId c", [&] { base.Cancel("objectId"); }},
        {"c objectId y", [&] { base.Accept("objectId"); }},
        {"c objectId y,1", [&] { base.Accept("objectId", true); }},
        {"c objectId y,0", [&] { base.Accept("objectId", false); }},
        {"c objectId uc", [&] { base.UpdateCompleted("objectId"); }},
        {"c objectId tm", [&] { base.TriggerModuleUpgradeMission("objectId"); }},
        {"c objectId pr", [&] { base.PurchaseResources("objectId"); }},
        {"nr objType", [&] { base.PurchaseResourcesForNewModule("objType"); }},
        {"c objectId prr,techId", [&] { base.PurchaseResourcesForResearch("objectId", "techId"); }},
        {"dp depType", [&] { base.PurchaseDependencyItem("depType"); }},
        {"bp bluType", [&] { base.CompleteBlueprint("bluType"); }},
        {"ra", [&] { base.RepairAllBase(); }},
        {"c id crf,recipeId,0", [&] { base.CraftItem("id", "recipeId", false); }},
        {"c id prc,recipeId", [&] { base.PurchaseResourcesAndCraft("id", "recipeId"); }},
        {"c id sri,itemId,resourceType,13", [&] { base.ScrapRIConfirm("id", "itemId", "resourceType", 13); }},
        {"c id st,itemId,resourceType,13", [&] { base.ScrapTokenConfirm("id", "itemId", "resourceType", 13); }},
        {"c objectId g", [&] { base.RequestBattleLogDetails("objectId"); }},
        {"c objectId g,respId", [&] { base.RequestBattleLogDetailsRep("objectId", "respId"); }},
        {"c id r,objToMarkRead", [&] { base.MarkRead("id", "objToMarkRead"); }},
        {"c id r,objMinID,objMaxID", [&] { base.MarkReadMinMax("id", "objMinID", "objMaxID"); }},
        {"c objectId e,slot,toObjectId", [&] { base.Equip("objectId", "slot", "toObjectId"); }},
        {"c objectId e,fleet,slot,toObjectId", [&] { base.FleetEquip("objectId", "fleet", "slot", "toObjectId"); }},
        {"c objectId e,editObjectId", [&] { base.EditInst("objectId", "editObjectId"); }},
        {"c objectId f,editObjectId", [&] { base.RefitInst("objectId", "editObjectId"); }},
        {"c objectId fm,editObjectId", [&] { base.RefitOverMassInst("objectId", "editObjectId"); }},
        {"c objectId u,tokenId", [&] { base.UpgradeShip("objectId", "tokenId"); }},
        {"ry lf,fleetId", [&] { base.Launch("fleetId"); }},
        {"ry la,fleetId", [&] { base.LaunchAll("fleetId"); }},
        {"ry lf,fleetId,command", [&] { base.LaunchWithCommand("fleetId", "command"); }},
        {"c runthroughId tlcbr,fleetId", [&] { base.LaunchFleetForTLC("fleetId", "runthroughId"); }},
        {"c objectId rc", [&] { base.Recall("objectId"); }},
        {"c objectId fn,formation", [&] { base.Formation("objectId", "formation"); }},
        {"c objectId d,fleetId", [&] { base.Defend("objectId", "fleetId"); }},
        {"c objectId f,fleetId,12", [&] { base.Repair("objectId", "fleetId", 12); }},
        {"c objectId mf,fleetId", [&] { base.RepairMeta("objectId", "fleetId"); }},
        {"c objectId prf,fleetId", [&] { base.PurchaseRepairResources("objectId", "fleetId"); }},
        {"c instanceId af,fleetId", [&] { base.AssignFleetCommander("instanceId", "fleetId"); }},
        {"clrt hullType", [&] { base.ClearTemplateHull("hullType"); }},
        {"clrt", [&] { base.ClearTemplateHull(""); }},
        {"c id gft,7,a:b", [&] { base.GetFleetTemplates("id", 7, std::vector<std::string>{"a", "b"}); }},
        {"c id gft,7", [&] { base.GetFleetTemplates("id", 7, {}); }},
        {"esft 10", [&] { base.GetEventSectorFleetTemplates(10); }},
        {"ftb type", [&] { base.RequestLocateSpecificFleet("type"); }},
        {"fttag tags type", [&] { base.RequestLocateSpecificFleetWithTags("tags", "type"); }},
        {"lb playerId", [&] { base.LocatePlayerBaseById("playerId"); }},
        {"bm my_place 11 -12 13 1_2 1", [&] { base.Bookmark("my place", 11, -12, 13, "1,2"); }},
        {"bm objectType tags 12 1", [&] { base.BookmarkTag("objectType", "tags", 12); }},
        {"qr", [&] { base.QueryRelocate(); }},
        {"rl friendId planet", [&] { base.Relocate("friendId", "planet"); }},
        {"rl", [&] { base.RelocateRandom(); }},
        {"prl", [&] { base.PurchaseRelocate(); }},
        {"fpl planetIdList", [&] { base.FilterFriendsPlanetsListForRelocation("planetIdList"); }},
        {"s", [&] { base.Store(); }},
        {"rs", [&] { base.RepairAllStore(); }},
        {"cs", [&] { base.CoinStore(); }},
        {"c objectId c", [&] { base.CloseStore("objectId"); }},
        {"c storeInstanceId p,purchaseId", [&] { base.PurchaseFromStore("storeInstanceId", "purchaseId"); }},
        {"c storeInstanceId p,purchaseId,12", [&] { base.PurchaseFromStoreQuantity("storeInstanceId", "purchaseId", 12); }},
        {"c storeInstanceId pd,purchaseId", [&] { base.PurchaseFromStoreDirect("storeInstanceId", "purchaseId"); }},
        {"c id l,group", [&] { base.List("id", "group"); }},
        {"isid", [&] { base.RequestIncrementStoreSessionId(); }},
        {"c buyCoinsId go,requestId", [&] { base.GetPaymentOffers("buyCoinsId", "requestId"); }},
        {"ct 10", [&] { base.CancelCoinPurchaseTransaction(10); }},
        {"ft 10", [&] { base.CompleteCoinPurchaseTransaction(10); }},
        {"c instanceId gl", [&] { base.RequestVIPIncentivesList("instanceId"); }},
        {"c instanceId gsl", [&] { base.RequestVIPIncentivesShortList("instanceId"); }},
        {"c id ps", [&] { base.SetPacksSeen("id"); }},
        {"c instanceId buy,11", [&] { base.BuyBlitz("instanceId", 11); }},
        {"c instanceId exit", [&] { base.ExitBlitz("instanceId"); }},
        {"c objectId o", [&] { base.OpenMysteryBox("objectId"); }},
        {"cab boxList", [&] { base.OpenAllMysteryBoxes("boxList"); }},
        {"cmb 11 boxList", [&] { base.OpenMultipleMysteryBoxes("boxList", 11); }},
        {"tcmb 11 boxList", [&] { base.TestMysteryBoxesProps("boxList", 11); }},
        {"c objectId cla", [&] { base.ClaimAllMysteryBoxItems("objectId"); }},
        {"c objectId rf", [&] { base.RefundMysteryBox("objectId"); }},
        {"c objectId r", [&] { base.DestroyMysteryBox("objectId"); }},
        {"c storeId my,mysteryBox", [&] { base.GetMysteryBoxData("storeId", "mysteryBox"); }},
        {"my mysteryBox", [&] { base.GetMysteryBoxData("mysteryBox"); }},
        {"lto tableName", [&] { base.GetLootTableOverrideData("tableName"); }},
        {"c id rer,item", [&] { base.RefreshEngagementReward("id", "item"); }},
        {"c id cer,item", [&] { base.ClaimEngagementReward("id", "item"); }},
        {"tos groupId 11", [&] { base.SetTriggedrOfferSeen("groupId", 11); }},
        {"cbvi 10", [&] { base.CheckTriggeredOffer(10); }},
        {"c objectId cl,missionId,1", [&] { base.ClaimMission("objectId", "missionId", true); }},
        {"c objectId re,missionId", [&] { base.ReadMission("objectId", "missionId"); }},
        {"c objectId se,missionId", [&] { base.SeeCompletedMission("objectId", "missionId"); }},
        {"c objectId re", [&] { base.ReadAll("objectId"); }},
        {"c objectId r,eventId", [&] { base.ReadEvent("objectId", "eventId"); }},
        {"c id cz,prizeId,12", [&] { base.ClaimEventPrize("id", "prizeId", 12); }},
        {"c id cp,11", [&] { base.ConvertEventPoints("id", 11); }},
        {"c id fa,faction", [&] { base.SetFaction("id", "faction"); }},
        {"c id atk", [&] { base.TriggerAttack("id"); }},
        {"c eventId lp", [&] { base.ListPrizes("eventId"); }},
        {"c eventId lp,group", [&] { base.ListPrizes("eventId", "group"); }},
        {"c eventId lgp,group", [&] { base.ListAWLeaderboardPrizes("eventId", "group"); }},
        {"c warId ur", [&] { base.RequestWarRankUpdate("warId"); }},
        {"c warId usp", [&] { base.RequestCivilWarSectorPointsUpdate("warId"); }},
        {"c warId uap", [&] { base.RequestCivilWarAlliancePointsUpdate("warId"); }},
        {"c warId uas", [&] { base.RequestAllianceWarAllianceShardPointsUpdate("warId"); }},
        {"c warId uao", [&] { base.RequestAllianceWarAllianceIntelPointsUpdate("warId"); }},
        {"c id czwm,groupId,prizeId,13", [&] { base.ClaimAllianceWarPrize("id", "groupId", "prizeId", 13); }},
        {"c id czw,groupId,prizeId", [&] { base.ClaimCivilWarPrize("id", "groupId", "prizeId"); }},
        {"c id cpz,prizeId", [&] { base.ClaimSocialInvitePrize("id", "prizeId"); }},
        {"otlc", [&] { base.TimeLimitedCampaignUpdateRestrictions(); }},
        {"c instanceId tlcar", [&] { base.TimeLimitedCampaignReadAnnouncement("instanceId"); }},
        {"c instanceId tlcs", [&] { base.TimeLimitedCampaignHasSeen("instanceId"); }},
        {"c instanceId tlcpr", [&] { base.TimeLimitedCampaignRequestPendingResult("instanceId"); }},
        {"c instanceId tes", [&] { base.StartTriggeredEncounter("instanceId"); }},
        {"c instanceId tec", [&] { base.CancelTriggeredEncounter("instanceId"); }},
        {"c instanceId tirr", [&] { base.TriggeredInstanceResultRead("instanceId"); }},
        {"c instanceId tic", [&] { base.TriggeredInstanceCompleted("instanceId"); }},
        {"c inviteId y", [&] { base.AcceptAllianceInvite("inviteId"); }},
        {"c inviteId c", [&] { base.RejectAllianceInvite("inviteId"); }},
        {"c inviteId vw", [&] { base.AllianceInviteViewed("inviteId"); }},
        {"alli base command", [&] { base.SendAllianceCommand("command"); }},
        {"chat base command", [&] { base.SendChatCommand("command"); }},
        {"conv base convoId command", [&] { base.SendPrivateMessageCommand("convoId", "command"); }},
        {"friend base convoId command", [&] { base.SendSocialFriendsCommand("convoId", "command"); }},
        {"lbq lbId query", [&] { base.SendLeaderboardQuery("lbId", "query"); }},
        {"c id aw,playerId", [&] { base.AddToWhitelist("id", "playerId"); }},
        {"c id rw,playerId", [&] { base.RemoveFromWhitelist("id", "playerId"); }},
        {"c id af,playerId", [&] { base.AddToFoelist("id", "playerId"); }},
        {"c id rf,playerId", [&] { base.RemoveFromFoelist("id", "playerId"); }},
        {"c convMgrId sm,recipientId,name,allianceId,tag,aGk=", [&] { base.SendPrivateMessage("convMgrId", "recipientId", "name", "allianceId", "tag", "hi"); }},
        {"c convMgrId sm,recipientId,Eveskp,a1,tag,aGk=", [&] { base.SendPrivateMessage("convMgrId", "recipientId", "Eve\ns,k,p", "a1", "tag", "hi"); }},
        {"lbq lb1 Eve skp", [&] { base.SendLeaderboardQuery("lb 1", "Eve\nskp"); }},
        {"c convMgrId sm,aGk=", [&] { base.SendPrivateMessage("convMgrId", "hi"); }},
        {"c convMgrId rq,playerId", [&] { base.RequestPrivateConversation("convMgrId", "playerId"); }},
        {"c convId re,messageId", [&] { base.PrivateConversationRead("convId", "messageId"); }},
        {"c convId rm,messageId", [&] { base.RemovePrivateMessage("convId", "messageId"); }},
        {"c convMgrId rc,playerId", [&] { base.RemovePrivateConversation("convMgrId", "playerId"); }},
        {"c convMgrId ra", [&] { base.RemovePrivateConversations("convMgrId"); }},
        // clang-format on
    };
    // Arguments don't always keep their order or appear at all: LaunchFleetForTLC puts its second
    // one first, and RequestWhatsNew leaves out "id". Different calls may also share a line.
    // Cancel and CloseStore both send "c objectId c", and Recycle and DestroyMysteryBox both send
    // "c objectId r", so the table can't tell such a pair apart.
    ExpectLines(*session, ROWS);
    // Repeats the id of the first row. The channel must remember it through all the rows in
    // between, "bcn" included, or "c playerId" would be sent again.
    base.ConnectToBase("playerId");
    EXPECT_EQ(session->TakeSaidText(), "") << "the client is already connected to this base";
    EXPECT_TRUE(base.Connected());
}

// Checks the channel whose calls name a sector by number. The number goes into the prefix of each
// line, and some commands repeat it in their own text: ConnectToMeta(10) gives "map 10: n 10", but
// DisconnectMeta(10) gives just "map 10: x". After the table come two calls that must not send
// anything, one because an argument is missing and one because the channel is switched off.
TEST(SectorGatewayConnection, SendsOrdersInTheServersFormat) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    // Created before the channel, so it is already listening when the two refused calls are made.
    // Those leave nothing in the session's record, and the captured text is what shows why.
    CapturedLog log;
    auto channel = New<SectorGatewayConnection>(*session->Provider);
    SectorGatewayConnection& sector = *channel;
    // RequestTargetMonitoring has no parameter for the player, yet its lines contain one:
    // "m+,77,allianceId". The id comes from this shared setting, so it must be set before
    // ExpectLines runs the rows.
    Config::Inst().USER_ID = "77";
    // Monitoring is the one command here whose length depends on a flag. Switching it on names the
    // alliance after the user, while switching it off ends with the user, "m-,77", and works with
    // an empty alliance.
    const Row ROWS[] = {
        {"n 10", [&] { sector.ConnectToMeta(10); }},
        {"f 10", [&] { sector.ConnectToMetaFleet(10); }},
        {"f+ 10", [&] { sector.ConnectToMetaFleetExtended(10); }},
        {"x", [&] { sector.DisconnectMeta(10); }},
        {"r 10 resetOptions", [&] { sector.Reset(10, "resetOptions"); }},
        {"cping timeStamp", [&] { sector.Ping(10, "timeStamp"); }},
        {"lbrd query", [&] { sector.RequestLeaderBoard(10, "query"); }},
        {"debug me, please", [&] { sector.DebugCommand(10, "debug me, please"); }},
        {"c objectId mf", [&] { sector.RepairMeta(10, "objectId"); }},
        {"c objectId lbm", [&] { sector.LeaveBlackMarket(10, "objectId"); }},
        {"c objectId rl,playerId", [&] { sector.Release(10, "objectId", "playerId"); }},
        {"c objectId rc", [&] { sector.Recall(10, "objectId"); }},
        {"c objectId s", [&] { sector.Stop(10, "objectId"); }},
        {"c instId shl,12", [&] { sector.SetFleetSharedState(10, "instId", 12); }},
        {"c instId m+,77,allianceId", [&] { sector.RequestTargetMonitoring(10, "instId", true, "allianceId"); }},
        {"c instId m-,77", [&] { sector.RequestTargetMonitoring(10, "instId", false, ""); }},
    };
    // One prefix is enough because all the rows use sector 10. A row for another sector would need
    // a call of its own, with its own prefix.
    ExpectLines(*session, ROWS, "map 10: ");

    // Differs from the last row only in the flag: with true, an empty alliance is refused and
    // reported, while with false it is accepted.
    sector.RequestTargetMonitoring(10, "instId", true, "");
    // Comes this late because the rows need a channel that sends. From here on, commands are
    // dropped.
    sector.Enable(false);
    // On an enabled channel this would be "c f s" for sector 1. The number differs from the 10
    // used above, so the log line below can come from this call alone.
    sector.Stop(1, "f");
    // Covers both refused calls at once: neither the monitoring request nor the stop may reach the
    // server. The lines of the table don't disturb this check, since ExpectLines has already taken
    // them.
    EXPECT_EQ(session->TakeSaidText(), "");
    // The two refusals are logged differently. A missing alliance is a report, whereas a command
    // on a disabled channel is found among the ordinary log lines, with the sector in brackets and
    // the command in the form it would have been sent.
    EXPECT_NE(log.Reports().find("without specifying a target alliance ID"), std::string::npos) << log.Reports();
    EXPECT_NE(log.Lines().find("IgnoredSendSectorMessage[1] c f s"), std::string::npos);
}

// Checks that each kind of request gets the name of its service before the colon, and that the
// caller's text follows unchanged. Chat is the exception: "chat base join en" has no service name
// and has the same form as the chat command of the base channel. Private messages and friends take
// an id as well, which is put before the command, so "42" and "read" become "conv srv 42 read".
TEST(PelorixGatewayConnection, AddressesEachRequestToItsService) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    // Uses the session's provider just as the other two channels do, so requests to six kinds of
    // receiver end up in one record, in the order of the calls.
    auto channel = New<PelorixGatewayConnection>(*session->Provider);
    PelorixGatewayConnection& social = *channel;
    // The sample commands contain spaces, as in "get_full 7 a1". They must stay as they are,
    // unlike the names on the base channel, where spaces are replaced.
    const Row ROWS[] = {
        {"chat base join en", [&] { social.SendChatCommand("join en"); }},
        {"alliance_manager: alli mngr get_full 7 a1", [&] { social.SendAllianceManagerCommand("get_full 7 a1"); }},
        {"leaderboard: lbrd srv top", [&] { social.SendLeaderboardCommand("top"); }},
        {"conversation: conv srv 42 read", [&] { social.SendPrivateMessageCommand("42", "read"); }},
        {"friendship: friend srv 7 list", [&] { social.SendSocialFriendsCommand("7", "list"); }},
        {"gi: gi clreq player 7", [&] { social.SendGameInfoCommand("player 7"); }},
    };
    // Passes no prefix, because the service name changes from row to row and is therefore part of
    // each Line.
    ExpectLines(*session, ROWS);
}

}  // namespace qd
