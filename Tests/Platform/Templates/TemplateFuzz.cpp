#include "Platform/Base/Json.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/TemplateReader.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadTemplate) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    Json json;
    if (!ParseJson(text, json)) return;
    World world;
    const Ref<Template> made = TemplateReader::Build(json, text);
    made->Instantiate();
    for (const std::string& problem : made->Problems()) EXPECT_FALSE(problem.starts_with("0")) << problem;
}

}  // namespace qd
