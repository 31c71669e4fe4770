#pragma once

#include "Ground.h"
#include "engine/device/HttpClient.h"

namespace brelm {

/// Puts byte ranges on a request, as many as are wanted: "bytes=0-99,200-". A request's own fields hold only one, which
/// is all that downloads need.
class IHttpRangeExtensions : public Object {
 public:
  /// From that byte to the end.
  virtual void AddRange(HttpRequest& request, int64_t from) const = 0;
  /// The last byte belongs to it.
  virtual void AddRange(HttpRequest& request, int64_t from, int64_t to) const = 0;
};

/// Writes the header itself. Throws IndexOutOfRange for what is no range, and InvalidOperation when the request has
/// ranges of another unit.
class HttpRangeHeaderExtensions : public IHttpRangeExtensions {
 public:
  void AddRange(HttpRequest& request, int64_t from) const final;
  void AddRange(HttpRequest& request, int64_t from, int64_t to) const final;

 protected:
  /// The range has been checked; an open end is -1.
  virtual void Add(HttpRequest& request, int64_t from, int64_t to) const;
};

/// Leaves the first range to the request's own fields.
class HttpRangeCallExtensions : public HttpRangeHeaderExtensions {
  void Add(HttpRequest& request, int64_t from, int64_t to) const override;
};

/// The one way of the process. DownloadManager chooses it.
class HttpRangeExtensions {
 public:
  /// Throws InvalidArgument for none.
  static void Init(const Ptr<IHttpRangeExtensions>& extensions);
  static void AddRange(HttpRequest& request, int64_t from) { Shared().installed->AddRange(request, from); }
  static void AddRange(HttpRequest& request, int64_t from, int64_t to) {
    Shared().installed->AddRange(request, from, to);
  }

 private:
  struct State {
    Ptr<IHttpRangeExtensions> installed;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
