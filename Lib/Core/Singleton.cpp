/*
 * Logs for `RecreateSingleton` outside the template, so that the header doesn't need to include
 * the logger.
 */
#include "Lib/Core/Singleton.h"
#include "Lib/Core/Logger.h"

namespace qd {

void LogSingletonRecreated(std::string_view type) {
    static constexpr Logger log{"SingletonCreator"};
    log.Info("Recreating singleton type: ", type);
}

}  // namespace qd
