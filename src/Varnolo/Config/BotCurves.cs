/*
 * Supplies the curves of tournament bots, which BotCurves gets from its base class as one table
 * and exposes as a read-only list.
 */
using Newtonsoft.Json;

namespace Varnolo.Config;

public interface IBotCurveProvider : IRemoteConfigDataProvider<BotCurvesData>
{
    IReadOnlyList<BotCurve> Curves { get; }
}

/// <summary>The times at which a tournament bot gains stars, an equal number each time.</summary>
public sealed record BotCurve(
    [property: JsonProperty("id")] string Id,
    [property: JsonProperty("duration")] float Duration,
    [property: JsonProperty("points")] float[] Points);

public sealed class BotCurvesData : IValidatedConfigData
{
    [JsonProperty("curves")] public BotCurve[] Curves { get; set; } = [];

    /// <summary>
    /// A single bad curve makes the whole table invalid, and so does an empty list. The pattern is
    /// also false for a null curve or null points, so neither of them throws here.
    /// </summary>
    public bool ValidateData() => Curves.Length > 0 && Array.TrueForAll(Curves, static curve => curve is { Duration: > 0, Points.Length: > 0 });
}

internal sealed class BotCurves : RemoteConfig<BotCurves, BotCurvesData>, IBotCurveProvider
{
    private BotCurves() { }

    public IReadOnlyList<BotCurve> Curves => Data.Curves;

    protected override string DataPath => "Data/BotCurves";
    protected override string RemoteConfigPath => "botCurves";
}
