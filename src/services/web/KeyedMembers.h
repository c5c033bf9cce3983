#pragma once

#include "common/saving/Saved.h"

// SAVED_MEMBERS for members that have other names in JSON.
#define KEYED_MEMBERS(Class, keys, ...)                         \
    QUORVEL_SAVED_CLASS(Class)                                  \
    void Class::ListSavedMembers(Common::MemberList& members) { \
        static const Common::MemberNames names(keys);           \
        members.Add(names, {__VA_ARGS__});                      \
    }
