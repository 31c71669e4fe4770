#include "core/files/HeadUtil.h"

#include <istream>
#include <ostream>

namespace brelm {

void HeadUtil::WriteDatas(std::string_view datas, std::ostream* output) {
  if (output) *output << head() << datas << head();
}

void HeadUtil::WriteStream(std::istream* input, std::ostream* output) {
  if (!input || !output) return;
  *output << head();
  char buffer[1024];
  while (input->read(buffer, sizeof buffer), input->gcount() > 0) output->write(buffer, input->gcount());
  *output << head();
}

bool HeadUtil::IsContains(std::string_view datas, int& offset, int& length) {
  offset = length = 0;
  if (datas.size() < 2 * head().size() || !datas.starts_with(head()) || !datas.ends_with(head())) return false;
  offset = static_cast<int>(head().size());
  length = static_cast<int>(datas.size() - 2 * head().size());
  return true;
}

}  // namespace brelm
