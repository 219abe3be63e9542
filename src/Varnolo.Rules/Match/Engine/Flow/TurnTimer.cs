namespace Varnolo.Match.Engine;

/// <summary>
/// Limits the time of a turn. The match runs ahead of what is shown, so the timer follows the display: it starts when the
/// player sees the turn begin, and ends the turn only when everything has been shown and the match still waits for a
/// move. In duels it only displays the time, since the referee enforces it.
/// </summary>
internal sealed class TurnTimer
{
    private readonly IMatchStateService _matchStateService;
    private readonly TimedModeModifier? _timedMode;
    private readonly bool _enforcesLimit;

    public TurnTimer(IMatchStateService matchStateService)
    {
        _matchStateService = matchStateService;
        _enforcesLimit = !matchStateService.CurrentMatchData.IsPvPMode();
        matchStateService.MatchModifierHandlerRegistry.TryGetHandlerForMatch(MatchModifierType.TimedMode, out _timedMode);
    }

    /// <summary>The time left in the turn, in seconds. 0 in a match without a time limit.</summary>
    public float RemainingTurnTime { get; private set; }

    public void OnMoveShown(ProcessedMove move)
    {
        if (_timedMode == null) return;
        RemainingTurnTime = move.MoveType switch
        {
            // A continued round starts with the full time, because the player needed time to decide.
            MoveType.StartTurn or MoveType.KeepPlaying => _timedMode.InitialTimerDuration,
            MoveType.Boost or MoveType.ExtraMove => Math.Min(RemainingTurnTime + _timedMode.TimeExtensionSeconds, _timedMode.InitialTimerDuration),
            MoveType.EndRound => 0,
            _ => RemainingTurnTime,
        };
    }

    /// <summary>
    /// Gives the turn at least this many seconds. That can be more than in a normal turn, because the referee also allows time for showing the
    /// stones.
    /// </summary>
    public void Prolong(float secondsLeft)
    {
        if (_timedMode != null) RemainingTurnTime = Math.Max(RemainingTurnTime, secondsLeft);
    }

    /// <summary>Sets the remaining time to what the referee allows, whatever this machine has shown so far.</summary>
    public void Correct(float secondsLeft)
    {
        if (_timedMode != null) RemainingTurnTime = Math.Clamp(secondsLeft, 0, _timedMode.InitialTimerDuration);
    }

    public void Update(float seconds, bool isAllShown)
    {
        if (_timedMode == null) return;
        if (RemainingTurnTime > 0) RemainingTurnTime -= seconds;
        var isTimeUp = RemainingTurnTime <= 0 && isAllShown;
        if (_enforcesLimit && isTimeUp && _matchStateService.IsWaitingForMove) _matchStateService.AddTurnTimedOutMove();
    }
}
