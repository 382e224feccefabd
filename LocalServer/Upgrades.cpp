#include "LocalServer/Upgrades.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr const char* UPGRADE = "upgrade";

int Number(const Properties& properties, std::string_view key) {
    int number = 0;
    for (const auto& [name, value] : properties) if (name == key) (void)value.Read(number);
    return number;
}
// Changes a number and tells it.
std::string Set(Properties& properties, std::string_view owner, std::string_view key, int number) {
    const auto found = std::ranges::find(properties, key, &Properties::value_type::first);
    if (found == properties.end()) properties.emplace_back(key, number);
    else found->second = number;
    std::string line;
    AppendValueLine(line, owner, key, number);
    return line;
}

int Available(Base& base, std::string_view resource) {
    const BaseObject* object = base.Find(resource);
    return object ? Number(object->Values, "cur") : 0;
}
std::string Add(Base& base, std::string_view resource, int amount) {
    BaseObject* object = base.Find(resource);
    if (!object || amount == 0) return {};
    const int present = Number(object->Values, "cur"), most = std::max(Number(object->Values, "max"), present);
    return Set(object->Values, ToText(object->Id), "cur", std::min(present + amount, most));
}
std::string Count(Base& base, const std::string& type, int change) {
    auto found = std::ranges::find(base.Types, type, &std::pair<std::string, Properties>::first);
    if (found == base.Types.end()) found = base.Types.insert(found, {type, {}});
    return Set(found->second, type, "cur", std::max(Number(found->second, "cur") + change, 0));
}
std::string Refuse(int id, const char* reason) { return fmt::format("v,{},ad,{}\n", id, reason); }

}  // namespace

int Upgrades::BridgeLevel(const Base& base) const {
    int level = 1;
    for (const BaseObject& object : base.Objects)
        if (const ModuleType* type = mDefinitions.Find(object.Type); type && type->Tag == "Outpost") level = std::max(level, type->Level);
    return level;
}

static int MostAt(const ModuleType& type, int bridgeLevel) {
    if (type.Tag == "Outpost") bridgeLevel = std::max(bridgeLevel, type.Level);         // the next bridge is what raises the level
    return type.Most.empty() ? 0 : type.Most[std::min(static_cast<size_t>(bridgeLevel), type.Most.size()) - 1];
}

std::string Upgrades::LimitLines(const Base& base) const {
    std::string lines;
    const int level = BridgeLevel(base);
    for (const auto& [name, type] : mDefinitions.Modules()) AppendValueLine(lines, name, "max", MostAt(type, level));
    return lines;
}

const char* Upgrades::WhyNot(const Base& base, const BaseObject& module, const ModuleType* next) const {
    if (!next) return "type";
    if (!module.Work.Tag.empty() || std::ranges::any_of(base.Objects, [](const BaseObject& one) { return one.Work.Tag == UPGRADE; })) return "busy";
    const auto present = std::ranges::count(base.Objects, mDefinitions.Find(module.Type)->UpgradesTo, &BaseObject::Type);
    return present < MostAt(*next, BridgeLevel(base)) ? nullptr : "max";
}

std::string Upgrades::Begin(Base& base, int id, bool isInstant) const {
    BaseObject* module = base.Find(id);
    const ModuleType* type = module ? mDefinitions.Find(module->Type) : nullptr;
    const ModuleType* next = type ? mDefinitions.Find(type->UpgradesTo) : nullptr;
    if (!module) return Refuse(id, "type");
    if (const char* reason = WhyNot(base, *module, next)) return Refuse(id, reason);
    auto cost = next->Cost;
    if (isInstant) cost.emplace_back("Coins", mDefinitions.CoinsFor(next->Seconds));
    for (const auto& [resource, amount] : cost) if (Available(base, resource) < amount) return Refuse(id, "res");
    std::string lines;
    for (const auto& [resource, amount] : cost) lines += Add(base, resource, -amount);
    if (isInstant || next->Seconds <= 0) return lines + Complete(base, *module);
    module->Work = {UPGRADE, next->Seconds, Clock::UnixMilliseconds() + static_cast<int64_t>(next->Seconds * 1000)};
    return lines + ActivityLine(*module);
}

std::string Upgrades::Cancel(Base& base, int id) const {
    BaseObject* module = base.Find(id);
    if (!module || module->Work.Tag != UPGRADE) return {};
    module->Work = {};
    std::string lines = fmt::format("ac,{},{}\n", id, UPGRADE);
    if (const ModuleType* type = mDefinitions.Find(module->Type))
        if (const ModuleType* next = mDefinitions.Find(type->UpgradesTo))
            for (const auto& [resource, amount] : next->Cost) lines += Add(base, resource, amount);
    return lines;
}

std::string Upgrades::Hurry(Base& base, int id) const {
    BaseObject* module = base.Find(id);
    if (!module || module->Work.Tag != UPGRADE) return {};
    const int coins = mDefinitions.CoinsFor(static_cast<double>(module->Work.End - Clock::UnixMilliseconds()) / 1000);
    if (Available(base, "Coins") < coins) return Refuse(id, "res");
    return Add(base, "Coins", -coins) + fmt::format("aa,{},{},0\n", id, UPGRADE) + Complete(base, *module);
}

std::string Upgrades::Complete(Base& base, BaseObject& module) const {
    module.Work = {};
    const ModuleType* type = mDefinitions.Find(module.Type);
    if (!type || !mDefinitions.Find(type->UpgradesTo)) return {};       // the definitions have changed since
    const std::string old = std::exchange(module.Type, type->UpgradesTo);
    std::string lines = fmt::format("v,{},uc,{}\n", module.Id, old);
    for (const auto& [key, value] : module.Values) AppendValueLine(lines, ToText(module.Id), key, value);
    lines += Count(base, old, -1) + Count(base, module.Type, 1);
    return type->Tag == "Outpost" ? lines + LimitLines(base) : lines;
}

std::string Upgrades::Finish(Base& base, int64_t& next) const {
    std::string lines;
    const int64_t now = Clock::UnixMilliseconds();
    for (BaseObject& object : base.Objects) {
        if (object.Work.Tag.empty()) continue;
        if (object.Work.End <= now) lines += Complete(base, object);
        else next = std::min(next, object.Work.End);
    }
    return lines;
}

}  // namespace qd::server
