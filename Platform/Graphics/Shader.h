#pragma once
#include "Platform/Graphics/ShaderValues.h"
#include <optional>
#include <span>

namespace qd {

struct ShaderSource;
struct Program;

// A switch of shaders, such as "USE_ALPHA_TEXTURES". There can be 32 of them.
class Keyword {
public:
    Keyword(std::string_view name);
    Keyword(const char* name) : Keyword(std::string_view(name)) {}
    Keyword(const std::string& name) : Keyword(std::string_view(name)) {}
    uint32_t Bit() const { return mBit; }
private:
    uint32_t mBit;
};

// A shader, found by its name in the table of `ShaderSources.cpp`. It is compiled when something is first drawn with
// it.
class Shader : public ZelObject {
public:
    explicit Shader(const ShaderSource& source);  // only `Find` calls this
    ~Shader() override;
    // Returns the same object for the same name; null if there is no such shader.
    static Ref<Shader> Find(std::string_view name);

    std::string_view Name() const;
    std::string_view Tag(std::string_view name) const;  // empty if there is no such tag
    const ShaderSource& Source() const { return mSource; }

    // These are for drawing.
    struct Switch {
        uint32_t Bit;
        std::optional<Property> Needs;
        bool IsAlwaysOn;
    };
    std::span<const Switch> Switches() const { return mSwitches; }
    Program* Prepare(uint32_t keywords);

private:
    const ShaderSource& mSource;
    std::vector<Switch> mSwitches;
    std::vector<std::unique_ptr<Program>> mPrograms;  // one for each set of keywords that was needed
};

}  // namespace qd
