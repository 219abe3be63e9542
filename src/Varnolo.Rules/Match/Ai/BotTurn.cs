using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>
/// One move of a bot, from the start of the search until the move is submitted. It's updated every frame and dropped when
/// the turn ends, so it can't affect a later turn.
/// </summary>
internal sealed class BotTurn
{
    /// <summary>How long a boost is announced before the bot uses it.</summary>
    private const float AnnouncementSeconds = .7f;

    /// <summary>How long the bot tries to submit the chosen move before it tries others.</summary>
    private const float SubmitTimeout = 5;

    private readonly IVarnoloCoreService _core;
    private readonly IInputController _inputController;
    private readonly AICalculationManager _calculation;
    private readonly Task<List<RankedMove>> _search;
    private readonly Func<IReadOnlyList<RankedMove>, Move?> _choose;
    private readonly Func<BoostMoveData, bool> _announce;
    private readonly Func<IReadOnlyList<RankedMove>, float> _planPause;
    private float? _pause;
    private float _waitedSeconds;
    private float _submitSecondsLeft = SubmitTimeout;
    private Move? _choice;
    private Queue<Move>? _fallbackMoves;

    /// <param name="planPause">Returns the minimum time that the choice among these moves should seem to take, in seconds.</param>
    /// <param name="announce">Announces a boost, and returns whether to pause so that the player can see it.</param>
    public BotTurn(IVarnoloCoreService core, IInputController inputController, string player, AICalculationManager calculation, Task<List<RankedMove>> search,
        Func<IReadOnlyList<RankedMove>, float> planPause, Func<IReadOnlyList<RankedMove>, Move?> choose, Func<BoostMoveData, bool> announce)
    {
        _core = core;
        _inputController = inputController;
        Player = player;
        _calculation = calculation;
        _search = search;
        _planPause = planPause;
        _choose = choose;
        _announce = announce;
    }

    public string Player { get; }

    public bool IsThinking => !_search.IsCompleted;

    public void Cancel() => _calculation.Cancel();

    /// <summary>Continues the move, and returns true once it has been submitted.</summary>
    /// <param name="seconds">The time since the last call.</param>
    public bool Update(float seconds)
    {
        _waitedSeconds += seconds;
        if (!_search.IsCompleted) return false;
        _pause ??= _search.IsCompletedSuccessfully ? _planPause(_search.Result) : 0;
        if (_waitedSeconds < _pause || _core.AreListenersBusy()) return false;
        if (_choice == null)
        {
            _choice = Choose();
            if (_choice?.MoveData is BoostMoveData boost && _announce(boost))
            {
                _pause = AnnouncementSeconds;
                _waitedSeconds = 0;
                return false;
            }
        }
        if (_choice != null && _submitSecondsLeft > 0)
        {
            if (Submit(_choice)) return true;
            _submitSecondsLeft -= seconds;
            if (_submitSecondsLeft <= 0) Log.Warning("[AIService] Move submission timed out. Trying fallback moves...");
            return false;
        }
        return SubmitFallback();
    }

    private Move? Choose()
    {
        try
        {
            var moves = _search.GetAwaiter().GetResult();
            Log.Info($"[AIService] Got {moves.Count} moves. Calculation status: {_calculation.GetStatus()}");
            return moves.Count == 0 ? null : _choose(moves);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[AIService] Unexpected error while choosing a move. Choosing Random Move.");
            return null;
        }
    }

    // Submits a random legal sow. The moves are read from the current board, so this works after any error.
    private bool SubmitFallback()
    {
        if (_fallbackMoves is not { Count: > 0 }) _fallbackMoves = new(FindLegalSows());
        return _fallbackMoves.TryDequeue(out var move) && Submit(move);
    }

    private IEnumerable<Move> FindLegalSows()
    {
        if (!_core.TryGetCurrentMatchData(out var match) || !match.TryGetLastBoardState(out var board)) return [];
        var pits = Enumerable.Range(BoardStateOperations.GetFirstPit(BoardStateOperations.GetBoardSideForPlayer(Player, match.MatchParameters)), 6).ToArray();
        return pits.Where(pit => board.Slots[pit].StoneCount > 0).OrderBy(static _ => ThreadSafeRandom.Next())
            .Select(pit => new Move(MoveType.Sow, new SowMoveData { PlayerId = Player, SlotIndex = pit, StoneCount = board.Slots[pit].StoneCount }));
    }

    private bool Submit(Move move)
    {
        if (!_inputController.CanSubmitMove(move) || !_inputController.TrySubmitMove(move)) return false;
        Log.Info($"[AIService] Move submitted: {move.MoveType} {(move.MoveData as SowMoveData)?.SlotIndex}{(move.MoveData as BoostMoveData)?.BoostType}");
        return true;
    }
}
