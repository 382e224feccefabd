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

// Whether the label is covered by something to which it doesn't belong, such as a window.
static bool IsCovered(const Label& label) {
    const HitArea* front = HitArea::FindAt({label.WorldRect().Center(), 0});
    for (const SceneObject* place = &label.Object(); front && place; place = place->Parent())
        if (place == &front->Object()) return false;
    return front;
}

Label* InterfaceStage::FindText(std::string_view text) {
    std::vector<Label*> same, longer;
    for (Label* label : InterfaceRoot::All().front()->Object().GetAllInSubtree<Label>()) {
        if (label->FinalAlpha() <= 0) continue;
        const std::string says = label->ProcessedText();
        if (says == text) same.push_back(label);
        else if (says.find(text) != std::string::npos) longer.push_back(label);
    }
    const std::vector<Label*>& found = same.empty() ? longer : same;
    if (found.empty()) return nullptr;
    const auto free = std::ranges::find_if_not(found, [](const Label* label) { return IsCovered(*label); });
    return free == found.end() ? found.front() : *free;
}

}  // namespace qd
