/*
 * Keeps one stack of items in step with the data tree. The item's definition decides its kind and
 * product, and the product's definition then links back to the stack. A new "count" arrives
 * through OnPropertySet and leads to CalculateDisplayCount, which writes the derived numbers and
 * the shared HUD total. A stack that runs empty disposes itself unless a cap or persistent pieces
 * keep it. On the way out it passes its product link on and takes its share out of the total.
 */
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

void ConsumableController::Init() {
    BaseObjectController::Init();
    Write({{"usedCount", 0}, {"displayCount", 0}, {"count", 0}, {"lifeTimeCount", 0}, {"claimableCount", -1}});
    mDefinitionLink.Set("type.consumableInstance");
    Classify();
}

void ConsumableController::Classify() {
    using enum ConsumableType;
    constexpr std::pair<Text, ConsumableType> KINDS[] = {{"Part", Part}, {"Pattern", Pattern}, {"Core", Core},
        {"Scrap", Scrap}, {"TokenFragment", Fragment}, {"TokenEliteFragment", Fragment},
        {"TokenFragmentHull", Fragment}, {"TokenFragmentModule", Fragment}, {"Element", Element}};
    const std::string filter = Node().GetValueOrElse("type.filter", ""),
                      category = Node().GetValueOrElse("type.invCategory", "");
    const bool isUpgrade = filter.find("Upgrade") != Text::npos,
               isToken = filter.find("Token") != Text::npos || filter.find("Persistent") != Text::npos;
    // The filter is tested before the category, so an upgrade is an upgrade in any category. If no
    // row matches, the kind stays Token. A "TokenFragment" whose filter contains "Token" becomes a
    // Fragment and still gets its product link below.
    if (isUpgrade) mConsumableObjectType = Upgrade;
    else if (const auto kind = std::ranges::find(KINDS, category, [](const auto& row) { return row.first; });
        kind != std::end(KINDS))
        mConsumableObjectType = kind->second;
    if (isUpgrade || isToken) SetupRedirect();
}

bool ConsumableController::IsCraftingMaterial(Text category) {
    constexpr Text TYPES[] = {"Pattern", "Part", "Core", "Scrap", "TokenFragment", "TokenEliteFragment",
        "TokenFragmentHull", "TokenFragmentModule"};
    return std::ranges::find(TYPES, category) != std::end(TYPES);
}

// ---- Product of the item ----

void ConsumableController::SetupRedirect() {
    std::string product = Node().GetValueOrElse("type.product", "");
    // an upgrade's definition names the product in "part1", as "TYPE:COUNT"
    if (mConsumableObjectType == ConsumableType::Upgrade) {
        const std::string part = Node().GetValueOrElse("type.part1", "");
        const size_t colon = part.find(':');
        // "Hull7:3" gives "Hull7". Without a colon the upgrade has no product, whatever
        // "type.product" says.
        product = colon == part.npos ? "" : part.substr(0, colon);
    }
    if (product.empty()) return;
    mProductTypeContextPath = "objects." + product;
    const std::string linked = mProductTypeContextPath + ".consumableContext",
                      id = Context::Root().GetValueOrElse(linked + ".Id", "-1");
    // A duplicate is another stack of the same item type that already holds the link. It is only
    // reported; the link moves to this stack all the same.
    if (id != "-1" && id != Id()
        && Context::Root().GetValueOrElse(linked + ".type.type", "") == Node().GetValueOrElse("type.type", "")) {
        log.Warn("Duplicate consumable instance detected : (", Node().GetValueOrElse("type.type", ""), " - ", Id(),
            "), one already exists! Path: ", mProductTypeContextPath, ". Current Id: ", id);
        log.Remote("ERROR.ConsumableController.SetupRedirect", "Duplicate consumable instance detected.");
    }
    RefreshRedirect();
}

void ConsumableController::RefreshRedirect() {
    // The slash makes the link's path begin at the root. The stored path has none, because
    // Context::Root() reads it directly.
    if (!mProductTypeContextPath.empty()) mProductLink.Set("/" + mProductTypeContextPath + ".consumableContext");
}

