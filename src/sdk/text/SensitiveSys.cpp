/*
 * Picks the service or the local word lists for a typed text and ends in one callback at most;
 * DirtyMgr::FixTxt comes back into CheckHere or Reject once the service has answered.
 */
#include "sdk/text/SensitiveSys.h"

#include "sdk/text/BannedWordChecker.h"

namespace brelm {

void SensitiveSys::FixTxt(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                          const DirtyMgr::Verdict& failure) {
  // Passes false whatever the caller wants: an empty text has nothing to star out, so it goes to
  // `failure`.
  if (label.empty()) return Reject(label, false, success, failure);
  DirtyMgr::CheckNeedCheckSensitive() ? DirtyMgr::FixTxt(label, needFixLabel, success, failure)
                                      : CheckHere(label, needFixLabel, success, failure);
}

void SensitiveSys::CheckHere(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                             const DirtyMgr::Verdict& failure) {
  if (BannedWordChecker::HasBannedWord(label)) return Reject(label, needFixLabel, success, failure);
  if (success) success(label);
}

void SensitiveSys::Reject(const std::string& label, bool needFixLabel, const DirtyMgr::Accepted& success,
                          const DirtyMgr::Verdict& failure) {
  if (needFixLabel && success) success(BannedWordChecker::ReplaceBannedWord(label, u'*'));
  if (!needFixLabel && failure) failure();
}

}  // namespace brelm
