#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/ContextUtils.h"

namespace qd {

static const std::pair<std::string_view, ContextValue> DEFAULTS[] = {
    // clang-format off
    {"playerbattle", 0}, {"playerId", MetaObjectController::OWNER_NONE_STR}, {"isLocalPlayer", 0}, {"typeName", ""}, {"player", ""}, {"playerLevel", 1},
    {"guardBase", "0"}, {"homePlanet", ""}, {"homeSector", -1}, {"isInHomeSector", 0}, {"allianceId", "0"}, {"allianceTag", "0"}, {"fleetType", ""},
    {"battle.state", "none"}, {"battle.battleInstance", ">/static.emptyCombatInstance"},
    {"activity.rem", 0.f}, {"activity.cur", 0.f}, {"activity.show", 0.f}, {"timer.rem", -1.f}, {"name", ""}, {"health.cur", 1.f}, {"health.max", 1.f},
    {"warpcooldown.rem", 0.f}, {"warpcooldown.elapsed", 1.f}, {"warpcooldown.duration", 1.f},
    {"jumpcooldown.rem", 0.f}, {"jumpcooldown.elapsed", 1.f}, {"jumpcooldown.duration", 1.f},
    {"recallwait.rem", 0.f}, {"recallwait.elapsed", 1.f}, {"recallwait.duration", 1.f},
    {"pvpwait.rem", 0.f}, {"pvpwait.elapsed", 1.f}, {"pvpwait.duration", 1.f},
    {"cargo.cur", 0}, {"cargo.max", 0}, {"cargo.percent", 0}, {"map.visible", 0}, {"map.isPlanet", 0}, {"map.id", 0},
    {"escort", ">/static.emptyEscortStatus"}, {"escortRemaining", 0}, {"escortPinned", 0}, {"aggressionState", -1}, {"aggressionTarget", "unset"},
    {"thief", 0}, {"blackMarketDock", 0}, {"blackMarketId", ""}, {"blackMarketType", ""},
    {"flagshipType", ""}, {"flagshipTypeRedirect", ">/objects.EmptyHull"}, {"abilityCompType", ""}, {"abilityCompRedirect", ">/static.fleetAbilityComp"},
    {"fleetTemplate", ">!/static.fleetTemplate"}, {"modifiersEnabled", 0}, {"isBlitzable", 0},
    // clang-format on
};

static constexpr std::string_view NAMELESS = "none";

const LineTable<MetaFleetController> MetaFleetController::LINES{
    // clang-format off
    // the fleet is here
    {decltype(LINES)::On<&MetaFleetController::ResponseOnFleetMoved>("p")},
    // the fleet has arrived here
    {decltype(LINES)::On<&MetaFleetController::ResponseOnFleetIdle>("i")},
    // the fleet flies from one place to another
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceMove>("m")},
    // the fleet follows a target
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceIntercept>("mi")},
    // values that change
    {decltype(LINES)::On<&MetaFleetController::ResponseOnVarAttr>("av")},
    // values that never change
    {decltype(LINES)::On<&MetaFleetController::ResponseOnConstAttr>("ac")},
    // names of the fleet and of its owner
    {decltype(LINES)::On<&MetaFleetController::ResponseOnNameAttr>("an")},
    // all values of the fleet were sent
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInitialPropertiesCompleted>("end")},
    // the fleet's flagship, and what it can do
    {decltype(LINES)::On<&MetaFleetController::ResponseOnFlagship>("flg")},
    // what makes the fleet stronger or weaker
    {decltype(LINES)::On<&MetaFleetController::ResponseOnModifiers>("bfs")},
    // the fleet leaves for another map
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceWarpOut>("wo")},
    // the fleet waits before it leaves for another map
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceWarpWait>("ww")},
    // the time until the fleet can leave for another map again; REMAINING is the part of DURATION that is left, 1 to 0
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceWarpCooldown>("wc")},
    // the same for a jump
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceJumpCooldown>("jc")},
    // the same for calling the fleet back
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceRecallWait>("rw")},
    // the fleet escorts another one if STATE is 3
    {decltype(LINES)::On<&MetaFleetController::ResponseOnEscort>("ea")},
    // how many more fleets can escort this one, and whether it has to stay
    {decltype(LINES)::On<&MetaFleetController::ResponseOnEscortInformation>("ee")},
    {decltype(LINES)::On<&MetaFleetController::ResponseOnInstanceGuardBase>("gb")},
    // how hostile the fleet is, and to whom
    {decltype(LINES)::On<&MetaFleetController::ResponseOnIRSECStatus>("irsec")},
    // who has destroyed the fleet, and whether anybody may take its cargo
    {decltype(LINES)::On<&MetaFleetController::ResponseOnFleetDestroyed>("k")},
    // the fleet has robbed this player
    {decltype(LINES)::On<&MetaFleetController::ResponseOnThiefStateChanged>("th")},
    // the fleet has docked at this market; 0: none
    {decltype(LINES)::On<&MetaFleetController::ResponseOnBlackMarketDock>("bm")},
    // whether the player can beat the fleet again without a battle, 1 or 0
    {decltype(LINES)::On<&MetaFleetController::ResponseOnBlitzInfo>("bz")},
    // clang-format on
};

