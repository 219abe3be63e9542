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

    /// <summary>Takes what lies open, another move or a capture, before what it leads to.</summary>
    private static readonly HeuristicsData Eager = new(WinWeight: 100, ExtraMoveWeight: 4, CaptureWeight: 4, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>What the game itself thinks of when it hints.</summary>
    private static readonly HeuristicsData Hinted = new(WinWeight: 10, ExtraMoveWeight: 4, CaptureWeight: 3, StoreValueWeight: 2, BoostWeight: 0);

    public static readonly ModelPlayer Beginner = LooksAhead("beginner", 1, Stone);

    /// <summary>Whom the levels are made for.</summary>
    public static readonly ModelPlayer Regular = LooksAhead("regular", 2, Stone);
    public static readonly ModelPlayer Good = LooksAhead("good", 3, Stone);

    public static readonly ModelPlayer[] All = [Beginner, Regular, Good];

    /// <summary>
    /// By whom a level is tuned. All look at the answer to a move, and each errs in a way of his own; together they win about
    /// as often as people who have played for a while. A single player, who always errs alike, would find flukes.
    /// </summary>
    public static readonly ModelPlayer[] Jury =
    [
        LooksAhead("careless", 2, Stone / 2, slips: .25f),
        new("hasty", static _ => new(Thoughtful, 2) { Haste = .6f, Misjudgement = Stone / 2, Carelessness = .06f }),
        new("eager", static _ => new(Eager, 2) { Misjudgement = Stone / 2, Carelessness = .12f }),
        new("miscounting", static _ => new(Thoughtful, 2) { Miscounting = .6f * Stone, Carelessness = .04f }),
    ];

    /// <summary>Who tells the tuning how a level goes for beginners.</summary>
    public static readonly ModelPlayer Newcomer = LooksAhead("newcomer", 1, Stone / 2, slips: .15f);

    /// <summary>
    /// They err in other ways than the jury: they don't see every move, and now and then tap any pit. No level is tuned by
    /// them, so they tell how it goes for people.
    /// </summary>
    public static readonly ModelPlayer[] People =
    [
        Overlooks("beginner", 1, .25f, .08f),
        Overlooks("usual", 2, .18f, .04f),
        Overlooks("good", 3, .04f, .01f),
    ];

    /// <summary>Plays whatever pit the hints of the first levels show.</summary>
    public static readonly ModelPlayer FollowsHints = new("hints", static match => new(Hinted)
    {
        GoodMoves = match.FindModifier(MatchModifierType.YnwaHint) is YNWAHintModifier hints ? hints.HintConfig.Frequency : 0,
    });

    /// <summary>Taps any pit with a ring, which captures or moves again.</summary>
    public static readonly ModelPlayer TapsRings = new("rings", static _ => new(Hinted) { GoodMoves = 0 });

    /// <param name="slips">The share of moves that are any pit.</param>
    private static ModelPlayer LooksAhead(string name, int depth, float misjudgement, float slips = 0) =>
        new(name, _ => new(Thoughtful, depth) { Misjudgement = misjudgement, Carelessness = slips });

    private static ModelPlayer Overlooks(string name, int depth, float share, float slips) =>
        new(name, _ => new(Thoughtful, depth) { Oversight = share, Carelessness = slips, Misjudgement = Stone / 2 });
}
