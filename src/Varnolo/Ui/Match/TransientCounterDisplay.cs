using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Match;

/// <summary>Shows how many seconds the player has been waiting.</summary>
public sealed class TransientCounterDisplay : Stagelet
{
    private string? _timerId;
    private int _counterTime;

    public required Label CounterText { get; init; }

    /// <summary>How often the counter adds one, in seconds. It only shows the real time if this is 1.</summary>
    public float Interval { get; init; } = 1;

    public void StartCounter()
    {
        StopCounter();
        _counterTime = 0;
        Schedule();
    }

    /// <summary>Stops counting, but leaves the counter visible.</summary>
    public void StopCounter() => Timer.Abort(_timerId);

    public void UpdateCounter()
    {
        _counterTime++;
        Schedule();
    }

    public void UpdateCounterText() => CounterText.Phrase = CombinedText.Untranslated(TimeSpan.FromSeconds(_counterTime).ToString(@"m\:ss"));

    protected override void OnDestroy() => StopCounter();

    private void Schedule()
    {
        _timerId = Timer.Run(UpdateCounter, Interval);
        UpdateCounterText();
    }
}
