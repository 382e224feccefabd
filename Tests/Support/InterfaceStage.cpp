#include "Tests/Support/InterfaceStage.h"
#include "Platform/Base/Json.h"
#include <gtest/gtest.h>

namespace qd {

SceneObject& InterfaceStage::Load(std::string_view content, SceneObject* parent) {
    Json file;
    std::string problem;
    std::vector<std::string> problems;
    EXPECT_TRUE(ParseJson(content, file, &problem)) << problem;
    const Ref<Template> made = TemplateReader::BuildFile(file, content, problems);
    for (const std::string& text : problems) ADD_FAILURE() << text;
    return made->Instantiate(parent ? parent : Root.Get());
}

Label* InterfaceStage::FindText(std::string_view text) {
    Label* found = nullptr;
    for (Label* label : InterfaceRoot::All().front()->Object().GetAllBelow<Label>()) {
        if (label->FinalAlpha() <= 0) continue;
        const std::string says = label->ProcessedText();
        if (says == text) return label;
        if (!found && says.find(text) != std::string::npos) found = label;
    }
    return found;
}

}  // namespace qd
