#pragma once

#include <string>

namespace Vantle {

// What the exception says that is being handled. Only for use in a catch block.
std::string FailureText();

}  // namespace Vantle
