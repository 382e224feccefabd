#include "Game/Session/LaunchParams.h"
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/Game.h"
#include "Game/Views/Base/DoInBase.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Device/Phone.h"

namespace qd {

static constexpr Logger launchLog = Log::GetLoggerForClass<LaunchParams>();

// ---- Reading a link ----

const LaunchParams::Map& LaunchParams::Params() {
    if (!mManuallySetLaunchParam.empty()) ParseLaunchString(std::exchange(mManuallySetLaunchParam, {}));
    else ParseLaunchString(Phone::Invoke(PhoneClass::INTERFACE, "getAndClearLaunchParamsString").Text());
    return mParams;
}

// Without a link, the last parameters stay.
void LaunchParams::ParseLaunchString(std::string_view text) {
    if (text.empty()) return;
    // logs only the length, as a link may contain a secret
    launchLog.Info("ParseLaunchString with ", text.size(), " bytes");
    Map read;
    const bool isPage = text.starts_with("http");
    if (isPage) read = {{"launch", "browser"}, {"url", std::string(text)}};
    else
        for (std::string_view part : Split(text, '&'))
            if (const auto pair = Split(part, '='); pair.size() == 2) read[std::string(pair[0])] = pair[1];
    mTriggerNow = isPage;
    if (!read.empty()) mParams = std::move(read);
}

// ---- Opening the link's target ----

static std::string_view Find(const LaunchParams::Map& params, std::string_view key) {
    const auto found = params.find(key);
    return found == params.end() ? std::string_view() : found->second;
}

template <class Record> static void OpenInFront(int place, std::string_view tag, std::string_view shown) {
    OpenLargeDialog(New<Record>(shown), place, tag);
}

static void OpenHangar(std::string_view fleetId) { OpenInFront<FleetManagerInitData>(8, "Repair Yard", fleetId); }

static void OpenCoinStore(std::string_view offer) {
    const auto record = New<CoinStoreInitData>();
    record->DirectPurchase = offer;
    UIManager::Inst().QueueDialog(record);
}

static void BuyAtMarket(std::string offer) {
    if (const auto market = FindInBase<ItemMarketController>()) market->RequestDirectPurchase(offer);
}

using Params = const LaunchParams::Map&;

static constexpr struct {
    std::string_view Name;
    void (*Run)(Params params);
} LAUNCH_COMMANDS[] = {
    {"browser",
        [](Params params) {
            if (params.contains("url")) WebService::SpawnExternalUrl(std::string(Find(params, "url")));
            else launchLog.Warn("Could not get url from data");
        }},
    {"itemmarket",
        [](Params params) {
            const std::string_view offer = Find(params, "offer");
            if (offer.empty()) return OpenInFront<ItemMarketInitData>(8, "MarketItem", Find(params, "category"));
            // Anybody can write such a link, and an order is paid at once. So a question asks the player first.
            doors::Popups::Ask({.Tag = "market_link",
                                   .Title = "[/s.market_confirm_title]",
                                   .Message = "[/s.market_link]",
                                   .Buttons = {{"[/s.market_buy]", "yes", ButtonType::Red}, popups::CANCEL}},
                Call::Make<&BuyAtMarket>(nullptr, std::string(offer)));
        }},
    {"fleetmanager",
        [](Params params) {
            if (doors::RootView::BaseInCombat()) return;
            UIManager::Inst().CloseDialogWithTag("PlayerSettings");
            const ViewType view = doors::RootView::CurrentViewType();
            if (KindOf(view).Display == DisplayMode::HOME) return OpenHangar(Find(params, "fleetid"));
            const Ref<Call> open = Call::Make<&OpenHangar>(nullptr, std::string(Find(params, "fleetid")));
            CombatView::AskToLeave(Call::Make<&ShowBaseAndCall>(nullptr, open));
        }},
    {"viewtargetlocation",
        [](Params params) {
            int map = 0;
            float x = 0, y = 0;
            if (!FromText(Find(params, "mapid"), map) || !FromText(Find(params, "x"), x)
                || !FromText(Find(params, "y"), y))
                return;
            // the dialogs would cover the map if it is shown already
            UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
            doors::Maps::ShowPlace(map, {x, y});
        }},
    {"battlereplay",
        [](Params params) {
            if (params.contains("replay")) doors::Views::RequestCombatReplayView(Find(params, "replay"));
            else launchLog.Warn("Could not get replay from data");
        }},
    {"alliances", [](Params params) { OpenInFront<AllianceInitData>(10, "Alliance", Find(params, "tab")); }},
    {"coinstore",
        [](Params params) {
            constexpr double STORE_STARTS = 3;  // seconds
            const Ref<PlatformComms> platform = doors::Accounts::PlatformComms();
            const Ref<Call> open = Call::Make<&OpenCoinStore>(nullptr, Find(params, "offer"));
            if (platform && platform->IsStoreReady()) open->Process();
            else Scheduler::Inst().Register(New<ScheduledCall>(open, STORE_STARTS));
        }},
};

void LaunchParams::Process(When when) {
    (void)Params();
    if (!mTriggerNow && when == When::BEFORE_GAME) return;
    mTriggerNow = false;
    const Map params = std::exchange(mParams, {});
    const std::string_view name = Find(params, "launch");
    if (name.empty()) return;
    const Game* game = Game::Inst();
    if (game && !game->IsFirstLoad() && ProgressProcess::IsTutorialActive())
        return launchLog.Info("Ignoring launch params as tutorial is active");
    launchLog.Info("Process Launch Command: ", name);
    const auto* command = std::ranges::find(LAUNCH_COMMANDS, name, [](const auto& one) { return one.Name; });
    if (command != std::end(LAUNCH_COMMANDS)) command->Run(params);
    else
        launchLog.Remote(
            "Error.LaunchParamHandler.Process invalid launch command", "launch command not handled: ", name);
}

}  // namespace qd
