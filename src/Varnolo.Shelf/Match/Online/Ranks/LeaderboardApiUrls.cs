namespace Varnolo.Match.Online.Ranks;

/// <summary>The addresses of an external leaderboard, for updating a player and retrieving their position.</summary>
internal sealed record LeaderboardApiUrls(string UpdatePlayerUrl = "", string GetPlayerGlobalUrl = "", string GetPlayerCountryUrl = "");
