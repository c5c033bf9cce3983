#pragma once

#include <string>

#include "reader/hypertype/ObjectPool.h"

// Markup as a flat sequence of tags and words. What doesn't read is dropped.
namespace Hypertype::Core {

class Reader;

class HtmlChunk : public PoolableObject {
public:
    virtual std::string ToString() const = 0;
};

class HtmlChunkTag : public HtmlChunk {
public:
    std::string Tag;  // as it is written
    bool IsClosing = false, IsSingle = false;
    std::vector<std::pair<std::string, std::string>> Attrs;

    // Fails at the end of the text, and for a tag that isn't supported.
    bool ReadTag(Reader& reader);
    // By its name in any letter case; null when it is missing.
    const std::string* GetAttr(std::string_view name) const;
    std::string ToString() const override { return (IsClosing ? "</" : "<") + Tag + ">"; }

protected:
    void OnRelease() override { Attrs.clear(); }

private:
    void ReadAttr(Reader& reader);
};

class HtmlChunkWord : public HtmlChunk {
public:
    std::string Text;
    bool TrailingSpace = false;

    bool ReadWord(Reader& reader);
    std::string ToString() const override { return "WORD:" + Text; }
};

class HtmlChunkCollection : public PList<Pooled<HtmlChunk>> {
public:
    void Read(Reader& reader);
};

}  // namespace Hypertype::Core
