#pragma once

#include <functional>
#include <utility>

#include "vantle/core/Trackable.h"

namespace Vantle {

// Something taken from another object, such as a block on its input. It is given back exactly once: when the
// hold is released, is replaced or ends. To an object that is gone nothing is given back.
class Hold {
public:
    Hold() = default;
    Hold(const Trackable* lender, std::function<void()> giveBack)
        : _lender(lender), _giveBack(std::move(giveBack)) {}
    Hold(Hold&& other) noexcept { *this = std::move(other); }
    Hold& operator=(Hold&& other) noexcept;
    ~Hold() { Release(); }

    explicit operator bool() const { return _giveBack != nullptr; }
    void Release();

private:
    WeakReference<const Trackable> _lender;
    std::function<void()> _giveBack;
};

// Counts the holds on one thing, and tells when the first is taken and when the last is given back.
class HoldCounter : public Trackable {
public:
    explicit HoldCounter(std::function<void(bool isHeld)> onChange = nullptr)
        : _onChange(std::move(onChange)) {}
    HoldCounter(const HoldCounter&) = delete;
    HoldCounter& operator=(const HoldCounter&) = delete;

    [[nodiscard]] Hold Take();
    bool IsHeld() const { return _count > 0; }
    int Count() const { return _count; }

private:
    std::function<void(bool)> _onChange;
    int _count = 0;
};

}  // namespace Vantle
