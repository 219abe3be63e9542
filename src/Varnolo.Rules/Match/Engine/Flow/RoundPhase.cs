namespace Varnolo.Match.Engine;

/// <summary>The phases of a round, in the order in which they usually follow one another. Together they make up the course of a match.</summary>
public enum RoundPhase
{
    /// <summary>The board of a new round is laid out.</summary>
    SetupRound = 0,

    /// <summary>A turn begins.</summary>
    PreTurn = 1,

    /// <summary>The player has to move.</summary>
    InTurn = 2,

    /// <summary>
    /// The rules are applied to the move. Unless they decide the round, the same player moves again (<see cref="InTurn"/>), for example after a
    /// boost, or the other player's turn begins (<see cref="PreTurn"/>).
    /// </summary>
    EndTurn = 3,

    /// <summary>
    /// The round is decided. The local player can continue it if they have lost and have a token for that. Otherwise the next round is set up or,
    /// after the last one, the match ends.
    /// </summary>
    EndRound = 4,

    /// <summary>No match is running.</summary>
    None = 5,
}

/// <summary>A phase of a round. Whether it can begin or is complete depends on the match data alone.</summary>
internal abstract class Phase(RoundPhase[] next)
{
    /// <summary>The phases that can follow, in the order in which they are tried.</summary>
    public IReadOnlyList<RoundPhase> NextRoundPhase { get; } = next;

    public abstract bool CanEnter(MatchData match);

    public abstract bool IsComplete(MatchData match);

    public virtual void Enter(MatchStateService service) { }

    public virtual void Update(MatchStateService service) { }

    protected static string LastMoveType(MatchData match) => match.TryGetLastMove(out var move) ? move.MoveType : "";
}
