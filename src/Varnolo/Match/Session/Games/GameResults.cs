using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Games;

/// <summary>The result of one side of a game.</summary>
/// <param name="Score">The number of stones in the store.</param>
public readonly record struct PlayerGameResult(Profile? Profile, int MovesMade, int PowerupsUsed, int Score, float RankValue, Rank Rank)
{
    public int RoundsWon { get; init; }
}

public sealed record GameResults
{
    public GameParameters Parameters { get; init; } = new();
    public int StartingPlayer { get; init; }

    /// <summary>How many stars the player had on the level before this game.</summary>
    public Rank StartRank { get; init; }

    /// <summary>The number of stones needed to win, as it was at the end of the game, or 0 if there was no target.</summary>
    public int Target { get; init; }

    /// <summary>The number of the last round, starting from 1.</summary>
    public int Round { get; init; } = 1;

    /// <summary>The change in the player's trophies, which is negative for a loss.</summary>
    public int TrophiesEarned { get; init; }
    public int CoinsEarned { get; init; }
    public PlayerGameResult Winner { get; init; }
    public List<PlayerGameResult> Losers { get; init; } = [];
    public bool IsForfeited { get; init; }
    public bool IsDisconnected { get; init; }

    /// <summary>Whether the loser lost by letting too many turns time out.</summary>
    public bool IsTimedOut { get; init; }
    public PlayerGameResult? Forfeiter { get; init; }
    public int NumberOfTurns { get; init; }

    /// <summary>How long the game took, in seconds.</summary>
    public float TimeTaken { get; init; }
    public List<Prize> Prizes { get; init; } = [];

    public bool IsWinner(Profile profile) => Winner.Profile == profile;

    public bool IsLoser(Profile profile) => Losers.Exists(loser => loser.Profile == profile);

    /// <summary>Returns the result of one player, which is empty if they didn't take part.</summary>
    public PlayerGameResult GetPlayerGameResult(Profile profile) => IsWinner(profile) ? Winner : Losers.Find(loser => loser.Profile == profile);

    /// <summary>Returns the profile of the player who isn't the local one.</summary>
    public Profile? GetOpponentProfile() =>
        Winner.Profile is PlayerProfile ? Losers.Find(static loser => loser.Profile is not PlayerProfile).Profile : Winner.Profile;

    public T? GetOpponentProfile<T>() where T : Profile => GetOpponentProfile() as T;
}
