#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Finds what a scene is drawn from: its own text and that of its includes, without comments and without definitions
// that it doesn't use, neither itself nor through others. So a picture is drawn anew only when something changes that
// it shows. `read` gives a source's text.
ContentJob::Sources SceneSources(
    const std::string& scene, const std::function<std::string(const std::string& path)>& read);

}  // namespace qd
