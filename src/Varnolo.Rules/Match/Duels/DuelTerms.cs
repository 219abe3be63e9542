using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;

namespace Varnolo.Match.Duels;

/// <summary>
/// All that is settled before two people play: who they are, and whatever chance decides. Referee and both players make
/// the same match of it. Boards are written as the first player sees them.
/// </summary>
public sealed record DuelTerms
{
    /// <summary>Raised with every change after which the same moves could lead to another board.</summary>
    public const int CurrentRules = 1;

    /// <summary>Games that don't say by which ones they play are as old as these.</summary>
    public const int FirstRules = 1;

    /// <summary>So many different ones a player brings at most.</summary>
    public const int MostBoosts = 4;

    /// <summary>Drawn boards hold half as many. Each stone is a picture, and a sow goes from one to the next.</summary>
    private const int MostStones = 100;

    public const float LongestTurn = 600;

    /// <summary>The same for duels on the older board, all of whose rules lie below 0.</summary>
    public const int OlderBoardRules = -1;

    /// <summary>
    /// What duels go by where no table says it. On the older board a lead of 30 stones wins, too, which older games
    /// don't know: whoever raises the target beyond it must lower <see cref="OlderBoardRules"/>.
    /// </summary>
    public const int UsualTargetScore = 25, UsualTurnSeconds = 20;

    public required string MatchId { get; init; }
    public required string Player1 { get; init; }
    public required string Player2 { get; init; }
    public required string StartingPlayer { get; init; }
    public int Rules { get; init; } = CurrentRules;

    /// <summary>The stones of each slot at the start; no pit is empty.</summary>
    public required int[] Board { get; init; }

    /// <summary>The stones that come onto the board after a draw; no pit stays empty.</summary>
    public required int[] AfterDraw { get; init; }

    public string[] Boosts1 { get; init; } = [];
    public string[] Boosts2 { get; init; } = [];
    public int TargetScore { get; init; } = UsualTargetScore;
    public float TurnSeconds { get; init; } = UsualTurnSeconds;

    [JsonIgnore] public string[] Players => [Player1, Player2];

    [JsonIgnore] public bool IsForOlderBoard => Rules < 0;

    /// <summary>Whether a match can be made of them. A server may send anything.</summary>
    [JsonIgnore] public bool ArePlayable =>
        Player1 != Player2
        && IsPlayer(StartingPlayer)
        && IsLayout(Board)
        && IsLayout(AfterDraw)
        && Boosts1.Length <= MostBoosts
        && Boosts2.Length <= MostBoosts
        && TargetScore > 0
        && TurnSeconds is > 0 and <= LongestTurn;

    /// <summary>Whether this version can judge by them. An update may have changed them since both sat down, and games may be newer or older than their server.</summary>
    public static bool AreKnown(long rules) => rules is CurrentRules or OlderBoardRules;

    /// <param name="target">As a table has it.</param>
    /// <param name="isForOlderBoard">Games there may not know that such a lead wins, too, so the target stays within it.</param>
    public static int FitTarget(int target, bool isForOlderBoard) => isForOlderBoard ? Math.Min(target, BoardVerdict.WinningLead) : target;

    public bool IsPlayer(string? id) => id == Player1 || id == Player2;

    public string OtherOf(string player) => player == Player1 ? Player2 : Player1;

    /// <summary>The match as this player sits at it: pits 0 to 5 are the own ones.</summary>
    public MatchParameters CreateParameters(string player)
    {
        var isFirst = player == Player1;
        return new()
        {
            MatchId = MatchId,
            PlayerId = player,
            OpponentId = OtherOf(player),
            StartingPlayerId = StartingPlayer,
            GameMode = GameModeType.PvP,
            PlayerMatchInventory = Carry(isFirst ? Boosts1 : Boosts2),
            OpponentMatchInventory = Carry(isFirst ? Boosts2 : Boosts1),
            RoundParameters = [new() { BoardLayout = Lay(Board), TargetScore = TargetScore }],
            DrawAddStonesLayout = Lay(AfterDraw),
            MatchModifiers =
            [
                new ExtraMoveModifier(),
                new CaptureModifier(),
                new BoostModifier(),
                new TimedModeModifier(TurnSeconds, DuelClock.ExtensionSeconds),
            ],
            Metadata = new PvPMatchMetadata(),
        };

        CustomBoardLayout Lay(int[] stones) => new(isFirst ? stones : Seat.Turn(stones));

        static MatchInventory Carry(string[] boosts) => new() { Items = [.. boosts.Select(static boost => new MatchInventoryItem { Id = boost, Count = 1 })] };
    }

    private static bool IsLayout(int[] stones) =>
        stones.Length == BoardStateData.SlotCount && Array.TrueForAll(stones, static count => count is >= 0 and <= MostStones) && stones.Sum() <= MostStones;

    /// <summary>Draws a fair board: each pit holds as much as the one across, and both sides together as much as four in every pit.</summary>
    public static int[] DrawBoard(System.Random random)
    {
        int[] pits = [4, 4, 4, 4, 4, 4];
        for (var moved = 0; moved < 3; moved++)
        {
            var from = random.Next(6);
            var to = random.Next(6);
            if (pits[from] > 2) (pits[from], pits[to]) = from == to ? (pits[from], pits[to]) : (pits[from] - 1, pits[to] + 1);
        }
        return [.. pits, 0, .. pits, 0];
    }

    /// <summary>Draws what comes onto the board after a draw: one or two stones for each pit, as many as across.</summary>
    public static int[] DrawAddition(System.Random random)
    {
        int[] pits = [.. Enumerable.Range(0, 6).Select(_ => random.Next(1, 3))];
        return [.. pits, 0, .. pits, 0];
    }
}

/// <summary>Each player sits at pits 0 to 5, so what one writes the other turns by half the board.</summary>
public static class Seat
{
    private const int Half = BoardStateData.SlotCount / 2;

    public static int Turn(int slot) => (slot + Half) % BoardStateData.SlotCount;

    public static int[] Turn(int[] slots) => [.. slots[Half..], .. slots[..Half]];
}
