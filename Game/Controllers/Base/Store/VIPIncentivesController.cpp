#include "Game/Controllers/Base/Store/VIPIncentivesController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include <set>

namespace qd {

const LineTable<VIPIncentivesController> VIPIncentivesController::LINES{
    // the server has lent the player a rank for some time
    {decltype(LINES)::On<&VIPIncentivesController::ResponseOnLent>("a")},
};
const LineTable<VIPIncentivesController> VIPIncentivesController::EVENTS(
    {
        // the values of all ranks were sent
        {decltype(EVENTS)::On<&VIPIncentivesController::ResponseOnList>("egl")},
        {decltype(EVENTS)::On<&VIPIncentivesController::ResponseOnNewRank>("nr")},
        // the discounts of the rank were sent
        {decltype(EVENTS)::On<&VIPIncentivesController::ResponseOnModifiers>("mod")},
        // the new rank has brought a building
        {decltype(EVENTS)::On<&VIPIncentivesController::ResponseOnNewModule>("vipc")},
    },
    2);

static bool IsVIPEnabled() { return doors::RootView::FeatureState(GameFeatureController::FLAG_VIP) != 0; }

void VIPIncentivesController::Init() {
    BaseObjectController::Init();
    Write({{"current", ">/static.defaultVIPRank"}, {"next", ">/static.defaultVIPRank"}, {"isLent", 0},
        {"hasNewModule", 0}, {"text", Node().Process("[/s.vip_text_plain]")}});
    mLent.Stop();
    mIsOn = IsVIPEnabled();
    doors::RootView::OnBaseChanged.Add<&VIPIncentivesController::FollowFlag>(this);
    Node().Get<ContextList>("rows");
    Comms()->RequestVIPIncentivesShortList(Id());
}

void VIPIncentivesController::Dispose() {
    mDiscounts.End();
    BaseObjectController::Dispose();
}

bool VIPIncentivesController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void VIPIncentivesController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (name == "points") Node().SetPlainText("text", Node().Process("[/s.vip_text]"));
    if (name.starts_with("table.") && name.ends_with(".rank")) NameRank(*Node().Get(name.substr(0, name.rfind('.'))));
    if (name.starts_with("current") || name.starts_with("table.")) ApplyLater();
}

void VIPIncentivesController::NameRank(Context& rank) {
    if (rank.GetValueOrElse("name", "").empty()) rank.SetPlainText("name", rank.Process("[/s.vip_rank]"));
}

// Applies the current rank at the end of the frame, and only once, even if several values change.
void VIPIncentivesController::ApplyLater() {
    mLater.Run(New<ScheduledCall>(Call::Make<&VIPIncentivesController::ApplyCurrent>(this), 0));
}

void VIPIncentivesController::ApplyCurrent() {
    mDiscounts.End();
    if (IsVIPEnabled()) mDiscounts.Apply(FullContextStr() + ".current.modGroups");
}

// The server may switch ranks on and off during the session.
void VIPIncentivesController::FollowFlag() {
    if (std::exchange(mIsOn, IsVIPEnabled()) == IsVIPEnabled()) return;
    if (!mIsOn) return EndLent();
    Comms()->RequestVIPIncentivesShortList(Id());
    ApplyLater();
}

// ---- Ranks for a limited time ----

void VIPIncentivesController::ResponseOnLent(LineSubject, SkippedToken, float completed, float seconds) {
    if (completed < 0 || completed >= 1 || !IsVIPEnabled()) return EndLent();
    mLent.Start(seconds, completed, Call::Make<&VIPIncentivesController::EndLent>(this));
    Node().SetItem("isLent", 1);
    ApplyLater();
}

void VIPIncentivesController::EndLent() {
    mLater.End();
    mLent.Stop();
    mDiscounts.End();
    Node().SetItem("isLent", 0);
}

// ---- Benefits of each rank ----

void VIPIncentivesController::RequestList() { Comms()->RequestVIPIncentivesList(Id()); }

void VIPIncentivesController::ResponseOnNewRank(LineSubject) {
    if (!IsVIPEnabled()) return;
    mHasNewRank = true;
    ApplyLater();
    RequestList();
}

void VIPIncentivesController::ResponseOnList(LineSubject) {
    ApplyLater();
    std::map<int, std::string> ranks;
    const std::string levels = Node().GetValueOrElse("active", "");
    for (const std::string_view level : Split(levels, ';')) {
        const std::string place = "table." + std::string(level);
        if (const int rank = Node().GetValueOrElse(place + ".rank", 0); rank > 0) ranks[rank] = place;
    }
    const Ref<ContextList> rows = Node().Get<ContextList>("rows");
    rows->Clear();
    const auto add = [&](std::initializer_list<std::pair<std::string_view, ContextValue>> values) {
        const auto row = New<ContextMap>();
        for (const auto& [key, value] : values) row->SetItem(key, value);
        rows->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue(row));
    };
    std::set<std::string> known;
    const int own = Node().GetValueOrElse("current.rank", 0), next = Node().GetValueOrElse("next.rank", 0);
    for (const auto& [rank, place] : ranks) {
        add({{"isRank", 1}, {"isOwn", rank == own ? 1 : 0}, {"isNext", rank == next ? 1 : 0},
            {"name", Node().GetValueOrElse(place + ".name", "")},
            {"points", rank > own ? Node().GetValueOrElse(place + ".points", 0) : 0}});  // 0: already reached
        auto rewards = IncentiveDiscounts::Read(FullContextStr() + "." + place + ".modGroups", COST_MODIFIER_TYPE);
        std::ranges::stable_partition(rewards, [&](const auto& each) { return !known.contains(each.category); });
        for (const auto& reward : rewards) {
            const Context& record = Context::Root().At(reward.contextPath);
            add({{"isRank", 0}, {"name", record.GetValueOrElse("desc", "")},
                {"effect", record.GetValueOrElse("effect", "")}});
            known.insert(reward.category);
        }
        const Context* items = Node().GetValueOrElse(place + ".hasItems", 0) > 0 ? Node().Exists(place + ".itemDrops")
                                                                                 : nullptr;
        if (!items) continue;
        for (const std::string_view key : items->Keys()) {
            const Context* item = items->Exists(key);
            const std::string name = item ? item->Process("[type.name:X]") : "";
            add({{"isRank", 0}, {"isItem", 1}, {"name", Trimmed(name).empty() ? "[/s.vip_building]" : name}});
        }
    }
    if (std::exchange(mHasNewRank, false))
        doors::DialogScheduler::Schedule({.Id = "rank",
            .What = ScheduledDialog::Kind::REWARD,
            .Open = Call::Make<&VIPIncentivesController::ShowRanks>(this)});
}

void VIPIncentivesController::ShowRanks() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive)
        OpenDialog<VIPIncentivesInitData>(VIPIncentivesInitData::Why::NEW_RANK);
}

}  // namespace qd