void MetaFleetController::Init() {
    MetaObjectController::Init();
    for (const auto& [key, value] : DEFAULTS) Node().SetItem(key, value);
}

bool MetaFleetController::Dispatch(Tokens line) {
    OnLineReceived.Raise();
    return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line);
}

// ---- Identity ----

void MetaFleetController::ResponseOnConstAttr(LineSubject, Text player, int fleetId, SkippedToken, Text homePlanet,
    Text fleetTemplate, std::optional<Text> activity, std::optional<Text> tags) {
    mFleetId = fleetId;
    if (activity)  // `activity` is "NAME/FLEET_DEFINITION"
        if (const std::vector<Text> parts = Split(*activity, '/');
            parts.size() == 2 && !parts[0].empty() && !parts[1].empty()) {
            mActivityName = parts[0];
            fleetTemplate = mActivityTemplate = parts[1];
        }
    mFleetTemplate = fleetTemplate;
    if (tags) mFleetTags = *tags;
    int homeSector = 0;
    if (int planet = 0; FromText(homePlanet, planet)) homeSector = mHomeSector = MetaUtils::GetSectorMap(planet);
    const int map = MapId();
    Node().SetPlainText("homePlanet", homePlanet);
    Write({{"map.visible", 1}, {"map.isPlanet", MetaUtils::IsSectorMap(map) ? 0 : 1}, {"map.id", map},
        {"homeSector", homeSector}, {"isInHomeSector", MetaUtils::GetSectorMap(map) == homeSector ? 1 : 0}});
    SetPlayerId(player);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets || !FleetTemplateManager::RequiresRequest(mFleetTemplate)) return OnFleetTemplateLoaded(mFleetTemplate);
    fleets->TemplateManager().RequestFleetTemplate(
        mFleetTemplate, FleetTemplateManager::Loaded::Make<&MetaFleetController::OnFleetTemplateLoaded>(this));
}

void MetaFleetController::OnFleetTemplateLoaded(Text fleetTemplate) {
    mFleetTemplate = fleetTemplate;
    if (!mFleetTemplate.empty() && mFleetTemplate != "p") {
        const std::string definition = "/objects." + mFleetTemplate,
                          look = Context::Root().GetValueOrElse(definition + ".iconType", "");
        Node().SetItem("fleetTemplate", ">!" + definition);
        if (!look.empty() && Context::Root().Exists("objects." + look)) Node().SetItem("type", ">!/objects." + look);
        else
            log.Remote("ERROR.MetaFleetController.ResponseOnConstAttr",
                "PP Fleet attempting to load icon that doesn't exist : ", look);
    }
    if (IsInBattle()) Controller()->Battles().UpdateBattleParticipantCount(*this);
    mFleetTemplateLoaded = true;
    Classify();
    OnAllDataRecieved();
}

void MetaFleetController::ResponseOnNameAttr(LineSubject, Text name, int level, Text player, int playerLevel,
    AllianceInfo alliance, Text captaincy, Text vipRank) {
    mFleetName = name.empty() ? NAMELESS : name;
    mPlayerName = player;
    mPlayerLevel = playerLevel;
    mWillRepeatCargo = true;
    Level.Set(level);
    SetVIPRank(vipRank);
    Node().SetPlainText("allianceId", alliance.Id);
    Node().SetPlainText("allianceTag", alliance.Tag);
    Node().SetItem("playerLevel", playerLevel);
    SetAlliance(alliance);
    Classify();
    OnVIPRankSet.Raise();
    mHasCaptain = captaincy != "0";
    UpdateForcedRecall();
    OnNameAttrSet.Raise();
}

