namespace Varnolo.Match.Engine;

/// <summary>The phases of a round.</summary>
public enum RoundPhase
{
    SetupRound = 0,
    PreTurn = 1,
    InTurn = 2,
    EndTurn = 3,
    EndRound = 4,
    None = 5,
}

/// <summary>A phase of a round. Whether it can begin or is complete depends on the match data alone.</summary>
internal abstract class Phase(params RoundPhase[] next)
{
    /// <summary>The phases that can follow, in the order in which they are tried.</summary>
    public IReadOnlyList<RoundPhase> NextRoundPhase { get; } = next;

    public abstract bool CanEnter(MatchData match);

    public abstract bool IsComplete(MatchData match);

    public virtual void Enter(MatchStateService service) { }

    public virtual void Update(MatchStateService service) { }

    protected static string LastMoveType(MatchData match) => match.TryGetLastMove(out var move) ? move.MoveType : "";
}
