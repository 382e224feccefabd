#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

void ModifiedCostReference::SetRemovePath(std::string_view path) {
    if (std::ranges::find(mRemovePaths, path) == mRemovePaths.end()) mRemovePaths.emplace_back(path);
}

void ModifiedCostReference::Dispose() {
    if (const Ref<Context> context = std::exchange(mCurrentContext, nullptr))
        for (const std::string& path : std::exchange(mRemovePaths, {}))
            CostModifier::RemoveModifiedCostInfo(*context, path);
    Disposable::Dispose();
}

// Returns the part of the data tree with all categories of discounts. Each session begins with a new data tree, so
// missing categories are created.
static Ref<Context> Modifiers() {
    Ref<Context> all = Context::Root().Get("modifiers");
    if (!all->Exists("build"))
        for (std::string_view category : {"repairfleet", "remoterepairfleet", "refitship", "conship", "build",
                 "concomp", "researchNAL", "researchTAL", "researchWEL", "researchACA", "repair", "craft", "upgrade",
                 "name_change", "relocate", "max_storage"})
            if (const Ref<Context> map = all->Get<ContextMapWithDefault>(category))
                map->SetItem("_default", ">!/static.defaultModifierSubCat");
    return all;
}

static float MultiplierOf(std::string_view path) {
    return Context::Root().GetValueOrElse(std::string(path) + ".multiplier", 1.0f);
}

CostModifier::CostModifier() { Modifiers(); }

CostModifier::CurrentModifier CostModifier::ReadRecord(
    Context& record, const std::string& path, std::string_view source, std::string_view texts) {
    CurrentModifier modifier{.category = record.GetValueOrElse("cat", ""),
        .subCategory = record.GetValueOrElse("subCat", ""),
        .currency = record.GetValueOrElse("currency", ""),
        .multiplier = record.GetValueOrElse("multiplier", 1.0f),
        .contextPath = path,
        .source = std::string(source)};
    const bool isTime = modifier.currency == MOD_TIME;
    record.SetItem("time", isTime ? modifier.multiplier : 0.0f);
    record.SetItem("cost", isTime ? 0.0f : modifier.multiplier);
    record.SetItem("percent", static_cast<int>(std::lround(100 * std::abs(1 - modifier.multiplier))));
    record.SetItem("modType", std::string(source));
    std::string about = fmt::format("{}_{}_{}", texts, modifier.category, modifier.currency);
    if (!isTime && !Context::Root().Item("s." + about)) about = fmt::format("{}_{}_cost", texts, modifier.category);
    if (!Context::Root().Item("s." + about)) about = fmt::format("{}_other", texts);
    const std::string more = about + "_increased";
    const bool isMore = modifier.multiplier > 1;
    record.SetItem("desc", fmt::format("[/s.{}]", isMore && Context::Root().Item("s." + more) ? more : about));
    const char* change = isMore ? "[/s.npi_percent_more]" : "[/s.npi_percent]";
    record.SetPlainText("effect", record.Process(record.GetValueOrElse("inc", 0) > 0 ? "[/s.npi_more]" : change));
    return modifier;
}

void CostModifier::AddActivityModifier(const CurrentModifier& modifier) {
    const Key key{modifier.category,
        modifier.subCategory.empty() ? std::string(EMPTY_SUB_CATEGORY) : modifier.subCategory, modifier.currency};
    log.Info("COSTMOD : New Modifier ", key.Category, " : ", key.SubCategory, " ", modifier.contextPath);
    std::vector<std::string>& active = mActive[key];
    if (std::ranges::find(active, modifier.contextPath) == active.end()) active.push_back(modifier.contextPath);
    LinkBest(key);
}

