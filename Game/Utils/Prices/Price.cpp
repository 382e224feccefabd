#include "Game/Utils/Prices/Price.h"
#include "Game/Data/BaseNames.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/Text.h"

namespace qd {

static std::string PlaceOf(const Context& cost, std::string_view resource) {
    return std::string(resource) + (cost.Exists(resource) ? ".cost" : "");
}

// Reads an amount as a long number, as some amounts are stored as int and some as long.
static int64_t NumberAt(const Context& context, std::string_view path, int64_t otherwise) {
    double number = 0;
    return FromText(context.GetValueOrElse(path, std::string_view()), number) ? static_cast<int64_t>(number)
                                                                              : otherwise;
}

int64_t AmountOf(const Context& cost, std::string_view resource) { return NumberAt(cost, PlaceOf(cost, resource), 0); }

std::string PriceInWords(const Context& cost) {
    std::string text;
    const auto add = [&](std::string_view resource) {
        const int64_t amount = AmountOf(cost, resource);
        if (amount < 1 || resource == "Time" || resource == "Coins") return;
        text += (text.empty() ? "" : ", ") + StringUtil::ProcessTextFormat(std::to_string(amount), ",");
        text += Context::Root().Process(" [/objects." + std::string(resource) + ".name:X]");
    };
    // the main resources come first, in their usual order
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN) add(resource);
    for (const std::string_view resource : cost.Keys())
        if (!BaseNames::IsIn(BaseNames::RESOURCE_TYPES_MAIN, resource)) add(resource);
    return text;
}

Price::Price(std::string_view item, std::string_view place) {
    const std::string path = std::string(item) + "." + std::string(place);
    const Context* cost = Context::Root().Exists(path);
    if (!cost) return;
    const auto held = [](std::string_view resource) {
        return NumberAt(Context::Root(), "instances.base." + std::string(resource) + ".cur", 0);
    };
    HasResources = true;
    for (const std::string_view resource : cost->Keys()) {
        Binding += "[" + path + "." + PlaceOf(*cost, resource) + "]";
        if (resource != "Time") Binding += "[/instances.base." + std::string(resource) + ".cur]";
        if (resource != "Time" && resource != "Coins") HasResources &= AmountOf(*cost, resource) <= held(resource);
    }
    if (NumberAt(*cost, PlaceOf(*cost, "Time"), 0) >= 0)
        Coins = static_cast<int>(NumberAt(*cost, PlaceOf(*cost, "Coins"), -1));
    HasCoins = Coins >= 0 && Coins <= held("Coins");
}

}  // namespace qd
