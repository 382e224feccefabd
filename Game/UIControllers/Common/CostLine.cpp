#include "Game/UIControllers/Common/CostLine.h"
#include "Game/Data/BaseNames.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/Prices/Price.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(CostLine)
DESCRIBE(CostAmount)
DESCRIBE(FittedAmounts)
DESCRIBE(PeakSpendBannerComponent)
DESCRIBE(AmountLabel)
DESCRIBE(PriceLabel)

// The key of the time in the data tree. For a design that the player is changing, the time is one level deeper than in
// definitions.
static std::string TimeCostKey(const Context* place, const std::string& cost) {
    const std::string time = cost + ".Time";
    return time + (place && place->Exists(time) ? ".cost" : "");
}

// A placeholder for the time without a discount. The server sends this time a moment after the reduced time, so widgets
// must watch it, too.
static std::string FullTime(const Context* place, const std::string& cost) {
    return "[baseCost." + TimeCostKey(place, cost) + "]";
}

std::string_view CostLine::GetBindString() {
    mBindString.clear();
    if (const Ref<Context> cost = BoundContext() ? BoundContext()->Exists(m_Cost) : nullptr)
        for (std::string_view key : cost->Keys())
            mBindString.append("[").append(m_Cost).append(".").append(key).append(cost->Exists(key) ? ".cost]" : "]");
    if (m_Time) mBindString.append(FullTime(BoundContext(), m_Cost));
    return mBindString;
}

void CostLine::UpdateValue(Context& context) {
    const Ref<Context> cost = context.Exists(m_Cost);
    const Template* item = m_Item.Get();
    std::vector<std::string> amounts;
    const auto add = [&](std::string_view key) {
        // the time and the price in coins are shown elsewhere
        if (AmountOf(*cost, key) > 0 && key != "Time" && key != "Coins") amounts.emplace_back(key);
    };
    if (cost) {
        for (std::string_view key : BaseNames::RESOURCE_TYPES_MAIN) add(key);
        for (std::string_view key : cost->Keys())
            if (!BaseNames::IsIn(BaseNames::RESOURCE_TYPES_MAIN, key)) add(key);
    }
    const size_t most = static_cast<size_t>(m_Most), shown = amounts.size() > most ? most - 1 : amounts.size();
    if (m_More) m_More->SetText(shown < amounts.size() ? fmt::format("+{}", amounts.size() - shown) : "");
    RowRecycler items(m_Items->Object(), item);
    for (size_t i = 0; item && i < shown; ++i) {
        SceneObject& object = items.Next();
        object.GetOrAdd<ContextPathComponent>().SetPath(m_Stores + "." + amounts[i]);
        if (auto* label = object.GetInSubtree<CostAmount>(Inactive::INCLUDE))
            label->SetAmount(AmountOf(*cost, amounts[i]), m_IsGain);
        // the widgets get their size later in this frame, so they are arranged then
        if (auto* line = object.Get<LayoutTable>()) line->RepositionLater();
    }
    if (m_Time) {
        const int64_t seconds = cost ? AmountOf(*cost, "Time") : 0;
        m_Time->SetActive(seconds > 0);
        // The colour of the time shows whether there is a discount.
        const int64_t old = AmountOf(context, "baseCost." + m_Cost + ".Time");
        const Color* color = Theme::Current().FindColor(seconds < old ? "good" : "textDim");
        if (m_OldTime) {
            m_OldTime->Object().SetActive(seconds < old && amounts.size() <= static_cast<size_t>(m_MostBesideOld));
            m_OldTime->SetText(StringUtil::ProcessTextFormat(std::to_string(old), "c"));
        }
        if (m_TimeText && color) m_TimeText->SetColor(*color);
    }
}

std::string_view PeakSpendBannerComponent::GetBindString() {
    return mBindString = "[" + TimeCostKey(BoundContext(), m_Cost) + "]" + FullTime(BoundContext(), m_Cost);
}

// Returns the discount in percent. Times are rounded to whole seconds, so a discount of 10 % might look like 9 %. If a
// multiple of 5 % fits the rounded time, it is returned.
static long PercentLess(int64_t now, int64_t full) {
    constexpr long ROUND_STEP = 5;
    if (full <= 0 || now >= full) return 0;
    const double exact = 100.0 * static_cast<double>(full - now) / static_cast<double>(full);
    const long even = std::lround(exact / ROUND_STEP) * ROUND_STEP;
    const double told = static_cast<double>(full) * static_cast<double>(100 - even) / 100;
    return even > 0 && std::abs(told - static_cast<double>(now)) < 1 ? even : std::lround(exact);
}

void PeakSpendBannerComponent::UpdateValue(Context& context) {
    const Context* cost = context.Exists(m_Cost);
    const int64_t now = cost ? AmountOf(*cost, "Time") : 0, full = AmountOf(context, "baseCost." + m_Cost + ".Time");
    const long percent = PercentLess(now, full);
    m_Banner->SetActive(percent > 0 && now > 0);
    if (percent > 0) m_Percent->SetText(fmt::format("-{}%", percent));
}

