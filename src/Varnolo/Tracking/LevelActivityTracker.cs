using System.Diagnostics;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>Counts what both sides do in the current game and its rounds, for the report at the end of each round.</summary>
public sealed class LevelActivityTracker
{
    private readonly OrderedDictionary<string, int> _boosters = [];
    private readonly OrderedDictionary<string, int> _roundBoosters = [];
    private long _roundStart = Stopwatch.GetTimestamp();
    private bool _isRoundBased;

    public string GameId { get; private set; } = "";

    /// <summary>"saga", "pvp", "streak" or nothing.</summary>
    public string GameMode { get; private set; } = "";
    public int PlayerMoves { get; private set; }
    public int OpponentMoves { get; private set; }

    /// <summary>Whether the local player made the first move of the round.</summary>
    public bool FirstMove { get; private set; } = true;
    public int RoundNumber { get; private set; } = 1;

    /// <summary>The stones in the local player's store.</summary>
    public int RoundScore { get; private set; }
    public int PerkCount { get; private set; }
    public int RoundPerkCount { get; private set; }
    public IReadOnlyDictionary<string, int> Boosters => _boosters;
    public IReadOnlyDictionary<string, int> RoundBoosters => _roundBoosters;

    /// <summary>The player paid to go on after a defeat.</summary>
    public bool KeptPlayingUsingGems { get; set; }
    public bool KeptPlayingUsingRv { get; set; }

    /// <summary>Whole seconds, whatever happens to the system's clock meanwhile.</summary>
    private long RoundDuration => (long)Stopwatch.GetElapsedTime(_roundStart).TotalSeconds;

    /// <param name="gameType">The name of the game's type, as "Saga".</param>
    public void Start(string? gameId, string gameType, bool isRoundBased)
    {
        StartRound(1);
        (GameId, GameMode, _isRoundBased) = (gameId ?? "", SetGameMode(gameType), isRoundBased);
        (PerkCount, FirstMove, KeptPlayingUsingGems, KeptPlayingUsingRv) = (0, true, false, false);
        _boosters.Clear();
    }

    public void StartNextRound() => StartRound(RoundNumber + 1);

    public static string SetGameMode(string gameType) => gameType switch
    {
        "Saga" => "saga",
        "PvP" => "pvp",
        "StreakMode" => "streak",
        _ => "",
    };

    /// <param name="storeCount">The stones in the mover's store afterwards.</param>
    public void CountMove(bool isLocalPlayer, int storeCount)
    {
        if (PlayerMoves + OpponentMoves == 0) FirstMove = isLocalPlayer;
        if (isLocalPlayer) PlayerMoves++;
        else OpponentMoves++;
        RecordScore(isLocalPlayer, storeCount);
    }

    public void RecordScore(bool isLocalPlayer, int storeCount)
    {
        if (isLocalPlayer) RoundScore = storeCount;
    }

    /// <summary>Counts a perk or a boost that the local player has used.</summary>
    public void CountActivation(string powerupId, bool isPerk)
    {
        if (isPerk) PerkCount++;
        else Count(_boosters);
        if (!_isRoundBased) return;
        if (isPerk) RoundPerkCount++;
        else Count(_roundBoosters);

        void Count(OrderedDictionary<string, int> boosters) => boosters[powerupId] = boosters.GetValueOrDefault(powerupId) + 1;
    }

    public string GetGameOutcomeString(bool isWinner) =>
        (isWinner ? "win" : "loss") + (KeptPlayingUsingGems ? "_keepPlayingGems" : KeptPlayingUsingRv ? "_keepPlayingRV" : "");

    internal AnalyticsParameter[] Report(bool isWinner, string? perk) =>
    [
        (P.GameId, GameId),
        (P.GameMode, GameMode),
        (P.RoundOutcome, GetGameOutcomeString(isWinner)),
        (P.RoundScore, RoundScore),
        (P.PerkEquipped, perk),
        (P.PerkActivatedCount, RoundPerkCount),
        (P.BoostsActivated, TrackingCatalogue.Counts(_roundBoosters)),
        (P.FirstMoveIf, FirstMove),
        (P.MapLevel, 0),
        (P.RoundMoves, PlayerMoves),
        (P.RoundMoveOpp, OpponentMoves),
        (P.RoundDurationS, RoundDuration),
        (P.RoundNumber, RoundNumber),
    ];

    private void StartRound(int number)
    {
        (RoundNumber, _roundStart) = (number, Stopwatch.GetTimestamp());
        (PlayerMoves, OpponentMoves, RoundPerkCount, RoundScore) = (0, 0, 0, 0);
        _roundBoosters.Clear();
    }
}
