#include "Platform/Device/PictureChooser.h"

namespace qd {

PictureChooser::PictureChooser(std::function<void(const std::string& path)> onChosen)
    : mProgram(ChildProgram::Start({"zenity", "--file-selection", "--file-filter=*.png *.jpg *.jpeg"})) {
    if (!mProgram) mProgram = ChildProgram::Start({"kdialog", "--getopenfilename", "."});
    mThread = std::thread([this, onChosen = std::move(onChosen)] {
        std::string path;
        if (mProgram)
            for (std::string bytes; !(bytes = mProgram->Read()).empty();) path += bytes;
        if (!mIsAbandoned) onChosen(path.substr(0, path.find('\n')));
    });
}

PictureChooser::~PictureChooser() {
    mIsAbandoned = true;
    if (mProgram) mProgram->Stop();
    mThread.join();
}

}  // namespace qd
