#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;
class SceneObject;

// Shows a template filled with sample data, without a game. The data is in a file "X.sample.json" beside "X.template":
//
//     {"data": {"instances.base.Ore": {"cur": 128400}, "sample.ships": [{"name": "Vanguard"}, {"name": "Cinder"}]},
//      "lists": {"Ships": "/sample.ships"}, "paths": {"root": "/sample.ships.0"}}
//
// "player" is the player's own id. "data" goes into the data tree: keys may be paths, lists become lists. "lists" fills
// a list or row of tabs by the name of its object, or of one above it, with all containers of a place, or with the
// paths that are given. "paths" says where in the data tree an object stands.
class SampleData {
public:
    // Loads all texts and definitions from the built content. Returns an error, or nothing.
    [[nodiscard]] static std::string LoadDefinitions();
    // Adds the template below `parent`, with its sample data if it has any. Null if there is no such template.
    static SceneObject* Show(std::string_view templatePath, SceneObject& parent, std::vector<std::string>& problems);
    static void Fill(Context& context, const Json& data);  // fills the data tree alone
};

}  // namespace qd
