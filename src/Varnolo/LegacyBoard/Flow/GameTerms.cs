using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Session.Stars;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>All rules and settings of a game on the older board, including those for the bot.</summary>
internal sealed record GameTerms
{
    /// <summary>The range of the random number of stones in pits whose number isn't defined.</summary>
    private const int MinRandomStones = 3, MaxRandomStones = 5;

    public required MatchConfig Match { get; init; }

    /// <summary>The connection to the opponent's machine, or null if both play on this one.</summary>
    public INetworkInterface<BoardMove>? Network { get; init; }

    /// <summary>The stones in the players' pits at the start of the first rounds. All later rounds start with those in <see cref="Match"/>.</summary>
    public IReadOnlyList<(int[]? Player1, int[]? Player2)> EarlierBoards { get; init; } = [];
    public int Rounds { get; init; } = 1;
    public bool HasCaptures { get; init; } = true;
    public bool HasFreeTurns { get; init; } = true;
    public float TimePerTurn { get; init; }
    public float OpponentTimeBuffer { get; init; }
    public float TimeExtension { get; init; }

    /// <summary>
    /// The range of the delay before another automatic move in the same turn, in seconds. Meanwhile, the player can take over.
    /// </summary>
    public (float Min, float Max) AutoMoveDelay { get; init; }
    public required AiTerms Ai { get; init; }
    public int BoostUsageDifficultyReduce { get; init; }
    public int KeepPlayingDifficultyReduce { get; init; }

    /// <summary>The points needed for stars, or null in a game without stars.</summary>
    public LevelBasedScoringConfig? Stars { get; init; }
    public Func<string, PowerupTerms?> FindPowerup { get; init; } = BoardRules.FindFixedTerms;

    /// <summary>The stone types of player 1 and player 2.</summary>
    public string[] StoneNames { get; init; } = [BallCollection.Pebble, BallCollection.Pebble];

    /// <summary>Creates the board for the start of a round.</summary>
    public BoardState CreateBoard(int round)
    {
        var (pits1, pits2) = round < EarlierBoards.Count ? EarlierBoards[round] : (Match.Player1SlotDesign, Match.Player2SlotDesign);
        return new(
            ActivePlayerId: FindStartingPlayer(round),
            Player1Slots: CreateSide(pits1, Match.Player1Store, StoneNames[0]),
            Player2Slots: CreateSide(pits2, Match.Player2Store, StoneNames[1]),
            StateUpdateCounter: 0);
    }

    /// <summary>Returns who begins a round. The players take turns.</summary>
    private string? FindStartingPlayer(int round)
    {
        var firstPlayerId = Match.StartingPlayerId ?? Match.Player1Id;
        if (round % 2 == 0) return firstPlayerId;
        return firstPlayerId == Match.Player1Id ? Match.Player2Id : Match.Player1Id;
    }

    /// <param name="design">The number of stones in each pit. If it's missing or negative, it's random. Online, both machines draw the same numbers.</param>
    private static BoardStatePlayerSlots CreateSide(int[]? design, int store, string stoneName)
    {
        var pits = new int[BoardState.PitsPerSide];
        for (var pit = 0; pit < pits.Length; pit++)
        {
            var isDefined = pit < design?.Length && design[pit] >= 0;
            pits[pit] = isDefined ? design![pit] : Random.Range(MinRandomStones, MaxRandomStones + 1);
        }
        return BoardStatePlayerSlots.Of(pits, store, stoneName);
    }
}
