/*
 * Makes one part of the packed game state: the schemas' hash, or a serialized GameState. For the
 * latter, it first puts the texts of a JSON source into the shared Context under "s", before the
 * state is created.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Game/Data/GameState.h"
#include "Game/Data/Schema.h"
#include "Game/Data/StringsContext.h"
#include "Lib/Core/Data/Serializer.h"
#include "Platform/Base/Json.h"

namespace qd {

std::string MakeGameState(const ContentJob::Sources& sources, const std::string& part, std::string& problem) {
    if (part == "schemas") return Schema::HashOfAll();
    Json texts;
    // The last source in the order of keys has the texts.
    if (!ParseJson(sources.rbegin()->second, texts, &problem)) return {};
    Context::Init();
    Context& root = Context::Root();
    root.SetItem("s", ContextValue(New<StringsContext>()));
    const Ref<Context> strings = root.Get("s");
    for (const auto& [key, text] : texts.items()) {
        if (!text.is_string()) return problem = "'" + key + "' is no text", std::string();
        strings->SetItem(key, text.get<std::string>());
    }
    NOT_BUILT("definitions");
    Writer writer;
    New<GameState>()->Serialize(writer);
    Context::Init();
    problem = writer.Problem();
    return writer.Bytes();
}

}  // namespace qd
