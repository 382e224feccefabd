#include "Game/UIControllers/Chat/PresetMessageMenu.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(PresetMessageRow)
DESCRIBE(PresetMessageMenu)

// ---- One line ----

// A ready-made line can contain data about a player, for example "ResponseData:playerName". The server is asked for it,
// and the answer replaces this text.
static constexpr std::string_view RESPONSE_DATA_PREFIX = "ResponseData:";
static constexpr struct {
    std::string_view Name;
    std::string (*Read)(const PlayerInfoQueryResponse& info);
} PLAYER_INFO_FIELDS[] = {
    {"allianceId", [](const PlayerInfoQueryResponse& info) { return info.allianceId; }},
    {"allianceTag", [](const PlayerInfoQueryResponse& info) { return info.allianceTag; }},
    {"allianceName",
        [](const PlayerInfoQueryResponse& info) { return StringUtil::FormatPlayerName(info.allianceName); }},
    {"playerName", [](const PlayerInfoQueryResponse& info) { return StringUtil::FormatPlayerName(info.playerName); }},
    {"playerVIPRank", [](const PlayerInfoQueryResponse& info) { return info.playerVIPRank; }},
    {"playerLevel", [](const PlayerInfoQueryResponse& info) { return ToText(info.playerLevel); }},
    {"playerRatingScore", [](const PlayerInfoQueryResponse& info) { return ToText(info.playerRatingScore); }},
    {"metaId", [](const PlayerInfoQueryResponse& info) { return ToText(info.metaId); }},
};

bool PresetMessageRow::Init(const Format& line, std::string_view place, const Context& about) {
    mLine = line.Msg;
    mToSend = {.Id = line.Id, .Place = std::string(place), .Values = {}};
    if (!line.Params.empty()) mToSend.Values.emplace();
    for (const std::string& path : line.Params)
        mToSend.Values->push_back(path.starts_with(RESPONSE_DATA_PREFIX) ? path : about.GetValueOrElse(path, ""));
    if (!line.QueryCommand.Command.empty()) return Ask(line.QueryCommand, about);
    UpdateDisplayText();
    return true;
}

bool PresetMessageRow::Ask(const Query& query, const Context& about) {
    const Ref<PlayerInfoQueryManager> players = doors::RootView::PlayerInfo();
    if (query.Command != "RequestPlayerInfo") {
        log.Remote("ERROR.HyperlinkInfoQueryManager.GetInfoQuery", "Unable to find query for command: ", query.Command);
        return false;
    }
    const std::string player = about.GetValueOrElse(query.Arg("playerIdPath"), "");
    if (!players || player.empty()) return false;
    SetLoading(true);
    players->RequestInfo(
        player, PlayerInfoQueryManager::Query::Callback::Make<&PresetMessageRow::ResponseOnPlayerInfo>(this));
    return true;
}

// Shows that the line waits for the server. The button stays enabled, since presses on a disabled button would reach
// the map behind it.
void PresetMessageRow::SetLoading(bool isLoading) {
    if (m_Loading) m_Loading->SetActive(isLoading);
}

// Completes the line with the server's answer. If there is none, hides the line.
void PresetMessageRow::ResponseOnPlayerInfo(const PlayerInfoQueryResponse* info) {
    if (!info) return Object().SetActive(false);
    for (std::string& value : *mToSend.Values) {
        if (!value.starts_with(RESPONSE_DATA_PREFIX)) continue;
        const auto* field = std::ranges::find(PLAYER_INFO_FIELDS,
            std::string_view(value).substr(RESPONSE_DATA_PREFIX.size()), [](const auto& row) { return row.Name; });
        value = field == std::end(PLAYER_INFO_FIELDS) ? "" : field->Read(*info);
    }
    UpdateDisplayText();
    SetLoading(false);
}

void PresetMessageRow::UpdateDisplayText() {
    const std::vector<std::string> none;
    // without the name of the place, since the player has just picked it
    m_Label->SetText(JsonMessages::Print(mLine, "", mToSend.Values ? *mToSend.Values : none));
}

// ---- Choosing the lines ----

static const ChatHyperlinkContextDataParams* LinesOfContent() {
    const ChatChannels* chat = ChatChannels::Current();
    return chat ? chat->GetJsonMessages().Lines() : nullptr;
}

