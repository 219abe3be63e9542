using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>When one variant runs. What is absent sets no limit. All times are UTC.</summary>
public sealed record LiveEventsSchedulingData
{
    public string LiveEventType { get; init; } = "";
    public string VariantID { get; init; } = "";
    public SpecificDate? SpecificDate { get; init; }

    /// <summary>Only counts beside a <see cref="SpecificDate"/>.</summary>
    public WeeklyRecurrence? WeeklyRecurrence { get; init; }
    public YearlyRecurrence? YearlyRecurrence { get; init; }

    /// <summary>For so long after it was last shown it does not come by itself.</summary>
    public int? CoolDownMinutes { get; init; }

    /// <summary>How long it stays after it was first shown.</summary>
    public int? DurationMinutes { get; init; }

    public LiveEventType ConvertLiveEventType() => TableNames.Read<LiveEventType>(LiveEventType);
}

public sealed record SpecificDate
{
    public DateTime StartDateTime { get; init => field = ToUtc(value); }
    public DateTime? EndDateTime { get; init => field = value is { } time ? ToUtc(time) : null; }

    /// <summary>Tables write the digits of UTC, with or without saying so.</summary>
    private static DateTime ToUtc(DateTime time) => time.Kind == DateTimeKind.Local ? time.ToUniversalTime() : DateTime.SpecifyKind(time, DateTimeKind.Utc);
}

public sealed record WeeklyRecurrence
{
    /// <summary>In every so-many-th week.</summary>
    public int Frequency { get; init; } = 1;

    /// <summary>None at all means each.</summary>
    public List<DayOfWeek> DaysOfWeek { get; init => field = value ?? []; } = [];
    public int? StartHour { get; init; }

    /// <summary>The last hour in which it runs.</summary>
    public int? EndHour { get; init; }
}

/// <summary>Nothing runs by the year yet: an entry with this never does.</summary>
public sealed record YearlyRecurrence
{
    public int Frequency { get; init; }
    public List<int> Months { get; init; } = [];
    public int? StartHour { get; init; }
    public int? EndHour { get; init; }
    public int? StartDay { get; init; }
    public int? EndDay { get; init; }
}

public sealed class LiveEventsSchedulingConfigData
{
    [JsonProperty("liveEventsSchedulingData")] public List<LiveEventsSchedulingData> Entries { get; init; } = [];
}

public interface ISchedulingConfigProvider : IRemoteConfigDataProvider<LiveEventsSchedulingConfigData>
{
    /// <summary>Without entries of a kind that nobody knows.</summary>
    IReadOnlyList<LiveEventsSchedulingData> GetSchedulingData();
}

internal sealed class SchedulingConfigProvider : RemoteConfig<SchedulingConfigProvider, LiveEventsSchedulingConfigData>, ISchedulingConfigProvider
{
    private volatile IReadOnlyList<LiveEventsSchedulingData> _entries = [];

    private SchedulingConfigProvider() { }

    protected override string DataPath => "Data/LiveEventsSchedule";
    protected override string RemoteConfigPath => "liveEventsSchedule";

    public IReadOnlyList<LiveEventsSchedulingData> GetSchedulingData() => _entries;

    protected override void OnLoadedData() => _entries = Data.Entries.FindAll(static entry => entry.ConvertLiveEventType() != LiveEventType.None);
}
