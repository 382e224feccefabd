#include "Game/UIControllers/BattleResults/BattleReport.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

static constexpr std::string_view REPORT = "dialog.battleResult";

// ---- One side of the battle ----

class BattleReportSide;

class BattleReportPlayer : public ZelBehaviour {
    DESCRIBED(BattleReportPlayer, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    // a star before the name of the player who did most; shown if the side has several players
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Best);
    METHOD(OnNameClick);

    DESCRIBED_END
    void Init(BattleReportSide& side, TextAlignment alignment, int number, int width, const std::string& path) {
        mSide = &side;
        mNumber = number;
        Object().Get<Widget>()->SetSize(width, m_Name->Height());
        m_Name->SetAlignment(alignment);
        m_Path->SetPath(path);
        constexpr int STAR = 26;
        const int star = Context::Root().GetValueOrElse(path + ".mvp", 0) == 1 ? STAR : 0,
                  begin = alignment == TextAlignment::RIGHT ? 1 : -1;
        m_Best->SetLocalPosition({static_cast<float>(begin * (width - STAR + 6) / 2), 0, 0});
        m_Name->SetSize(width - star, m_Name->Height());
        m_Name->Object().SetLocalPosition({static_cast<float>(-begin * star / 2), 0, 0});
    }

    void OnNameClick();
private:
    WeakRef<BattleReportSide> mSide;
    int mNumber = 0;
};
DESCRIBE(BattleReportPlayer)

// One side of the battle: its players, and the ships or buildings of one of them, sorted by health.
class BattleReportSide : public ZelBehaviour {
    DESCRIBED(BattleReportSide, ZelBehaviour)
public:
    FIELD(std::string, m_Team);  // "playerTeam" or "enemyTeam"
    FIELD(TemplateRef, m_PlayerTemplate);
    FIELD(TemplateRef, m_ShipTemplate);
    FIELD(int, m_MostShips) = 6;
    FIELD(bool, m_IsAtRight) = false;
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Players);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Ships);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Flagship);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Building);    // shown instead of the flagship if a base was attacked
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Fire);   // shown over the flagship or building if it was lost
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Stage);  // the parent of the flagship, the building and the fire
    FIELD(float, m_Beyond) = 66;                    // `m_Stage` extends this many units beyond the screen's edge
    DESCRIBED_END
    void ShowPlayer(int number);
    void ShowNextShips();
    int ShownId() const { return mShownId; }
private:
    std::string PathOf(int number) const { return fmt::format("{}.{}.players.{}", REPORT, m_Team, number); }

    int WidthOfNames() const;
    const IContextList* ShownFleet() const;
    void ShowShips(const IContextList& fleet);
    void ShowFlagship(const IContextList& fleet);
    int mShownId = 0, mShownNumber = 0, mFirstShip = 0;
};
DESCRIBE(BattleReportSide)

class BattleReportShip : public ZelBehaviour {
    DESCRIBED(BattleReportShip, ZelBehaviour)
    METHOD(OnMoreClick);
    DESCRIBED_END
public:
    void OnMoreClick() { Object().GetInAncestors<BattleReportSide>()->ShowNextShips(); }
};
DESCRIBE(BattleReportShip)

void BattleReportPlayer::OnNameClick() {
    const Context* player = Context::Root().Exists(m_Path->FullContextPath());
    const int id = player ? player->GetValueOrElse("id", 0) : 0;
    const bool isOther = id >= CombatBattleParticipantInfo::FIRST_PLAYER && id != Config::Inst().USER_ID_INT;
    if (isOther && player->GetValueOrElse("isShown", 0) == 1) return OpenDialog<PlayerInfoInitData>(ToText(id));
    if (mSide) mSide->ShowPlayer(mNumber);
}