static bool IsOffered(const NamedCondition& condition, const Context& about) {
    return condition.Name().empty() || condition.Holds(about);
}

void PresetMessageMenu::ShowContext(std::string_view place, const ObjectController* target) {
    const Data* data = LinesOfContent();
    if (!data) return;
    if (!target) {
        const ViewType view = doors::RootView::CurrentViewType();
        if (view == ViewType::Planet) LoadMessages(place, {&data->EmptySpace.Planet}, Context::Root());
        else if (view == ViewType::Sector) LoadMessages(place, {&data->EmptySpace.Sector}, Context::Root());
        return;
    }
    const auto* onMap = dynamic_cast<const MetaObjectController*>(target);
    MetaView* map = onMap && onMap->IsInBattle() ? MetaView::Current() : nullptr;
    const auto* fighters = map ? map->ShownController().Battles().GetBattleParticipants(onMap->BattleId()) : nullptr;
    if (fighters && fighters->size() > 1) return LoadBattleMessages(place, *(*fighters)[1], *(*fighters)[0]);
    if (dynamic_cast<const BaseObjectController*>(target))
        return LoadMessages(place, {&data->BaseObjectMessages}, target->Node());
    const auto group = std::ranges::find(data->Messages, target->Kind(), &Data::MessageGroup::Tag);
    if (group == data->Messages.end()) return;
    for (const Data::MessageCondition& lines : group->Data)
        if (IsOffered(lines.Condition, target->Node())) return LoadMessages(place, {&lines.Messages}, target->Node());
}

void PresetMessageMenu::ShowCombatContext(std::string_view place, const CombatController& battle) {
    const Data* data = LinesOfContent();
    if (!data) return;
    const Data::CombatMessageStrings& lines = battle.IsPlayerSpectator() ? data->CombatMessages.Spectating
                                                                         : data->CombatMessages.Participating;
    LoadMessages(place, {battle.IsVsPlayer() ? &lines.VersusPlayer : &lines.VersusIvra}, *battle.CurrentContext());
}

void PresetMessageMenu::ShowGenericResponses(std::string_view place) {
    if (const Data* data = LinesOfContent()) LoadMessages(place, {&data->GenericResponses}, Context::Root());
}

// Who takes part in a battle: the player, other players, or the game's own fleets.
namespace {
enum class BattleSide { PLAYER, ENEMY, IVRA };

BattleSide SideOf(const MetaObjectController& object) {
    if (object.IsOwnedByLocalPlayer()) return BattleSide::PLAYER;
    return object.PlayerIdInt() <= MetaObjectController::LAST_OWNER_NOT_A_PLAYER ? BattleSide::IVRA : BattleSide::ENEMY;
}

constexpr struct {
    BattleSide First, Second;
    std::vector<PresetMessageRow::Format> ChatHyperlinkContextDataParams::BattleVariations::* Lines;
} CHAT_BATTLES[] = {
    {BattleSide::PLAYER, BattleSide::IVRA, &ChatHyperlinkContextDataParams::BattleVariations::PlayerVsIvra},
    {BattleSide::PLAYER, BattleSide::ENEMY, &ChatHyperlinkContextDataParams::BattleVariations::PlayerVsEnemy},
    {BattleSide::PLAYER, BattleSide::PLAYER, &ChatHyperlinkContextDataParams::BattleVariations::PlayerVsEnemy},
    {BattleSide::IVRA, BattleSide::PLAYER, &ChatHyperlinkContextDataParams::BattleVariations::IvraVsPlayer},
    {BattleSide::IVRA, BattleSide::ENEMY, &ChatHyperlinkContextDataParams::BattleVariations::IvraVsEnemy},
    {BattleSide::IVRA, BattleSide::IVRA, &ChatHyperlinkContextDataParams::BattleVariations::IvraVsEnemy},
    {BattleSide::ENEMY, BattleSide::PLAYER, &ChatHyperlinkContextDataParams::BattleVariations::EnemyVsPlayer},
    {BattleSide::ENEMY, BattleSide::IVRA, &ChatHyperlinkContextDataParams::BattleVariations::EnemyVsIvra},
    {BattleSide::ENEMY, BattleSide::ENEMY, &ChatHyperlinkContextDataParams::BattleVariations::EnemyVsEnemy},
};
}  // namespace

