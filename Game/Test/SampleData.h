#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;
class SceneObject;

// What lets a template be seen filled without a game: a file "X.sample.json" beside "X.template".
//
//     {"data": {"instances.base.Ore": {"cur": 128400}, "sample.ships": [{"name": "Vanguard"}, {"name": "Cinder"}]},
//      "lists": {"Ships": "/sample.ships"}, "paths": {"root": "/sample.ships.0"}}
//
// "player" is the player's own id. "data" goes into the data tree: keys may be paths, lists become lists. "lists" fills
// a list or row of tabs by the name of its object, or of one above it, with all containers of a place, or with the
// paths that are given. "paths" says where in the data tree an object stands.
class SampleData {
public:
    // All texts and definitions of the game, as the built content has them. Answers what went wrong.
    [[nodiscard]] static std::string LoadDefinitions();
    // The template below that object, with its sample data if it has any. Null when there is no such template.
    static SceneObject* Show(std::string_view templatePath, SceneObject& parent, std::vector<std::string>& problems);
    static void Fill(Context& context, const Json& data);  // "data" alone
};

}  // namespace qd
