using Stagix;

namespace Varnolo.Boards;

/// <summary>The number beside a slot. It counts up and down while stones arrive and leave.</summary>
internal sealed class StoneCounter(Label text)
{
    /// <summary>
    /// The speed in stones per second. The catch-up factor speeds up large changes, so that they rarely take more than half a second.
    /// </summary>
    private const float ScoreChangeSpeed = 10, ScoreCatchUp = 8;

    /// <summary>The exact value, which changes gradually, and the rounded one that is shown.</summary>
    private float _value = -1;
    private int _shownCount = -1;

    /// <summary>Shows 0 immediately, without counting down.</summary>
    public void Reset()
    {
        _value = 0;
        _shownCount = 0;
        text.SetNumber(0);
    }

    /// <summary>Counts towards the final number. Whenever it shows as many stones as have landed, it waits for the next one.</summary>
    /// <param name="landedCount">The stones that lie in the slot.</param>
    /// <param name="finalCount">The same, including those on their way to it.</param>
    public void Update(int landedCount, int finalCount, float seconds)
    {
        if (_shownCount == landedCount) return;
        var difference = finalCount - _value;
        var maxStep = Math.Max(ScoreChangeSpeed, ScoreCatchUp * Math.Abs(difference)) * seconds;
        _value += Math.Clamp(difference, -maxStep, maxStep);
        var roundedValue = (int)MathF.Round(_value);
        if (roundedValue == _shownCount) return;
        _shownCount = roundedValue;
        text.SetNumber(Math.Max(0, roundedValue));
    }
}
