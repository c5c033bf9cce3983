#pragma once

#include <map>

#include "localisation/StringTableLanguage.h"

namespace Veskaran::QuorvelVantle {

// The values that some languages have in place of the usual one. An empty value counts as none.
template <class T>
class ByLanguage {
public:
    using Language = VantleCommon::StringTableLanguage;

    // Ignored for what is no language.
    void Set(Language language, T value) {
        if (language <= Language::Unknown || language >= Language::Count) return;
        if (value == T())
            _overrides.erase(language);
        else
            _overrides[language] = std::move(value);
    }
    bool Has(Language language) const { return _overrides.contains(language); }
    const T& Get(Language language, const T& usual) const {
        return Has(language) ? _overrides.at(language) : usual;
    }

private:
    std::map<Language, T> _overrides;
};

}  // namespace Veskaran::QuorvelVantle
