using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Games;

/// <summary>How one side of a game did.</summary>
/// <param name="Score">The stones in the store.</param>
public readonly record struct PlayerGameResult(Profile? Profile, int MovesMade, int PowerupsUsed, int Score, float RankValue, Rank Rank)
{
    public int RoundsWon { get; init; }
}

/// <summary>How a game ended.</summary>
public sealed record GameResults
{
    /// <summary>What the game was played with.</summary>
    public GameParameters Parameters { get; init; } = new();
    public int StartingPlayer { get; init; }

    /// <summary>The stars that the player had on the level before.</summary>
    public Rank StartRank { get; init; }

    /// <summary>The stones that would have won in the end; 0 where none did.</summary>
    public int Target { get; init; }

    /// <summary>The last round, from 1.</summary>
    public int Round { get; init; } = 1;

    /// <summary>Negative when they were lost.</summary>
    public int TrophiesEarned { get; init; }
    public int CoinsEarned { get; init; }
    public PlayerGameResult Winner { get; init; }
    public List<PlayerGameResult> Losers { get; init; } = [];
    public bool IsForfeited { get; init; }
    public bool IsDisconnected { get; init; }

    /// <summary>Whoever has lost had let too many turns pass.</summary>
    public bool IsTimedOut { get; init; }
    public PlayerGameResult? Forfeiter { get; init; }
    public int NumberOfTurns { get; init; }

    /// <summary>In seconds.</summary>
    public float TimeTaken { get; init; }
    public List<Prize> Prizes { get; init; } = [];

    public bool IsWinner(Profile profile) => Winner.Profile == profile;

    public bool IsLoser(Profile profile) => Losers.Exists(loser => loser.Profile == profile);

    /// <summary>An empty result for who took no part.</summary>
    public PlayerGameResult GetPlayerGameResult(Profile profile) => IsWinner(profile) ? Winner : Losers.Find(loser => loser.Profile == profile);

    /// <summary>Whoever is not the local player.</summary>
    public Profile? GetOpponentProfile() =>
        Winner.Profile is PlayerProfile ? Losers.Find(static loser => loser.Profile is not PlayerProfile).Profile : Winner.Profile;

    public T? GetOpponentProfile<T>() where T : Profile => GetOpponentProfile() as T;

    /// <summary>By how much the winner beat the best loser.</summary>
    public float GetMinScoreDifference() => Winner.Score - Losers.Aggregate(0, static (most, loser) => Math.Max(most, loser.Score));
}
