#include "LocalServer/Base/BaseRules.h"

namespace qd::server {
namespace {

const char* Research(BaseChange& base, BaseObject& lab, const Words& values) {
    const ItemType* tech = base.Known.Find(values[0]);
    if (!tech || tech->Tag != "Tech" || tech->TechType != base.Known.Find(lab.Type)->TechType) return "type";
    if (!lab.Work.Tag.empty() || lab.IsToPlace) return "busy";
    if (base.AmountOf(values[0]) > 0) return "done";
    if (!base.MayUse(*tech)) return "need";
    const bool isInstant = IsSet(values, 1);
    const double seconds = base.SecondsWithDiscount("research" + tech->TechType, tech->Seconds);
    if (!base.CanPay(AddCoinsIfInstant(base, tech->Cost, seconds, isInstant))) return "res";
    base.Set(lab, "researching", ">!/objects." + std::string(values[0]));
    return Buy(base, lab, "research", tech->Cost, seconds, values[0], isInstant);
}

void EndResearch(BaseChange& base, BaseObject& lab, const Activity& work) {
    base.TellEnd(work, lab.Id, "rc", work.About);
    base.SetAmountOf(work.About, "cur", 1);
    // The name of a research is "RES_", followed by the type that the research unlocks.
    const std::string taught = work.About.substr(std::min<size_t>(work.About.size(), 4));
    // Research for a commander gives the player that commander at once.
    if (const ItemType* type = base.Known.Find(taught); type && type->Tag == "FleetCommander") base.Grant(taught, 1);
    TellLimits(base);
}

constexpr OrderHandler RESEARCH_ORDERS[] = {{"Research", "b", 1, &Research}, {"Academy", "b", 1, &Research}};
constexpr WorkHandler RESEARCH_WORKS[] = {{"research", &EndResearch}};

}  // namespace

const HandlerTables RESEARCH_HANDLERS{RESEARCH_ORDERS, RESEARCH_WORKS};

}  // namespace qd::server