void PresetMessageMenu::LoadBattleMessages(
    std::string_view place, const MetaObjectController& attacker, const MetaObjectController& defender) {
    const Data::BattleModes& modes = LinesOfContent()->BattleMessages;
    // The ready-made texts expect a base to be the second side.
    const bool isReversed = dynamic_cast<const PlanetBaseController*>(&attacker);
    const MetaObjectController &first = isReversed ? defender : attacker, &second = isReversed ? attacker : defender;
    const bool isAtBase = dynamic_cast<const PlanetBaseController*>(&second),
               isFirstOutpost = dynamic_cast<const MiningOutpostController*>(&first),
               isAtOutpost = isFirstOutpost || dynamic_cast<const MiningOutpostController*>(&second);

    const Ref<Context> battle = Context::Root().Get("dialog.chatHyperlinkMenuBattle");
    for (const std::string_view key : {"attacker", "defender", "base"}) battle->ClearData(key);
    battle->SetItem(isFirstOutpost ? "defender" : "attacker", ">/" + first.FullContextStr());
    battle->SetItem(isFirstOutpost ? "attacker" : "defender", ">/" + second.FullContextStr());
    if (isAtBase) battle->SetItem("base", ">/" + second.FullContextStr());

    const Data::BattleVariations& lines = isAtBase ? modes.FvB : modes.FvF;
    const BattleSide one = SideOf(first), other = SideOf(second);
    const bool isOwn = one == BattleSide::PLAYER || other == BattleSide::PLAYER;
    const auto* row = std::ranges::find_if(
        CHAT_BATTLES, [&](const auto& each) { return each.First == one && each.Second == other; });
    const Lines* chosen = &(lines.*row->Lines);
    if (isAtOutpost) chosen = isOwn ? &lines.PlayerVsMiningOutpost : &lines.EnemyVsMiningOutpost;
    constexpr int LAST_COMPUTER_PLAYER = 1000;  // ids up to this one don't belong to real players
    const bool areNeighbours = std::min(first.PlayerIdInt(), second.PlayerIdInt()) > LAST_COMPUTER_PLAYER
        && MetaUtils::IsInSameSector(first.MapId(), second.MapId());
    const Lines none;
    LoadMessages(place, {chosen, areNeighbours ? &modes.InsectorAdditions : &none}, *battle);
}

// ---- The menu ----

void PresetMessageMenu::OnEnabled() { Pointer::Shared().OnPressed.Add<&PresetMessageMenu::ResponseOnPress>(this); }

void PresetMessageMenu::LoadMessages(
    std::string_view place, std::initializer_list<const Lines*> lists, const Context& about) {
    Hide();
    const int version = doors::RootView::FeatureState(GameFeatureController::FLAG_CHAT_MACRO_VERSION);
    for (const Lines* lines : lists)
        for (const PresetMessageRow::Format& line : *lines) {
            if (line.SendDisabled || line.MacroVersion > version || !IsOffered(line.Condition, about)) continue;
            auto* row = AddChild(*m_RowTable, *m_RowTemplate.Get()).Get<PresetMessageRow>();
            if (!row->Init(line, place, about)) {
                row->Object().SetActive(false);
                row->Object().Destroy();
                continue;
            }
            row->OnSelected.Add<&PresetMessageMenu::ResponseOnSelected>(this);
            mRows.emplace_back(row);
        }
}

void PresetMessageMenu::Hide() {
    for (const WeakRef<PresetMessageRow>& row : std::exchange(mRows, {}))
        if (row) row->Object().Destroy();
}

void PresetMessageMenu::ResponseOnSelected(PresetMessageRow& row) {
    const PresetMessage preset = row.ToSend();
    Hide();
    OnChosen.Raise(preset);
}

void PresetMessageMenu::ResponseOnPress(bool isDown) {
    const SceneObject* pressed = Pointer::Shared().LastHit().Object.Get();
    if (isDown && IsOpen() && (!pressed || !pressed->GetInAncestors<PresetMessageMenu>())) Hide();
}

}  // namespace qd
