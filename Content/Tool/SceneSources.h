#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Finds the text from which a scene is drawn: its own and that of its includes, without comments and without
// definitions that the scene doesn't need. So a picture is only drawn anew when something changes that it shows. `read`
// gives a source's text.
ContentJob::Sources SceneSources(
    const std::string& scene, const std::function<std::string(const std::string& path)>& read);

}  // namespace qd
