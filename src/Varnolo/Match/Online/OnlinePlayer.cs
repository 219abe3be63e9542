using Varnolo.Online.Kinnet;

namespace Varnolo.Match.Online;

/// <summary>What the community sees of a player.</summary>
public sealed class OnlinePlayer : User
{
    public string? name;
    public int rank;
}

/// <summary>A player with what only his own game reads.</summary>
public sealed class ExtendedOnlinePlayer : ExtendedUser<OnlinePlayer>
{
    /// <summary>The ids of the wares that he wears.</summary>
    public string[] look = [];
}
