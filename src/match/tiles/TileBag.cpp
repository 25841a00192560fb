/*
 * Holds the undrawn tiles and the list of scene tiles in play. `SetUpFrom` fills the bag once the
 * match's state is there; a draw then takes the front tile out of the bag, gives it an owner and a
 * scene object, and enters it in the list. Tiles from elsewhere join at `InstantiateNewTile`,
 * which hands out missing ids from the counter that also numbers the bag. The queries at the end
 * read the list of tiles in play, not the bag.
 */
#include "match/tiles/TileBag.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/log/Debug.h"
#include "services/bots/AIBehaviourManager.h"
#include "words/Letters.h"
#include "words/TWRandom.h"
#include "words/TilebagBotDistribution.h"

#include <algorithm>
#include <string_view>

REGISTER_COMPONENT(TileBag)

namespace {

// `InstantiateNewTile` takes any negative id as missing, not just this one.
constexpr int32_t NoId = -1;
constexpr int64_t NoOwner = 0;
constexpr std::u16string_view Alphabet = u"ABCDEFGHIJKLMNÑOPQRSTUVWXYZÅÄÖÜ"; // in an order that suits every language

} // namespace

void TileBag::SetUpFrom(const BoardLanguageSettings& language)
{
    GameFlow& match = *GameFlow::Instance();
    if (match.IsGameAgainstAI()) {
        const AIBehaviour& bot = AIBehaviourManager::Instance()->GetSelectedAIBehaviour();
        if (bot.IsUsedFixedTileBag()) {
            const auto found =
                std::ranges::find(bot.m_tileBag, language.GetLanguage(), &TilebagBotDistribution::m_language);
            if (found != bot.m_tileBag.end()) SetupFixedTileBagForBot(*found, language);
            // A bot's fixed bag keeps the order of its distribution, as this return skips the
            // shuffle.
            return;
        }
    }

    for (const auto& letter : language.GetLetters())
        for (int i = 0; i < letter.m_count; ++i)
            AddNewTile(letter.m_character, letter.m_pointScore);
    // Ids are given before the shuffle, in the order of the language's letters. The same letters
    // and seed thus lead to the same ids in the same places.
    const int32_t seed = match.GetGameState().m_tileBagSeed;
    Debug::Log("using seed " + std::to_string(seed) + " for tilebag");
    TWRandom(seed).Shuffle(m_tilesInBag);
}

void TileBag::SetupFixedTileBagForBot(const TilebagBotDistribution& distribution, const BoardLanguageSettings& language)
{
    for (const char16_t character : distribution.GetParsedDistribution()) {
        // The cast keeps the low byte only: a sign-extended 0xFFD1 becomes 0xD1, which is Ñ.
        const char16_t letter = Letters::ToUpper(static_cast<uint8_t>(character)); // all letters are in Latin-1
        AddNewTile(letter, language.GetScoreForLetter(letter));
    }
}

void TileBag::AddNewTile(char16_t letter, int32_t score)
{
    // The counter goes up after use here, but before use in `GiveTileAnId`: a fresh bag of 100
    // tiles has the ids 0 to 99, and the next tile given an id gets 101.
    m_tilesInBag.push_back(std::make_shared<Tile>(letter, score, m_lastId++, NoOwner)); // the first tile has the id 0
}

std::shared_ptr<Tile> TileBag::GetTileWithIdFromBag(int32_t id) const
{
    const auto found = std::ranges::find(m_tilesInBag, id, &Tile::m_id);
    return found == m_tilesInBag.end() ? nullptr : *found;
}

std::vector<std::shared_ptr<Tile>> TileBag::GetTheNextTilesSoft(int64_t userId, int count)
{
    // Asking for 7 tiles when 3 are left gives 3, and a negative count gives none.
    const int available = std::clamp(count, 0, GetNumberOfTilesInBag());
    // The tiles stay in the bag.
    std::vector<std::shared_ptr<Tile>> next(m_tilesInBag.begin(), m_tilesInBag.begin() + available);
    // The result shares its tiles with the bag, so the new owner shows there too.
    for (const auto& tile : next)
        tile->m_owner = userId;
    return next;
}

// Replaces only the list of undrawn tiles. `m_lastId` and the tiles in play stay as they are.
void TileBag::SyncTileBagFromServer(std::vector<std::shared_ptr<Tile>> serverBag)
{
    // Tiles leave the bag only at its front, so bags of the same size that begin with the same tile are alike.
    if (serverBag.size() == m_tilesInBag.size() && (serverBag.empty() || serverBag[0]->m_id == m_tilesInBag[0]->m_id))
        return;
    Debug::LogWarning("Tile bag out of sync");
    m_tilesInBag = std::move(serverBag);
}

