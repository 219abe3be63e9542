using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;

namespace Varnolo.Match.Duels;

/// <summary>
/// Everything that is settled before two people play: the players and all random choices. The referee and both players
/// create the same match from it. Boards are stored as the first player sees them.
/// </summary>
public sealed record DuelTerms
{
    /// <summary>The current version of the rules. Increment it with every change that can make the same moves lead to a different board.</summary>
    public const int CurrentRules = 1;

    /// <summary>The version of the rules that applies to games that don't state one.</summary>
    public const int FirstRules = 1;

    /// <summary>The maximum number of different boosts that a player can bring.</summary>
    public const int MaxBoosts = 4;

    /// <summary>
    /// The maximum number of stones on a board, about twice as many as on a random one. More would be slow, because each stone is drawn and moved separately.
    /// </summary>
    private const int MaxStones = 100;

    public const float MaxTurnSeconds = 600;

    /// <summary>The version of the rules for duels on the older board. All versions for that board are negative.</summary>
    public const int OlderBoardRules = -1;

    /// <summary>
    /// The number of stones that wins a duel whose table doesn't say otherwise. On the older board, a lead of 30 wins too, but older versions of the game don't
    /// know that rule. Up to 30, that makes no difference, because a player with such a lead has also reached the target. Before you choose a higher target,
    /// decrease <see cref="OlderBoardRules"/> to exclude these versions.
    /// </summary>
    public const int DefaultTargetScore = 25;

    /// <summary>The time limit for a turn in duels whose table doesn't set one.</summary>
    public const int DefaultTurnSeconds = 20;

    public required string MatchId { get; init; }
    public required string Player1 { get; init; }
    public required string Player2 { get; init; }
    public required string StartingPlayer { get; init; }
    public int Rules { get; init; } = CurrentRules;

    /// <summary>The number of stones in each slot at the start. No pit is empty.</summary>
    public required int[] Board { get; init; }

    /// <summary>The stones that are added to each slot after a draw. Every pit gets some.</summary>
    public required int[] AfterDraw { get; init; }

    public string[] Boosts1 { get; init; } = [];
    public string[] Boosts2 { get; init; } = [];
    public int TargetScore { get; init; } = DefaultTargetScore;
    public float TurnSeconds { get; init; } = DefaultTurnSeconds;

    [JsonIgnore] public string[] Players => [Player1, Player2];

    [JsonIgnore] public bool IsForOlderBoard => AreForOlderBoard(Rules);

    /// <summary>Whether a match can be created from these terms. A server may send anything.</summary>
    [JsonIgnore] public bool ArePlayable =>
        Player1 != Player2
        && IsPlayer(StartingPlayer)
        && IsLayout(Board)
        && IsLayout(AfterDraw)
        && Boosts1.Length <= MaxBoosts
        && Boosts2.Length <= MaxBoosts
        && TargetScore > 0
        && TurnSeconds is > 0 and <= MaxTurnSeconds;

    /// <summary>
    /// Whether this version can referee a match with these rules. An update may have changed them since the match was
    /// arranged, and games can be newer or older than their server.
    /// </summary>
    public static bool AreRulesSupported(long rules) => rules is CurrentRules or OlderBoardRules;

    /// <summary>Whether these rules are for duels on the older board.</summary>
    public static bool AreForOlderBoard(long rules) => rules < 0;

    /// <param name="target">The target from a table.</param>
    /// <param name="isForOlderBoard">
    /// Whether to limit the target to the lead that wins on the older board. Then a player with that lead also wins in versions of the game that don't know
    /// this rule.
    /// </param>
    public static int FitTarget(int target, bool isForOlderBoard) => isForOlderBoard ? Math.Min(target, BoardVerdict.WinningLead) : target;

    public bool IsPlayer(string? id) => id == Player1 || id == Player2;

    public string GetOpponent(string player) => player == Player1 ? Player2 : Player1;

    /// <summary>Creates the match as this player sees it: pits 0 to 5 are their own.</summary>
    public MatchParameters CreateParameters(string player)
    {
        var isFirst = player == Player1;
        return new()
        {
            MatchId = MatchId,
            PlayerId = player,
            OpponentId = GetOpponent(player),
            StartingPlayerId = StartingPlayer,
            GameMode = GameModeType.PvP,
            PlayerMatchInventory = CreateInventory(isFirst ? Boosts1 : Boosts2),
            OpponentMatchInventory = CreateInventory(isFirst ? Boosts2 : Boosts1),
            RoundParameters = [new() { BoardLayout = CreateLayout(Board), TargetScore = TargetScore }],
            DrawAddStonesLayout = CreateLayout(AfterDraw),
            MatchModifiers =
            [
                new ExtraMoveModifier { EnableHints = true },
                new CaptureModifier { EnableHints = true },
                new BoostModifier(),
                new TimedModeModifier(TurnSeconds, DuelClock.ExtensionSeconds),
            ],
            Metadata = new PvPMatchMetadata(),
        };

        CustomBoardLayout CreateLayout(int[] stones) => new(isFirst ? stones : Seat.Rotate(stones));

        static MatchInventory CreateInventory(string[] boosts) =>
            new() { Items = [.. boosts.Select(static boost => new MatchInventoryItem { Id = boost, Count = 1 })] };
    }

    private static bool IsLayout(int[] stones) =>
        stones.Length == BoardStateData.SlotCount
        && Array.TrueForAll(stones, static count => count is >= 0 and <= MaxStones)
        && stones.Sum() <= MaxStones;

    /// <summary>Creates a fair random board: both players have the same row of pits, with 24 stones in each row.</summary>
    public static int[] CreateRandomBoard(System.Random random)
    {
        const int MovedStones = 3, MinStones = 2;
        int[] pits = [4, 4, 4, 4, 4, 4];
        for (var i = 0; i < MovedStones; i++)
        {
            var from = random.Next(pits.Length);
            var to = random.Next(pits.Length);
            if (pits[from] <= MinStones) continue;
            pits[from]--;
            pits[to]++;
        }
        return CreateFairBoard(pits);
    }

    /// <summary>Creates the stones that are added after a draw: one or two per pit, the same for both players.</summary>
    public static int[] CreateStonesAfterDraw(System.Random random)
    {
        int[] pits = [.. Enumerable.Range(0, BoardStateData.PitsPerSide).Select(_ => random.Next(1, 3))];
        return CreateFairBoard(pits);
    }

    /// <summary>Gives both sides the same pits, and empty stores.</summary>
    private static int[] CreateFairBoard(int[] pits) => [.. pits, 0, .. pits, 0];
}
