#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Collects the text from which a scene is drawn, without comments and unused definitions. So a picture is only drawn
// anew when a change affects it. `read` returns the text of a source file.
ContentJob::Sources SceneSources(
    const std::string& scene, const std::function<std::string(const std::string& path)>& read);

}  // namespace qd
