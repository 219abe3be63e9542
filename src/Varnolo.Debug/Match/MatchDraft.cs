using Varnolo.Match.Ai;
using Varnolo.Match.Engine;

namespace Varnolo.Debug.Match;

internal enum DraftLayout { Classic, Custom, Random }

/// <summary>Match parameters that a developer edits on the screen.</summary>
internal sealed class MatchDraft
{
    private const int DefaultTarget = 25, DefaultStones = 4, KeepPlayingStones = 22;

    public static readonly string[] Modes = [GameModeType.Local, GameModeType.PvE, GameModeType.PvP, GameModeType.Bot];
    public static readonly string[] InventoryTypes = [BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne, BoostType.KeepPlayingToken];

    public string PlayerId = "Player1", OpponentId = "Player2", StartingPlayerId = "Player1";
    public string PlayerStoneSkin = "default", OpponentStoneSkin = "silver", BoardSkin = "default";
    public int Rounds = 1, TargetScore = DefaultTarget, Mode, MinStones = 3, MaxStones = 6;
    public bool KeepsPlaying = true;
    public DraftLayout Layout;
    public readonly int[] SlotStoneCounts = new int[BoardStateData.SlotCount], Inventory = [2, 2, 2, 1, 3];
    public readonly BotDraft[] Bots = [new(), new()];

    public MatchDraft() => ResetCustomBoardToDefault();

    /// <summary>The number of sides that a bot plays in the selected mode.</summary>
    public int BotCount => Modes[Mode] switch
    {
        GameModeType.Bot => 2,
        GameModeType.PvE => 1,
        _ => 0,
    };

    public void ResetCustomBoardToDefault()
    {
        for (var slot = 0; slot < SlotStoneCounts.Length; slot++)
            SlotStoneCounts[slot] = slot is BoardStateData.PlayerStore or BoardStateData.OpponentStore ? 0 : DefaultStones;
    }

    /// <param name="profiles">The names of the profiles that the bots can have.</param>
    public MatchParameters Build(string[] profiles)
    {
        // Also correct these numbers on the screen.
        MinStones = Math.Max(0, MinStones);
        MaxStones = Math.Max(0, MaxStones);
        List<IMatchModifier> modifiers = [new AlternatingStartingPlayerModifier()];
        if (KeepsPlaying) modifiers.Add(new KeepPlayingModifier { AddStonesLayout = new DistributedBoardLayout(KeepPlayingStones) });
        return new MatchParameters
        {
            PlayerId = PlayerId,
            OpponentId = OpponentId,
            StartingPlayerId = StartingPlayerId,
            GameMode = Modes[Mode],
            PlayerStoneSkin = PlayerStoneSkin,
            OpponentStoneSkin = OpponentStoneSkin,
            BoardSkin = BoardSkin,
            PlayerMatchInventory = BuildInventory(),
            OpponentMatchInventory = BuildInventory(),
            MatchModifiers = modifiers,
            DrawAddStonesLayout = new RandomBoardLayout(minStoneCount: 0, maxStoneCount: 3),
            RoundParameters = [.. Enumerable.Range(0, Math.Max(1, Rounds)).Select(_ => BuildRound(profiles))],
        };
    }

    private RoundParameters BuildRound(string[] profiles) => new()
    {
        TargetScore = TargetScore >= 1 ? TargetScore : DefaultTarget,
        BoardLayout = Layout switch
        {
            DraftLayout.Custom => new CustomBoardLayout([.. SlotStoneCounts.Select(static count => Math.Max(0, count))]),
            DraftLayout.Random => new RandomBoardLayout(Math.Min(MinStones, MaxStones), Math.Max(MinStones, MaxStones)),
            _ => new ClassicBoardLayout(DefaultStones),
        },
        RoundModifiers = Modes[Mode] switch
        {
            GameModeType.PvE => [new() { Name = RoundModifierType.AI, ModifierConfig = Bots[0].Build(profiles) }],
            GameModeType.Bot =>
            [
                new() { Name = RoundModifierType.AIPlayerBot, ModifierConfig = Bots[0].Build(profiles) },
                new() { Name = RoundModifierType.AIOpponentBot, ModifierConfig = Bots[1].Build(profiles) },
            ],
            _ => [],
        },
    };

    private MatchInventory BuildInventory() => new()
    {
        Items = [.. InventoryTypes.Select((type, i) => new MatchInventoryItem { Id = type, Count = Inventory[i] }).Where(static item => item.Count >= 1)],
    };
}

internal sealed class BotDraft
{
    public int Profile, MinWait = 1, MaxWait = 5, SearchDepth, MinDifficulty, MaxDifficulty = 3;

    public AIConfig Build(string[] profiles) => new()
    {
        MinimumWaitSeconds = MinWait,
        MaximumWaitSeconds = MaxWait,
        SearchDepthOverride = SearchDepth,
        BotProfile = profiles.ElementAtOrDefault(Profile),
        MinBotDifficulty = MinDifficulty,
        MaxBotDifficulty = MaxDifficulty,
    };
}