void BattleReportSide::ShowPlayer(int number) {
    const auto* players = dynamic_cast<const IContextList*>(
        Context::Root().Exists(fmt::format("{}.{}.players", REPORT, m_Team)));
    const Context* player = Context::Root().Exists(PathOf(number));
    if (!players || !player) return;
    mShownId = player->GetValueOrElse("id", 0);
    const float side = m_IsAtRight ? 1.f : -1.f, half = static_cast<float>(Object().Get<Widget>()->Width()) / 2,
                edge = side * half;
    // On a narrow screen `m_Stage` is smaller.
    constexpr float FULL_WIDTH = 1229;
    const InterfaceRoot* screen = InterfaceRoot::Of(Object());
    const float scale = screen ? std::min(screen->Size().x / FULL_WIDTH, 1.f) : 1;
    m_Stage->SetLocalScale(Vector3(scale));
    m_Stage->SetLocalPosition({side * (m_Beyond + (1 - scale) * half), m_Stage->LocalPosition().y, 0});
    for (const auto& row : {m_Players, m_Ships}) {
        row->SetLocalPosition({edge, row->LocalPosition().y, 0});
        row->Get<LayoutTable>()->SetPivot({m_IsAtRight ? 1 : 0, 1});
    }
    RowRecycler names(*m_Players, m_PlayerTemplate.Get());
    const int width = WidthOfNames();
    for (int i = 0; i < players->ListCount(); ++i) {
        Context::Root().SetItem(PathOf(i) + ".isShown", i == number ? 1 : 0);
        names.Next().Get<BattleReportPlayer>()->Init(
            *this, m_IsAtRight ? TextAlignment::RIGHT : TextAlignment::LEFT, i, width, "/" + PathOf(i));
    }
    mShownNumber = number;
    mFirstShip = 0;
    if (const IContextList* fleet = ShownFleet()) ShowShips(*fleet), ShowFlagship(*fleet);
}

const IContextList* BattleReportSide::ShownFleet() const {
    return dynamic_cast<const IContextList*>(Context::Root().Exists(PathOf(mShownNumber) + ".fleet"));
}

void BattleReportSide::ShowShips(const IContextList& fleet) {
    const std::string player = PathOf(mShownNumber);
    const int count = fleet.ListCount(),
              shown = count > m_MostShips ? std::min(m_MostShips - 1, count - mFirstShip) : count;
    constexpr int LARGE_UP_TO = 4;
    constexpr float LARGER = 1.3f;
    m_Ships->SetLocalScale(Vector3(count <= LARGE_UP_TO ? LARGER : 1));
    RowRecycler ships(*m_Ships, m_ShipTemplate.Get());
    for (int i = 0; i < shown; ++i)
        ships.Next().Get<ContextPathComponent>()->SetPath(
            fmt::format("/{}.fleet.{}", player, count - 1 - mFirstShip - i));
    if (shown < count) {
        Context::Root().SetItem(player + ".rest.more", count - shown);
        ships.Next().Get<ContextPathComponent>()->SetPath("/" + player + ".rest");
    }
}

void BattleReportSide::ShowNextShips() {
    const IContextList* fleet = ShownFleet();
    if (!fleet) return;
    mFirstShip += m_MostShips - 1;
    if (mFirstShip >= fleet->ListCount()) mFirstShip = 0;
    ShowShips(*fleet);
}

// In pixels. The names of both sides share one line.
int BattleReportSide::WidthOfNames() const {
    constexpr int WIDEST = 228, EDGES = 44;
    int count = 0;
    for (const char* team : {"playerTeam", "enemyTeam"})
        if (const auto* players = dynamic_cast<const IContextList*>(
                Context::Root().Exists(fmt::format("{}.{}.players", REPORT, team))))
            count += players->ListCount();
    const InterfaceRoot* screen = InterfaceRoot::Of(Object());
    return screen && count > 0 ? std::min(WIDEST, (static_cast<int>(screen->Size().x) - EDGES) / count) : WIDEST;
}

// Shows the largest ship, or the healthiest one if several are equally large. For a base, this is the main building.
void BattleReportSide::ShowFlagship(const IContextList& fleet) {
    Ref<Context> best;
    const auto sizeOf = [](const Context& ship) {
        const bool isBridge = ship.GetValueOrElse("type.tag", "") == BaseNames::TAG_OUTPOST;
        return isBridge ? std::numeric_limits<float>::max() : ship.GetValueOrElse("type.mass", 0.f);
    };
    for (const ContextValue value : fleet.GetValueIterator())
        if (const Ref<Context> ship = value.GetContext(); ship && (!best || sizeOf(*ship) >= sizeOf(*best)))
            best = ship;
    const std::string hull = best ? best->GetValueOrElse("type.template", "") : "",
                      model = best ? best->GetNonEmptyStringOrElse("skin.template", hull) : "";
    const bool isShip = model.starts_with("Ship/");
    m_Flagship->Load(isShip ? model : "", isShip ? best->GetValueOrElse("skin.skin", "") : "");
    m_Building->Object().SetActive(best && !isShip);
    m_Fire->SetActive(best && best->GetValueOrElse("health", 1.f) <= 0);
    if (best && !isShip) m_Building->SetName(best->GetValueOrElse("building", ""));
}

