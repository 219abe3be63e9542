using Varnolo.Match.Engine;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Game;

/// <summary>Extracts data from the history of a match. Everyone except the local player counts as the opponent.</summary>
internal sealed class MatchDataAnalyzer(MatchData match, string? localPlayerId)
{
    private const int MaxSnapshots = 3;

    private readonly MatchParameters _parameters = match.MatchParameters;

    private IEnumerable<TurnData> Turns => match.PlayedRounds.SelectMany(static round => round.Turns);

    private IEnumerable<ProcessedMove> Moves => Turns.SelectMany(static turn => turn.Moves);

    public string? GetOpponentId() => _parameters.GetOtherPlayer(localPlayerId);

    /// <summary>Whether this is the id of the side that the match calls its player. False for the other side, its opponent.</summary>
    public bool IsPlayerInMatch(string? id) => id == _parameters.PlayerId;

    public int GetPlayerStoreIndex(string? id) => BoardStateOperations.GetStoreSlotIndex(SideOf(id));

    public bool WasMatchForfeited() => Moves.Any(static move => move.MoveType == MoveType.AbortMatch);

    public string? GetForfeitingPlayerId() => Moves.FirstOrDefault(static move => move.MoveType == MoveType.AbortMatch)?.MovePlayed.MoveData?.PlayerId;

    /// <summary>
    /// Returns the player's score when the last round was decided, by a victory on points or an empty side. If none has been, returns the current score.
    /// </summary>
    public int GetFinalScore(string? id)
    {
        foreach (var move in Moves.Reverse())
        {
            if (move.MovePlayed.MoveData is ScoreVictoryMoveData victory)
            {
                var isOpponent = id != _parameters.PlayerId;
                return isOpponent ? victory.OpponentScore : victory.PlayerScore;
            }
            if (move.MoveType == MoveType.EmptyBoardSide) return GetScoreFromBoardState(move.ResultingBoardState, id);
        }
        return GetCurrentScore(id);
    }

    /// <summary>Returns the player's score after the last move so far, or 0 if there was no move.</summary>
    public int GetCurrentScore(string? id) => GetLatestBoardState() is { } board ? GetScoreFromBoardState(board, id) : 0;

    public int GetScoreFromBoardState(BoardStateData board, string? id) =>
        board.Slots.IsDefaultOrEmpty ? 0 : BoardStateOperations.GetPlayerStoreCount(board, _parameters, id);

    /// <summary>Returns the board after the last move so far, or null if there was no move.</summary>
    public BoardStateData? GetLatestBoardState() => match.TryGetLastBoardState(out var board) ? board : null;

    /// <summary>Returns the board at the start of the first round, or null if there was no turn.</summary>
    public BoardStateData? GetInitialBoardState()
    {
        var firstTurn = match.PlayedRounds.FirstOrDefault()?.Turns.FirstOrDefault();
        if (firstTurn == null) return null;
        return firstTurn.TurnContainsMove(MoveType.StartRound, out var start) ? start.ResultingBoardState : firstTurn.BoardStateData;
    }

    /// <summary>Returns the number of items in each pit of a side, including those that aren't stones.</summary>
    public List<int> ExtractPlayerBoardSlots(BoardStateData? board, string? id)
    {
        List<int> counts = [];
        if (board is not { Slots.IsDefaultOrEmpty: false }) return counts;
        foreach (var slot in BoardStateOperations.GetPlayableSlots(board, SideOf(id))) counts.Add(slot.SlotEntities.Length);
        return counts;
    }

    /// <summary>Returns both players' scores at each of the first three times that the match was continued.</summary>
    public OrderedDictionary<string, IReadOnlyDictionary<string, int>> ExtractKeepPlayingData(string? id)
    {
        OrderedDictionary<string, IReadOnlyDictionary<string, int>> snapshots = [];
        foreach (var move in Moves.Where(static move => move.MoveType == MoveType.KeepPlaying))
        {
            if (snapshots.Count == MaxSnapshots)
            {
                Log.Warning($"[MatchDataAnalyzer] Found more than 3 KeepPlaying instances in match {_parameters.MatchId}");
                break;
            }
            var snapshotName = $"{Parameter.KeepPlayingInst}{snapshots.Count + 1}";
            var board = move.ResultingBoardState;
            snapshots.Add(snapshotName, new Dictionary<string, int>
            {
                [Parameter.UserScore] = GetScoreFromBoardState(board, id),
                [Parameter.OppScore] = GetScoreFromBoardState(board, GetOpponentId()),
            });
        }
        return snapshots;
    }

    public PlayerMatchStatistics ExtractPlayerStatistics(string? id)
    {
        var hasPerk = _parameters.GetInventory(id)?.Find(BoostType.TakeOne) != null;
        var statistics = new PlayerMatchStatistics { PerkEquipped = hasPerk ? BoostType.TakeOne : "" };
        foreach (var turn in Turns)
            if (turn.TurnPlayerId == id) statistics.Count(turn);
        return statistics;
    }

    public static string GetBoostTypeFromMove(ProcessedMove move) => (move.MovePlayed.MoveData as BoostMoveData)?.BoostType ?? "";

    private string SideOf(string? id) => BoardStateOperations.GetBoardSideForPlayer(id, _parameters);
}
