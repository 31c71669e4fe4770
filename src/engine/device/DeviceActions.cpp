/*
 * Writes each request as a line of text into a list in the state of the process; only the sign-in
 * is answered, through a call posted to the main thread.
 */
#include "engine/device/DeviceActions.h"

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/base/Threads.h"

namespace engine {
namespace {

struct Wishes {
  List<std::string> all;
  std::string player;
};

template <class... Pieces>
void note(const Pieces&... pieces) {
  processState<Wishes>().all.add(concat(pieces...));
}

}  // namespace

void DeviceActions::openAddress(const std::string& address) { note("open ", address); }
void DeviceActions::vibrate(Impact impact, int milliseconds) { note("vibrate ", impact, " ", milliseconds); }
void DeviceActions::stopVibration() { note("stop vibration"); }

void DeviceActions::signInPlayer(Delegate<void(const std::string&)> answer) {
  note("sign in");
  // The player is looked up when the answer runs, so a setPlayer after the request still counts.
  MainThread::post([answer] { answer(processState<Wishes>().player); });
}

const List<std::string>& DeviceActions::wishes() { return processState<Wishes>().all; }
void DeviceActions::setPlayer(const std::string& id) { processState<Wishes>().player = id; }

}  // namespace engine
