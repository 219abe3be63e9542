using Varnolo.Match.Engine;

namespace Levels.Journey;

/// <summary>Ten levels with the same rules.</summary>
/// <param name="Id">The last part of the ID of the phrase that names the chapter.</param>
public sealed record Chapter(string Id)
{
    private const int LevelsPerChapter = 10;

    public static readonly Chapter
        Usual = new("usual"),
        Sprint = new("sprint") { FindTarget = static (_, _) => 8, GrowsWithLead = true },
        ShortTurns = new("short-turns") { TurnSeconds = 10 },
        NoExtraMoves = new("no-extra-moves") { LeftOut = MatchModifierType.ExtraMoveMode, FindTarget = static (_, stones) => (int)MathF.Round(.3f * stones), GrowsWithLead = true },
        Masters = new("masters") { Depth = 4, MinLead = 1 },
        NoCaptures = new("no-captures") { LeftOut = MatchModifierType.CaptureMode, FindTarget = static (_, _) => 10, GrowsWithLead = true };

    /// <summary>The chapters after the handmade levels. They repeat in this order.</summary>
    public static readonly Chapter[] All = [NoCaptures, Usual, Sprint, ShortTurns, NoExtraMoves, Masters];

    /// <summary>The handmade chapters that don't have the usual rules, by their first level. The gentle ones come first.</summary>
    private static readonly Dictionary<int, Chapter> HandmadeChapters = new()
    {
        [41] = NoCaptures, [61] = ShortTurns, [91] = Sprint, [111] = ShortTurns, [131] = NoExtraMoves, [141] = ShortTurns, [161] = ShortTurns, [191] = Masters,
    };

    /// <summary>The rule that is switched off, one of <see cref="MatchModifierType"/>, or null.</summary>
    public string? LeftOut { get; init; }

    /// <summary>Returns the target, given the board's usual target and the number of stones on it.</summary>
    public Func<int, int, int> FindTarget { get; init; } = static (usual, _) => usual;

    /// <summary>Whether the target rises with the stones that a side has in its store at the start, so that they don't shorten the round.</summary>
    public bool GrowsWithLead { get; init; }

    public float? TurnSeconds { get; init; }

    /// <summary>How far all opponents look ahead, or null if that depends on the level.</summary>
    public int? Depth { get; init; }
    public int MinLead { get; init; }

    public static Chapter Of(int level)
    {
        if (level < Recipe.FirstLevel)
        {
            var firstLevel = (level - 1) / LevelsPerChapter * LevelsPerChapter + 1;
            return HandmadeChapters.GetValueOrDefault(firstLevel, Usual);
        }
        var index = (level - Recipe.FirstLevel) / LevelsPerChapter;
        return All[index % All.Length];
    }
}
