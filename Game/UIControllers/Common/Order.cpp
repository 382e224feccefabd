#include "Game/UIControllers/Common/Order.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MinedResources.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/CostLine.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/Prices/Price.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceElement.h"

namespace qd {

DESCRIBE(OrderButtons)

// What is paid besides the coins.
static PriceQuote ResourcesFor(std::string_view item, std::string_view place) {
    PriceQuote quote{std::string(item)};
    if (const Context* cost = Context::Root().Exists(fmt::format("{}.{}", item, place)))
        for (const std::string_view resource : cost->Keys())
            if (resource != "Time" && resource != "Coins")
                quote.Costs[std::string(resource)] = AmountOf(*cost, resource);
    return quote;
}

// The price to which the player agrees by pressing a button. Coins aren't included, since a popup asks about them. The
// price of a design is empty, since it changes with each part that the player chooses.
static PriceQuote QuoteOf(std::string_view item, std::string_view place) {
    return item.starts_with("/objects.") ? ResourcesFor(item, place) : PriceQuote{std::string(item)};
}

// Returns the key of the item's name. For a design, which has no name, it is the name of its ship or building.
static std::string_view NameOf(const Context& item) {
    return item.Exists("type") && item.GetValueOrElse("name", "").empty() ? "type.name" : "name";
}

static std::string OrderedName(std::string_view item) {
    const Context* thing = Context::Root().Exists(item);
    return fmt::format("[{}.{}:X]", item, thing ? NameOf(*thing) : "name");
}

// Whether the work takes no time. For designs, only the server knows how long it takes.
static bool IsDoneAtOnce(const Order& order) {
    return order.Item.starts_with("/objects.")
        && Context::Root().GetValueOrElse(fmt::format("{}.{}.Time", order.Item, order.Cost), -1) == 0;
}

// Whether the item can be bought only with coins, such as a gold mine.
static bool IsForCoinsAlone(const Order& order) {
    const Context* item = Context::Root().Exists(order.Item);
    return item && item->GetValueOrElse("instantOnlyCost", 0) != 0;
}

// The items that an order uses up, such as "20 × Scrap, 1 × Hull frame": those of a recipe, or the spare parts in a
// design.
static std::string PartsInWords(std::string_view item) {
    const Context* order = Context::Root().Exists(item);
    if (!order) return {};
    std::vector<std::pair<std::string, int>> parts;  // the path of each definition, and how many are used
    for (const RecipeCheck::Part& part : RecipeCheck(*order).Parts) parts.emplace_back(part.Type, part.Needed);
    // the ids of the design's components that are taken from the inventory
    for (const std::string ids = order->GetValueOrElse("tokens", ""); const std::string_view id : Split(ids, ';')) {
        const std::string place = fmt::format("instances.base.{}.type.consumableContext.type.type", id),
                          spare = id.empty() ? "" : Context::Root().GetValueOrElse(place, "");
        if (spare.empty()) continue;
        const auto same = std::ranges::find(parts, "/objects." + spare, &std::pair<std::string, int>::first);
        if (same == parts.end()) parts.emplace_back("/objects." + spare, 1);
        else ++same->second;
    }
    std::string text;
    for (const auto& [type, count] : parts)
        text += (text.empty() ? "" : ", ") + Context::Filled("[i0:,] × [" + type + ".name:X]", {count});
    return text;
}

void OrderButtons::SetOrder(Order order) {
    const bool isSame = order.Item == mOrder.Item && order.Worker == mOrder.Worker,
               isAsPossible = order.IsPossible == mOrder.IsPossible;
    mOrder = std::move(order);  // even for the same item, the new order may have another `Send`
    if (isSame && isAsPossible) return;
    if (!isSame) {
        mShown.OnSelected(QuoteOf(mOrder.Item, mOrder.Cost));
        mSentAt = -1;
        EndWaiting();
        mBinding = Price(mOrder.Item, mOrder.Cost).Binding;
        if (!mOrder.Worker.empty()) mBinding += "[/instances.base." + mOrder.Worker + ".stateTag]";
        RecreateBinds();
    }
    Refresh();
}

void OrderButtons::DisableAll() {
    mOrder = {};
    mLacksResources = false;
    m_Begin->Object().SetActive(true);
    for (const auto& button : {m_Missing, m_Mines}) button->Object().SetActive(false);
    for (const auto& button : {m_Begin, m_AtOnce, m_Boost}) button->SetButtonEnabled(false);
}

void OrderButtons::UpdateValue(Context& /*context*/) { Refresh(); }

void OrderButtons::EndWaiting() {
    mIsSent = false;
    Refresh();
}

void OrderButtons::Refresh() {
    if (!mOrder.Send) return;
    mShown.OnUpdated(QuoteOf(mOrder.Item, mOrder.Cost));
    const Price price(mOrder.Item, mOrder.Cost);
    const bool isOpen = mOrder.IsPossible && !mIsSent;
    mLacksResources = !price.HasResources;
    const bool isForCoinsAlone = IsForCoinsAlone(mOrder);
    m_Begin->Object().SetActive(price.HasResources && !isForCoinsAlone);
    for (const auto& button : {m_Begin, m_Missing, m_Mines}) button->SetButtonEnabled(isOpen);
    m_AtOnce->SetButtonEnabled(
        isOpen && price.HasResources && price.Coins >= 0 && (isForCoinsAlone || !IsDoneAtOnce(mOrder)));
    // The button to finish the work for coins is hidden if the work takes no time. It is also hidden if resources are
    // missing and the price in coins is 0, since it would say "free" but couldn't be pressed.
    const bool isHidden = (mLacksResources && price.Coins == 0) || (IsDoneAtOnce(mOrder) && !isForCoinsAlone);
    if (auto* element = m_AtOnce->Object().Get<InterfaceElement>()) element->SetAlpha(isHidden ? 0 : 1);
    const Context* cost = Context::Root().Exists(fmt::format("{}.{}", mOrder.Item, mOrder.Cost));
    if (auto* label = m_AtOnce->Object().GetInSubtree<PriceLabel>(Inactive::INCLUDE))
        label->SetTakesMore((cost && !PriceInWords(*cost).empty()) || !PartsInWords(mOrder.Item).empty());
    ShowMines();
}

// If the mines contain the missing resources, shows a button that collects them. Otherwise, a text says when the mines
// will have produced them, or when the first of these mines must be emptied, as it is full before.
void OrderButtons::ShowMines() {
    const Ref<BaseController> base = doors::RootView::Base();
    const Context* cost = Context::Root().Exists(fmt::format("{}.{}", mOrder.Item, mOrder.Cost));
    const bool isMined = mLacksResources && base && cost;
    const double seconds = isMined ? MinedResources::SecondsUntil(*base, *cost) : -1;
    const bool isToEmpty = seconds == 0 || (isMined && MinedResources::IsMineFullFor(*base, *cost));
    const bool isTooMuch = isMined && !isToEmpty && MinedResources::IsMoreThanStoragesHold(*cost);
    m_Mines->Object().SetActive(isToEmpty);
    // `m_Boost` is disabled while the mines contain the missing resources, since it would buy them.
    m_Boost->SetButtonEnabled(mOrder.IsPossible && !mIsSent && !isToEmpty);
    m_Missing->Object().SetActive(mLacksResources && !isToEmpty);
    // `seconds` is negative if mines don't produce what is missing
    const bool isSoon = mOrder.IsPossible && seconds > 0 && !isToEmpty;
    m_Soon->Object().Parent()->SetActive(isTooMuch || isSoon);
    if (isTooMuch) return m_Soon->SetText(Context::Root().Process("[/s.storage_too_small]"));
    if (seconds <= 0) return;
    const double full = MinedResources::SecondsUntilFull(*base, *cost);
    m_Soon->SetText(Context::Filled(full < seconds ? "[/s.mine_full_in]" : "[/s.mined_in]",
        {StringUtil::ProcessTextFormat(std::to_string(std::ceil(std::min(full, seconds))), "c")}));
}

void OrderButtons::OnFrame() {
    if (mLacksResources && TimeManager::TimeFifthSecondPassed) ShowMines();
}

// ---- When the player presses a button ----

void OrderButtons::OnBeginClick() { Press(IsForCoinsAlone(mOrder) ? Order::Way::AT_ONCE : Order::Way::USUAL); }

void OrderButtons::OnAtOnceClick() { Press(Order::Way::AT_ONCE); }

void OrderButtons::OnBoostClick() { Press(Order::Way::USUAL, Tokens::ARE_OFFERED); }

void OrderButtons::OnMinesClick() {
    const Ref<BaseController> base = doors::RootView::Base();
    const Context* cost = Context::Root().Exists(fmt::format("{}.{}", mOrder.Item, mOrder.Cost));
    if (!base || !cost || mIsSent) return;
    mIsSent = true;
    Refresh();
    if (!PendingOrder::Send(
            "", [&] { MinedResources::CollectFor(*base, *cost); }, Call::Make<&OrderButtons::EndWaiting>(this)))
        EndWaiting();
}

void OrderButtons::OfferTokensLater() const {
    const bool areWanted = mTokens == Tokens::ARE_OFFERED;
    if (areWanted) TimeTokens::NoteTokensWanted();
    auto* worker = mOrder.Worker.empty() ? nullptr : FindInBase<ModuleController>(mOrder.Worker);
    if (worker) areWanted ? worker->QueueTimeTokensUsagePopup() : worker->ForgetTimeTokenUsage();
    const bool isNew = areWanted && !worker;
    TimeTokens::QueueTimeTokenUsagePopupOnModuleCreate(
        isNew ? std::string_view(mOrder.Item).substr(mOrder.Item.rfind('.') + 1) : std::string_view());
}

void OrderButtons::Press(Order::Way way, Tokens tokens) {
    // seconds in which a second tap counts as a double tap, and is ignored
    constexpr double DOUBLE_TAP_TIME = 1;
    const bool isHasty = mSentAt >= 0 && TimeManager::GetTimeSeconds() < mSentAt + DOUBLE_TAP_TIME;
    if (!mOrder.Send || !mOrder.IsPossible || mIsSent || isHasty) return;
    mTokens = tokens;
    mAgreed = mShown.Meant();
    if (mOrder.AskFirst) mOrder.AskFirst->Process(Call::Make<&OrderButtons::Begin>(this, way));
    else Begin(way);
}

// Returns false and closes the dialog if the price has risen since the player has seen it.
bool OrderButtons::IsAgreedTo(std::string_view item) const {
    if (mAgreed.Covers(QuoteOf(item, mOrder.Cost))) return true;
    PriceQuote::ShowNothingBought(OrderedName(item));
    if (auto* dialog = Object().GetInAncestors<DialogController>()) dialog->Close();
    return false;
}

void OrderButtons::Begin(Order::Way way) {
    if (!IsAgreedTo(mOrder.Item)) return;
    const Price price(mOrder.Item, mOrder.Cost);
    if (way != Order::Way::AT_ONCE) return Send(mOrder.Send, price.HasResources ? way : Order::Way::BUYS_MISSING);
    // The player's coins aren't checked here. If they are too few, the popup offers to buy some. The other resources
    // may have become too few while the player answered a question.
    if (!price.HasResources || price.Coins < 0) return PriceQuote::ShowNothingBought(OrderedName(mOrder.Item));
    const auto question = New<SpendConfirmInitData>(price.Coins,
        Call::Make<&OrderButtons::OnConfirmed>(this, mOrder.Send, mOrder.Item, price.Coins), &Object(),
        mOrder.Reason + "_instant");
    const Context* item = Context::Root().Exists(mOrder.Item);
    if (const Context* made = item ? item->Exists("productType") : nullptr) item = made;
    if (item) question->For(*item, fmt::format("[{}]", NameOf(*item)));
    // Only fleets have both a type and a name of their own. For a fleet, the player pays to finish its repair, so the
    // popup asks another question.
    const bool isThere = item && item->Exists("type") && NameOf(*item) == "name";
    if (isThere) question->SetText("text", "[/s.finish_now_question]");
    question->Besides(Context::Root().Exists(fmt::format("{}.{}", mOrder.Item, mOrder.Cost)),
        isThere ? "[/s.finish_now_and_question]" : "[/s.order_now_question]", PartsInWords(mOrder.Item));
    mNamed = ResourcesFor(mOrder.Item, mOrder.Cost);
    UIManager::Inst().QueueDialog(question);
}

// The player has agreed to pay coins. The price may have risen since the popup opened.
void OrderButtons::OnConfirmed(Ref<Order::Sender> send, std::string_view item, int coins) {
    const Price price(item, mOrder.Cost);
    if (!IsAgreedTo(item)) return;
    const bool isNamed = mNamed.Covers(ResourcesFor(item, mOrder.Cost));
    if (price.Coins >= 0 && price.Coins <= coins && isNamed) Send(send, Order::Way::AT_ONCE);
    else if (item == mOrder.Item && !mIsSent) Begin(Order::Way::AT_ONCE);
    else PriceQuote::ShowNothingBought(OrderedName(item));
}

bool SendOrder(const Ref<Order::Sender>& send, Order::Way way, std::string_view worker, Ref<Call> onEnd) {
    std::string state = worker.empty() ? "" : fmt::format("[/instances.base.{}.stateTag]", worker);
    // Only one order at a time can buy missing resources, since the server remembers only one offer. With two orders,
    // the player would accept the first offer but get the resources for the second order.
    if (way == Order::Way::BUYS_MISSING) state = "[/instances.base.BuyBulkResources.totalRes]";
    const auto give = [&] {
        // deletes the path of an earlier order's price
        if (way == Order::Way::BUYS_MISSING) Context::Root().SetItem(ORDERED_COST_PATH, "");
        send->Process(way);
    };
    return PendingOrder::Send(state, give, std::move(onEnd));
}

void OrderButtons::Send(const Ref<Order::Sender>& send, Order::Way way) {
    const Ref<Order::Sender> kept = send;
    const bool wasSent = std::exchange(mIsSent, true);
    mIsBuying = way == Order::Way::BUYS_MISSING;
    if (const Ref<BaseController> base = mIsBuying ? doors::RootView::Base() : nullptr) {
        base->OnBulkPurchaseAccept.Remove<&OrderButtons::OnOfferAnswered>(this);
        base->OnBulkPurchaseAccept.Add<&OrderButtons::OnOfferAnswered>(this);
    }
    Refresh();
    auto* dialog = m_Closes ? Object().GetInAncestors<DialogController>() : nullptr;
    OfferTokensLater();
    if (!SendOrder(kept, way, mOrder.Worker, Call::Make<&OrderButtons::EndWaiting>(this))) {
        mIsSent = wasSent;
        return Refresh();
    }
    mSentAt = TimeManager::GetTimeSeconds();
    if (mIsBuying) Context::Root().SetItem(ORDERED_COST_PATH, mOrder.Item.substr(1) + "." + mOrder.Cost);
    if (mIsBuying) return;  // the player can still refuse to buy the missing resources, so the dialog stays open
    // Closes this dialog, since the dialog for time tokens opens next. Dialogs behind it stay open, such as the one
    // with a ship's design.
    if (mTokens == Tokens::ARE_OFFERED) {
        if (auto* front = Object().GetInAncestors<DialogController>()) front->Close();
    } else if (dialog) {
        dialog->Close();
    }
}

void OrderButtons::OnOfferAnswered(bool isBought) {
    if (!std::exchange(mIsBuying, false)) return;
    EndWaiting();
    // A dialog in which the player designs something must stay open. Closing it would end the design, which the server
    // still needs for the order.
    const bool makesRoom = mTokens == Tokens::ARE_OFFERED && mOrder.Item.starts_with("/objects.");
    if (auto* dialog = isBought && (m_Closes || makesRoom) ? Object().GetInAncestors<DialogController>() : nullptr)
        dialog->Close();
}

}  // namespace qd
