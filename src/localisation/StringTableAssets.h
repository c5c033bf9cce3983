#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "localisation/StringTableLanguage.h"

namespace Veskaran::VantleCommon {

class TextTable;

// A source of texts.
class IStringTableAsset {
public:
    virtual ~IStringTableAsset() = default;
    // Adds its texts of the table's language.
    virtual void LoadInto(TextTable& table) const = 0;
};

// A folder of the game database's bundle with one CSV file for each language, such as English.csv.
class StringTableAsset : public IStringTableAsset {
public:
    explicit StringTableAsset(std::string folder) : _folder(std::move(folder)) {}
    void LoadInto(TextTable& table) const override;

private:
    std::string _folder;
};

// The English texts inside authored records, by their keys. They serve every language that has no texts of
// its own for them. A program that has read the game database registers them:
//     texts->AddStringTableAsset(std::make_unique<ContentStringTableAsset>(database.Texts().All()));
class ContentStringTableAsset : public IStringTableAsset {
public:
    using Texts = std::map<std::string, std::string>;

    explicit ContentStringTableAsset(Texts texts) : _texts(std::move(texts)) {}
    void LoadInto(TextTable& table) const override;

private:
    Texts _texts;
};

// One text in several languages that came in while the program runs, such as a piece of news. Languages
// without their own have the English one.
class TempStringTableAsset : public IStringTableAsset {
public:
    // The contents are CSV rows of a language's name and the text. With colour tags, colours may be set
    // inside the text.
    TempStringTableAsset(std::string id, std::string_view contents, bool useColorTags);
    // In the order in which they were given.
    const std::vector<StringTableLanguage>& Languages() const { return _languages; }
    void LoadInto(TextTable& table) const override;

private:
    std::string _id;
    bool _wrapInColorTags;
    std::vector<StringTableLanguage> _languages;
    std::map<StringTableLanguage, std::string> _texts;
};

}  // namespace Veskaran::VantleCommon
