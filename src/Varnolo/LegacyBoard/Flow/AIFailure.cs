using Varnolo.Match.Older;
using Varnolo.Settings;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Detects a bot that has the turn but never moves, and logs the board on which that happened.</summary>
internal sealed class AIFailure
{
    private const float CheckInterval = .5f, Timeout = 10;

    private readonly BoardFlow _flow;
    private readonly Func<bool> _isRematch;
    private float _secondsUntilCheck, _waitedSeconds;
    private int _reportedState = -1;
    private (Player Player, BoardMove Move)? _lastMove;

    public AIFailure(BoardFlow flow, Func<bool> isRematch)
    {
        _flow = flow;
        _isRematch = isRematch;
        flow.OnPlayed += (player, move, _) => _lastMove = (player, move);
    }

    public void Update(float seconds)
    {
        _secondsUntilCheck -= seconds;
        if (_secondsUntilCheck > 0) return;
        _secondsUntilCheck = CheckInterval;
        var isBotsTurn = _flow is { IsTurn: true, ActivePlayer.Controller: AIController };
        _waitedSeconds = isBotsTurn ? _waitedSeconds + CheckInterval : 0;
        var searchTimeout = _flow.Terms?.Ai.Timeout ?? 0;
        if (_waitedSeconds < Timeout + searchTimeout || _reportedState == _flow.State.StateUpdateCounter) return;
        _reportedState = _flow.State.StateUpdateCounter;
        Log.Error($"Logged AI Failure {Describe()}");
    }

    /// <summary>Returns the report in one line. Its readers identify the values by their order.</summary>
    private string Describe()
    {
        const int reportVersion = 1, unused = 0, moveInProgress = 0;
        var isRematch = _isRematch() ? 1 : 0;
        var players = string.Join(' ', _flow.Players.Select(DescribePlayer));
        return $"{reportVersion} {BuildInfo.ApplicationVersion} {isRematch} {_flow.NumberOfTurns} {players} {DescribeLastMove()} {unused} {moveInProgress}";
    }

    /// <summary>Describes a player's pits, store and powerups.</summary>
    private static string DescribePlayer(Player player)
    {
        var pits = string.Join(',', player.CountPits());
        var powerups = string.Join(',', (player.Stock?.Powerups ?? []).Select(GetMoveIndex));
        return $"[{pits}] {player.Score} [{powerups}]";
    }

    private string DescribeLastMove()
    {
        if (_lastMove is not { } last) return "0";
        var pit = last.Move.SlotIndex % BoardState.SlotsPerSide;
        return $"[{Array.IndexOf(_flow.Players, last.Player)},{GetMoveIndex(last.Move.PowerupId)},{pit}]";
    }

    /// <summary>Returns the powerup's number in reports, or 0 for a sow.</summary>
    private static int GetMoveIndex(string? powerup) => Array.FindIndex(PowerupRule.All, rule => rule.Id == powerup) + 1;
}
