#include "client/books/ReaderController.h"
#include "client/books/ReaderLayouts.h"
#include "client/books/ReaderLoading.h"

namespace Veskaran::QuorvelVantle {

void RegisterBookComponents() {
    Vantle::RegisterComponents<ReaderController, ReaderHorizontalLayoutController,
                               ReaderVerticalLayoutController, ReaderLoading>();
}

}  // namespace Veskaran::QuorvelVantle
