#pragma once

namespace Veskaran::Common {

// 1 for every number below 2.
constexpr double Factorial(int n) {
    double product = 1;
    for (int factor = 2; factor <= n; ++factor) product *= factor;
    return product;
}

// In how many ways k things can be chosen from n.
constexpr float BinomialCoefficient(int n, int k) {
    return float(Factorial(n) / (Factorial(k) * Factorial(n - k)));
}

}  // namespace Veskaran::Common
