using Levels.Simulation;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>A simulated person. People look a few moves ahead and misjudge each move by about a stone.</summary>
sealed record ModelPlayer(string Name, Func<MatchParameters, SimulatedPlayer> Create)
{
    /// <summary>The value of a stone in the store, in points of the move's score.</summary>
    private const float StoneValue = 2;

    private static readonly HeuristicsData ThoughtfulWeights = new(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>Prefers an obvious extra move or capture, regardless of the consequences.</summary>
    private static readonly HeuristicsData EagerWeights = new(WinWeight: 100, ExtraMoveWeight: 4, CaptureWeight: 4, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>The weights with which the game chooses its own hints.</summary>
    private static readonly HeuristicsData HintWeights = new(WinWeight: 10, ExtraMoveWeight: 4, CaptureWeight: 3, StoreValueWeight: 2, BoostWeight: 0);

    public static readonly ModelPlayer Beginner = LooksAhead("beginner", 1, StoneValue);

    /// <summary>The player for whom the levels are made.</summary>
    public static readonly ModelPlayer Regular = LooksAhead("regular", 2, StoneValue);
    public static readonly ModelPlayer Good = LooksAhead("good", 3, StoneValue);

    public static readonly ModelPlayer[] All = [Beginner, Regular, Good];

    /// <summary>
    /// The simulated players used to tune the levels. All consider the opponent's reply, and each makes different mistakes. Together they win about as often as
    /// people who have played for a while. With a single player, the tuning would exploit that player's mistakes.
    /// </summary>
    public static readonly ModelPlayer[] TuningPlayers =
    [
        LooksAhead("careless", 2, StoneValue / 2, carelessness: .25f),
        new("hasty", static _ => new(ThoughtfulWeights, 2) { Haste = .6f, Misjudgement = StoneValue / 2, Carelessness = .06f }),
        new("eager", static _ => new(EagerWeights, 2) { Misjudgement = StoneValue / 2, Carelessness = .12f }),
        new("miscounting", static _ => new(ThoughtfulWeights, 2) { Miscounting = .6f * StoneValue, Carelessness = .04f }),
    ];

    /// <summary>Used when tuning levels, to estimate how hard they are for beginners.</summary>
    public static readonly ModelPlayer Newcomer = LooksAhead("newcomer", 1, StoneValue / 2, carelessness: .15f);

    /// <summary>
    /// Simulated players that overlook moves and sometimes tap a random pit, unlike those used for tuning. They show how hard the levels are for real people.
    /// </summary>
    public static readonly ModelPlayer[] People =
    [
        Overlooks("beginner", 1, .25f, .08f),
        Overlooks("usual", 2, .18f, .04f),
        Overlooks("good", 3, .04f, .01f),
    ];

    /// <summary>Plays the pits that the hints of the first levels suggest.</summary>
    public static readonly ModelPlayer FollowsHints = new("hints", static match => new(HintWeights)
    {
        GoodMoves = match.FindModifier(MatchModifierType.YnwaHint) is YNWAHintModifier hints ? hints.HintConfig.Frequency : 0,
    });

    /// <summary>Taps any pit with a ring, which means that it captures or gives an extra move.</summary>
    public static readonly ModelPlayer TapsRings = new("rings", static _ => new(HintWeights) { GoodMoves = 0 });

    /// <param name="carelessness">The probability that the player makes a random move.</param>
    private static ModelPlayer LooksAhead(string name, int depth, float misjudgement, float carelessness = 0) =>
        new(name, _ => new(ThoughtfulWeights, depth) { Misjudgement = misjudgement, Carelessness = carelessness });

    private static ModelPlayer Overlooks(string name, int depth, float oversight, float carelessness) =>
        new(name, _ => new(ThoughtfulWeights, depth) { Oversight = oversight, Carelessness = carelessness, Misjudgement = StoneValue / 2 });
}
