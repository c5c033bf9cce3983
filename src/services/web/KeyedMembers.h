#pragma once

#include "common/saving/Saved.h"

// As SAVED_MEMBERS, for members that JSON has under other names.
#define KEYED_MEMBERS(Class, keys, ...)                         \
    QUORVEL_SAVED_CLASS(Class)                                  \
    void Class::ListSavedMembers(Common::MemberList& members) { \
        static const Common::MemberNames names(keys);           \
        members.Add(names, {__VA_ARGS__});                      \
    }
