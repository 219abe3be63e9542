namespace Varnolo.LegacyBoard.Flow;

/// <summary>The time of a turn. It stands still while stones fly.</summary>
internal sealed class TurnClock
{
    /// <summary>Whoever lets so many turns run out gives up.</summary>
    public const int MaxIgnoredTurns = 3;

    public float TimePerTurn { get; private set; }
    public float OpponentTimeBuffer { get; private set; }
    public float Remaining { get; private set; }
    public int IgnoredTurns { get; private set; }
    public bool IsRunning => TimePerTurn > 0;

    /// <param name="timePerTurn">0 for as long as one likes.</param>
    public void Begin(float timePerTurn, float opponentTimeBuffer) => (TimePerTurn, OpponentTimeBuffer, Remaining, IgnoredTurns) = (timePerTurn, opponentTimeBuffer, 0, 0);

    public void Restart(bool isOwnTurn) => Remaining = TimePerTurn + (isOwnTurn ? 0 : OpponentTimeBuffer);

    /// <summary>Another move in the same turn.</summary>
    public void Extend(float seconds, bool isOwnTurn) => Remaining = Math.Clamp(Remaining + seconds, 0, TimePerTurn + (isOwnTurn ? 0 : OpponentTimeBuffer));

    /// <summary>True once, when the time is over.</summary>
    public bool Tick(float seconds)
    {
        if (!IsRunning || Remaining <= 0) return false;
        Remaining = Math.Max(0, Remaining - seconds);
        return Remaining == 0;
    }

    /// <summary>Answers whether the player has given up by that.</summary>
    public bool IgnoreTurn() => ++IgnoredTurns >= MaxIgnoredTurns;
}
