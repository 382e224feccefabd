// These functions replace the graphics driver's functions with the same names, since the linker prefers a program's own
// functions to those of a library. They call the driver's functions, except while `NullDriver::sIsOn` is true.
#include "Benchmarks/Game/Test/NullDriver.h"
#include <dlfcn.h>
#include <GLES3/gl3.h>

// Each use defines a function with C linkage under the driver's name, so calls from the program
// arrive here first. On the first call, even one made while `sIsOn` is true, `dlsym` with
// `RTLD_NEXT` finds the next definition of the name, and the static keeps it. The parameters and
// arguments come with their own parentheses: `PASSED_ON(glUseProgram, (GLuint a), (a))` ends in
// the call `real (a)`. This suits only functions that return nothing, since a dropped call has no
// result to give. A dropped call also leaves the driver's state as it was. Functions that aren't
// listed, such as `glGenTextures`, still reach the driver.
#define PASSED_ON(name, parameters, arguments)                                               \
    extern "C" void name parameters {                                                        \
        static const auto real = reinterpret_cast<decltype(&name)>(dlsym(RTLD_NEXT, #name)); \
        if (!qd::NullDriver::sIsOn) real arguments;                                          \
    }

// clang-format off
PASSED_ON(glActiveTexture, (GLenum a), (a))
PASSED_ON(glBindBuffer, (GLenum a, GLuint b), (a, b))
PASSED_ON(glBindFramebuffer, (GLenum a, GLuint b), (a, b))
PASSED_ON(glBindTexture, (GLenum a, GLuint b), (a, b))
PASSED_ON(glBindVertexArray, (GLuint a), (a))
PASSED_ON(glBlendEquation, (GLenum a), (a))
PASSED_ON(glBlendFuncSeparate, (GLenum a, GLenum b, GLenum c, GLenum d), (a, b, c, d))
PASSED_ON(glBufferData, (GLenum a, GLsizeiptr b, const void* c, GLenum d), (a, b, c, d))
PASSED_ON(glBufferSubData, (GLenum a, GLintptr b, GLsizeiptr c, const void* d), (a, b, c, d))
PASSED_ON(glClear, (GLbitfield a), (a))
PASSED_ON(glClearColor, (GLfloat a, GLfloat b, GLfloat c, GLfloat d), (a, b, c, d))
PASSED_ON(glCullFace, (GLenum a), (a))
PASSED_ON(glDepthFunc, (GLenum a), (a))
PASSED_ON(glDepthMask, (GLboolean a), (a))
PASSED_ON(glDisable, (GLenum a), (a))
PASSED_ON(glDisableVertexAttribArray, (GLuint a), (a))
PASSED_ON(glDrawArrays, (GLenum a, GLint b, GLsizei c), (a, b, c))
PASSED_ON(glDrawElements, (GLenum a, GLsizei b, GLenum c, const void* d), (a, b, c, d))
PASSED_ON(glDrawRangeElements, (GLenum a, GLuint b, GLuint c, GLsizei d, GLenum e, const void* f), (a, b, c, d, e, f))
PASSED_ON(glEnable, (GLenum a), (a))
PASSED_ON(glEnableVertexAttribArray, (GLuint a), (a))
PASSED_ON(glFrontFace, (GLenum a), (a))
PASSED_ON(glTexSubImage2D, (GLenum a, GLint b, GLint c, GLint d, GLsizei e, GLsizei f, GLenum g, GLenum h, const void* i), (a, b, c, d, e, f, g, h, i))
PASSED_ON(glUniform1f, (GLint a, GLfloat b), (a, b))
PASSED_ON(glUniform1i, (GLint a, GLint b), (a, b))
PASSED_ON(glUniform4fv, (GLint a, GLsizei b, const GLfloat* c), (a, b, c))
PASSED_ON(glUniformMatrix4fv, (GLint a, GLsizei b, GLboolean c, const GLfloat* d), (a, b, c, d))
PASSED_ON(glUseProgram, (GLuint a), (a))
PASSED_ON(glVertexAttribPointer, (GLuint a, GLint b, GLenum c, GLboolean d, GLsizei e, const void* f), (a, b, c, d, e, f))
PASSED_ON(glViewport, (GLint a, GLint b, GLsizei c, GLsizei d), (a, b, c, d))
// clang-format on
