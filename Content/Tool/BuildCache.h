// Keeps files that take seconds to make and are the same for everybody: drawn pictures and rendered sounds. Their names
// are the digests of their sources. They are kept in the project (`Content/BuildCache`) or beside this machine's
// compiler cache.
#pragma once
#include "Platform/Images/Image.h"
#include <string>
#include <string_view>

namespace qd::buildcache {

// Must be called before the first build. If `sourceFolder` contains no folder
// "BuildCache", only this machine's cache is used.
void SetProjectFolder(const std::string& sourceFolder);

// Finds a file in the project or on this machine. Any thread may call it.
[[nodiscard]] bool Find(const std::string& name, std::string& bytes);
// Finds a file on this machine only. Use this for large files that are made quickly: the project doesn't keep them.
[[nodiscard]] bool FindOnMachine(const std::string& name, std::string& bytes);
void Keep(const std::string& name, const std::string& bytes);

// Like `Find` and `Keep`, but for pictures. `KeepPicture` stores colours a little less exactly, to keep the files
// small. It changes `image` in the same way, so that the first build has the same result as later ones.
[[nodiscard]] bool FindPicture(const std::string& digest, Image& image);
void KeepPicture(const std::string& digest, Image& image);

// Returns a picture in the form in which the cache keeps it. Transparent pixels lose their colour, unless `fourth` says
// that the fourth channel isn't opacity.
std::string PackPicture(const Image& image, FourthChannel fourth = FourthChannel::OPACITY);

// Counts the files that this build has requested with `Find`, but that aren't in the project yet.
int CountMissing();
// Adds the missing files to the project, and removes the files that this build didn't need. Returns an error text,
// empty on success.
[[nodiscard]] std::string SaveInProject();

}  // namespace qd::buildcache
