using Varnolo.Match.Engine;

namespace Levels.Journey;

/// <summary>Ten levels that go by the same rules.</summary>
/// <param name="Id">The last part of the phrase that names it.</param>
public sealed record Chapter(string Id)
{
    private const float ShortTurn = 10;

    public static readonly Chapter Usual = new("usual");

    /// <summary>They take turns behind the handmade levels.</summary>
    public static readonly Chapter[] All =
    [
        new("no-captures") { LeftOut = MatchModifierType.CaptureMode, FindTarget = static (_, _) => 10, GrowsWithLead = true },
        Usual,
        new("sprint") { FindTarget = static (_, _) => 8, GrowsWithLead = true },
        new("short-turns") { TurnSeconds = ShortTurn },
        new("no-extra-moves") { LeftOut = MatchModifierType.ExtraMoveMode, FindTarget = static (_, stones) => (int)MathF.Round(.3f * stones), GrowsWithLead = true },
        new("masters") { Depth = 4, LeastLead = 1 },
    ];

    /// <summary>The rule that nobody plays by here, one of <see cref="MatchModifierType"/>.</summary>
    public string? LeftOut { get; init; }

    /// <summary>From the target that the board usually has, and all stones on it.</summary>
    public Func<int, int, int> FindTarget { get; init; } = static (usual, _) => usual;

    /// <summary>Whether the player's lead makes the round no shorter.</summary>
    public bool GrowsWithLead { get; init; }

    public float? TurnSeconds { get; init; }

    /// <summary>How far all opponents look.</summary>
    public int? Depth { get; init; }
    public int LeastLead { get; init; }
}
