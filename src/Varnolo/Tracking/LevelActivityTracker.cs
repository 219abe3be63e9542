using System.Diagnostics;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>Counts what both sides do in the current game and its rounds, for the report at the end of each round.</summary>
public sealed class LevelActivityTracker
{
    private long _roundStart = Stopwatch.GetTimestamp();
    private bool _isRoundBased;

    public string GameId { get; private set; } = "";

    /// <summary>"saga", "pvp", "streak" or an empty string.</summary>
    public string GameMode { get; private set; } = "";

    /// <summary>The perks and boosts that the local player has used in the game.</summary>
    public PowerupCount Powerups { get; } = new();

    /// <summary>Whether the player continued after a defeat by paying gems.</summary>
    public bool KeptPlayingUsingGems { get; set; }

    /// <summary>Whether the player continued after a defeat by watching an advert, a "rewarded video".</summary>
    public bool KeptPlayingUsingRv { get; set; }

    public int RoundNumber { get; private set; } = 1;

    /// <summary>The length of the round so far, in whole seconds. Not affected by changes to the system's clock.</summary>
    public long RoundDuration => (long)Stopwatch.GetElapsedTime(_roundStart).TotalSeconds;

    /// <summary>Whether the local player made the first move of the round. Also true before the first move.</summary>
    public bool FirstMove { get; private set; } = true;

    /// <summary>The number of moves in the round.</summary>
    public int PlayerMoves { get; private set; }
    public int OpponentMoves { get; private set; }

    /// <summary>The number of stones in the local player's store.</summary>
    public int RoundScore { get; private set; }

    /// <summary>Like <see cref="Powerups"/>, but only for the round. Empty if the game isn't played in rounds.</summary>
    public PowerupCount RoundPowerups { get; } = new();

    /// <param name="gameType">The name of the game's type, for example "Saga".</param>
    public void Start(string? gameId, string gameType, bool isRoundBased)
    {
        GameId = gameId ?? "";
        SetGameMode(gameType);
        _isRoundBased = isRoundBased;
        FirstMove = true;
        KeptPlayingUsingGems = false;
        KeptPlayingUsingRv = false;
        Powerups.Clear();
        StartRound(1);
    }

    public void StartNextRound() => StartRound(RoundNumber + 1);

    public void SetGameMode(string gameType)
    {
        GameMode = gameType switch
        {
            "Saga" => "saga",
            "PvP" => "pvp",
            "StreakMode" => "streak",
            _ => "",
        };
    }

    /// <param name="storeCount">The number of stones in that side's store after the move.</param>
    public void CountMove(bool isLocalPlayer, int storeCount)
    {
        if (PlayerMoves + OpponentMoves == 0) FirstMove = isLocalPlayer;
        if (isLocalPlayer) PlayerMoves++;
        else OpponentMoves++;
        RecordScore(isLocalPlayer, storeCount);
    }

    /// <summary>Remembers the local player's score. Ignores the opponent's, which isn't reported.</summary>
    public void RecordScore(bool isLocalPlayer, int storeCount)
    {
        if (isLocalPlayer) RoundScore = storeCount;
    }

    /// <summary>Counts a perk or boost that the local player has used.</summary>
    public void CountActivation(string powerupId, bool isPerk)
    {
        Powerups.Count(powerupId, isPerk);
        if (_isRoundBased) RoundPowerups.Count(powerupId, isPerk);
    }

    public string GetGameOutcomeString(bool isWinner)
    {
        var outcome = isWinner ? "win" : "loss";
        if (KeptPlayingUsingGems) return $"{outcome}_keepPlayingGems";
        if (KeptPlayingUsingRv) return $"{outcome}_keepPlayingRV";
        return outcome;
    }

    /// <summary>Returns the parameters for the report at the end of a round.</summary>
    internal AnalyticsParameter[] DescribeRound(bool isWinner, string? perk) =>
    [
        (Parameter.GameId, GameId),
        (Parameter.GameMode, GameMode),
        (Parameter.RoundOutcome, GetGameOutcomeString(isWinner)),
        (Parameter.RoundScore, RoundScore),
        (Parameter.PerkEquipped, perk),
        (Parameter.PerkActivatedCount, RoundPowerups.Perks),
        (Parameter.BoostsActivated, TrackingCatalogue.Counts(RoundPowerups.Boosts)),
        (Parameter.FirstMove, FirstMove),
        (Parameter.MapLevel, 0),
        (Parameter.RoundMoves, PlayerMoves),
        (Parameter.RoundMoveOpp, OpponentMoves),
        (Parameter.RoundDurationS, RoundDuration),
        (Parameter.RoundNumber, RoundNumber),
    ];

    private void StartRound(int number)
    {
        RoundNumber = number;
        _roundStart = Stopwatch.GetTimestamp();
        PlayerMoves = 0;
        OpponentMoves = 0;
        RoundScore = 0;
        RoundPowerups.Clear();
    }
}