void ConsumableController::LinkAnother() const {
    const Ref<BaseController> base = Controller();
    if (!base || IsMaterial() || mProductTypeContextPath.empty()) return;
    const auto fits = [&](const ConsumableController& other) {
        return &other != this && other.mConsumableObjectType == mConsumableObjectType
            && other.mProductTypeContextPath == mProductTypeContextPath;
    };
    if (const Ref<ConsumableController> other = base->FindObj<ConsumableController>(fits)) other->RefreshRedirect();
}

int ConsumableController::GetCurrentPersistentCount() const {
    return mProductTypeContextPath.empty()
        ? 0
        : Context::Root().GetValueOrElse(mProductTypeContextPath + ".curPersistent", 0);
}

bool ConsumableController::HaveValidAmount() const {
    // Reads the count through the definition's link, which Init sets. Without a node the answer is
    // true.
    return !CurrentContext() || GetCurrentPersistentCount() >= 1
        || Node().GetValueOrElse("type.consumableInstance.count", 0) > 0;
}

bool ConsumableController::IsNewRI() const {
    return CurrentContext()
        && (Node().Exists("type.replacedPersistentItemRedirect")
            || Node().GetValueOrElse("type.finalItemType.isPersistent", 0) == 1);
}

// ---- Number of items ----

void ConsumableController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    int number = 0;
    // Values that aren't numbers are ignored. The keys that CalculateDisplayCount writes on this
    // node aren't handled below, so its writes don't start another round.
    if (IsDisposed() || !value.Read(number)) return;
    if (name == "count") ResponseOnCount(number);
    else if (name == "lifeTimeCount" && number > 0) CalculateDisplayCount();
}

void ConsumableController::ResponseOnCount(int count) {
    mCount = count;
    // An empty stack stays if its type has a lifetime cap or if the product's "curPersistent" is
    // above 0.
    const bool isKept = count != 0 || Node().GetValueOrElse("type.lifeTimeCap", 0) != 0
        || GetCurrentPersistentCount() > 0;
    if (!isKept) return Dispose();
    if (count == 0) LinkAnother();
    CalculateDisplayCount();
}

void ConsumableController::SetUsedValue(int count) {
    mUsedCount = count;
    if (!CurrentContext()) return;
    Node().SetItem("usedCount", count);
    CalculateDisplayCount();
}

void ConsumableController::CalculateDisplayCount() {
    constexpr int MAX_SHOWN = 999999;
    const int shown = std::clamp(mCount - mUsedCount, 0, MAX_SHOWN);
    Node().SetItem("displayCount", shown);
    // With 5 items, 2 of them used and 5 shown before, 3 are shown and the total changes by -2.
    // The old number is replaced in the same step, so a second call with equal numbers adds
    // nothing.
    const int change = shown - std::exchange(mPrevCount, shown);
    if (!IsMaterial() && change)
        Context::Root().SetItem(
            "hud.numInventoryItems", Context::Root().GetValueOrElse("hud.numInventoryItems", 0) + change);
    if (const int cap = Node().GetValueOrElse("type.lifeTimeCap", 0); cap > 0)
        Node().SetItem("claimableCount", std::max(0, cap - Node().GetValueOrElse("lifeTimeCount", 0)));
    CountForReplacedItem(mCount);
    TriggerIngredientUpdate();
}

// Some items replace an older item. The older item's "numFreeTotal" is the number of both items together.
void ConsumableController::CountForReplacedItem(int count) const {
    // The sum starts from "numFree" each time, so repeated calls don't pile up: 2 free and 3 in
    // this stack give 5.
    if (const Ref<Context> replaced = Node().Exists("type.replacedPersistentItemRedirect"))
        replaced->SetItem("numFreeTotal", replaced->GetValueOrElse("numFree", 0) + count);
}

void ConsumableController::TriggerIngredientUpdate() const {
    if (const Ref<BaseController> base = IsMaterial() ? Controller() : nullptr)
        base->OnIngredientQuantityChanged.Raise();
}

void ConsumableController::Dispose() {
    if (IsDisposed()) return;
    if (CurrentContext()) {
        // Release is true only if the link still led here; a link that another stack has taken
        // over stays as it is. This needs the node, so it comes before the base class's Dispose.
        if (mProductLink.Release()) LinkAnother();
        // With a count of 0, the next call subtracts all that this stack had added to the total.
        mCount = 0;
        CalculateDisplayCount();
    }
    BaseObjectController::Dispose();
}

}  // namespace qd
