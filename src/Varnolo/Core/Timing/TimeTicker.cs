using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Core.Timing;

/// <summary>Tells about once a second that time goes on, for countdowns. Two ticks never come closer than that.</summary>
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
        OnTick.Tell(nameof(TimeTicker));
    }
}
