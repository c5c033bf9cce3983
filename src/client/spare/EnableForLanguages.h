#pragma once

#include "client/ui/localised/LanguageFollower.h"

namespace Veskaran::QuorvelVantle {

// Keeps its object active only in the languages that it lists; with none listed, in all.
class EnableForLanguages : public LanguageFollower {
public:
    std::vector<StringTableLanguage> Languages;

protected:
    void ShowLanguage() override;

    SAVED_RECORD(EnableForLanguages)
};

}  // namespace Veskaran::QuorvelVantle
