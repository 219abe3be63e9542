namespace Varnolo.LegacyBoard.Flow;

/// <summary>The time for a turn. It doesn't pass while stones are moving.</summary>
internal sealed class TurnClock
{
    /// <summary>
    /// The number of timeouts after which a player forfeits the game, even if they weren't in a row. The phrases score.you-late and score.they-silent
    /// contain this number.
    /// </summary>
    public const int MaxIgnoredTurns = 3;

    /// <summary>The extra time in this turn: 0 in the local player's turns.</summary>
    private float _buffer;
    private bool _isTimeUp;

    public float TimePerTurn { get; private set; }
    public float OpponentTimeBuffer { get; private set; }
    public float Remaining { get; private set; }

    /// <summary>The time to display, which excludes the opponent's small extra buffer.</summary>
    public float DisplayedTime => Math.Max(0, Remaining - _buffer);

    /// <summary>
    /// Whether the opponent has only the extra buffer left for their turn. If they leave now, it's because of too many timeouts.
    /// </summary>
    public bool IsOpponentLate => Remaining > 0 && Remaining <= _buffer;

    /// <summary>How many more timeouts it takes until the player forfeits the game.</summary>
    public int IgnoredTurnsRemaining => MaxIgnoredTurns - IgnoredTurns;
    public int IgnoredTurns { get; private set; }

    /// <summary>Whether the local player has forfeited the game by letting too many turns time out.</summary>
    public bool HasForfeited => IgnoredTurns >= MaxIgnoredTurns;
    public bool HasTimeLimit => TimePerTurn > 0;

    /// <param name="timePerTurn">In seconds, or 0 for no limit.</param>
    public void Begin(float timePerTurn, float opponentTimeBuffer)
    {
        TimePerTurn = timePerTurn;
        OpponentTimeBuffer = opponentTimeBuffer;
        Remaining = 0;
        IgnoredTurns = 0;
    }

    public void Restart(bool isOwnTurn)
    {
        _buffer = isOwnTurn ? 0 : OpponentTimeBuffer;
        Remaining = TimePerTurn + _buffer;
        _isTimeUp = false;
    }

    /// <summary>Adds time for an extra move in the same turn, but not more than the turn had at its start.</summary>
    public void Extend(float seconds) => Remaining = Math.Clamp(Remaining + seconds, 0, TimePerTurn + _buffer);

    /// <summary>Ensures that at least this many seconds are left, as reported by the referee.</summary>
    public void EnsureTimeLeft(float seconds)
    {
        Remaining = Math.Max(Remaining, Math.Min(seconds, TimePerTurn) + _buffer);
        _isTimeUp = false;
    }

    /// <summary>Sets the remaining time to the referee's value, even if that's less than before.</summary>
    public void SetTimeLeft(float seconds)
    {
        if (HasTimeLimit && !_isTimeUp) Remaining = Math.Clamp(seconds, 0, TimePerTurn) + _buffer;
    }

    /// <summary>Returns true once, when the time runs out.</summary>
    public bool Tick(float seconds)
    {
        if (!HasTimeLimit || _isTimeUp) return false;
        Remaining = Math.Max(0, Remaining - seconds);
        _isTimeUp = Remaining <= 0;
        return _isTimeUp;
    }

    /// <summary>Counts a timeout of the local player.</summary>
    public void CountIgnoredTurn() => IgnoredTurns++;
}
