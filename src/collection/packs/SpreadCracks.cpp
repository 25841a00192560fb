/*
 * Widens the red of a texture pass by pass, reading from one image and writing to another, so that
 * red moves by just one pixel per pass.
 */
#include "collection/packs/SpreadCracks.h"

#include "platform/drawing/Texture.h"

#include <algorithm>
#include <utility>

std::shared_ptr<Texture> SpreadCracks(const Texture& cracks)
{
    constexpr int Reach = 10; // pixels; each pass spreads the red by one

    const int width = cracks.GetWidth(), height = cracks.GetHeight();
    constexpr Pixel NoCrack{0, 0, 0, 255};
    auto from = std::make_shared<Texture>(width, height), to = std::make_shared<Texture>(width, height, NoCrack);
    std::ranges::copy(cracks.Pixels(), from->Pixels().begin());
    // The swap follows the last pass too, so `from` holds the newest image at the end.
    for (int pass = 0; pass < Reach; ++pass, std::swap(from, to)) {
        for (int y = 1; y < height - 1; ++y) {
            const Pixel* source = &from->Pixels()[static_cast<size_t>(y * width)];
            Pixel* target = &to->Pixels()[static_cast<size_t>(y * width)];
            for (int x = 1; x < width - 1; ++x) {
                // Red that is there already stays as it is, neither fading nor growing.
                if (source[x].r != 0) {
                    target[x] = source[x];
                    continue;
                }
                int reddest = 0; // of the neighbours
                for (const int row : {-width, 0, width})
                    reddest = std::max<int>({reddest, source[x + row - 1].r, source[x + row].r, source[x + row + 1].r});
                // Each step outwards keeps 8 tenths, rounded down: 255 becomes 204, then 163.
                target[x].r = static_cast<uint8_t>(reddest * 8 / 10);
            }
        }
    }
    return from;
}
