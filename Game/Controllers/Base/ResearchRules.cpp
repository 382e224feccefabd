#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

bool ResearchRules::IsListed(const Context& research) {
    return research.GetValueOrElse("tag", "") == "Tech" && PlayerHulls::IsForThisPlatform(research)
        && research.GetValueOrElse("techVersion", 0)
        <= Context::Root().GetValueOrElse("instances.base.GameFeatures.tech", 0)
        && research.GetValueOrElse("dependsOn", "").find("Unobtainium") == std::string::npos;
}

bool ResearchRules::CanBegin(const Context& research) {
    return research.GetValueOrElse("cb", 0) == 1 && research.GetValueOrElse("cur", 0) != 1 && IsListed(research);
}

}  // namespace qd
