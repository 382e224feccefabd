#pragma once
#include <nlohmann/json_fwd.hpp>

namespace qd {
using Json = nlohmann::ordered_json;
}
