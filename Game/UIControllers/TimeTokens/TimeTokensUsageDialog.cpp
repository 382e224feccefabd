#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <cmath>

namespace qd {

static constexpr std::string_view DISPLAY = "dialog.TimeTokenUsage.display",
                                  CURRENT_REDUCTION = "dialog.TimeTokenUsage.currentReduction",
                                  SAVED = "dialog.TimeTokenUsage.saved", TIME_AFTER = "dialog.TimeTokenUsage.after";
static constexpr std::string_view NO_TOKEN = "-1", WASTE = "TOKEN_WASTE";

// Whether a token never expires. The server may limit the time of a single token, even if its type has no limit.
static bool NeverExpires(const Context& token) {
    return token.GetValueOrElse("type.expiryTime", -1) == -1 && token.GetValueOrElse("timer.rem", 0.f) <= 0;
}

// Sorts tokens. First come those that expire, the soonest first, then the others, beginning with the one that saves
// most time.
static void SortTokens(std::vector<std::string>& tokens) {
    std::erase_if(tokens, [](const std::string& path) { return !Context::Root().Exists(path); });
    std::ranges::stable_sort(tokens, {}, [](const std::string& path) {
        const Context& token = Context::Root().At(path);
        return std::tuple(NeverExpires(token), token.GetValueOrElse("timer.rem", 0.f),
            -token.GetValueOrElse("type.reductionAmount", 0.f));
    });
}

// A text that is the same for all tokens that share a row. These are tokens of the same type that never expire.
static std::string TokenStackKey(const std::string& path) {
    const Context* token = Context::Root().Exists(path);
    return token && NeverExpires(*token) ? token->GetValueOrElse("type.type", path) : path;
}

// How much time a token saves, such as "10m" or "1h 30m". The usual functions for times would return "10m 00s" or "1h".
static std::string TextOfReduction(float seconds) {
    float unit = 60;
    if (seconds >= 3600) unit = seconds < 86400 ? 3600 : 86400;
    return StringUtil::ProcessTextFormat(ToText(seconds), std::fmod(seconds, unit) == 0 ? "h" : "c");
}

// Keeps only one token for each row, and writes how many tokens the row stands for.
static void StackTokens(std::vector<std::string>& tokens) {
    std::map<std::string, int> counts;
    for (const std::string& path : tokens) ++counts[TokenStackKey(path)];
    std::erase_if(tokens, [&](const std::string& path) {
        const int count = std::exchange(counts[TokenStackKey(path)], 0);
        if (count == 0) return true;
        Context::Root().SetItem(path + ".ui.count", count);
        Context::Root().SetItem(
            path + ".ui.saved", TextOfReduction(Context::Root().GetValueOrElse(path + ".type.reductionAmount", 0.f)));
        return false;
    });
}

// Returns the first token that saves at most the remaining time. If there is none, returns the one that saves least.
static std::string FindFitting(const std::vector<std::string>& tokens, float rest) {
    const auto reduction = [](const std::string& path) {
        return Context::Root().GetValueOrElse(path + ".type.reductionAmount", 0.f);
    };
    const auto found = std::ranges::find_if(tokens, [&](const std::string& path) { return reduction(path) <= rest; });
    if (found != tokens.end()) return *found;
    return tokens.empty() ? "" : *std::ranges::min_element(tokens, {}, reduction);
}

// ---- The dialog ----

class TimeTokensUsageDialogController : public DialogController {
    DESCRIBED(TimeTokensUsageDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_DynamicTable);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_PathComponent);
    METHOD(OnBoostButtonClick);
    METHOD(OnInstantButtonClick);
    DESCRIBED_END
public:
    // Returns false if the player has no time token for this work. Also returns false if the work can be finished for
    // free, unless the player has already chosen a token.
    static bool CanOpen(TimeTokensUsageDialogInitData& record) {
        return record.TargetTimeToken.empty() ? TimeTokens::CanSpeedUp(record.BuildingContextPath)
                                              : !TimeTokens::FindFor(record.BuildingContextPath).empty();
    }

    void InitDialog(TimeTokensUsageDialogInitData& record) {
        Select(NO_TOKEN, 0);
        const Ref<BaseController> base = doors::RootView::Base();
        const Context* building = Context::Root().Exists(record.BuildingContextPath);
        ModuleController* module = base && building
            ? base->FindObj<ModuleController>(building->GetValueOrElse("Id", ""))
            : nullptr;
        if (!module) return Close();
        mModule = module;
        mCurrentProcessQueue = building->GetValueOrElse("activeProcess.tag", "");
        const bool showsDisplay = mCurrentProcessQueue != "concomp" && mCurrentProcessQueue != "build"
            && building->Item("constructingDisplay");
        Context::Root().SetItem(
            DISPLAY, ">/" + module->FullContextStr() + (showsDisplay ? ".constructingDisplay" : ".product"));
        m_PathComponent->SetPath(record.BuildingContextPath);

        Context::Root().SetItem(TIME_AFTER, 0.f);

        m_DynamicTable->OnItemSelected.Add<&TimeTokensUsageDialogController::ResponseOnItemSelected>(this);
        doors::RootView::OnBaseChanged.Add<&TimeTokensUsageDialogController::CloseWithWork>(this);
        module->OnDisposed.Add<&TimeTokensUsageDialogController::Close>(this);
        base->OnTimeTokenCreated.Add<&TimeTokensUsageDialogController::ResponseOnTokensChanged>(this);
        base->OnTimeTokenDestroyed.Add<&TimeTokensUsageDialogController::ResponseOnTokensChanged>(this);
        std::vector<std::string> tokens = TimeTokens::FindFor(record.BuildingContextPath);
        SortTokens(tokens);
        const float rest = building->GetValueOrElse("activeProcess.rem", 0.f);
        UpdateTimeTokensTable(
            tokens, record.TargetTimeToken.empty() ? FindFitting(tokens, rest) : record.TargetTimeToken);
    }

