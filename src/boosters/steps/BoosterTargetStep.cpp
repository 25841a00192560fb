#include "boosters/steps/BoosterTargetStep.h"

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "words/BoardLanguageSettings.h"
#include "words/Letters.h"
#include "words/Tile.h"

#include <algorithm>

namespace {

// The letter of a tile, or of the tile on a square; 0 for other targets.
struct LetterOf {
    char16_t operator()(const std::shared_ptr<Tile>& tile) const { return tile ? tile->m_letter : u'\0'; }
    char16_t operator()(const Ref<ActiveLetterTile>& tile) const { return tile ? (*this)(tile->GetTile()) : u'\0'; }
    char16_t operator()(const Ref<BoardSquare>& square) const
    {
        return square ? (*this)(Ref<ActiveLetterTile>(square->GetCurrentTile())) : u'\0';
    }
    char16_t operator()(const auto&) const { return 0; }
};

} // namespace

std::vector<BoosterTargetStep::TargetList> BoosterTargetStep::FilterTargetList(std::vector<TargetList> lists) const
{
    if (targetData.targetFilter == BoosterTargetFilter::All) return lists;
    // Bytes of ISO-8859-1, which have the same values as the letters of tiles.
    const std::vector<uint8_t> vowels = Letters::FromText(GameFlow::Instance()->GetLanguageSettings().GetVowels());
    const bool wantsVowels = targetData.targetFilter == BoosterTargetFilter::Vowel;
    for (TargetList& list : lists) {
        std::erase_if(list, [&](const BoosterTargetObject& target) {
            const char16_t letter = std::visit(LetterOf(), target);
            return !letter || (std::ranges::find(vowels, letter) != vowels.end()) != wantsVowels;
        });
        std::ranges::reverse(list); // so that `First` picks what was the last one of the list
    }
    return lists;
}

bool BoosterTargetStep::ReturnTilesToHand() const
{
    return targetData.returnTilesToHand && GameFlow::Instance()->GetGameBoard().ReturnTilesToHand() > 0;
}