// ---- The dialog ----

// Shows a battle's report: its outcome, who fought, the losses and the rewards.
class BattleReportDialog : public DialogController {
    DESCRIBED(BattleReportDialog, DialogController)
public:
    FIELD(std::vector<WeakRef<BattleReportSide>>, m_Sides);
    FIELD(TemplateRef, m_PrizeTemplate);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Prizes);
    METHOD(OnReplayClick);
    METHOD(OnShareClick);
    METHOD(OnLocateClick);
    DESCRIBED_END
    void InitDialog(BattleReportInitData& record);
    void OnLocateClick();
    void OnReplayClick();
    void OnShareClick();
protected:
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    static constexpr float LONGEST_WAIT = 10;  // seconds
    void ResponseOnReport(const BattleResultResponse& response);
    void OnActionDenied(std::string_view target, std::string_view reason);
    const PlayerResult* Opponent() const;
    Ref<BattleResultController> Entry() const;
    void ShowReport(BattleResultDescr& report);

    void SetState(std::string_view state) { Context::Root().SetItem(std::string(REPORT) + ".state", state); }

    void ShowAge() const;
    void ShowPrizes(const PlayerResult& own);
    void PlayStars(int count) const;
    Ref<BattleResultDescr> mReport;
    std::vector<BattleLootItem> mLoot;
    std::string mEntryId;
    float mWaited = 0;
    inline static BattleReportDialog* sShown = nullptr;  // the dialog whose report is in the data tree now
};
DESCRIBE(BattleReportDialog)

void BattleReportDialog::InitDialog(BattleReportInitData& record) {
    Context::Root().ClearData(REPORT);
    sShown = this;
    SetState("waiting");
    mEntryId = record.EntryId;
    // removes the notice that leads to this report
    if (!mEntryId.empty()) HUDNotificationManager::EndNotices("instances.base." + mEntryId);
    if (const auto* known = dynamic_cast<const KnownBattleReportInitData*>(&record)) {
        mLoot = known->Loot;
        return ShowReport(*known->Report);
    }
    doors::RootView::OnActionDenied.Add<&BattleReportDialog::OnActionDenied>(this);
    const Ref<BattleResultController> entry = Entry();
    const auto answer = BattleResultController::ReportCall::Make<&BattleReportDialog::ResponseOnReport>(this);
    if (!entry || entry->RequestBattleReport(answer).empty()) SetState("missing");
}

Ref<BattleResultController> BattleReportDialog::Entry() const {
    return mEntryId.empty() ? nullptr : FindInBase<BattleResultController>(mEntryId);
}

void BattleReportDialog::OnFrame() {
    if (mReport && TimeManager::TimeOneSecondPassed) ShowAge();
    if (mReport || mWaited > LONGEST_WAIT) return;
    mWaited += TimeManager::GetDtAwake();
    const bool isWaiting = Context::Root().GetValueOrElse(std::string(REPORT) + ".state", "") == "waiting";
    if (isWaiting && mWaited > LONGEST_WAIT) SetState("silent");  // the answer may still come later
}

// If the battle's length isn't known, shows how long ago the battle was instead.
void BattleReportDialog::ShowAge() const {
    const Ref<BattleResultController> entry = Entry();
    if (!entry || mReport->Seconds > 0) return;
    const Ref<Context> node = Context::Root().Get(REPORT);
    node->SetItem("timeSince", entry->TimeSince());
    node->SetItem("when", node->Process("[/s.report_ago]"));
}

void BattleReportDialog::OnActionDenied(std::string_view target, std::string_view /*reason*/) {
    if (!mReport && target == mEntryId) SetState("missing");
}

void BattleReportDialog::ResponseOnReport(const BattleResultResponse& response) {
    if (response.Data) ShowReport(*response.Data);
    else SetState("missing");
}

static void WriteComparison(Context& node, int64_t own, int64_t enemy, float ownShare, float enemyShare) {
    node.SetItem("own", own);
    node.SetItem("enemy", enemy);
    node.SetItem("ownShare", ownShare);
    node.SetItem("enemyShare", enemyShare);
}

