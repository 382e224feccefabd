/*
 * Builds the lines by which the client drives the base server, and tracks how many of them the
 * server has handled. `Send` makes a line for the server itself and `Command` makes one for a
 * single object; both end in `Out`, which logs the line. Social commands go through `SendPrivate`,
 * which keeps their content out of the log. Answers come later, through `OnLine`. To learn whether
 * an order has been handled, call `RequestTutorialVersion` after it, keep the number, and ask
 * `HasAck` for that number whenever `OnAck` is raised.
 */
#pragma once
#include "Game/Comms/GameGatewayConnection.h"
#include "Lib/Engine/ClientSettings/IClientSettingsComms.h"
#include "Lib/Engine/Script/IScriptComms.h"

namespace qd {

// Sends the player's commands to the base server, one line each, and receives the server's answers. Characters that
// would end a command or split a value are removed from its arguments (see `CommandText.h`); only `Out` sends its line
// unchanged.
class BaseGatewayConnection : public GameGatewayConnection,
                              public IClientSettingsComms,
                              public IScriptComms,
                              public IScriptDebug {
    using Text = std::string_view;
public:
    // Subscribes to the provider's base messages and registers this object as the base connection
    // of `doors::RootView`.
    explicit BaseGatewayConnection(GameServiceProvider& gatewayComms);
    // Whether the base itself can be reached, not only the gateway.
    bool Connected() const override { return mConnected && GameGatewayConnection::Connected(); }
    // `mapId` is ignored. Answers about private conversations and friends are raised on the
    // provider and don't reach `OnLine`.
    void Dispatch(Text line, int mapId = NO_MAP) override;
    // Called with each line of the server, split into tokens. A token whose `data()` is null stands for a text that the
    // client doesn't have.
    Slot<void(Tokens line)> OnLine;

    // Writes the whole line to the log before it is sent, whereas `SendPrivate` logs only the
    // size.
    void Out(Text line);
    // Sends the line every `interval` seconds; returns the handle, or `NOT_REPEATED`.
    int OutRepeating(Text line, float interval);
    // Takes the handle that `OutRepeating` returned. It does nothing once the provider is gone.
    void ClearRepeatingMessage(int handleId);
    // Sends an order to one of the server's objects. `command` is the code of the order, followed by its values.
    template <class... T> void Command(Text objectId, const T&... command) { Out(ObjectLine(objectId, command...)); }

    // ---- Acknowledgements ----

    // The server handles lines one after the other, and answers in the same order. So its answer to a harmless request,
    // the one for the tutorial's version, acknowledges every line that was sent earlier.
    void NoteAck();
    // Request numbers start at 1 and the count of answers never falls, so a number that is
    // acknowledged stays so. If requests 1 and 2 are out and one answer has come, `HasAck(1)` is
    // true and `HasAck(2)` is false.
    bool HasAck(int number) const { return mAcks >= number; }
    // Carries no number and is also raised for an answer that nobody requested, so a handler must
    // ask `HasAck` before it relies on anything.
    Event<> OnAck;
    // How many lines were sent. Lines of `ViewBase` aren't counted, as they change nothing.
    int CountSent() const { return mSent; }

    // ---- Session, account and the view of the base ----

    void ConnectToBase(Text playerId);  // later calls do nothing
    void Ping() { Out("ping"); }
    // The result is the handle for `ClearRepeatingMessage`. Unlike `Ping`, this doesn't change
    // `CountSent`.
    int PingRepeating(float interval) { return OutRepeating("ping", interval); }
    // Sending adds one to the count and the decrement takes it back. Without it, a mere look at
    // the base would seem to be a change when callers compare two results of `CountSent`.
    void ViewBase(bool initialRequest) { Send("vb", initialRequest), --mSent; }
    void Refresh() { Out("f"); }
    void SendDeviceType(Text platform, Text deviceType) { Send("dif", platform, deviceType); }
    void SendLeftBase() { Out("bcn"); }
    void DeleteAccount(Text banMessage);
    void SetChatLanguage(Text lang) { Send("chatlang", lang); }
    // Key and value travel as one value with a comma between them: the key "music" and the value
    // "off" give "music,off".
    void ChangeClientSetting(Text key, Text value) override { Send("scs", Joined(',', key, value)); }
    // Blanks become underscores, so "Red Star" is sent as "Red_Star". `ValidatePlayerName` does
    // the same, which ensures that the name that is checked is also the name that is set.
    void ChangePlayerName(Text newName) { Send("cn", WithoutBlanks(newName)); }
    void ValidatePlayerName(Text newName) { Send("qn", WithoutBlanks(newName)); }
    void InfoQuery(Text plId, Text info) { Send("iq", plId, info); }
    void RequestAttackReport() { Out("rbr"); }
    void RequestRecentAttackers() { Out("ral"); }
    void RequestFeedEvents() { Out("rfe"); }
    void ConfirmEventsReceived() { Out("cfe"); }
    // The first argument isn't sent; the line holds only the index and the direction.
    void RequestWhatsNew(Text /*id*/, Text index, int dir) { Send("qwt", index, dir); }
    void SetNewsFeedOpenedOnLogin() { Out("onf"); }
    void TrackedFirstPVP() { Out("fpvp"); }
    void TrackedFirstBuilding() { Out("fbd"); }
    void TrackedFirstShip() { Out("fshp"); }
    void RequestDamageResistance(Text key) { Send("drd", key); }
    void RequestPlatformAchievements(Text id) { Command(id, "rp"); }

    // ---- Scripts that the server runs, and tutorials ----

    void Trigger(Text id, Text code) { Command(id, 't', code); }
    // The code 'r' isn't unique: `Recycle`, `MarkRead` and `DestroyMysteryBox` send it, too. What
    // it does depends on the object, so the id must belong to an object of the right kind.
    void ResumeScript(Text id, Text responseId) override { Command(id, 'r', responseId); }
    void ReturnScriptVariable(Text id, Text responseId, Text data) override { Command(id, "ret", responseId, data); }
    void SendClientScriptVersion(Text id, int version) override { Command(id, "ver", version); }
    void RequestPreventTutorialTrigger(Text instanceId, Text key) { Command(instanceId, "prt", key); }
    int RequestTutorialVersion();  // also requests an acknowledgement, and returns the number to pass to `HasAck`
    void RequestSkipButtonState() { Out("getskip"); }
    void SkipTutorial() override { Out("skp"); }
    void DebugCommand(Text debugMsg) override;

    // ---- Objects of the base, construction, research and processes ----

    void Build(Text objectTypeId, bool instant) {
        // The flag is sent only if it is set; otherwise the line has no such value at all.
        // `BuildVia` and `Upgrade` do likewise, while `CraftItem` sends its flag in both cases.
        instant ? Send('n', objectTypeId, instant) : Send('n', objectTypeId);
    }
    void BuildVia(Text objectId, Text objectTypeId, bool instant) {
        instant ? Command(objectId, 'b', objectTypeId, instant) : Command(objectId, 'b', objectTypeId);
    }
    // Gives the same line as `BuildVia` without `instant`, but the value here is the id of an
    // object to build and not of a type.
    void BuildInst(Text objectId, Text buildObjectId) { Command(objectId, 'b', buildObjectId); }
    void Move(Text objectId, int x, int y, int rot) { Command(objectId, 'm', x, y, rot); }
    void Upgrade(Text objectId, bool instant) { instant ? Command(objectId, 'u', instant) : Command(objectId, 'u'); }
    void Recycle(Text objectId) { Command(objectId, 'r'); }
    // Only the quantity tells this line from that of `Recycle`, so it must be sent even if it is
    // 1.
    void Scrap(Text objectId, int quantity) { Command(objectId, 'r', quantity); }
    void RecycleRequest(Text objectId) { Command(objectId, "rd"); }
    void CancelRequest(Text objectId) { Command(objectId, "cr"); }
    void ApplyTimeToken(Text objectId, Text process, Text tokenId) { Command(objectId, 't', process, tokenId); }
    void AccelProcess(Text objectId, Text process) { Command(objectId, 'a', process); }
    void CancelProcess(Text objectId, Text process) { Command(objectId, 'c', process); }
    void RequestHelpProcess(Text objectId, Text process) { Command(objectId, 'h', process); }
    void Edit(Text objectId) { Command(objectId, 'e'); }
    // Blanks become underscores in both key and value, so the server can't tell "a b" from "a_b".
    void Property(Text objectId, Text key, Text val) { Command(objectId, 'v', WithoutBlanks(key), WithoutBlanks(val)); }
    void Query(Text objectId) { Command(objectId, 'q'); }
    // The code 'b' stands alone here. With a value after it, the same code is the order of
    // `BuildInst` and `BuildVia`.
    void Bank(Text objectId) { Command(objectId, 'b'); }
    void BankAll(Text objectId) { Command(objectId, "ba"); }
    void Cancel(Text objectId) { Command(objectId, 'c'); }
    void Accept(Text objectId) { Command(objectId, 'y'); }
    // Sends the flag even if it is false, so `Accept(id, false)` and `Accept(id)` give different
    // lines.
    void Accept(Text objectId, bool instant) { Command(objectId, 'y', instant); }
    void UpdateCompleted(Text objectId) { Command(objectId, "uc"); }
    void TriggerModuleUpgradeMission(Text objectId) { Command(objectId, "tm"); }
    void PurchaseResources(Text objectId) { Command(objectId, "pr"); }
    void PurchaseResourcesForNewModule(Text objType) { Send("nr", objType); }
    void PurchaseResourcesForResearch(Text objectId, Text techId) { Command(objectId, "prr", techId); }
    void PurchaseDependencyItem(Text depType) { Send("dp", depType); }
    void CompleteBlueprint(Text bluType) { Send("bp", bluType); }
    void RepairAllBase() { Out("ra"); }
    void CraftItem(Text id, Text recipeId, bool instant) { Command(id, "crf", recipeId, instant); }
    void PurchaseResourcesAndCraft(Text id, Text recipeId) { Command(id, "prc", recipeId); }
    void ScrapRIConfirm(Text id, Text itemId, Text resourceType, int quantity) {
        Command(id, "sri", itemId, resourceType, quantity);
    }
    void ScrapTokenConfirm(Text id, Text itemId, Text resourceType, int quantity) {
        Command(id, "st", itemId, resourceType, quantity);
    }
    void RequestBattleLogDetails(Text objectId) { Command(objectId, 'g'); }
    void RequestBattleLogDetailsRep(Text objectId, Text respId) { Command(objectId, 'g', respId); }
    void MarkRead(Text id, Text objToMarkRead) { Command(id, 'r', objToMarkRead); }
    // Shares its code with `MarkRead`; the second id is what makes the line name a range instead
    // of one object.
    void MarkReadMinMax(Text id, Text objMinID, Text objMaxID) { Command(id, 'r', objMinID, objMaxID); }

    // ---- Ships, fleets, maps and moving the base ----

    void Equip(Text objectId, Text slot, Text toObjectId) { Command(objectId, 'e', slot, toObjectId); }
    // Four orders share the code 'e' and differ in how many values follow it: none for `Edit`, one
    // for `EditInst`, two for `Equip` and three here. A value added to or taken from one of them
    // would turn it into another.
    void FleetEquip(Text objectId, Text fleet, Text slot, Text toObjectId) {
        Command(objectId, 'e', fleet, slot, toObjectId);
    }
    void EditInst(Text objectId, Text editObjectId) { Command(objectId, 'e', editObjectId); }
    void RefitInst(Text objectId, Text editObjectId) { Command(objectId, 'f', editObjectId); }
    void RefitOverMassInst(Text objectId, Text editObjectId) { Command(objectId, "fm", editObjectId); }
    void UpgradeShip(Text objectId, Text tokenId) { Command(objectId, 'u', tokenId); }
    // What follows "ry" is a single value whose parts are joined by commas. For the fleet 12 it is
    // "lf,12" here and "la,12" in `LaunchAll`, and `LaunchWithCommand` adds its command as a third
    // part.
    void Launch(Text fleetId) { Send("ry", Joined(',', "lf", fleetId)); }
    void LaunchAll(Text fleetId) { Send("ry", Joined(',', "la", fleetId)); }
    void LaunchWithCommand(Text fleetId, Text command) { Send("ry", Joined(',', "lf", fleetId, command)); }
    // The order is addressed to `runthroughId`, and the fleet is only its value, so the ids appear
    // in the line in the reverse order of the parameters.
    void LaunchFleetForTLC(Text fleetId, Text runthroughId) { Command(runthroughId, "tlcbr", fleetId); }
    void Recall(Text objectId) { Command(objectId, "rc"); }
    void Formation(Text objectId, Text formation) { Command(objectId, "fn", formation); }
    void Defend(Text objectId, Text fleetId) { Command(objectId, 'd', fleetId); }
    void Repair(Text objectId, Text fleetId, int instant) { Command(objectId, 'f', fleetId, instant); }
    void RepairMeta(Text objectId, Text fleetId) { Command(objectId, "mf", fleetId); }
    void PurchaseRepairResources(Text objectId, Text fleetId) { Command(objectId, "prf", fleetId); }
    void AssignFleetCommander(Text instanceId, Text fleetId) { Command(instanceId, "af", fleetId); }
    // An empty type sends the bare command, without an empty value after it.
    void ClearTemplateHull(Text hullType) { hullType.empty() ? Out("clrt") : Send("clrt", hullType); }
    void GetFleetTemplates(Text id, int respId, std::span<const std::string> templates);
    void GetEventSectorFleetTemplates(int mapId) { Send("esft", mapId); }
    void RequestLocateSpecificFleet(Text type) { Send("ftb", type); }
    void RequestLocateSpecificFleetWithTags(Text tags, Text type) { Send("fttag", tags, type); }
    void LocatePlayerBaseById(Text playerId) { Send("lb", playerId); }
    void Bookmark(Text name, int mapId, int x, int y, Text clientPos) {
        // The commas in `clientPos` become underscores, so that "3,4" goes out as "3_4" and stays
        // one value. Blanks in the name are replaced, too.
        Send("bm", WithoutBlanks(name), mapId, x, y, Underscored(clientPos, ','), 1);
    }
    // Uses the same command as `Bookmark`, but with four values after it instead of six.
    void BookmarkTag(Text objectType, Text tags, int mapType) { Send("bm", objectType, tags, mapType, 1); }
    void QueryRelocate() { Out("qr"); }
    void Relocate(Text friendId, Text planet) { Send("rl", friendId, planet); }
    // This must stay without values, because "rl" with values is the command of `Relocate`.
    void RelocateRandom() { Out("rl"); }
    void PurchaseRelocate() { Out("prl"); }
    void FilterFriendsPlanetsListForRelocation(Text planetIdList) { Send("fpl", planetIdList); }

    // ---- Store, purchases, mystery boxes and offers ----

    void Store() { Out("s"); }
    void RepairAllStore() { Out("rs"); }
    void CoinStore() { Out("cs"); }
    void CloseStore(Text objectId) { Command(objectId, 'c'); }
    void PurchaseFromStore(Text storeInstanceId, Text purchaseId) { Command(storeInstanceId, 'p', purchaseId); }
    void PurchaseFromStoreQuantity(Text storeInstanceId, Text purchaseId, int quantity) {
        Command(storeInstanceId, 'p', purchaseId, quantity);
    }
    void PurchaseFromStoreDirect(Text storeInstanceId, Text purchaseId) { Command(storeInstanceId, "pd", purchaseId); }
    void List(Text id, Text group) { Command(id, 'l', group); }
    void RequestIncrementStoreSessionId() { Out("isid"); }
    void GetPaymentOffers(Text buyCoinsId, Text requestId) { Command(buyCoinsId, "go", requestId); }
    void CancelCoinPurchaseTransaction(int id) { Send("ct", id); }
    void CompleteCoinPurchaseTransaction(int id) { Send("ft", id); }
    void RequestVIPIncentivesList(Text instanceId) { Command(instanceId, "gl"); }
    void RequestVIPIncentivesShortList(Text instanceId) { Command(instanceId, "gsl"); }
    void SetPacksSeen(Text id) { Command(id, "ps"); }
    void BuyBlitz(Text instanceId, int multiple) { Command(instanceId, "buy", multiple); }
    void ExitBlitz(Text instanceId) { Command(instanceId, "exit"); }
    void OpenMysteryBox(Text objectId) { Command(objectId, 'o'); }
    void OpenAllMysteryBoxes(Text boxList) { Send("cab", boxList); }
    // The number goes before the list in the line, the reverse of the parameters.
    // `TestMysteryBoxesProps` keeps the same order.
    void OpenMultipleMysteryBoxes(Text boxList, int numBox) { Send("cmb", numBox, boxList); }
    void TestMysteryBoxesProps(Text boxList, int numBox) { Send("tcmb", numBox, boxList); }
    void ClaimAllMysteryBoxItems(Text objectId) { Command(objectId, "cla"); }
    void RefundMysteryBox(Text objectId) { Command(objectId, "rf"); }
    void DestroyMysteryBox(Text objectId) { Command(objectId, 'r'); }
    void GetMysteryBoxData(Text storeId, Text mysteryBox) { Command(storeId, "my", mysteryBox); }
    // Without a store's id, the request goes to the server itself and not to one of its objects.
    void GetMysteryBoxData(Text mysteryBox) { Send("my", mysteryBox); }
    void GetLootTableOverrideData(Text tableName) { Send("lto", tableName); }
    void RefreshEngagementReward(Text id, Text item) { Command(id, "rer", item); }
    void ClaimEngagementReward(Text id, Text item) { Command(id, "cer", item); }
    void SetTriggedrOfferSeen(Text groupId, int isOnLogin) { Send("tos", groupId, isOnLogin); }
    void CheckTriggeredOffer(int location) { Send("cbvi", location); }

    // ---- Missions, events, wars and campaigns ----

    void ClaimMission(Text objectId, Text missionId, bool force) { Command(objectId, "cl", missionId, force); }
    void ReadMission(Text objectId, Text missionId) { Command(objectId, "re", missionId); }
    void SeeCompletedMission(Text objectId, Text missionId) { Command(objectId, "se", missionId); }
    // Sends "re" without an id; `ReadMission` sends the same code with the id of one mission.
    void ReadAll(Text objectId) { Command(objectId, "re"); }
    void ReadEvent(Text objectId, Text eventId) { Command(objectId, 'r', eventId); }
    void ClaimEventPrize(Text id, Text prizeId, int amount) { Command(id, "cz", prizeId, amount); }
    void ConvertEventPoints(Text id, int step) { Command(id, "cp", step); }
    void SetFaction(Text id, Text faction) { Command(id, "fa", faction); }
    void TriggerAttack(Text id) { Command(id, "atk"); }
    void ListPrizes(Text eventId) { Command(eventId, "lp"); }
    void ListPrizes(Text eventId, Text group) { Command(eventId, "lp", group); }
    void ListAWLeaderboardPrizes(Text eventId, Text group) { Command(eventId, "lgp", group); }
    void RequestWarRankUpdate(Text warId) { Command(warId, "ur"); }
    void RequestCivilWarSectorPointsUpdate(Text warId) { Command(warId, "usp"); }
    void RequestCivilWarAlliancePointsUpdate(Text warId) { Command(warId, "uap"); }
    void RequestAllianceWarAllianceShardPointsUpdate(Text warId) { Command(warId, "uas"); }
    void RequestAllianceWarAllianceIntelPointsUpdate(Text warId) { Command(warId, "uao"); }
    // Has a code of its own, "czwm", and ends with an amount, which the "czw" line of
    // `ClaimCivilWarPrize` lacks.
    void ClaimAllianceWarPrize(Text id, Text groupId, Text prizeId, int claimAmount) {
        Command(id, "czwm", groupId, prizeId, claimAmount);
    }
    void ClaimCivilWarPrize(Text id, Text groupId, Text prizeId) { Command(id, "czw", groupId, prizeId); }
    void ClaimSocialInvitePrize(Text id, Text prizeId) { Command(id, "cpz", prizeId); }
    void TimeLimitedCampaignUpdateRestrictions() { Out("otlc"); }
    void TimeLimitedCampaignReadAnnouncement(Text instanceId) { Command(instanceId, "tlcar"); }
    void TimeLimitedCampaignHasSeen(Text instanceId) { Command(instanceId, "tlcs"); }
    void TimeLimitedCampaignRequestPendingResult(Text instanceId) { Command(instanceId, "tlcpr"); }
    void StartTriggeredEncounter(Text instanceId) { Command(instanceId, "tes"); }
    void CancelTriggeredEncounter(Text instanceId) { Command(instanceId, "tec"); }
    void TriggeredInstanceResultRead(Text instanceId) { Command(instanceId, "tirr"); }
    void TriggeredInstanceCompleted(Text instanceId) { Command(instanceId, "tic"); }

    // ---- Alliances, friends, chat and private messages ----

    void AcceptAllianceInvite(Text inviteId) { Command(inviteId, 'y'); }
    void RejectAllianceInvite(Text inviteId) { Command(inviteId, 'c'); }
    void AllianceInviteViewed(Text inviteId) { Command(inviteId, "vw"); }
    // `command` is the result of a function of `AllianceMessage`.
    void SendAllianceCommand(Text command) { SendSocial("Alliance", "alli base", command); }
    void SendChatCommand(Text command) { SendSocial("Chat", "chat base", command); }
    void SendPrivateMessageCommand(Text convoId, Text command) {
        SendSocial("Conversation", "conv base", convoId, command);
    }
    void SendSocialFriendsCommand(Text convoId, Text command) {
        SendSocial("Friends", "friend base", convoId, command);
    }
    // Bad words in the text are masked. `lang` is the text's language. If it is empty, the player's chat language is
    // used.
    void SendPrivateConversationMessage(Text convoId, Text recipientId, Text recipientName, Text recipientAllianceId,
        Text recipientAllianceTag, Text text, Text lang = {});
    // Joins five parts with colons, of which the last two are fixed. The id 5, the name Ann and
    // the alliance 9 give "5:Ann:9:_:0".
    static std::string Make_ConverstationPlayerInfo(Text id, Text name, Text allianceId) {
        return Joined(':', id, name, allianceId, '_', 0);
    }
    void SendLeaderboardQuery(Text lbId, Text query) { Send("lbq", lbId, query); }
    void AddToWhitelist(Text id, Text playerId) { Command(id, "aw", playerId); }
    void RemoveFromWhitelist(Text id, Text playerId) { Command(id, "rw", playerId); }
    // The code "af" is also that of `AssignFleetCommander`, and "rf" in `RemoveFromFoelist` is
    // also that of `RefundMysteryBox`. Only the object's id tells these orders apart.
    void AddToFoelist(Text id, Text playerId) { Command(id, "af", playerId); }
    void RemoveFromFoelist(Text id, Text playerId) { Command(id, "rf", playerId); }
    void SendPrivateMessage(Text convMgrId, Text recipientId, Text recipientName, Text recipientAllianceId,
        Text recipientAllianceTag, Text text);
    // Leaves out the four values about the recipient. The text is encoded in base64, so that its
    // blanks and separators arrive unchanged.
    void SendPrivateMessage(Text convMgrId, Text text);
    void RequestPrivateConversation(Text convMgrId, Text playerId) { Command(convMgrId, "rq", playerId); }
    void PrivateConversationRead(Text convId, Text messageId) { Command(convId, "re", messageId); }
    void RemovePrivateMessage(Text convId, Text messageId) { Command(convId, "rm", messageId); }
    void RemovePrivateConversation(Text convMgrId, Text playerId) { Command(convMgrId, "rc", playerId); }
    // Here "ra" is an order to an object. As a line of its own, without an id, it is the command
    // of `RepairAllBase`.
    void RemovePrivateConversations(Text convMgrId) { Command(convMgrId, "ra"); }

private:
    // Messages that come through the provider's base event belong to no map, so `NO_MAP` is passed
    // along with the packet.
    void OnBaseMessage(Text packet) { OnResponse(packet, NO_MAP); }
    // Replaces each `replaced` by an underscore. The length stays the same, and the change can't
    // be undone.
    static std::string Underscored(Text text, char replaced);
    static std::string WithoutBlanks(Text text) { return Underscored(text, ' '); }
    // Makes a line that names no object, then logs, counts and sends it through `Out`.
    template <class... T> void Send(const T&... words) { Out(Line(words...)); }
    // `what` appears only in the log; the line that is sent starts with the first of `words`. For
    // `SendChatCommand`, that is "chat base" and not "Chat".
    template <class... T> void SendSocial(Text what, const T&... words) { SendPrivate(what, Line(words...)); }
    void SendPrivate(Text what, Text line);  // logs only how long the line is
    void SendUnlogged(Text line);            // sends a line without logging it

    // Set by the first `ConnectToBase` and never cleared. `Connected` therefore asks the base
    // class as well, which makes it false when the gateway is lost.
    bool mConnected = false;
    // `mAcks` never exceeds `mAckRequests`: `NoteAck` caps it, and requests are only ever added.
    // `mSent` also includes the requests for acknowledgement themselves, so an order followed by
    // `RequestTutorialVersion` raises it by 2.
    int mSent = 0, mAckRequests = 0, mAcks = 0;
};

}  // namespace qd