// Chooses the best discount of this kind, and writes a link to it into the data tree, where prices look for it. If
// several discounts are equally good, the present one stays.
void CostModifier::LinkBest(const Key& key) {
    auto* category = dynamic_cast<ContextMapWithDefault*>(Modifiers()->Exists(key.Category));
    if (!category) return log.Error("COSTMOD : Framework sent unknown modifier category :", key.Category);
    const auto active = mActive.find(key);
    const std::string place = fmt::format("internal.{}.{}", key.Category, key.SubCategory);
    if (active != mActive.end()) {
        std::vector<std::string>& paths = active->second;
        std::ranges::stable_sort(paths, {}, [](const std::string& path) { return MultiplierOf(path); });
        const Ref<Context> linked = Modifiers()->Get<ContextMapWithDefault>(place);
        linked->SetItem("_default", ">!/static.emptyModifierValue");
        linked->SetItem(Entry(key), ">/" + paths[0]);
        category->SetItem(key.SubCategory, ">/modifiers." + place);
    } else {
        Modifiers()->ClearData(place + "." + Entry(key));
        const bool isLast = std::ranges::none_of(mActive, [&](const auto& row) {
            return row.first.Category == key.Category && row.first.SubCategory == key.SubCategory;
        });
        if (isLast) category->ClearData(key.SubCategory);  // after that, readers of this value get the default
    }
    OnModifierUpdated.Raise(key.Category, key.SubCategory, key.Currency);
}

void CostModifier::OnModifierEnd(
    std::string_view category, std::string_view subCategory, std::string_view path, std::string_view currency) {
    const Key key{std::string(category), std::string(subCategory.empty() ? EMPTY_SUB_CATEGORY : subCategory),
        std::string(currency)};
    log.Info("COSTMOD : OnModifierEnd - ", category, " : ", key.SubCategory, " ( ", path, ") ");
    const auto active = mActive.find(key);
    if (active == mActive.end() || std::erase(active->second, path) == 0) return;
    if (active->second.empty()) mActive.erase(active);
    LinkBest(key);
}

int CostModifier::ModifyCost(ModifiedCostReference* modifyingObject, Context& currentContext, std::string_view currency,
    std::string_view category, std::string_view path, int value) {
    if (currency != MOD_TIME && currency != MOD_COINS) return value;
    const std::string target(path), base = "baseCost." + target;
    const Context* modifiers = Modifiers()->Exists(category);
    if (!modifiers) {
        if (value == -1 && modifyingObject) {
            modifyingObject->SetRemovePath(path);
            modifyingObject->Dispose();
        }
        return value;
    }
    if (value == -1) value = currentContext.GetValueOrElse(base, -1);
    if (value == -1) value = currentContext.GetValueOrElse(target, -1);
    if (value == -1) {
        log.Remote("CRITICAL.CostModifier.ModifyCost", "COSTMOD : Value is -1, no previous costmod stored in baseCost");
        return value;
    }
    if (modifyingObject) modifyingObject->SetRemovePath(path);
    const float multiplier = modifiers->GetValueOrElse(fmt::format("{}.value.{}", EMPTY_SUB_CATEGORY, currency), 1.0f);
    if (multiplier > 0) {
        currentContext.SetItem(base, value);
        value = ToInt(std::ceil(multiplier * static_cast<float>(value)));
    }
    currentContext.SetItem(target, value);
    return value;
}

void CostModifier::RemoveModifiedCostInfo(Context& currentContext, std::string_view path) {
    const std::string base = "baseCost." + std::string(path);
    const int value = currentContext.GetValueOrElse(base, -1);
    if (value == -1) return;
    currentContext.SetItem(path, value);
    currentContext.ClearData(base);
}

std::vector<CostModifier::CurrentModifier> CostModifier::GetModifierList(std::string_view costModifierType) const {
    std::vector<CurrentModifier> found;
    for (const auto& [key, paths] : mActive) {  // the first path in `paths` is that of the best discount
        const auto path = std::ranges::find_if(paths, [&](const std::string& record) {
            return Context::Root().GetValueOrElse(record + ".modType", "") == costModifierType;
        });
        if (path != paths.end())
            found.push_back({key.Category, key.SubCategory, key.Currency, MultiplierOf(*path), 0, *path,
                std::string(costModifierType)});
    }
    return found;
}

}  // namespace qd
