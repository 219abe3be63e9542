using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>
/// Gives every save its time: whole seconds, and always later than any save that was loaded or written before, whatever
/// the clock says. So of two saved states the newer one is known for certain.
/// </summary>
public sealed partial class SaveStamps() : BaseService(autoInitialize: false)
{
    private static readonly DateTime Unbelievable = new(9000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Injected] private partial TimeService TimeService { get; }

    /// <summary>The time of the save that is being taken or was taken last.</summary>
    public DateTime Latest { get; private set; }

    /// <summary>
    /// True after a start that could not read what may be stored. What is saved then yields to any earlier progress that
    /// turns up.
    /// </summary>
    public bool IsProvisional { get; set; }

    public DateTime Now => TimeService.GetOffsetUtcDateTime();

    public void Saw(DateTime stamp)
    {
        if (stamp > Latest && stamp < Unbelievable) Latest = Ceil(stamp);
    }

    public DateTime Next()
    {
        var now = IsProvisional ? DateTime.UnixEpoch : Now;
        now = now.AddTicks(-(now.Ticks % TimeSpan.TicksPerSecond));
        return Latest = now > Latest ? now : Latest.AddSeconds(1);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static DateTime Ceil(DateTime time) => time.AddTicks((TimeSpan.TicksPerSecond - time.Ticks % TimeSpan.TicksPerSecond) % TimeSpan.TicksPerSecond);
}
