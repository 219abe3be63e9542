namespace Varnolo.Match.Engine;

/// <summary>Takes a round through its phases, one step at a time.</summary>
internal sealed class MatchStateMachine(MatchStateService service)
{
    private static readonly Dictionary<RoundPhase, Phase> Phases = new()
    {
        [RoundPhase.SetupRound] = new SetupRoundPhase(),
        [RoundPhase.PreTurn] = new PreTurnPhase(),
        [RoundPhase.InTurn] = new InTurnPhase(),
        [RoundPhase.EndTurn] = new EndTurnPhase(),
        [RoundPhase.EndRound] = new EndRoundPhase(),
    };

    private bool _isStuck;

    /// <summary>Raised after a phase was entered, with the previous and the new phase.</summary>
    public event Action<RoundPhase, RoundPhase>? OnPhaseChanged;

    public RoundPhase CurrentState { get; private set; } = RoundPhase.None;

    public bool IsComplete(MatchData match) => Phases.TryGetValue(CurrentState, out var phase) && phase.IsComplete(match);

    public static bool CanEnter(RoundPhase phase, MatchData match) => Phases[phase].CanEnter(match);

    public void Begin() => TransitionTo(RoundPhase.SetupRound);

    /// <summary>Advances the current phase, and enters the next one when it is complete.</summary>
    public void Update(MatchData match)
    {
        if (!Phases.TryGetValue(CurrentState, out var phase)) return;
        phase.Update(service);
        if (!phase.IsComplete(match)) return;

        foreach (var next in phase.NextRoundPhase)
        {
            if (!Phases[next].CanEnter(match)) continue;
            TransitionTo(next);
            return;
        }
        // After the last round there is no phase left to enter, and the match ends.
        if (CurrentState != RoundPhase.EndRound) ReportStuck(phase);
    }

    public void End() => TransitionTo(RoundPhase.None);

    private void TransitionTo(RoundPhase next)
    {
        var previous = CurrentState;
        CurrentState = next;
        _isStuck = false;
        if (Phases.TryGetValue(next, out var phase))
        {
            phase.Enter(service);
            Log.Info($"[MatchStateService] Entering {next}");
        }
        OnPhaseChanged?.Invoke(previous, next);
    }

    private void ReportStuck(Phase phase)
    {
        if (_isStuck) return;
        _isStuck = true;
        Log.Error($"[MatchStateMachine] Failed to transition from {CurrentState}. None of the next states could be entered: [{string.Join(", ", phase.NextRoundPhase)}]. The state machine may be stuck.");
    }
}
