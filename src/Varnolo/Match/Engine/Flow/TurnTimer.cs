using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;

namespace Varnolo.Match.Engine.Flow;

/// <summary>
/// Limits the time of a turn. The clock runs from the moment the players see the turn begin; time can only run out
/// while the turn player may move and has not.
/// </summary>
internal sealed class TurnTimer : IDisposable
{
    private readonly IMatchStateService _matchStateService;
    private readonly TimedModeModifier? _mode;
    private bool _isArmed;

    public TurnTimer(IMatchStateService matchStateService)
    {
        _matchStateService = matchStateService;
        if (matchStateService.MatchModifierHandlerRegistry.TryGetHandlerForMatch(MatchModifierType.TimedMode, out _mode))
            matchStateService.OnMove += OnMoveRecorded;
    }

    /// <summary>In seconds; 0 in a match without time limit.</summary>
    public float RemainingTurnTime { get; private set; }

    /// <summary>Follows the moves as the players see them.</summary>
    public void OnMoveShown(ProcessedMove move)
    {
        if (_mode == null) return;
        switch (move.MoveType)
        {
            case MoveType.StartTurn:
                RemainingTurnTime = _mode.InitialTimerDuration;
                break;
            case MoveType.Boost or MoveType.ExtraMove:
                RemainingTurnTime = Math.Min(RemainingTurnTime + _mode.TimeExtensionSeconds, _mode.InitialTimerDuration);
                break;
            case MoveType.EndRound:
                RemainingTurnTime = 0;
                break;
        }
        _isArmed = move.MoveType switch
        {
            MoveType.StartTurn or MoveType.ExtraMove or MoveType.ContinueMove => true,
            MoveType.EndRound => false,
            _ => _isArmed,
        };
    }

    public void Update(float seconds)
    {
        if (_mode == null) return;
        if (RemainingTurnTime > 0) RemainingTurnTime -= seconds;
        if (RemainingTurnTime <= 0 && _isArmed && _matchStateService.IsWaitingForMove) _matchStateService.AddTurnTimedOutMove();
    }

    public void Dispose() => _matchStateService.OnMove -= OnMoveRecorded;

    // The match runs ahead of what is shown: once a move is made, the time that is left belongs to nobody until the
    // next turn appears.
    private void OnMoveRecorded(ProcessedMove move)
    {
        if (InTurnPhase.IsTurnMove(move.MoveType)) _isArmed = false;
    }
}
