/*
 * Answers two calls at once: a preload reports its path back, and a file name is returned
 * unchanged with location 0.
 */
#include "view/audio/AudioSys.h"
#include "view/video/MediaExpandTools.h"

namespace brelm {

void AudioSys::PreLoadAudio(const std::string& path, int, const Delegate<void(const std::string&)>& callBack, bool) {
  pending("AudioSys::PreLoadAudio");
  if (callBack) callBack(path);
}
std::string MediaExpandTools::GetFilePath(const std::string& fileName, int& location) {
  pending("MediaExpandTools::GetFilePath");
  location = 0;
  return fileName;
}

}  // namespace brelm
