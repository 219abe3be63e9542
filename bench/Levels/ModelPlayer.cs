using Levels.Simulation;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>Somebody whom we imagine to play the game: people look some moves ahead, and misjudge each by about a stone.</summary>
sealed record ModelPlayer(string Name, Func<MatchParameters, SimulatedPlayer> Create)
{
    /// <summary>In points of the score, of which a stone in the store is worth two.</summary>
    private const float Stone = 2;

    private static readonly HeuristicsData Thoughtful = new(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>What the game itself thinks of when it hints.</summary>
    private static readonly HeuristicsData Hinted = new(WinWeight: 10, ExtraMoveWeight: 4, CaptureWeight: 3, StoreValueWeight: 2, BoostWeight: 0);

    public static readonly ModelPlayer Beginner = LooksAhead("beginner", 1, Stone);

    /// <summary>Whom the levels are made for.</summary>
    public static readonly ModelPlayer Regular = LooksAhead("regular", 2, Stone);
    public static readonly ModelPlayer Good = LooksAhead("good", 3, Stone);

    public static readonly ModelPlayer[] All = [Beginner, Regular, Good];

    /// <summary>By whom a level is tuned. A single player, who always errs alike, would find flukes.</summary>
    public static readonly (ModelPlayer Player, double Weight)[] Jury =
        [(Regular, .5), (LooksAhead("careful beginner", 1, Stone / 2), .25), (LooksAhead("careful regular", 2, Stone / 2), .25)];

    /// <summary>Plays whatever pit the hints of the first levels show.</summary>
    public static readonly ModelPlayer FollowsHints = new("hints", static match => new(Hinted)
    {
        GoodMoves = match.FindModifier(MatchModifierType.YnwaHint) is YNWAHintModifier hints ? hints.HintConfig.Frequency : 0,
    });

    /// <summary>Taps any pit with a ring, which captures or moves again.</summary>
    public static readonly ModelPlayer TapsRings = new("rings", static _ => new(Hinted) { GoodMoves = 0 });

    private static ModelPlayer LooksAhead(string name, int depth, float misjudgement) => new(name, _ => new(Thoughtful, depth) { Misjudgement = misjudgement });
}
