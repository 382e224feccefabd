#include "Lib/Engine/Graphics/Fx/FxDescr.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

static constexpr Logger eventLog{"FxEvent"};

FxDescr::FxDescr(const RealtimeParameters<FxParams>& record) : mRecord(record) {
    for (const FxObjectEventParams& event : Params().Events) Events.emplace_back(event);
    for (const FxObjectEventParams& event : Params().WorldEvents) WorldEvents.emplace_back(event);
    for (std::vector<FxEvent>* events : {&Events, &WorldEvents})
        for (FxEvent& event : *events)
            // begins to load the atlas, so the picture is ready in time
            if (event.ShowsPicture()) event.Prepare();
}

// The viewports in which an `FxEvent` can be shown: the usual one, and the one for effects on ships.
static std::array<GfxViewport*, 2> ViewportsOf(const std::string& name, const std::string& name1) {
    return {Gfx::Inst().GetViewport(name), Gfx::Inst().GetViewport(name1.empty() ? name : name1)};
}

bool FxEvent::ShowsPicture() const {
    return Params->Type == FxObjectEventParams::EventType::Sprite
        || Params->Type == FxObjectEventParams::EventType::Trail;
}

FxEvent::State FxEvent::Prepare() {
    if (Is == State::READY || Is == State::BROKEN) return Is;
    const bool isTrail = Params->Type == FxObjectEventParams::EventType::Trail;
    const std::string& name = isTrail ? Params->TrailData.ViewportName : Params->SpriteData.ViewportName;
    if (!Gfx::Inst().GetViewport(name)) return State::NEW;
    const FxManager::Found found = FxManager::Inst().FindAtlas(Params->Url);
    if (found.IsLoading) return State::LOADING;
    Is = found.Atlas && (isTrail ? PrepareTrail(found.Atlas) : PrepareSprite(found.Atlas)) ? State::READY
                                                                                           : State::BROKEN;
    if (Is == State::BROKEN)
        eventLog.Remote("CRITICAL.FxEvent.Prepare", "An effect can't show \"", Params->Url, "\" in ", name);
    return Is;
}

// Splits each frame of a picture into columns and rows, and returns these parts row by row.
static std::vector<FxEvent::Frame> FramesOf(GfxTextureAtlas& atlas, const std::string& picture, int columns, int rows) {
    std::vector<FxEvent::Frame> frames;
    const GfxTextureAtlasInfo* info = atlas.GetInfo(picture);
    if (!info || columns < 1 || rows < 1) return frames;
    for (const SpriteInfoParams& whole : info->Frames) {
        const float width = (whole.Umax - whole.Umin) / static_cast<float>(columns),
                    height = (whole.Vmax - whole.Vmin) / static_cast<float>(rows);
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                const float left = whole.Umin + width * static_cast<float>(column),
                            top = whole.Vmin + height * static_cast<float>(row);
                // here, y counts from the bottom of the texture
                frames.push_back({left, 1 - top, left + width, 1 - top - height});
            }
    }
    return frames;
}

bool FxEvent::PrepareSprite(const Ref<GfxTextureAtlas>& atlas) {
    const FxObjectEventSpriteParams& data = Params->SpriteData;
    Frames = FramesOf(*atlas, Params->Url, data.GridX, data.GridY);
    if (Frames.empty() || data.Keyframes.empty()) return false;
    if (data.Mirrored)
        for (size_t i = Frames.size(); i-- > 0;)
            Frames.push_back({Frames[i].Right, Frames[i].Top, Frames[i].Left, Frames[i].Bottom});
    const bool livesAsItsFrames = data.AnimType == FxObjectEventSpriteParams::AnimLoopType::Once && Frames.size() > 1
        && data.AnimSpeed > 0;
    LifeTime = livesAsItsFrames ? static_cast<float>(Frames.size()) / data.AnimSpeed : data.LifeTime;
    IsShield = data.ViewportName.find("shield") != std::string::npos;
    const auto [least, most] = std::ranges::minmax_element(data.Keyframes, {}, &FxObjectKeyframeParams::TriggerNumber);
    MinTriggerIndex = static_cast<int>(least - data.Keyframes.begin());
    MaxTriggerIndex = static_cast<int>(most - data.Keyframes.begin());
    const std::array<GfxViewport*, 2> viewports = ViewportsOf(data.ViewportName, data.ViewportName1);
    for (size_t i = 0; i < viewports.size(); ++i)
        if (viewports[i]) {
            const AlphaBlend blend = AlphaBlendFromName(viewports[i]->Name());
            Layers[i].Sprites = &FxSpriteAtlasInstance::Of(*viewports[i], atlas, blend);
            Layers[i].CrowdSprites = &FxSpriteAtlasInstance::Of(
                *viewports[i], atlas, blend == AlphaBlend::Add ? AlphaBlend::Max : blend);
        }
    return true;
}

bool FxEvent::PrepareTrail(const Ref<GfxTextureAtlas>& atlas) {
    Frames = FramesOf(*atlas, Params->Url, 1, 1);
    const std::array<GfxViewport*, 2> viewports = ViewportsOf(
        Params->TrailData.ViewportName, Params->TrailData.ViewportName1);
    for (size_t i = 0; i < viewports.size(); ++i)
        if (viewports[i]) {
            Layers[i].Trails = &FxTrailAtlasInstance::Of(*viewports[i], atlas, AlphaBlend::Add);
            Layers[i].CrowdTrails = &FxTrailAtlasInstance::Of(*viewports[i], atlas, AlphaBlend::Max);
        }
    return !Frames.empty();
}

}  // namespace qd
