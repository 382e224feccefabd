#include "Platform/Graphics/Shader.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Program.h"

namespace qd {

Keyword::Keyword(std::string_view name) {
    static std::vector<std::string> names;
    auto found = std::ranges::find(names, name);
    const auto index = found - names.begin();
    if (index >= 32) {
        Console::Problem(FillPlaceholders("There are too many shader keywords for {0}.", name));
        mBit = 0;
        return;
    }
    if (found == names.end()) names.emplace_back(name);
    mBit = 1u << index;
}

Shader::Shader(const ShaderSource& source) : mSource(source) {
    for (const ShaderSource::Switch& known : source.Switches) {
        Switch& own = mSwitches.emplace_back(Switch{Keyword(known.Keyword).Bit(), {}, known.IsAlwaysOn});
        if (known.Property) own.Needs = Property(known.Property);
    }
}

Shader::~Shader() = default;

std::string_view Shader::Name() const { return mSource.Name; }

Ref<Shader> Shader::Find(std::string_view name) {
    static std::vector<Ref<Shader>> shaders;
    if (shaders.empty())
        for (const ShaderSource& source : ShaderSources()) shaders.push_back(New<Shader>(source));
    auto found = std::ranges::find_if(shaders, [&](const Ref<Shader>& shader) { return shader->Name() == name; });
    return found == shaders.end() ? nullptr : *found;
}

std::string_view Shader::Tag(std::string_view name) const {
    for (const ShaderSource::Tag& tag : mSource.Tags)
        if (tag.Name == name) return tag.Value;
    return {};
}

static GLuint CompileStage(
    GLenum stage, const std::string& switches, const char* prefix, const char* source, std::string_view name) {
    const char* texts[] = {"#version 300 es\n", switches.c_str(), prefix, source};
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 4, texts, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char problem[1000] = "";
        glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
        Console::Problem(FillPlaceholders("The shader {0} isn't accepted: {1}", name, problem));
    }
    return shader;
}

static void ReadUniforms(Program& program, const ShaderSource& source) {
    const GLuint compiled = program.Compiled.Name();
    GLint count = 0;
    glGetProgramiv(compiled, GL_ACTIVE_UNIFORMS, &count);
    for (GLuint i = 0; i < static_cast<GLuint>(count); ++i) {
        char name[100] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(compiled, i, sizeof name, nullptr, &size, &type, name);
        if (name[0] != '_') continue;  // the engine itself sets the values without "_", such as `ViewProjection`
        const GLint place = glGetUniformLocation(compiled, name);
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE) {
            glUniform1i(place, static_cast<GLint>(program.Units.size()));
            program.Units.push_back({name, static_cast<int>(program.Units.size()), type == GL_SAMPLER_CUBE});
            continue;
        }
        Vector4 missing = std::string_view(name).ends_with("_ST") ? Vector4(1, 1, 0, 0) : Vector4();
        for (const ShaderSource::Default& known : source.Defaults)
            if (std::string_view(known.Property) == name) missing = known.Value;
        program.Uniforms.push_back({name, place, type, missing});
    }
    program.ViewProjection = glGetUniformLocation(compiled, "ViewProjection");
    program.World = glGetUniformLocation(compiled, "World");
    program.Bones = glGetUniformLocation(compiled, "Bones");
    program.LightDirection = glGetUniformLocation(compiled, "LightDirection");
    program.LightColor = glGetUniformLocation(compiled, "LightColor");
    program.Eye = glGetUniformLocation(compiled, "Eye");
    program.Room = glGetUniformLocation(compiled, "Room");
}

Program* Shader::Prepare(uint32_t keywords) {
    for (auto& program : mPrograms)
        if (program->Keywords == keywords && program->Compiled) return program.get();

    std::string switches;
    for (size_t i = 0; i < mSwitches.size(); ++i)
        if (keywords & mSwitches[i].Bit) switches += std::string("#define ") + mSource.Switches[i].Keyword + "\n";
    const GLuint name = glCreateProgram();
    const GLuint stages[] = {CompileStage(GL_VERTEX_SHADER, switches, VERTEX_PREFIX, mSource.Vertex, Name()),
        CompileStage(GL_FRAGMENT_SHADER, switches, FRAGMENT_PREFIX, mSource.Fragment, Name())};
    for (GLuint stage : stages) glAttachShader(name, stage);
    glLinkProgram(name);
    // Detached, so that the driver can delete the compiled stages before the program is deleted.
    for (GLuint stage : stages) glDetachShader(name, stage), glDeleteShader(stage);
    GLint isGood = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isGood);
    if (!isGood) Console::Problem(FillPlaceholders("The shader {0} can't be linked.", Name()));

    auto program = std::make_unique<Program>();
    program->Keywords = keywords;
    program->Compiled = {name, [](unsigned freed) { glDeleteProgram(freed); }};
    GlState::Use(name);
    ReadUniforms(*program, mSource);
    // Removes programs that belonged to a window that has closed.
    std::erase_if(mPrograms, [](const auto& old) { return !old->Compiled; });
    return mPrograms.emplace_back(std::move(program)).get();
}

}  // namespace qd
