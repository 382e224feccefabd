#include "Game/Session/ServerEvents.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ViewSwitcher.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"

namespace qd {

const LineTable<ServerEvents> ServerEvents::EVENTS({
    {decltype(EVENTS)::On<&ServerEvents::ResponseOnReloadBase>("rv")},
    {decltype(EVENTS)::On<&ServerEvents::ResponseOnViewBase>("v")},
    {decltype(EVENTS)::On<&ServerEvents::ResponseOnActionDenied>("ad")},
    {decltype(EVENTS)::On<&ServerEvents::ResponseOnBattleStarted>("c")},
    {decltype(EVENTS)::On<&ServerEvents::ResponseOnBattleEnded>("ce")},
}, 2);

std::span<const WaitingLine> ServerEvents::Waiting() {
    using enum WaitingLine::Then;
    static constexpr WaitingLine WAITING[] = {
        {"otfd", ENDS, "offers"}, {"otfidd", ENDS, "offers"}, {"otfdd", ENDS, "offers"}, {"otfdf", ENDS, "offers"},
        {"pra", ENDS, "repairing the base"}, {"ra", ENDS, "repairing the base"}, {"cra", ENDS, "repairing the base"},
        {"ms", ENDS, "missions"}, {"blu", ENDS, "battle reports"}, {"qn", ENDS, "the name dialog"},
        {"trd", GOES_ON, "scrapping"}, {"srd", GOES_ON, "scrapping"}, {"mrd", GOES_ON, "scrapping"}, {"mcd", ENDS, "cancelling"}, {"scd", ENDS, "cancelling"},
        {"l", ENDS, "maps"}, {"dgs", ENDS, "splashes of items"}, {"s", GOES_ON, "the store"},
        {"bc", ENDS, "coins"}, {"ctc", ENDS, "coins"}, {"cct", ENDS, "coins"}, {"bcc", ENDS, "coins"}, {"bps", ENDS, "coins"},
    };
    return WAITING;
}

bool ServerEvents::Dispatch(Tokens line) {
    if (line.size() < 3) throw BadLine("an event has a subject and a code: " + JoinTokens(line));
    NOT_BUILT("GameEventManager.HandleServerEvent", line);
    if (EVENTS.Dispatch(*this, line)) return true;
    const auto waiting = std::ranges::find(Waiting(), line[2], &WaitingLine::Code);
    return waiting != Waiting().end() && waiting->Does == WaitingLine::Then::ENDS;
}

void ServerEvents::ResponseOnReloadBase() { doors::Session::ReloadForServer("rv"); }
void ServerEvents::ResponseOnViewBase() { mRootView.Views().ResponseOnBaseView(); }

void ServerEvents::ResponseOnBattleStarted() {
    log.Info("BASECOMBAT: Battle Started");
    mRootView.SetBaseInCombat(true);
    NOT_BUILT("RootView.LoadBaseUnderAttackForcedDialog, RootView.RequestCombatView");
}
bool ServerEvents::ResponseOnBattleEnded() {
    mRootView.SetBaseInCombat(false);
    if (BaseGatewayConnection* comms = mRootView.Base()->BaseComms()) comms->RequestRecentAttackers();
    return false;                                       // the base hears of it, too
}

// ---- Refusals ----

void ServerEvents::ResponseOnActionDenied(Tokens line, LineSubject target, Text reason, std::optional<Text> object) {
    BaseController& base = *mRootView.Base();
    if (reason == "nes" && !ClientSettingsManager::Inst().GetSettingOrElse("base.enablebankallwarning", true)) return;
    if (reason.find("stk") != Text::npos) {
        base.DispatchToObject(target.Id, line);
        return NOT_BUILT("RootView.HandleStackingDeniedEvent");
    }
    NOT_BUILT("BaseGatewayConnection.AccelProcess of the ship factory for \"rshipb\"");
    HandleActionDeniedEvent(std::string(reason), std::string(target.Id), std::string(object.value_or("")));
}

static void ForgetPlace(std::string_view /*button*/, std::string_view place) { Context::Root().ClearData(place); }

// Each reason has a text among the definitions. It may name the target, and the other object as "obj".
void ServerEvents::HandleActionDeniedEvent(const std::string& reason, const std::string& target, const std::string& object) {
    Context& root = Context::Root();
    if (!root.Exists("dialog.messagebox." + reason))
        return log.Remote("ERROR.RootView.HandleActionDeniedEvent", "Failed to find pop up dialog for message: ", reason);
    const std::string place = "dialogs." + reason;
    const Ref<Context> node = root.Get(place);
    node->SetItem("_inherits", ">/instances.base." + target);
    if (!object.empty()) {
        if (root.Exists("instances.base." + object)) node->SetItem("obj", ">/instances.base." + object);
        else if (root.Exists("objects." + object)) node->SetItem("obj", ">!/objects." + object);
        else node->SetPlainText("obj", object);
    }
    doors::Popups::Add({.Tag = reason, .Callback = PopupCall::Make<&ForgetPlace>(nullptr, place), .ContextPath = "/" + place,
        .ContextString = "/dialog.messagebox." + reason});
}

}  // namespace qd
