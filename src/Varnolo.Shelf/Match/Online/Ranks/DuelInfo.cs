using Varnolo.Match.Online.Identity;
using Varnolo.Online.Realtime;

namespace Varnolo.Match.Online.Ranks;

/// <summary>How far a player has climbed, as a record that stores itself.</summary>
internal sealed class DuelInfo : SelfSerializer
{
    public long rank;

    public void BuildFrom(DuelPlayer player) => rank = player.rank;
}

/// <summary>Where a leaderboard outside the cloud would be told of a player and asked for his place.</summary>
internal sealed record LeaderboardApiUrls(string UpdatePlayerUrl = "", string GetPlayerGlobalUrl = "", string GetPlayerCountryUrl = "");