static void WriteComparisons(Context& node, const BattleResultDescr& report) {
    struct Side {
        int64_t Damage = 0;
        int Lost = 0, All = 0;
    } own, enemy;

    const PlayerResult* local = report.GetLocalPlayerResult();
    const int team = local ? report.TeamOf(*local) : 0;
    for (const PlayerResult& player : report.players) {
        const bool isOwn = report.TeamOf(player) == team;
        Side& its = isOwn ? own : enemy;
        (isOwn ? enemy : own).Damage += player.damageReceived;
        const auto count = [&](const auto& thing) {
            ++its.All;
            its.Lost += thing.health <= 0;
        };
        std::ranges::for_each(player.ships, count);
        for (const ModuleResult& module : player.modules)
            if (module.IsBuilding()) count(module);
    }
    const auto share = [](int64_t part, int64_t all) {
        return all > 0 ? static_cast<float>(part) / static_cast<float>(all) : 0;
    };
    const int64_t most = std::max(own.Damage, enemy.Damage);
    WriteComparison(*node.Get("damage"), own.Damage, enemy.Damage, share(own.Damage, most), share(enemy.Damage, most));
    WriteComparison(*node.Get("lost"), own.Lost, enemy.Lost, share(own.Lost, own.All), share(enemy.Lost, enemy.All));
}

// If the player fought alone, shows the name of their fleet instead of their own.
static void NameFleet(const Context& node, const BattleResultDescr& report) {
    const auto* own = dynamic_cast<const IContextList*>(node.Exists("playerTeam.players"));
    Context* player = own && own->ListCount() == 1
        ? Context::Root().Exists(std::string(REPORT) + ".playerTeam.players.0")
        : nullptr;
    if (player && !report.Fleet.empty()) player->SetPlainText("name", report.Fleet);
}

// For reports that are opened from the battle log. Right after a battle, `BattleResultToast` has already played the
// sound.
static void PlayOutcome(const BattleResultDescr& report) {
    static constexpr std::string_view SOUNDS[] = {"uibattleslapdefeat", "uibattleslapvictory", "uibattleslapdraw"};
    AudioEngine::PlayBank(SOUNDS[static_cast<int>(report.GetBattleResultOutcomeDisplay().Outcome)]);
}

void BattleReportDialog::ShowReport(BattleResultDescr& report) {
    mReport = &report;
    const Ref<Context> node = Context::Root().Get(REPORT);
    const Ref<BattleResultController> logged = Entry();
    const Context* entry = logged ? &logged->Node() : nullptr;
    BattleRewards* rewards = BattleRewards::Current();
    if (rewards) rewards->NoteRead(report);
    // Some servers don't send the battle's length. If the client knows this battle, `Recall` adds the length and
    // returns the loot.
    if (rewards && report.Seconds == 0 && (logged || mLoot.empty()))
        mLoot = rewards->Recall(report, logged ? logged->TimeSince() : 0);
    report.WriteToContext(REPORT, *node, entry);
    if (!mEntryId.empty()) PlayOutcome(report);
    node->SetItem("title", report.Title());
    NameFleet(*node, report);
    WriteComparisons(*node, report);
    node->SetItem("canReplay", report.replayId.empty() || report.replayId == "0" ? 0 : 1);
    node->SetItem("canLocate", Opponent() && !report.HasAI() ? 1 : 0);
    const std::string place = report.MapId > 0 ? MapNames::Of(report.MapId) : "";
    const std::string_view when = place.empty() ? "[/s.report_took]" : "[/s.report_where]";
    const std::string time = StringUtil::FormatCombatTimer(static_cast<int>(report.Seconds));
    node->SetItem("when", report.Seconds > 0 ? Context::Filled(when, {time, place}) : "");
    ShowAge();
    for (const auto& side : m_Sides) side->ShowPlayer(0);
    const PlayerResult* own = report.GetLocalPlayerResult();
    if (own) {
        ShowPrizes(*own);
        PlayStars(own->NumberOfStars());
    }
    SetState("shown");
}

