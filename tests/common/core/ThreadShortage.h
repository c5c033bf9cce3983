#pragma once

#include <dlfcn.h>
#include <pthread.h>

#include <cerrno>

// Only one source of a program may include this.

static bool hasMoreThreads = true;

// In place of the system's.
extern "C" int pthread_create(pthread_t* thread, const pthread_attr_t* attributes, void* (*run)(void*),
                              void* argument) noexcept {
    static const auto create =
        reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    return hasMoreThreads ? create(thread, attributes, run, argument) : EAGAIN;
}
