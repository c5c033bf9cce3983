/*
 * Takes a line of source apart once, in the constructor, and answers questions about it from then
 * on. Numbers are kept under the word before them, so the lookups go by word, and Vector and
 * Placement build on Number. A missing word gives an empty result or the caller's default.
 */
#include "bake/models/Line.h"

#include "common/text/ParseNumber.h"

namespace Bake::Models {

namespace Common = Veskaran::Common;

Line::Line(std::string text, std::string place) : Text(std::move(text)), _place(std::move(place)) {
    for (const std::string_view token : Common::Split(Text, ' ')) {
        if (token.empty()) continue;
        const size_t equals = token.find('=');
        // A number before the first word has nothing to belong to and becomes a word itself. The
        // numbers of a repeated word pile up: "at 1 2 at 3" gives "at" 1, 2 and 3.
        if (const auto number = Common::ParseNumber<float>(token); number && !Words.empty()) {
            _numbers[Words.back()].push_back(*number);
        } else if (token[0] == '@') {
            Bone = token.substr(1);
        } else if (token[0] == '!') {
            Events.emplace_back(token.substr(1));
        } else if (equals != token.npos) {
            Swaps[std::string(token.substr(0, equals))] = token.substr(equals + 1);
        } else {
            _numbers[Words.emplace_back(token)];
        }
    }
}

const std::string& Line::Word(size_t index) const {
    static const std::string none;
    return index < Words.size() ? Words[index] : none;
}

const std::string& Line::WordAfter(std::string_view word) const {
    return Word(size_t(std::ranges::find(Words, word) - Words.begin()) + 1);
}

const std::vector<float>& Line::Numbers(std::string_view word) const {
    static const std::vector<float> none;
    const auto found = _numbers.find(word);
    return found == _numbers.end() ? none : found->second;
}

float Line::Number(std::string_view word, float otherwise, size_t index) const {
    const std::vector<float>& numbers = Numbers(word);
    return index < numbers.size() ? numbers[index] : otherwise;
}

Vector3 Line::Vector(std::string_view word, float otherwise) const {
    const float x = Number(word, otherwise);
    // Y and z fall back on x: "size 2" gives 2, 2, 2, and "at 1 2" gives 1, 2, 1.
    return {x, Number(word, x, 1), Number(word, x, 2)};
}

Matrix4 Line::Placement() const {
    const Vector3 angles = Numbers("turn").size() == 1 ? Vector3::Up * Number("turn", 0) : Vector("turn");
    return Matrix4::Transform(Vector("at"), Quaternion::Euler(angles), Vector("size", 1));
}

void Line::ExpectOnly(std::string_view allowed, size_t first) const {
    // The word after "as" is a name and may be in small letters. Its address tells it apart, which
    // works because WordAfter returns a reference into Words.
    for (size_t i = first; i < Words.size(); ++i)
        if (std::islower(uint8_t(Words[i][0])) && &Words[i] != &WordAfter("as") &&
            allowed.find(' ' + Words[i] + ' ') == allowed.npos)
            Refuse("\"" + Words[i] + "\" means nothing here");
}

void Line::Refuse(const std::string& reason) const { throw std::runtime_error(_place + ": " + reason); }

}  // namespace Bake::Models
