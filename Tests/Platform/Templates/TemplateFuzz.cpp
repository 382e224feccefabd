#include "Platform/Base/Json.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Curve.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/TemplateEvent.h"
#include "Platform/Templates/TemplateReader.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

class AnyPart : public Component {  // has a field of each type
    DESCRIBED(AnyPart, Component)
    FIELD(std::string, Text);
    FIELD(int, Count) = 0;
    FIELD(Vector3, Place);
    FIELD(Quaternion, Turn);
    FIELD(Color, Tint);
    FIELD(Curve, Fade);
    FIELD(std::vector<WeakRef<SceneObject>>, Targets);
    REQUIRED_FIELD(WeakRef<AnyPart>, Other);
    FIELD(TemplateRef, Row);
    FIELD(TemplateEvent, OnPress);
    METHOD(Press);
    DESCRIBED_END
public:
    void Press(const std::string& text) {
        Text = text;
        Fade.Evaluate(static_cast<float>(Count));
    }
protected:
    void OnCreated() override {
        if (Object().Name() != "Row") Row.Instantiate(&Object());
        OnPress.Raise(7);
    }
};
DESCRIBE(AnyPart)

FUZZ(ReadTemplate) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    Json json;
    if (!ParseJson(text, json)) return;
    CapturedConsole quiet;
    World world;
    std::vector<std::string> problems;
    TemplateReader::BuildFile(json, text, problems)->Instantiate();
    world.RunFrame();
    for (const std::string& problem : problems) EXPECT_FALSE(problem.starts_with("0")) << problem;
}

}  // namespace qd
