using System.Threading.Channels;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Writes all reports to a file on this machine, with one JSON object per line. Nothing is sent anywhere. Writing happens in the background, so callers never
/// wait. The last lines are written when the application ends.
/// </summary>
internal sealed class EventLog : BaseService
{
    private const long MaxBytes = 5 << 20;

    /// <summary>The parameters that identify a player.</summary>
    private static readonly string[] PlayerIdParameters = [Constants.Parameters.PlayerID, "installation_id"];

    private static readonly TimeSpan MaxFlushTime = TimeSpan.FromSeconds(2);

    private readonly Channel<Entry> _entries = Channel.CreateUnbounded<Entry>(new() { SingleReader = true });
    private readonly string _session = Guid.NewGuid().ToString("N");
    private readonly IUserConsent _consent;
    private readonly TimeProvider _clock;
    private readonly Task _writeTask;

    /// <param name="path">The path of the file, or null to store nothing.</param>
    public EventLog(string? path, IUserConsent consent, TimeProvider? clock = null) : base(autoInitialize: false)
    {
        _consent = consent;
        _clock = clock ?? GameClock.Instance;
        _writeTask = path == null ? Task.CompletedTask : Task.Run(() => Write(path));
        if (path == null) _entries.Writer.Complete();
    }

    /// <summary>Writes a report. Without the player's consent, their ids are left out, and a report that contains only ids is dropped.</summary>
    /// <param name="sink">The service that the report is for: "analytics" or "attribution".</param>
    public void Report(string sink, string name, params ReadOnlySpan<AnalyticsParameter> parameters)
    {
        var allowedParameters = new List<AnalyticsParameter>(parameters.Length);
        foreach (var parameter in parameters)
            if (_consent.IsGiven || !PlayerIdParameters.Contains(parameter.Name)) allowedParameters.Add(parameter);
        if (parameters.Length > 0 && allowedParameters.Count == 0) return;
        _entries.Writer.TryWrite(new(_clock.GetUtcNow().UtcDateTime, sink, name, allowedParameters));
    }

    public override void Dispose()
    {
        base.Dispose();
        _entries.Writer.TryComplete();
        if (!_writeTask.Wait(MaxFlushTime)) Log.Warning("[EventLog] Timed out writing the last reports");
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task Write(string path)
    {
        using var file = new RollingFile(path, MaxBytes);
        await foreach (var entry in _entries.Reader.ReadAllAsync()) file.WriteLine(Render(entry));
    }

    private string Render(Entry entry)
    {
        using var text = new StringWriter();
        using var json = new JsonTextWriter(text);
        json.WriteStartObject();
        Add("time", entry.Time);
        Add("session", _session);
        Add("sink", entry.Sink);
        Add("name", entry.Name);
        json.WritePropertyName("parameters");
        json.WriteStartObject();
        foreach (var parameter in entry.Parameters) Add(parameter.Name, parameter.Value);
        json.WriteEndObject();
        json.WriteEndObject();
        return text.ToString();

        void Add(string name, object value)
        {
            json.WritePropertyName(name);
            json.WriteValue(value);
        }
    }

    private sealed record Entry(DateTime Time, string Sink, string Name, List<AnalyticsParameter> Parameters);
}
