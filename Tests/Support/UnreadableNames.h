#pragma once
#include "Game/Doors/Hud.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Graphics/Camera.h"
#include "Tests/Support/UnreadableTexts.h"

namespace qd {

// Returns the names on the visible map that can't be read, one on each line. They overlap each other, or are covered by
// words of the display, the menu or a speaker.
inline std::string UnreadableNames(SceneObject& display) {
    constexpr float TOUCH = 2;  // units; a smaller overlap doesn't count
    MetaView* view = MetaView::Current();
    if (!view || UIManager::Inst().IsFullScreenDialogOpen() || doors::Hud::IsLoadingScreenActive()) return {};
    std::vector<std::pair<std::string, Rect>> seen;
    for (Label* label : display.GetAllInSubtree<Label>())
        if (!Trimmed(label->ProcessedText()).empty() && label->FinalAlpha() > 0.1f)
            seen.emplace_back(label->ProcessedText(), PlaceOfText(*label));
    std::string all;
    const auto onDisplay = [&](const Vector2& place) {
        return Vector2(WidgetHelper::WidgetScreenSpaceToWorld(view->GameCamera().WorldToScreen({place, 0})));
    };
    view->Labels().ForEachReadable([&](std::string_view text, const Rect& letters) {
        const Vector2 from = onDisplay(letters.Min()), to = onDisplay(letters.Max());
        const Rect place = Rect::Between(min(from, to), max(from, to));
        for (const auto& [other, there] : seen)
            if (const Rect both = there.Intersection(place); both.width > TOUCH && both.height > TOUCH)
                all += fmt::format("\"{}\" lies on \"{}\" on the map\n", text, other);
        seen.emplace_back(text, place);
    });
    return all;
}

}  // namespace qd
