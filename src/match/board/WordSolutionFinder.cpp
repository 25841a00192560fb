/*
 * Searches for words on a pool thread and hands the solutions to a callback once the search has
 * ended. `FindSolutions` starts both the search and a sequence that waits for `hasEnded`, which
 * guards the solver's results. Thread and sequence share ownership of the `Search`, so it survives
 * when a newer one replaces `m_latest`.
 */
#include "match/board/WordSolutionFinder.h"

#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/PlayerHand.h"
#include "platform/log/Debug.h"
#include "platform/tasks/TaskPool.h"
#include "words/Dictionary.h"
#include "words/solver/FastSolverThread.h"

#include <atomic>
#include <stop_token>

REGISTER_COMPONENT(WordSolutionFinder)

struct WordSolutionFinder::Search {
    Solver::FastSolverThread solver;
    std::stop_source stop;
    std::atomic<bool> hasEnded = false; // until then only the search's thread may use `solver`

    void Run()
    {
        try {
            solver.FindSolutions(stop.get_token());
        } catch (const std::exception& error) {
            // The exception ends here so that `hasEnded` is still set; otherwise the sequence
            // would wait forever.
            Debug::LogException(error);
        }
        hasEnded = true;
    }
};

void WordSolutionFinder::FindSolutions(const GameBoard& board, OnFoundSolutions onFoundSolutions,
                                       const PlayerHand& hand)
{
    const Dictionary& dictionary = GameFlow::Instance()->GetDictionary();
    // "Unsaid" words are those that players may lay, but that the game never suggests.
    m_latest = std::make_shared<Search>(
        Solver::FastSolverThread(board.GetBoardState(), hand.GetAllUnlockedTiles(), dictionary.GetLetterGraph(),
                                 dictionary.GetWordListCache(), dictionary.GetUnsaidWords()));
    TaskPool::Current().Run([search = m_latest] { search->Run(); });
    StartSequence(WaitForThreadEnd(m_latest, std::move(onFoundSolutions)));
}

Sequence WordSolutionFinder::WaitForThreadEnd(std::shared_ptr<Search> search, OnFoundSolutions onFoundSolutions)
{
    co_await Until([&search] { return search->hasEnded.load(); });
    onFoundSolutions(search->solver.GetSolutions());
}

void WordSolutionFinder::KillSolver()
{
    // Only asks the latest search to stop. The callback isn't cancelled: it still gets the
    // solver's solutions once the search has ended.
    if (m_latest) m_latest->stop.request_stop();
}
