#pragma once
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include <fmt/format.h>

namespace qd {

// Returns the visible rectangle of a label's letters, without the parts below the baseline.
inline Rect PlaceOfText(Label& label) {
    constexpr float LETTER = 0.7f;  // the height of letters, as a share of the font's size
    Vector2 from(1e9f), to(-1e9f);
    for (size_t i = 0; i <= label.ProcessedText().size(); ++i) {
        const Vector2 place = label.PositionOf(i);
        from = glm::min(from, place);
        to = glm::max(to, place + Vector2(0, LETTER * static_cast<float>(label.FontSize()) * label.ContentScale()));
    }
    const Rect all = Rect::Between(
        Vector2(label.Object().ToWorld({from, 0})), Vector2(label.Object().ToWorld({to, 0})));
    const auto* panel = label.Object().GetInAncestors<Panel>();
    const std::optional<Rect> clip = panel ? panel->WorldClip() : std::nullopt;
    return clip ? clip->Intersection(all) : all;
}

inline const SceneObject* DialogOf(const SceneObject& object) {
    const SceneObject* place = &object;
    for (; place->Parent(); place = place->Parent())
        if (const auto* panel = place->Get<Panel>(); panel && panel->IsLayer()) break;
    return place;
}

// Returns the texts below an object that are cut off, too small or overlap each other, one on each line. Only texts
// that players have written may be cut off.
inline std::string UnreadableTexts(SceneObject& shown) {
    constexpr float SMALLEST = 14.5f, TOUCH = 2;  // units; a smaller overlap than `TOUCH` doesn't count
    struct Seen {
        Label* Text;
        Rect Place;
        const SceneObject* Dialog;
    };
    std::vector<Seen> seen;
    std::string all;
    const auto tell = [&](const std::string& what, const Label& label) {
        all += what + label.Text() + " in " + label.Object().Path() + "\n";
    };
    for (Label* label : shown.GetAllInSubtree<Label>()) {
        if (Trimmed(label->ProcessedText()).empty() || label->FinalAlpha() < 0.1f) continue;
        const Rect place = PlaceOfText(*label);
        if (place.width <= 0 || place.height <= 0) continue;
        const auto* value = label->Object().Get<ContextLabelComponent>();
        const float size = static_cast<float>(label->FontSize()) * label->ContentScale()
            * glm::length(Vector2(label->Object().WorldMatrix()[0]));
        const bool isOthers = value && (value->SanitiseValue || value->SourceText == "[lastText]");
        if (label->IsCut() && !isOthers) tell("cut: ", *label);
        if (size < SMALLEST) tell(fmt::format("{:.1f} high: ", size), *label);
        const SceneObject* dialog = DialogOf(label->Object());
        for (const Seen& other : seen) {
            const Rect both = other.Place.Intersection(place);
            if (other.Dialog == dialog && both.width > TOUCH && both.height > TOUCH)
                tell("\"" + other.Text->Text() + "\" lies on ", *label);
        }
        seen.push_back({label, place, dialog});
    }
    return all;
}

// Returns the texts that lie partly outside of the screen. Names of things in the base or on a map don't count.
inline std::string TextsOutOfScreen(SceneObject& shown) {
    constexpr float TOUCH = 2;  // units; a smaller part doesn't count
    std::string all;
    for (Label* label : shown.GetAllInSubtree<Label>()) {
        const InterfaceRoot* root = InterfaceRoot::Of(label->Object());
        if (!root || Trimmed(label->ProcessedText()).empty() || label->FinalAlpha() < 0.1f) continue;
        if (label->Object().Path().starts_with("UI Root/Scene/")) continue;
        const Vector2 edge = root->Size() * 0.5f;
        const Rect place = PlaceOfText(*label), seen = Rect::Between(-edge, edge).Intersection(place);
        if (seen.width > TOUCH && seen.height > TOUCH && seen.width < place.width - TOUCH)
            all += "out of the screen: " + label->Text() + " in " + label->Object().Path() + "\n";
    }
    return all;
}

}  // namespace qd
