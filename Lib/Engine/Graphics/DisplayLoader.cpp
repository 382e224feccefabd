#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/GfxContainer.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/VisualParams.h"

namespace qd {

// Loads the atlases with the pictures that an object shows in one of its states, and then creates the display for them,
// unless the caller has been disposed.
class DisplayLoader : public ZelObject {
public:
    DisplayLoader(const VisualParams& params, const StateParams& state, Ref<VisualParams::DisplayCall> onLoaded)
        : mParams(&params), mState(state), mOnLoaded(std::move(onLoaded)) {}

    void Start() {
        std::vector<std::string_view> pictures;
        if (mState.Type == StateParams::StateType::Display) pictures.push_back(mState.Display.Url);
        else
            for (const ContainerElementParams& element : mState.Container.Elements)
                pictures.push_back(element.DisplayParams.Url);
        mAwaited = pictures.size() + 1;
        for (std::string_view picture : pictures)
            AtlasLoader::Load(picture, GfxTextureAtlas::LoadedCall::Make<&DisplayLoader::OnAtlasLoaded>(this));
        // `mAwaited` is 1 too high, so that it can't reach 0 within the loop. This call makes up for that.
        OnAtlasLoaded(nullptr);
    }

private:
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas) {
        if (atlas) mAtlases.push_back(atlas);
        if (--mAwaited || mOnLoaded->IsCallbackTargetDisposed()) return;
        if (mState.Type == StateParams::StateType::Container)
            mOnLoaded->Process(New<GfxContainer>(mState.Container, ""));
        else mOnLoaded->Process(New<GfxSprite>("", AtlasLoader::Find(mState.Display.Url), mState.Display));
    }

    const Ref<const VisualParams> mParams;  // `mState` belongs to these parameters, so they must stay alive
    const StateParams& mState;
    const Ref<VisualParams::DisplayCall> mOnLoaded;
    std::vector<Ref<GfxTextureAtlas>> mAtlases;
    size_t mAwaited = 0;
};

void VisualParams::CreateInstance(std::string_view state, const Ref<DisplayCall>& onLoaded) const {
    const qd::StateParams* found = GetStateParams(state);
    DebugUtils::Assert(found != nullptr, "Module ", ResourceName, " is missing state ", state);
    if (!found) found = GetStateParams(STATE_NORMAL);
    if (found) New<DisplayLoader>(*this, *found, onLoaded)->Start();
    else onLoaded->Process(nullptr);
}

}  // namespace qd
