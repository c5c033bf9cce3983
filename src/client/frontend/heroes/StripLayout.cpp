#include "client/frontend/heroes/StripLayout.h"

namespace Veskaran::QuorvelVantle::StripLayout {

Vantle::Vector2 PlaceOnTwoRows(int index, int count, Vantle::Vector2 spacing) {
    const int inSecondRow = count / 2;
    return {spacing.x * float(index - inSecondRow) / 2, index % 2 ? spacing.y : 0};
}

int Neighbour(int index, int count, int x, int y) {
    const int row = index % 2;
    if (y == 0) {
        const int lastOfRow = count - 1 - (count - 1 - row) % 2;
        const int next = index + 2 * x;
        return next < 0 ? lastOfRow : next >= count ? row : next;
    }
    if ((y < 0) != (row == 0)) return index;
    const int next = index + (x != 0 ? x : -y);
    return next >= 0 && next < count ? next : index;
}

}  // namespace Veskaran::QuorvelVantle::StripLayout
