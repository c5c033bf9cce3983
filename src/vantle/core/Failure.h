#pragma once

#include <string>

namespace Vantle {

// The text of the exception that is being handled. Only for use in a catch block.
std::string FailureText();

}  // namespace Vantle
