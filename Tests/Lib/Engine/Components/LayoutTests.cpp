#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Engine/Components/Layout/Scrolling.h"
#include "Lib/Engine/Components/Layout/TemplateLoader.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Images/Image.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// A row that is used again may still be loading the picture of the last item. It must show the new one.
TEST(UITextureTest, ShowsThePictureThatWasRequestedLast) {
    CapturedLog log;
    Context::Init();
    const std::string picture = WritePng(Image(2, 2));
    const BuiltInContent files(
        {{"GameAssets/UIComponents/ships/old.png", picture}, {"GameAssets/UIComponents/ships/new.png", picture}});
    ThrottledDataLoader::RecreateSingleton();
    InterfaceStage stage;
    Context::Root().SetItem("/folder", std::string_view("ships"));
    SceneObject& object = stage.Load(
        R"({"size": [50, 50], "components": [{"is": "TextureWidget"}, {"is": "UITextureComponent", "ImagePath": "[folder]", "ImageName": "old.png"}]})");
    stage.Frame();
    auto& widget = *object.Get<TextureWidget>();
    const auto settle = [&] {
        ThrottledDataLoader::Inst().Update();
        BuiltInContent::Load();
        stage.Frame();
    };
    auto& component = *object.Get<UITextureComponent>();
    component.SetImageName("new.png");
    stage.Frame();
    EXPECT_FALSE(widget.IsEnabled()) << "nothing is there yet";
    settle();
    ASSERT_TRUE(widget.GetTexture());
    EXPECT_TRUE(widget.IsEnabled());
    const auto shown = widget.GetTexture();
    component.SetImageName("missing.png");
    stage.Frame();
    settle();
    EXPECT_FALSE(widget.GetTexture()) << "not the one before";
    component.SetImageName("new.png");
    stage.Frame();
    settle();
    EXPECT_EQ(widget.GetTexture(), shown);
    Context::Root().SetItem("/look", std::string_view("old"));
    component.SetImageName("[look].png");
    stage.Frame();
    settle();
    EXPECT_NE(widget.GetTexture(), shown);
    Context::Root().SetItem("/look", std::string_view("new"));
    stage.Frame();
    settle();
    EXPECT_EQ(widget.GetTexture(), shown) << "its name changes, too";
    component.SetImageName("old.png");
    stage.Frame();
    object.Destroy();  // destroyed while it is being loaded
    settle();
    ThrottledDataLoader::RecreateSingleton();
}

TEST(ListTopClip, HidesRowsThatWereScrolledPastIt) {
    InterfaceStage stage;
    SceneObject& list = stage.Load(R"({"id": "Place", "size": [200, 230], "children": [
        {"id": "Edge", "panel": {"IsClipping": true}, "components": [{"is": "ListTopClip", "ScrollView": "#View", "Room": 30}], "children": [
          {"id": "View", "panel": {"IsClipping": true}, "scroll": {}, "components": [{"is": "Stretch", "Container": "#Place"}], "children": [
            {"id": "Row", "size": [200, 600]}]}]}]})");
    stage.Frame();
    stage.Frame();
    auto* view = list.GetInSubtree<ScrollView>();
    const auto top = [&] { return std::round(view->GetPanel()->WorldClip()->Max().y - list.Position().y); };
    EXPECT_EQ(top(), 115) << "what sticks out of the first row is seen";
    view->MoveRelative({0, 20});
    EXPECT_EQ(top(), 95);
    view->MoveRelative({0, 200});
    EXPECT_EQ(top(), 85);
    view->ResetPosition();
    EXPECT_EQ(top(), 115);
}

}  // namespace qd
