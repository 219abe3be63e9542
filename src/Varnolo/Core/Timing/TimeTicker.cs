using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Core.Timing;

/// <summary>Raises an event about once per second, for countdowns. Ticks are never less than a second apart.</summary>
public sealed class TimeTicker : StageletSingleton<TimeTicker>
{
    private const float TickTimer = 1;

    private float _tickTimer;

    public static event Action? OnTick;

    protected override void Update()
    {
        _tickTimer += Stage.Clock.Delta;
        if (_tickTimer < TickTimer) return;
        _tickTimer = 0;
        OnTick.Raise(nameof(TimeTicker));
    }
}
