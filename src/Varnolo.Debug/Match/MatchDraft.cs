/*
 * Holds the settings of a test match while they are edited and turns them into the engine's
 * MatchParameters. The fields are plain mutable state that takes any number, and Build applies the
 * limits when the match is created. Build makes the match-wide modifiers and inventories itself
 * and calls BuildRound once per round, which picks the board layout from Layout and the bot
 * modifiers from Mode. Each bot side has its own BotDraft, which becomes the configuration of a
 * round modifier.
 */
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;

namespace Varnolo.Debug.Match;

internal enum DraftLayout { Classic, Custom, Random }

/// <summary>Match parameters that a developer edits on the screen.</summary>
internal sealed class MatchDraft
{
    private const int DefaultTarget = 25, DefaultStones = 4, KeepPlayingStones = 22;

    public static readonly string[] Modes = [GameModeType.Local, GameModeType.PvE, GameModeType.PvP, GameModeType.Bot];

    public string PlayerId = "Player1", OpponentId = "Player2", StartingPlayerId = "Player1";
    public string PlayerStoneSkin = "default", OpponentStoneSkin = "silver", BoardSkin = "default", Mode = GameModeType.Local;
    public int Rounds = 1, TargetScore = DefaultTarget, MinStones = 3, MaxStones = 6;
    public bool KeepsPlaying = true;
    /// <summary>
    /// Starts as Classic, the enum's zero value.
    /// </summary>
    public DraftLayout Layout;
    /// <summary>
    /// Indexed by board slot, stores included. Only the Custom layout reads it.
    /// </summary>
    public readonly int[] SlotStoneCounts = new int[BoardStateData.SlotCount];
    /// <summary>
    /// The first entry drives the bot in PvE and the player's side in Bot mode. The second is read
    /// only in Bot mode, for the opponent's side.
    /// </summary>
    public readonly BotDraft[] Bots = [new(), new()];

    /// <summary>The number of each item that both players have.</summary>
    public readonly OrderedDictionary<string, int> Inventory = new()
    {
        [BoostType.Incinerate] = 2,
        [BoostType.BackOne] = 2,
        [BoostType.Swap] = 2,
        [BoostType.TakeOne] = 1,
        [BoostType.KeepPlayingToken] = 3,
    };

    public MatchDraft() => ResetCustomBoardToDefault();

    /// <summary>The number of sides that a bot plays in the selected mode.</summary>
    public int BotCount => Mode switch
    {
        GameModeType.Bot => 2,
        GameModeType.PvE => 1,
        _ => 0,
    };

    public void ResetCustomBoardToDefault()
    {
        // Stores start empty and pits get 4 stones, the same number that BuildRound gives to the
        // Classic layout.
        for (var slot = 0; slot < SlotStoneCounts.Length; slot++)
            SlotStoneCounts[slot] = slot is BoardStateData.PlayerStore or BoardStateData.OpponentStore ? 0 : DefaultStones;
    }

    /// <summary>
    /// Writes the corrected stone limits back to the draft, then builds new objects on each call.
    /// Rounds below 1 still give one round, and the draft itself keeps the number that was entered.
    /// </summary>
    public MatchParameters Build()
    {
        // Also correct these numbers on the screen.
        MinStones = Math.Max(0, MinStones);
        MaxStones = Math.Max(0, MaxStones);
        // Without a boost modifier, neither player could use the boosts in their inventory.
        List<IMatchModifier> modifiers = [new AlternatingStartingPlayerModifier(), new BoostModifier()];
        if (KeepsPlaying) modifiers.Add(new KeepPlayingModifier { AddStonesLayout = new DistributedBoardLayout(KeepPlayingStones) });
        return new MatchParameters
        {
            PlayerId = PlayerId,
            OpponentId = OpponentId,
            StartingPlayerId = StartingPlayerId,
            GameMode = Mode,
            PlayerStoneSkin = PlayerStoneSkin,
            OpponentStoneSkin = OpponentStoneSkin,
            BoardSkin = BoardSkin,
            PlayerMatchInventory = BuildInventory(),
            OpponentMatchInventory = BuildInventory(),
            MatchModifiers = modifiers,
            DrawAddStonesLayout = new RandomBoardLayout(minStoneCount: 0, maxStoneCount: 3),
            RoundParameters = [.. Enumerable.Range(0, Math.Max(1, Rounds)).Select(_ => BuildRound())],
        };
    }

    /// <summary>
    /// A target score below 1 becomes 25, and negative custom counts become 0. The random limits
    /// may be entered in either order: a minimum of 6 and a maximum of 3 give a range from 3 to 6.
    /// Modes without bots get no round modifiers.
    /// </summary>
    private RoundParameters BuildRound() => new()
    {
        TargetScore = TargetScore >= 1 ? TargetScore : DefaultTarget,
        BoardLayout = Layout switch
        {
            DraftLayout.Custom => new CustomBoardLayout([.. SlotStoneCounts.Select(static count => Math.Max(0, count))]),
            DraftLayout.Random => new RandomBoardLayout(Math.Min(MinStones, MaxStones), Math.Max(MinStones, MaxStones)),
            _ => new ClassicBoardLayout(DefaultStones),
        },
        RoundModifiers = Mode switch
        {
            GameModeType.PvE => [new() { Name = RoundModifierType.AI, ModifierConfig = Bots[0].Build() }],
            GameModeType.Bot =>
            [
                new() { Name = RoundModifierType.AIPlayerBot, ModifierConfig = Bots[0].Build() },
                new() { Name = RoundModifierType.AIOpponentBot, ModifierConfig = Bots[1].Build() },
            ],
            _ => [],
        },
    };

    /// <summary>
    /// Items with a count below 1 are left out instead of being listed with zero. Build calls this
    /// once per player, so the two inventories share no item objects.
    /// </summary>
    private MatchInventory BuildInventory() => new()
    {
        Items = [.. Inventory.Where(static item => item.Value >= 1).Select(static item => new MatchInventoryItem { Id = item.Key, Count = item.Value })],
    };
}

internal sealed class BotDraft
{
    /// <summary>The profile's name. Empty if there are no profiles.</summary>
    public string Profile = "";
    public int MinWait = 1, MaxWait = 5, SearchDepth, MinDifficulty, MaxDifficulty = 3;

    public AIConfig Build() => new()
    {
        MinimumWaitSeconds = MinWait,
        MaximumWaitSeconds = MaxWait,
        SearchDepthOverride = SearchDepth,
        BotProfile = Profile == "" ? null : Profile,
        MinBotDifficulty = MinDifficulty,
        MaxBotDifficulty = MaxDifficulty,
    };
}