void BattleReportDialog::ShowPrizes(const PlayerResult& own) {
    const Ref<ContextList> prizes = Context::Root().Get<ContextList>(std::string(REPORT) + ".prizes");
    const auto add = [&](std::string_view picture, std::string_view name, int64_t count, int rarity) {
        const Ref<Context> prize = New<ContextMap>();
        prize->SetItem("rootPath", std::string(picture));
        prize->SetPlainText("name", name);
        prize->SetItem("amount", count);
        prize->SetItem("rarity", rarity);
        prizes->SetItem(IContextList::ADD_TO_LIST_STR, prize);
    };
    const auto addType = [&](std::string_view type, int64_t count) {
        const std::string path = "objects." + std::string(type);
        if (count == 0 || !Context::Root().Exists(path)) return;
        const Ref<Context> prize = New<ContextMap>();
        prize->SetItem("_inherits", ">/" + path);
        prize->SetItem("amount", count);
        prizes->SetItem(IContextList::ADD_TO_LIST_STR, prize);
    };
    const std::vector<ResourceResult> cargo = own.resources.value_or(std::vector<ResourceResult>());
    for (const ResourceResult& held : cargo) addType(held.resType, int64_t{held.amount} + held.bonus);
    for (const BattleLootItem& item : mLoot) {
        const auto held = std::ranges::find(cargo, item.Name, &ResourceResult::resType);
        if (held == cargo.end() || held->amount == 0) addType(item.Name, item.Number);
    }
    const char* medals = std::abs(own.scoreDelta) == 1 ? "[/s.battle_medal]" : "[/s.battle_medals]";
    if (own.scoreDelta != 0) add("item/medal", Context::Root().Process(medals), own.scoreDelta, 0);
    const int64_t experience = Context::Root().GetValueOrElse(
        std::string(REPORT) + ".fleetCommander.xpGain", int64_t{0});
    if (experience > 0) add("item/rank", Context::Root().Process("[/s.report_experience]"), experience, 0);

    constexpr int LARGE_BELOW = 4;
    constexpr float LARGER = 1.2f, FIT = 8.7f;  // `FIT`: the number of prizes in a row on the narrowest screen
    const auto count = static_cast<float>(prizes->ListCount());
    m_Prizes->SetLocalScale(Vector3(count < LARGE_BELOW ? LARGER : std::min(FIT / count, 1.f)));
    RowRecycler rows(*m_Prizes, m_PrizeTemplate.Get());
    for (int i = 0; i < prizes->ListCount(); ++i)
        rows.Next().Get<ContextPathComponent>()->SetPath(fmt::format("/{}.prizes.{}", REPORT, i));
}

void BattleReportDialog::PlayStars(int count) const {
    static constexpr float DELAYS[] = {1050, 1300, 1550};
    for (int star = 0; star < count; ++star) {
        const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName("uibattleresultstar");
        sound->DelayIncrease = DELAYS[std::min<size_t>(static_cast<size_t>(star), std::size(DELAYS) - 1)];
        AudioEngine::Inst().Play(sound);
    }
}

void BattleReportDialog::OnReplayClick() {
    BattleRewards* rewards = BattleRewards::Current();
    if (!mReport || !rewards) return;
    rewards->PlayReplay(*mReport, mLoot, mEntryId);
    Close();
}

void BattleReportDialog::OnShareClick() {
    const PlayerResult* opponent = mReport ? Opponent() : nullptr;
    if (opponent) doors::Chat::ShareReplay(StringUtil::FormatPlayerName(opponent->playerName), mReport->replayId, "");
}

const PlayerResult* BattleReportDialog::Opponent() const {
    const PlayerResult* own = mReport->GetLocalPlayerResult();
    const auto found = std::ranges::find_if(mReport->players,
        [&](const PlayerResult& player) { return own && mReport->TeamOf(player) != mReport->TeamOf(*own); });
    return found == mReport->players.end() ? nullptr : &*found;
}

// Shows the base of the enemy whose ships are selected.
void BattleReportDialog::OnLocateClick() {
    const auto enemy = std::ranges::find(m_Sides, "enemyTeam", [](const auto& side) { return side->m_Team; });
    if (!mReport || enemy == m_Sides.end()) return;
    doors::Maps::ShowBaseOf(ToText((*enemy)->ShownId()));
    Close();
}

void BattleReportDialog::OnZelDestroy() {
    if (sShown == this) {
        Context::Root().ClearData(REPORT);
        sShown = nullptr;
    }
    DialogController::OnZelDestroy();
}

static const RegisteredDialog REPORT_DIALOGS[] = {
    {"BattleReport", 50, 10, "UIAssets/BattleResults/BattleReport.template",
        &RegisteredDialogs::Add<BattleReportDialog, BattleReportInitData>},
};
static const RegisteredDialogs REPORTS(REPORT_DIALOGS);

}  // namespace qd
