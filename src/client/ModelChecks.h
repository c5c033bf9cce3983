#pragma once

#include <string_view>

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::QuorvelVantle {

// Reports each record that has no model, and each figure that lacks a skin or a notice that views wait for.
void CheckModels(const QuorvelEngine::GameDatabase& database, QuorvelEngine::ContentReport& report);

// Whether a text of records or code has the model's name in quotes: whole, in a coat, or without the number
// of its variant.
bool NamesModel(std::string_view text, std::string_view model);

}  // namespace Veskaran::QuorvelVantle
