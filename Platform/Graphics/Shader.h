#pragma once
#include "Platform/Graphics/ShaderValues.h"
#include <optional>
#include <span>

namespace qd {

struct ShaderSource;
struct Program;

// An option that changes how shaders work, such as "USE_ALPHA_TEXTURES". There can be 32 different ones.
class Keyword {
public:
    Keyword(std::string_view name);
    Keyword(const char* name) : Keyword(std::string_view(name)) {}
    Keyword(const std::string& name) : Keyword(std::string_view(name)) {}
    uint32_t Bit() const { return mBit; }
private:
    uint32_t mBit;
};

// A program for the graphics device, found by its name in the table of `ShaderSources.cpp`. It is compiled when
// something is first drawn with it.
class Shader : public ZelObject {
public:
    explicit Shader(const ShaderSource& source);  // only `Find` calls this
    ~Shader() override;
    // Returns null if there is no shader of this name. The same name always gives the same object.
    static Ref<Shader> Find(std::string_view name);

    std::string_view Name() const;
    std::string_view Tag(std::string_view name) const;
    const ShaderSource& Source() const { return mSource; }

    // A keyword of this shader. It works while it is switched on, or always if `IsAlwaysOn` is true. If `Needs` names a
    // property, the keyword only works while that property has a value.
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
    // compiled variants, one for each set of keywords that was needed
    std::vector<std::unique_ptr<Program>> mPrograms;
};

}  // namespace qd
