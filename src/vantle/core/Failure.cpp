#include "vantle/core/Failure.h"

#include <exception>

namespace Vantle {

std::string FailureText() {
    try {
        throw;
    } catch (const std::exception& failure) {
        return failure.what();
    } catch (...) {
        return "unknown failure";
    }
}

}  // namespace Vantle