    void OnBoostButtonClick() {
        const Ref<ModuleController> module = mModule.Hold();
        if (!module || !module->CurrentContext()) return;
        const bool isWaste = Context::Root().GetValueOrElse(CURRENT_REDUCTION, 0.f)
            > module->Node().GetValueOrElse("activeProcess.rem", 0.f);
        if (!isWaste || mSelectedTimeTokenId == NO_TOKEN) return UseToken("yes", mSelectedTimeTokenId);
        doors::Popups::Add(
            {.Tag = std::string(WASTE),
                .Title = "[/s.time_tokens_title]",
                .Message = "[/s.time_tokens_waste_question]",
                .Buttons = {{"[/s.time_tokens_use_it]", "yes", ButtonType::Red}, {"[/s.time_tokens_keep_it]", "no"}},
                .Callback = PopupCall::Make<&TimeTokensUsageDialogController::UseToken>(this, mSelectedTimeTokenId),
                .ContextPath = module->Path()},
            DialogInitLayerOverride{35, 0});  // in front of this dialog
    }

    void OnInstantButtonClick() {
        if (const Ref<ModuleController> module = mModule.Hold())
            FinishForCoins(*module, &Object(), mCurrentProcessQueue + "_timetokenusage");
    }
protected:
    void OnFrame() override {
        if (TimeManager::TimeFifthSecondPassed) ShowTimeAfter();
    }

    void OnZelDestroy() override {
        UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(WASTE));
        DialogController::OnZelDestroy();
    }
private:
    void UseToken(std::string_view answer, const std::string& id) {
        const Ref<ModuleController> module = mModule.Hold();
        const std::string queue = module && module->CurrentContext()
            ? module->Node().GetValueOrElse("activeProcess.tag", "")
            : "";
        if (answer != "yes" || queue.empty() || id == NO_TOKEN) return;
        PendingOrder::Send(fmt::format("[/instances.base.{}.type.cur]", id),
            [&] { module->Comms()->ApplyTimeToken(module->Id(), queue, id); });
        Select(NO_TOKEN, 0);  // the dialog stays open, so that the player can use another token
    }

    void ResponseOnItemSelected(const Value&, std::string_view path) {
        if (const Context* token = path.empty() ? nullptr : Context::Root().Exists(path))
            Select(token->GetValueOrElse("Id", NO_TOKEN), token->GetValueOrElse("type.reductionAmount", 0.f));
    }

    void ResponseOnTokensChanged() {
        const Ref<BaseController> base = doors::RootView::Base();
        const Ref<ModuleController> module = mModule.Hold();
        if (!base || !module || !module->CurrentContext()) return;
        const Context* building = module->CurrentContext();
        const std::string chosen = "/instances.base." + mSelectedTimeTokenId;
        std::vector<std::string> tokens = TimeTokens::GetTimeTokensForQueue(
            *base, building, building->Exists("product"), {});
        SortTokens(tokens);
        UpdateTimeTokensTable(std::move(tokens), mSelectedTimeTokenId == NO_TOKEN ? "" : chosen);
    }

    // Closes the dialog when the work is finished or was stopped. Called only after all changes of a frame, since the
    // work disappears from the base for a moment when a token is used.
    void CloseWithWork() {
        const Ref<ModuleController> module = mModule.Hold();
        const Context* building = module ? module->CurrentContext() : nullptr;
        if (!building || building->GetValueOrElse("activeProcess.tag", "") != mCurrentProcessQueue) Close();
    }

    void UpdateTimeTokensTable(std::vector<std::string> tokens, const std::string& target) {
        StackTokens(tokens);
        m_DynamicTable->ShowItems(tokens);
        const auto found = std::ranges::find(tokens, TokenStackKey(target), TokenStackKey);
        if (found == tokens.end()) {
            if (!target.empty()) Select(NO_TOKEN, 0);  // the selected token no longer exists
            return;
        }
        m_DynamicTable->JumpToItem(static_cast<int>(found - tokens.begin()));
        m_DynamicTable->OnItemClicked(Value(*found), *found);
    }

    void Select(std::string_view id, float reduction) {
        mSelectedTimeTokenId = id;
        Context::Root().SetItem(CURRENT_REDUCTION, reduction);
        Context::Root().SetItem(SAVED, TextOfReduction(reduction));
        ShowTimeAfter();
        if (id == NO_TOKEN) m_DynamicTable->OnItemSelected.Raise({}, {});
    }

    void ShowTimeAfter() const {
        const Ref<ModuleController> module = mModule.Hold();
        const float left = module && module->CurrentContext() ? module->Node().GetValueOrElse("activeProcess.rem", 0.f)
                                                              : 0;
        Context::Root().SetItem(
            TIME_AFTER, std::max(left - Context::Root().GetValueOrElse(CURRENT_REDUCTION, 0.f), 0.f));
    }

    WeakRef<ModuleController> mModule;
    std::string mSelectedTimeTokenId, mCurrentProcessQueue;
};
DESCRIBE(TimeTokensUsageDialogController)

static const RegisteredDialog TIME_TOKEN_DIALOGS[] = {
    {"TimeTokenUsage", 35, 10, "GameAssets/UI/Desktop/TimeTokens/TimeTokensUsagePopup.template",
        &RegisteredDialogs::Add<TimeTokensUsageDialogController, TimeTokensUsageDialogInitData>},
};
static const RegisteredDialogs TIME_TOKEN_LIST(TIME_TOKEN_DIALOGS);

}  // namespace qd
