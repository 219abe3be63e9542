using Varnolo.Match.Online.Identity;
using Varnolo.Online.Realtime;

namespace Varnolo.Match.Online.Ranks;

/// <summary>A player's rank, as a record that serialises itself.</summary>
internal sealed class DuelInfo : SelfSerializer
{
    public long rank;

    public void BuildFrom(DuelPlayer player) => rank = player.rank;
}

/// <summary>The addresses of an external leaderboard, for updating a player and retrieving their position.</summary>
internal sealed record LeaderboardApiUrls(string UpdatePlayerUrl = "", string GetPlayerGlobalUrl = "", string GetPlayerCountryUrl = "");
