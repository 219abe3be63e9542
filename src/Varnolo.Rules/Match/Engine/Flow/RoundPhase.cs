namespace Varnolo.Match.Engine;

/// <summary>Where a round stands.</summary>
public enum RoundPhase
{
    SetupRound = 0,
    PreTurn = 1,
    InTurn = 2,
    EndTurn = 3,
    EndRound = 4,
    None = 5,
}

/// <summary>One phase. Whether it can begin and whether it is over is read from the match alone.</summary>
internal abstract class Phase(params RoundPhase[] next)
{
    /// <summary>What may follow, in the order in which it is tried.</summary>
    public IReadOnlyList<RoundPhase> NextRoundPhase { get; } = next;

    public abstract bool CanEnter(MatchData match);

    public abstract bool IsComplete(MatchData match);

    public virtual void Enter(MatchStateService match) { }

    public virtual void Update(MatchStateService match) { }

    protected static string LastMoveType(MatchData match) => match.TryGetLastMove(out var move) ? move.MoveType : "";
}
