using Varnolo.Match.Ai.Search;
using Varnolo.Match.Ai.Simulation;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>Somebody whom we imagine to play the game.</summary>
sealed record ModelPlayer(string Name, Func<MatchParameters, SimulatedPlayer> Create)
{
    private static readonly HeuristicsData Thoughtful = new(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>What the game itself thinks of when it hints.</summary>
    private static readonly HeuristicsData Hinted = new(WinWeight: 10, ExtraMoveWeight: 4, CaptureWeight: 3, StoreValueWeight: 2, BoostWeight: 0);

    /// <summary>Everybody taps without a thought now and then. It also keeps one board from giving one and the same match.</summary>
    private const float Carelessness = .1f;

    /// <summary>Boosts and the level from which on a player owns them.</summary>
    private static readonly (string Boost, int Level)[] Chests = [(BoostType.TakeOne, 8), (BoostType.Incinerate, 11), (BoostType.Swap, 21), (BoostType.BackOne, 31)];

    public static readonly ModelPlayer TapsAtRandom = new("random", static _ => SimulatedPlayer.Random);

    public static readonly ModelPlayer FollowsHints = new("hints", static match => new(Hinted)
    {
        GoodMoves = match.FindModifier(MatchModifierType.YnwaHint) is YNWAHintModifier hints ? hints.HintConfig.Frequency : 0,
    });

    public static readonly ModelPlayer LooksOneAhead = new("one ahead", static _ => new(Thoughtful) { Carelessness = Carelessness });
    public static readonly ModelPlayer LooksTwoAhead = new("two ahead", static _ => new(Thoughtful, SearchDepth: 2) { Carelessness = Carelessness });
    public static readonly ModelPlayer PlaysWell = new("expert", static _ => new(Thoughtful with { BoostWeight = 1 }, SearchDepth: 3) { Carelessness = Carelessness / 2 }) { UsesBoosts = true };

    public static readonly ModelPlayer[] All = [TapsAtRandom, FollowsHints, LooksOneAhead, LooksTwoAhead, PlaysWell];

    private bool UsesBoosts { get; init; }

    public IEnumerable<MatchInventoryItem> GetBoosts(int level) =>
        Chests.Where(chest => UsesBoosts && level >= chest.Level).Select(static chest => new MatchInventoryItem { Id = chest.Boost, Count = 1 });
}
