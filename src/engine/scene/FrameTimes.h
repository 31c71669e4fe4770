#pragma once
#include <chrono>
#include <string>
#include <typeinfo>

namespace engine {

/// Where the time of frames goes, for who looks for a slow one. Until `start` a part costs one look at a switch.
class FrameTimes {
 public:
  /// Whatever the main thread does until the end of the block is this part's. What a part within it takes is not, so
  /// the parts of a frame add up to the frame.
  class Part {
   public:
    explicit Part(const char* name);
    explicit Part(const std::type_info& who) : Part(who.name()) {}
    ~Part();
    Part(const Part&) = delete;
    Part& operator=(const Part&) = delete;

   private:
    using Time = std::chrono::steady_clock::time_point;
    const char* name_ = nullptr;
    Part* outer_ = nullptr;
    Time began_;
    std::chrono::nanoseconds inner_{0};
  };

  static void start();
  static bool isOn();
  /// The parts that frames spend most on, then the slowest frames, each with what made it slow.
  static std::string report();

 private:
  friend class FrameLoop;
  static void endFrame(int number);
  struct State;
};

}  // namespace engine
