#include "vantle/core/Trackable.h"

#include <stdexcept>

namespace Vantle {

void FailOnEmptyReference() { throw std::logic_error("A reference is empty, or its target has ended"); }

}  // namespace Vantle
