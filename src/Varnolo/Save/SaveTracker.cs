using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>
/// Assigns an ID to every save, and tracks which earlier saves the state of the running game includes. A save may only replace others that it includes.
/// </summary>
public sealed partial class SaveTracker() : BaseService(autoInitialize: false)
{
    private static readonly DateTime MaxPlausibleTime = new(9000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Injected] private partial TimeService TimeService { get; }

    private readonly string _run = $"{Guid.NewGuid():N}";

    /// <summary>The time of the latest save, which may still be running.</summary>
    public DateTime LatestTime { get; private set; }

    /// <summary>The saves that the current state includes. For a new player, this is only an empty ID, which no save has.</summary>
    public SaveHistory History { get; private set; } = new(default(SaveId));

    /// <summary>Ensures that the next save gets a later time than the given one. Ignores implausible times.</summary>
    public void EnsureLaterThan(DateTime time)
    {
        if (time > LatestTime && time < MaxPlausibleTime) LatestTime = time;
    }

    /// <summary>
    /// Returns the ID for a new save. Its time is at least a second later than that of the last one, even
    /// if the clock is wrong, so that the newer of two local files can be identified.
    /// </summary>
    public SaveId NextId()
    {
        var now = TimeService.GetOffsetUtcDateTime();
        var earliest = LatestTime.AddSeconds(1);
        LatestTime = SaveDateTimeUtils.ToWholeSeconds(now > earliest ? now : earliest);
        return new(LatestTime, _run);
    }

    /// <summary>Called when a saved state has been loaded. The current state then includes the same saves.</summary>
    public void ContinueFrom(SaveHistory history) => History = history;

    /// <summary>Records that the current state includes these saves, too. The next save may then replace them.</summary>
    public void Include(params IReadOnlyList<SaveId> saves) => History = History.Add(saves);

    protected override Task OnInitialize() => Task.CompletedTask;
}
