
namespace brelm {}  // namespace brelm
