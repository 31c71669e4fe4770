#include "update/downloads/HttpRangeExtensions.h"

namespace brelm {
namespace {

constexpr char kRangeHeader[] = "Range", kRangeUnit[] = "bytes=";

void appendRange(std::string& header, int64_t from, int64_t to) {
  header += concat(header.empty() ? kRangeUnit : ",", from, "-", to < 0 ? "" : concat(to));
}

}  // namespace

void HttpRangeHeaderExtensions::AddRange(HttpRequest& request, int64_t from) const {
  if (from < 0) throw IndexOutOfRange(concat("no range begins at byte ", from));
  Add(request, from, -1);
}

void HttpRangeHeaderExtensions::AddRange(HttpRequest& request, int64_t from, int64_t to) const {
  if (from < 0 || to < from) throw IndexOutOfRange(concat("no range leads from byte ", from, " to byte ", to));
  Add(request, from, to);
}

void HttpRangeHeaderExtensions::Add(HttpRequest& request, int64_t from, int64_t to) const {
  std::string& header = request.headers[kRangeHeader];
  if (!header.empty() && !lowerText(header).starts_with(kRangeUnit))
    throw InvalidOperation("rangeSpecifier: the request has ranges of another unit");
  // The header takes the place of the request's own range, so that goes into it.
  if (request.firstByte >= 0) appendRange(header, request.firstByte, request.lastByte);
  request.firstByte = request.lastByte = -1;
  appendRange(header, from, to);
}

void HttpRangeCallExtensions::Add(HttpRequest& request, int64_t from, int64_t to) const {
  if (request.firstByte >= 0 || request.headers.contains(kRangeHeader))
    return HttpRangeHeaderExtensions::Add(request, from, to);
  request.firstByte = from;
  request.lastByte = to;
}

void HttpRangeExtensions::Init(const Ptr<IHttpRangeExtensions>& extensions) {
  if (!extensions) throw InvalidArgument("HttpRangeExtensions needs an implementation");
  Shared().installed = extensions;
}

}  // namespace brelm
