using Varnolo.Online.Kinnet;

namespace Varnolo.Match.Online;

/// <summary>A player's public data, which other players can see.</summary>
public sealed class OnlinePlayer : User
{
    public string? name;
    public int rank;
}

/// <summary>A player with the data that only their own game reads.</summary>
public sealed class ExtendedOnlinePlayer : ExtendedUser<OnlinePlayer>
{
    /// <summary>The IDs of the items that the player wears.</summary>
    public string[] look = [];
}
