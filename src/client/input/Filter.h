#pragma once

// One step of a signal's filter.
namespace Veskaran::VantleCommon::Filter {

// For numbers and vectors.
template <class T>
constexpr T LowPass(T prevFiltered, T currRaw, float smoothingFactor) {
    return prevFiltered + (currRaw - prevFiltered) * smoothingFactor;
}

constexpr float HighPass(float prevFiltered, float currRaw, float prevRaw, float smoothingFactor) {
    return (prevFiltered + currRaw - prevRaw) * smoothingFactor;
}

}  // namespace Veskaran::VantleCommon::Filter
