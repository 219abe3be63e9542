namespace Varnolo.LegacyBoard.Flow;

/// <summary>The time of a turn. It stands still while stones fly, and once it has run out, until the turn has passed.</summary>
internal sealed class TurnClock
{
    /// <summary>Whoever lets so many turns run out gives up.</summary>
    public const int MaxIgnoredTurns = 3;

    private float _buffer;
    private bool _isCounting;

    public float TimePerTurn { get; private set; }
    public float OpponentTimeBuffer { get; private set; }
    public float Remaining { get; private set; }

    /// <summary>What the clock says. Nobody sees that the opponent has a little more.</summary>
    public float Shown => Math.Max(0, Remaining - _buffer);

    /// <summary>Whoever goes now has not quit: on his machine the time of the turn was over, and that was one too many.</summary>
    public bool IsOpponentLate => Remaining > 0 && Remaining <= _buffer;

    /// <summary>The turns that may still run out before the player gives up by it.</summary>
    public int IgnoredTurnsRemaining => MaxIgnoredTurns - IgnoredTurns;
    public int IgnoredTurns { get; private set; }
    public bool IsRunning => TimePerTurn > 0;

    /// <param name="timePerTurn">0 for as long as one likes.</param>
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
        _isCounting = IsRunning;
    }

    /// <summary>Another move in the same turn.</summary>
    public void Extend(float seconds) => Remaining = Math.Clamp(Remaining + seconds, 0, TimePerTurn + _buffer);

    /// <summary>Somebody who knows better leaves the turn so many seconds; one that has more keeps them.</summary>
    public void Prolong(float seconds)
    {
        Remaining = Math.Max(Remaining, Math.Min(seconds, TimePerTurn) + _buffer);
        _isCounting = IsRunning;
    }

    /// <summary>The same, where one that has more loses them.</summary>
    public void Correct(float seconds)
    {
        if (_isCounting) Remaining = Math.Clamp(seconds, 0, TimePerTurn) + _buffer;
    }

    /// <summary>True once, when the time is over.</summary>
    public bool Tick(float seconds)
    {
        if (!_isCounting) return false;
        Remaining = Math.Max(0, Remaining - seconds);
        _isCounting = Remaining > 0;
        return !_isCounting;
    }

    /// <summary>Answers whether the player has given up by that.</summary>
    public bool IgnoreTurn() => ++IgnoredTurns >= MaxIgnoredTurns;
}
