#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// What a scene is drawn from: itself and what it includes, without comments and without the definitions of the includes
// that it doesn't use, not even by others. So a picture is drawn anew only when something changes that it shows. `read`
// gives a source's text.
ContentJob::Sources SceneSources(
    const std::string& scene, const std::function<std::string(const std::string& path)>& read);

}  // namespace qd
