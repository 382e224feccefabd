/*
 * Parses arbitrary bytes as JSON and, if they are accepted, requires the dumped text to be
 * readable again before converting it.
 */
#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(Json) {
    Json json;
    if (!ParseJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, json)) return;
    if (Json again; !ParseJson(json.dump(), again)) throw std::logic_error("what we write isn't read");
    (void)ToValue(json);
}

}  // namespace qd
