// Components that show large pictures. Each picture has a file of its own and is loaded when it is shown.
#pragma once
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// Loads a picture or a material and shows it in an object's texture widget, with a spinner until it is loaded. After
// several requests, only the last picture is shown.
class UITextureLoader : public Disposable {
public:
    static constexpr float FADE_TIME = 0.3f;     // in seconds
    static constexpr int MAX_LOADING_SIZE = 75;  // the largest size of the spinner, in units of the interface
    static constexpr float LOADING_ICON_SIZE_PERCENT = 0.8f;
    // `loadingSign` is shown while a picture is being loaded; null for a spinner.
    explicit UITextureLoader(SceneObject& owner, SceneObject* loadingSign = nullptr);
    void Dispose() override;

    void LoadImage(std::string_view path);  // shows nothing if `path` is empty or "blank"
    // `imagePath` is the picture's folder, or a value in the data tree that contains the folder, such as "[rootPath]".
    // `imageName` may contain placeholders.
    void LoadImageFromContext(const Context& context, std::string_view imagePath, std::string_view imageName);
    void ClearTexture();
    bool Loading() const { return mLoading; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<UITextureLoader>();
    void ShowSign(bool isShown);
    void OnLoaded(Ref<ZelObject> asset, std::string_view path);
    void OnFailed(std::string_view path);
    WeakRef<SceneObject> mOwner, mSign;
    WeakRef<TextureWidget> mTexture;
    Ref<ThrottledRequest> mCurrentRequest;
    std::string mLoadedPath;
    bool mLoading = false;
    bool mOwnsSign = false;
};

// Shows a picture whose folder and name come from the data tree.
class UITextureComponent : public ContextBindComponent {
    DESCRIBED(UITextureComponent, ContextBindComponent)
public:
    FIELD(std::string, ImagePath) = "[rootPath]";
    FIELD(std::string, ImageName) = "icon.png";
    FIELD(WeakRef<SceneObject>, mLoadingSceneObject);
    DESCRIBED_END
    // Updates only once a frame, so that only one picture is loaded when the folder and the name change together.
    UITextureComponent() { UpdateBeforeLayout = true; }
    void SetImageAndPath(std::string_view imagePath, std::string_view image);
    void SetRootPath(std::string_view value) { SetImageAndPath(value, std::string(ImageName)); }
    void SetImageName(std::string_view value) { SetImageAndPath(std::string(ImagePath), value); }
    void Hide();
protected:
    std::string_view GetBindString() override { return mBindString = ImagePath + ImageName; }
    void UpdateValue(Context& context) override;
    void OnZelDestroy() override;
private:
    Ref<UITextureLoader> mLoader;
    std::string mBindString;
};

}  // namespace qd
