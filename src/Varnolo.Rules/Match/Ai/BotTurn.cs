using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>
/// One move of a bot, from the start of the search until the move is submitted. It's updated every frame and dropped when
/// the turn ends, so it can't affect a later turn.
/// </summary>
/// <param name="announce">Announces a boost, and returns whether to pause so that the player can see it.</param>
internal sealed class BotTurn(IVarnoloCoreService core, IInputController inputController, BotSearch search, BotPace pace, Func<BoostMoveData, bool> announce)
{
    /// <summary>How long a boost is announced before the bot uses it.</summary>
    private const float AnnouncementSeconds = .7f;

    /// <summary>How long the bot tries to submit the chosen move before it tries others.</summary>
    private const float SubmitTimeout = 5;

    /// <summary>How long the bot pauses before its next step, in seconds. Null until the search is complete.</summary>
    private float? _pause;
    private float _waitedSeconds;
    private float _submitSecondsLeft = SubmitTimeout;
    private Move? _choice;
    private Queue<Move>? _fallbackMoves;

    public bool IsThinking => !search.IsCompleted;

    public void Cancel() => search.Cancel();

    /// <summary>Continues the move, and returns true once it has been submitted.</summary>
    /// <param name="seconds">The time since the last call.</param>
    public bool Update(float seconds)
    {
        _waitedSeconds += seconds;
        if (!search.IsCompleted) return false;
        _pause ??= search.PlanPause(pace);
        if (_waitedSeconds < _pause || core.AreListenersBusy()) return false;
        if (_choice == null)
        {
            _choice = search.Choose();
            var isAnnounced = _choice?.MoveData is BoostMoveData boost && announce(boost);
            if (isAnnounced)
            {
                // Submit the boost after another pause.
                _pause = AnnouncementSeconds;
                _waitedSeconds = 0;
                return false;
            }
        }
        if (_choice != null && _submitSecondsLeft > 0) return SubmitChoice(_choice, seconds);
        return SubmitFallback();
    }

    private bool SubmitChoice(Move choice, float seconds)
    {
        if (Submit(choice)) return true;
        _submitSecondsLeft -= seconds;
        if (_submitSecondsLeft <= 0) Log.Warning("[AIService] Move submission timed out. Trying fallback moves...");
        return false;
    }

    // Submits a random legal sow. The moves are read from the current board, so this works after any error.
    private bool SubmitFallback()
    {
        if (_fallbackMoves is not { Count: > 0 }) _fallbackMoves = new(FindLegalSows());
        return _fallbackMoves.TryDequeue(out var move) && Submit(move);
    }

    private IEnumerable<Move> FindLegalSows()
    {
        if (!core.TryGetCurrentMatchData(out var match) || !match.TryGetLastBoardState(out var board)) return [];
        var ownSlots = SideSlots.Of(BoardStateOperations.GetBoardSideForPlayer(search.Player, match.MatchParameters));
        return Enumerable.Range(ownSlots.FirstPit, BoardStateData.PitsPerSide)
            .Where(pit => board.Slots[pit].StoneCount > 0)
            .OrderBy(static _ => ThreadSafeRandom.Next())
            .Select(pit => new SowMoveData { PlayerId = search.Player, SlotIndex = pit, StoneCount = board.Slots[pit].StoneCount })
            .Select(static sow => new Move(MoveType.Sow, sow));
    }

    private bool Submit(Move move)
    {
        if (!inputController.CanSubmitMove(move) || !inputController.TrySubmitMove(move)) return false;
        var details = move.MoveData is BoostMoveData boost ? boost.BoostType : $"{(move.MoveData as SowMoveData)?.SlotIndex}";
        Log.Info($"[AIService] Move submitted: {move.MoveType} {details}");
        return true;
    }
}
