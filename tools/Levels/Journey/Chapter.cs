using Varnolo.Match.Engine;

namespace Levels.Journey;

/// <summary>Ten levels that go by the same rules.</summary>
/// <param name="Id">The last part of the phrase that names it.</param>
public sealed record Chapter(string Id)
{
    private const int Levels = 10;

    public static readonly Chapter
        Usual = new("usual"),
        Sprint = new("sprint") { FindTarget = static (_, _) => 8, GrowsWithLead = true },
        ShortTurns = new("short-turns") { TurnSeconds = 10 },
        NoExtraMoves = new("no-extra-moves") { LeftOut = MatchModifierType.ExtraMoveMode, FindTarget = static (_, stones) => (int)MathF.Round(.3f * stones), GrowsWithLead = true },
        Masters = new("masters") { Depth = 4, LeastLead = 1 },
        NoCaptures = new("no-captures") { LeftOut = MatchModifierType.CaptureMode, FindTarget = static (_, _) => 10, GrowsWithLead = true };

    /// <summary>They take turns behind the handmade levels.</summary>
    public static readonly Chapter[] All = [NoCaptures, Usual, Sprint, ShortTurns, NoExtraMoves, Masters];

    /// <summary>Where handmade levels leave the usual rules: the first one of each ten. What is gentle comes first.</summary>
    private static readonly Dictionary<int, Chapter> AmongHandmade = new()
    {
        [41] = NoCaptures, [61] = ShortTurns, [91] = Sprint, [111] = ShortTurns, [131] = NoExtraMoves, [141] = ShortTurns, [161] = ShortTurns, [191] = Masters,
    };

    /// <summary>The rule that nobody plays by here, one of <see cref="MatchModifierType"/>.</summary>
    public string? LeftOut { get; init; }

    /// <summary>From the target that the board usually has, and all stones on it.</summary>
    public Func<int, int, int> FindTarget { get; init; } = static (usual, _) => usual;

    /// <summary>Whether the lead that somebody begins with makes the round no shorter.</summary>
    public bool GrowsWithLead { get; init; }

    public float? TurnSeconds { get; init; }

    /// <summary>How far all opponents look.</summary>
    public int? Depth { get; init; }
    public int LeastLead { get; init; }

    public static Chapter Of(int level) => level >= Recipe.FirstLevel
        ? All[(level - Recipe.FirstLevel) / Levels % All.Length]
        : AmongHandmade.GetValueOrDefault((level - 1) / Levels * Levels + 1, Usual);
}