void CostAmount::SetAmount(int64_t amount, bool isGain) {
    mAmount = amount;
    mIsGain = isGain;
    const Context* store = BoundContext();
    Show(store ? AmountOf(*store, "cur") : 0);  // without a storage for this resource, the player has none of it
}

void CostAmount::UpdateValue(Context& context) { Show(AmountOf(context, "cur")); }

void CostAmount::Show(int64_t stored) {
    auto* label = Object().Get<Label>();
    if (!label) return;
    mCanBePaid = mIsGain || stored >= mAmount;
    label->SetText(TextWhen(mIsShort));
    const Color* color = Theme::Current().FindColor(mIsGain ? "good" : "bad");
    label->SetColor((mIsGain || !mCanBePaid) && color ? *color : Color::WHITE);
}

std::string CostAmount::TextWhen(bool isShort) const {
    constexpr int64_t SHORTENED_FROM = 10'000;
    return (mIsGain ? "+" : "")
        + StringUtil::ProcessTextFormat(std::to_string(mAmount), isShort && mAmount >= SHORTENED_FROM ? "M" : ",");
}

void CostAmount::SetShort(bool value) {
    mIsShort = value;
    if (auto* label = Object().Get<Label>()) label->SetText(TextWhen(value));
}

size_t FittedAmounts::Look() const {
    constexpr size_t PRIME = 1'000'003;
    const auto* own = Object().Get<Widget>();
    size_t look = own ? static_cast<size_t>(own->Width()) + 1 : 1;
    for (const auto& item : m_Items->Object().Children())
        if (const auto* amount = item->IsActiveInHierarchy() ? item->GetInSubtree<CostAmount>() : nullptr)
            look = look * PRIME + static_cast<size_t>(amount->Amount());
    return look;
}

bool FittedAmounts::HasTargetChanged() { return m_Items && Look() != mFitted; }

void FittedAmounts::Follow() {
    constexpr float CAN_BE_READ = 0.73f, ICON = 33;
    mFitted = Look();
    std::vector<CostAmount*> amounts;
    for (SceneObject* item : m_Items->Children())
        if (auto* amount = item->GetInSubtree<CostAmount>()) amounts.push_back(amount);
    const auto* own = Object().Get<Widget>();
    const float room = own ? static_cast<float>(own->Width()) : 0;
    const auto fits = [&](bool isShort) {
        float width = m_Items->Gap().x * static_cast<float>(std::max<size_t>(amounts.size(), 1) - 1);
        for (const CostAmount* amount : amounts)
            width += ICON + amount->Object().Get<Label>()->WidthOf(amount->TextWhen(isShort));
        return width * CAN_BE_READ <= room;
    };
    const bool isShort = !fits(false), hasTwoLines = m_MayHaveTwoLines && isShort && !fits(true);
    for (CostAmount* amount : amounts) amount->SetShort(isShort);
    if (m_MayHaveTwoLines) {
        constexpr float MIDDLE = 0.5f, ABOVE_THE_TIME = 0.36f;
        m_Items->SetColumns(hasTwoLines ? ToInt((amounts.size() + 1) / 2) : 0);
        m_Items->SetPivot({0, hasTwoLines ? ABOVE_THE_TIME : MIDDLE});
    }
    m_Items->RepositionLater();
}

void AmountLabel::OnCreated() {
    if (m_SavesRoom) InterfaceRoot::OnScreenResized.Add<&AmountLabel::ForceFullRebind>(this);
    ContextLabelComponent::OnCreated();
}

void AmountLabel::UpdateValue(Context& context) {
    constexpr float NARROW = 1200;
    const InterfaceRoot* screen = m_SavesRoom ? InterfaceRoot::Of(Object()) : nullptr;
    const size_t shortFrom = screen && screen->Size().x < NARROW ? 6 : static_cast<size_t>(m_ShortFrom);
    ContextLabelComponent::UpdateValue(context);
    auto* label = Object().Get<Label>();
    std::string digits(label ? label->Text() : "");
    const std::string_view separator = Config::Inst().CURRENT_CULTURE->GroupSeparator;
    for (size_t at = 0; (at = digits.find(separator, at)) != digits.npos;) digits.erase(at, separator.size());
    const bool isNumber = std::ranges::all_of(digits, [](char letter) { return letter >= '0' && letter <= '9'; });
    if (isNumber && digits.size() >= shortFrom) label->SetText(StringUtil::ProcessTextFormat(digits, "K"));
}

void PriceLabel::UpdateValue(Context& context) {
    ContextLabelComponent::UpdateValue(context);
    auto* label = Object().Get<Label>();
    const bool isZero = label && label->Text() == "0";
    if (isZero) label->SetText(context.Process(mTakesMore ? "[/s.order_now]" : "[/s.common_free]"));
    if (m_Coin) m_Coin->SetActive(!isZero || !mTakesMore);
}

void PriceLabel::SetTakesMore(bool value) {
    if (std::exchange(mTakesMore, value) != value) UpdateBind();
}

}  // namespace qd