// Decides which kind of fleet this is. The decision depends on several messages from the server, which come in any
// order. So this function is called after each of them.
void MetaFleetController::Classify() {
    if (PlayerId().empty() || mFleetName.empty()) return;
    const std::string type = Node().GetValueOrElse("type.type", "");
    const FleetKind::Facts facts{.IsOwn = IsOwnedByLocalPlayer(),
        .IsStatic = Node().GetValueOrElse("fleetTemplate.isStaticEntity", 0) == 1,
        .Owner = PlayerIdInt(),
        .Level = Level.Get(),
        .Type = type};
    mFleetType = FleetKind::TypeOf(facts);
    mContextMenuType = FleetKind::MenuOf(facts);
    if (FleetKind::HasVoiceOfFaction(mFleetType)) VoiceActor = IRSEC_VOICE_ACTOR;
    mLook = IsOwnedByEnemyPlayer() ? "_enemy" : "";
    if (IsOwnedByNobody())
        for (const auto& [name, look] :
            {std::pair<Text, Text>{"Ore", "_ivra_ore"}, {"Rads", "_ivra_rads"}, {"Void", "_ivra_void"}})
            if (mFleetName == name) mLook = look;
    Node().SetPlainText(
        "name", facts.IsOwn ? BaseFleetController::ProcessFleetName(mFleetName) : PlayerNameForDisplay(mFleetName));
    Write({{"isLocalPlayer", facts.IsOwn ? 1 : 0}, {"fleetType", mFleetType}});
    Node().SetPlainText("captain", AllianceInfo{AllianceId(), AllianceTag()}.Before(mPlayerName));
    Node().SetPlainText("player", Label());
}

static std::string FilledText(const Context& node, std::string_view path) {
    return node.Process(node.GetValueOrElse(path, ""));
}

// Returns the label below the fleet. Names are inserted last, as plain text: players choose them, so they could contain
// placeholders.
std::string MetaFleetController::Label() {
    const std::string level = " (" + ToText(Level.Get()) + ")";
    if (IsOwnedByLocalPlayer()) return Node().GetValueOrElse("name", "") + level;
    if (PlayerIdInt() > LAST_OWNER_NOT_A_PLAYER)
        return AllianceInfo{AllianceId(), AllianceTag()}.Before(mPlayerName) + level;

    const Context& root = Context::Root();
    // Cargo fleets are named after their definition, other fleets of the game itself after their faction.
    const bool hasCargo = IsOwnedByNobody() && mFleetName != NAMELESS;
    std::string type = mPlayerName;
    if (hasCargo) type = FilledText(root, "objects." + mFleetName + ".name");
    else if (type.empty()) type = FleetTemplateName(mFleetTemplate);
    if (type.empty() || type == "IVRA") type = root.Process("[/s.ivra]");
    std::string label = Context::Filled(
        hasCargo ? "[/s.cargo_fleet_label]" : "[/s.meta_fleet_label]", {type, Level.Get()});
    if (const std::string name = IsPeakFleet() ? FilledText(Node(), "fleetTemplate.nameContext") : ""; !name.empty())
        type = name;
    Node().SetPlainText("typeName", type);
    const bool hasTheme = mIsReady && !mFleetTemplate.empty();
    if (const std::string theme = hasTheme ? FilledText(root, "objects." + mFleetTemplate + ".theme.name") : "";
        !theme.empty())
        label = theme;
    // adds the tag of the alliance to which the cargo belongs
    return mIsSharedCargo || !AreThereThieves() ? label : mDestroyerAlliance.Before(label);
}

void MetaFleetController::ResponseOnInitialPropertiesCompleted(LineSubject) {
    mEndRecieved = true;
    if (mFleetName.empty()) mFleetName = NAMELESS;  // without a name, the fleet's menu would have no buttons
    OnAllDataRecieved();
}

