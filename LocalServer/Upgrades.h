#pragma once
#include "LocalServer/Definitions.h"
#include "LocalServer/World.h"

namespace qd::server {

// The upgrading of modules: one at a time in a base. What a member returns are the lines that tell the client. A refusal is
// "v,ID,ad,REASON" with "type" (there is nothing to upgrade), "busy", "max" (the bridge's level allows no more) or "res".
class Upgrades {
public:
    explicit Upgrades(const Definitions& definitions) : mDefinitions(definitions) {}
    std::string LimitLines(const Base& base) const;     // how many of each type there may be
    std::string Begin(Base& base, int id, bool isInstant) const;        // an instant one costs coins for its time
    std::string Cancel(Base& base, int id) const;       // gives back what it cost
    std::string Hurry(Base& base, int id) const;        // coins for the time that is left
    // Ends what is due. `next` becomes the earliest date in milliseconds at which something else will be, if that is sooner.
    std::string Finish(Base& base, int64_t& next) const;
private:
    std::string Complete(Base& base, BaseObject& module) const;
    int BridgeLevel(const Base& base) const;
    const char* WhyNot(const Base& base, const BaseObject& module, const ModuleType* type) const;
    const Definitions& mDefinitions;
};

}  // namespace qd::server