std::vector<std::shared_ptr<Tile>> TileBag::GetAllTilesForCurrentLanguage() const
{
    std::vector<std::shared_ptr<Tile>> tiles;
    // A letter that the language lists twice gets one tile, with the score of its first entry.
    for (const auto& letter : GameFlow::Instance()->GetLanguageSettings().GetLetters())
        if (std::ranges::find(tiles, letter.m_character, &Tile::m_letter) == tiles.end())
            tiles.push_back(std::make_shared<Tile>(letter.m_character, letter.m_pointScore, NoId, NoOwner));
    // `find` returns `npos`, the highest value, for a character outside `Alphabet`, so such tiles
    // come last.
    std::ranges::sort(tiles, {}, [](const auto& tile) { return Alphabet.find(tile->m_letter); });
    return tiles;
}

// With `m_lastId` at 100, the id 104 raises it to 104 and `GiveTileAnId` continues with 105. A
// lower id changes nothing.
void TileBag::UpdateTileBagIdIfNeeded(int32_t id) { m_lastId = std::max(m_lastId, id); }

ActiveLetterTile* TileBag::InstantiateNextTile(GamePlayer& player)
{
    if (m_tilesInBag.empty()) return nullptr;
    // This copy of the pointer keeps the tile alive when `erase` drops the one in the bag.
    const std::shared_ptr<Tile> next = m_tilesInBag.front();
    m_tilesInBag.erase(m_tilesInBag.begin());
    return &InstantiateNewTile(player, next);
}

ActiveLetterTile& TileBag::InstantiateNewTile(GamePlayer& player, std::shared_ptr<Tile> tile)
{
    // The id has to be there before `SetUp` receives the tile and before the list can be searched
    // for it.
    if (tile->m_id < 0) GiveTileAnId(*tile);
    ActiveLetterTile& created = InstantiateNewPlaceholderTile(player, std::move(tile));
    m_letterTilesInPlay.emplace_back(created);
    return created;
}

// Sets the owner, but leaves the tile out of `m_letterTilesInPlay`, so the counts and searches
// below skip it until `SetTileInPlay` is called.
ActiveLetterTile& TileBag::InstantiateNewPlaceholderTile(GamePlayer& player, std::shared_ptr<Tile> tile)
{
    tile->m_owner = player.GetUserId();
    ActiveLetterTile& created = SceneObject::Instantiate(*m_tileTemplate);
    created.GetTransform().SetPosition(m_tileBagPosition);
    created.SetUp(std::move(tile), player);
    return created;
}

// A tile that is already listed isn't added again; a second entry would count it twice.
void TileBag::SetTileInPlay(ActiveLetterTile& tile)
{
    if (std::ranges::find(m_letterTilesInPlay, &tile) == m_letterTilesInPlay.end())
        m_letterTilesInPlay.emplace_back(tile);
}

void TileBag::RemoveActiveLetterTile(ActiveLetterTile& tile) { std::erase(m_letterTilesInPlay, &tile); }

void TileBag::ForEachActiveTile(const std::function<void(ActiveLetterTile&)>& callback) const
{
    // Tiles that the callback brings into play aren't visited in this pass, as the copy was made
    // before.
    for (const Ref<ActiveLetterTile>& tile : std::vector(m_letterTilesInPlay)) // the callback may discard tiles
        if (tile) callback(*tile);
}

ActiveLetterTile* TileBag::GetActiveTileWithId(int32_t id) const
{
    for (const Ref<ActiveLetterTile>& tile : m_letterTilesInPlay)
        if (tile && tile->GetTile()->m_id == id) return tile.Get();
    return nullptr;
}

// The argument's type picks the overload: a `bool` counts the tiles of the local player or the
// opponent, an `int64_t` lists the tiles of a user id.
int TileBag::GetPlayableTilesForPlayer(bool isLocalPlayer) const
{
    return static_cast<int>(std::ranges::count_if(m_letterTilesInPlay, [&](const auto& tile) {
        return tile && tile->GetOwner().IsLocalPlayer() == isLocalPlayer && !tile->IsLockedOnBoard();
    }));
}

std::vector<std::shared_ptr<Tile>> TileBag::GetPlayableTilesForPlayer(int64_t userId) const
{
    std::vector<std::shared_ptr<Tile>> tiles;
    for (const Ref<ActiveLetterTile>& tile : m_letterTilesInPlay)
        if (tile && tile->GetTile()->m_owner == userId && !tile->IsLockedOnBoard()) tiles.push_back(tile->GetTile());
    return tiles;
}

int TileBag::GetNumberOfTilesDraggedFromHand(const PlayerHand& hand) const
{
    // Compares the hand's address, so a dragged tile counts for the hand it was in last.
    return static_cast<int>(std::ranges::count_if(m_letterTilesInPlay, [&](const auto& tile) {
        return tile && tile->GetMostRecentHand() == &hand && tile->IsDragged();
    }));
}
