using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>When a variant runs. Missing values set no limit. All times are in UTC.</summary>
public sealed record LiveEventsSchedulingData
{
    public string LiveEventType { get; init; } = "";
    public string VariantID { get; init; } = "";
    public SpecificDate? SpecificDate { get; init; }

    /// <summary>Only used together with a <see cref="SpecificDate"/>.</summary>
    public WeeklyRecurrence? WeeklyRecurrence { get; init; }
    public YearlyRecurrence? YearlyRecurrence { get; init; }

    /// <summary>How long after its last display the variant can be shown automatically again.</summary>
    public int? CoolDownMinutes { get; init; }

    /// <summary>How long the variant remains available after it was first shown.</summary>
    public int? DurationMinutes { get; init; }

    /// <summary>Returns the event's type, or none if its name is unknown.</summary>
    public LiveEventType ConvertLiveEventType() => TableNames.Read<LiveEventType>(LiveEventType);
}

public sealed record SpecificDate
{
    public DateTime StartDateTime { get; init => field = ToUtc(value); }
    public DateTime? EndDateTime { get; init => field = value is { } time ? ToUtc(time) : null; }

    /// <summary>Times in the table are in UTC unless they specify another time zone.</summary>
    private static DateTime ToUtc(DateTime time) => time.Kind == DateTimeKind.Local ? time.ToUniversalTime() : DateTime.SpecifyKind(time, DateTimeKind.Utc);
}

public sealed record WeeklyRecurrence
{
    /// <summary>The interval in weeks, for example 2 for every second week.</summary>
    public int Frequency { get; init; } = 1;

    /// <summary>If empty, every day.</summary>
    public List<DayOfWeek> DaysOfWeek { get; init => field = value ?? []; } = [];
    public int? StartHour { get; init; }

    /// <summary>The hour of the day at which the variant ends.</summary>
    public int? EndHour { get; init; }
}

/// <summary>Not supported yet. It's only read so that entries that need it don't run at all, instead of running every day.</summary>
public sealed record YearlyRecurrence
{
    public int Frequency { get; init; }
    public List<int>? Months { get; init; }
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
    /// <summary>Returns the schedule without entries of unknown types.</summary>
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