void MetaFleetController::OnAllDataRecieved() {
    if (!mEndRecieved || !mFleetTemplateLoaded || std::exchange(mIsReady, true)) return;
    Classify();
    Node().SetPlainText("chatName", FilledText(Node(), "fleetTemplate.theme.nameContext"));
    if (!IsOwnedByLocalPlayer() && IsOwnerNotAPlayer()) {
        Controller()->Fleets().AddIvraFleet(*this);
        if (IsCoopFleet())
            RegisterContextBind("battle.battleInstance", "[numParticipants]",
                ContextCall::Make<&MetaFleetController::OnBattleParticipantChange>(this));
    }
    Controller()->OnFleetControllerReady.Raise(*this);
}

std::string MetaFleetController::FleetMissionType() const {
    const std::string mission = Node().GetValueOrElse("fleetTemplate.missionKey", "_");
    return mission.substr(0, mission.find(':'));
}

std::string MetaFleetController::FleetTags() const {
    return mFleetTags.empty() ? Node().GetValueOrElse("fleetTemplate.searchTags", "") : mFleetTags;
}

int MetaFleetController::MatchAllFleetTags(std::span<const Text> tags) const {
    if (tags.empty()) return 0;
    const std::string own = FleetTags();
    const std::vector<Text> all = Split(own, ';');
    return static_cast<int>(std::ranges::count_if(tags, [&](Text tag) { return std::ranges::count(all, tag) > 0; }));
}

// ---- Equipment, cargo and abilities ----

void MetaFleetController::ResponseOnVarAttr(
    LineSubject, float health, int cargo, int capacity, int score, float flagshipHealth) {
    const bool isRepaired = health == 1 && Health() < 1;
    const bool isFull = capacity >= 1 && cargo / capacity > 0;
    mCargo = cargo;
    mCapacity = capacity;
    Write({{"playerScore", score}, {"health.cur", health}, {"health.max", 1.f}, {"cargo.cur", capacity < 1 ? 0 : cargo},
        {"cargo.max", std::max(capacity, 0)}, {"cargo.percent", capacity < 1 ? 0 : cargo / capacity * 100}});
    SetHealth(health);
    SetScore(score);
    if (isRepaired) {
        OnMetaRepairCompleted.Raise();
        TriggerContextMenuStateChange();
    }
    if (std::exchange(mFlagShipHealth, flagshipHealth) != flagshipHealth) OnFlagShipHealthChanged.Raise(flagshipHealth);
    OnCargoCapacityChanged.Raise(cargo, capacity);
    if (IsOwnedByLocalPlayer() && !std::exchange(mWillRepeatCargo, false)) {
        OnMessageForViewRecieved(MessageForView::CollectCargo);
        if (isFull) OnMessageForViewRecieved(MessageForView::CargoFull);
    }
    UpdateForcedRecall();
    DriftIfWreck();
}

void MetaFleetController::ResponseOnFlagship(LineSubject, Text flagship, Text ability) {
    Write({{"flagshipType", flagship}, {"abilityCompType", ability},
        {"flagshipTypeRedirect", ">/objects." + std::string(flagship.empty() ? "EmptyHull" : flagship)},
        {"abilityCompRedirect", ability.empty() ? ">/static.fleetAbilityComp" : ">/objects." + std::string(ability)}});
    if (!flagship.empty()) {
        const auto is = [&](Text key, int orElse) {
            return Node().GetValueOrElse("flagshipTypeRedirect." + std::string(key), orElse) == 1;
        };
        mFlagship.IsOfAlliance = is("isAllianceFlagship", 0);
        mFlagship.RequiresAllianceToLaunch = is("requiresAllianceToLaunch", 1);
        mFlagship.RequiresCaptaincy = is("requiresCaptain", 1);
        UpdateForcedRecall();
    }
    const Context* component = HasAbility("jumpBoost");
    if (!component) return;
    mFlagship.HasJumpAbility = true;
    mFlagship.MaxEscorts = component->GetValueOrElse("jumpBoost_escortLimit", 1);
    mFlagship.JumpSectorRange = component->GetValueOrElse("jumpBoost_sectorJump", 0);
    mFlagship.MinEscortLevel = component->GetValueOrElse("jumpBoost_escortFlagshipMinLevel", 0);
}

