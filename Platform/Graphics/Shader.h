#pragma once
#include "Platform/Graphics/ShaderValues.h"
#include <optional>
#include <span>

namespace qd {

struct ShaderSource;
struct Program;

// A switch of shaders, such as "USE_ALPHA_TEXTURES". There may be 32.
class Keyword {
public:
    Keyword(std::string_view name);
    Keyword(const char* name) : Keyword(std::string_view(name)) {}
    Keyword(const std::string& name) : Keyword(std::string_view(name)) {}
    uint32_t Bit() const { return mBit; }
private:
    uint32_t mBit;
};

// A way of drawing, by its name in the table of `ShaderSources.cpp`. It is compiled when something is first drawn with
// it.
class Shader : public ZelObject {
public:
    explicit Shader(const ShaderSource& source);  // called by `Find` alone
    ~Shader() override;
    static Ref<Shader> Find(std::string_view name);  // always the same one; none if there is no such shader

    std::string_view Name() const;
    std::string_view Tag(std::string_view name) const;  // empty without such a tag
    const ShaderSource& Source() const { return mSource; }

    // For drawing.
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