const Context* MetaFleetController::HasAbility(Text name) const {
    const Context* component = Node().Exists("abilityCompRedirect");
    return component && component->GetValueOrElse("abilities." + std::string(name) + ".hasAbility", 0) == 1 ? component
                                                                                                            : nullptr;
}

// Call this after each message from the server that may force the fleet to return to its base.
void MetaFleetController::UpdateForcedRecall() {
    const bool isLeaderless = mFlagship.RequiresCaptaincy && !mHasCaptain;
    const bool isForced = mFlagship.IsOfAlliance && (isLeaderless || Health() == 0);
    if (std::exchange(mForcedRecall, isForced) == isForced) return;
    OnFlagshipFleetForceRecall.Raise(isForced);
    TriggerContextMenuStateChange();
}

void MetaFleetController::ResponseOnModifiers(LineSubject, Text modifiers) {
    mModifierCache = modifiers;
    Node().SetItem("modifiersEnabled", modifiers.empty() ? 0 : 1);
    OnModifiersRecieved.Raise(mModifierCache);
}

// ---- Looks and sounds ----

// For the player's own fleets, `ProxyFleet` knows more, such as whom they escort.
std::string_view MetaFleetController::GetCurrentContextMenuState() const {
    if (const ProxyFleet* own = OwnFleetOnMap(Id())) return own->GetCurrentContextMenuState();
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const std::string guarded = Node().GetValueOrElse("guardBase", "0");
    return FleetKind::MenuStateOf({.IsInBattle = ActivityState() == ACTIVITY_BATTLE,
        .IsInCoopBattle = IsInCoopBattle(),
        .IsDestroyed = Health() <= 0,
        .IsForcedToReturn = mForcedRecall,
        .IsThief = IsThief(),
        .IsGuarding = guarded != "0" && guarded != "-1",
        .IsOwn = IsOwnedByLocalPlayer(),
        .IsOwnedByNobody = IsOwnedByNobody(),
        .IsOnSector = MetaUtils::IsSectorMap(MapId()),
        .IsEscorting = EscortState() != 0,
        .CanBeRobbed = AreThereThieves(),
        .IsShared = mIsSharedCargo,
        .Type = mFleetType,
        .Player = Config::Inst().USER_ID,
        .PlayerAlliance = relations ? Text(relations->AllianceId()) : AllianceInfo::NONE,
        .Destroyer = mDestroyerPlayerId,
        .DestroyerAlliance = mDestroyerAlliance.Id});
}

std::string_view MetaFleetController::GetSizeCategory() const {
    return Node().GetValueOrElse("flagshipType", "").empty() ? FleetKind::SizeOf(Level.Get()) : "flagship";
}

bool MetaFleetController::HasAudioProperty(Text key, Text value) const {
    if (key == "voiceactor") return ToText(VoiceActor) == value;
    return key == "sizeCategory" ? GetSizeCategory() == value : MetaObjectController::HasAudioProperty(key, value);
}

std::string MetaFleetController::GetFlagshipOverrideURL(Text url) const {
    constexpr Text PARAMS = "params";
    const std::string flagship = Node().GetValueOrElse("flagshipType", "");
    std::string look = flagship.empty() ? std::string(url)
                                        : Context::Root().GetValueOrElse("objects." + flagship + ".sectorParams", url);
    if (!IsOwnedByEnemyPlayer()) return look;
    for (size_t at = look.find(PARAMS); at != look.npos; at = look.find(PARAMS, at + 1))
        look.insert(at + PARAMS.size(), "_enemy");
    return look;
}

void MetaFleetController::GetInfo(std::string& text) const {
    MetaObjectController::GetInfo(text);
    text += IsPeakFleet() ? "Activity Fleet : " + mActivityName + "\n" : "Regular Fleet\n";
    ContextUtils::GetDebugString(Node(), text, "   ");
    const Context* fleetTemplate = Node().Exists("fleetTemplate");
    if (!fleetTemplate) return;
    ContextUtils::GetDebugString(*fleetTemplate, text += "FLEET TEMPLATE :\n", "   ");
    for (const char* key : {"loot", "generalLoot"})
        if (const Context* loot = Context::Root().Exists("lootTables." + fleetTemplate->GetValueOrElse(key, "")))
            ContextUtils::GetDebugString(*loot, (text += key) += " :\n", "   ");
}

}  // namespace qd
