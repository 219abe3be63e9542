using Varnolo.Online.Realtime;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online.Identity;

/// <summary>The player's public record, which opponents in duels see. Its fields are stored under their names.</summary>
public class DuelPlayer : PlayerInfo
{
    public string? username;

    /// <summary>The stored form of <see cref="Rank"/>.</summary>
    public long rank;

    /// <summary>The highest <see cref="Rank"/> that the player has ever had.</summary>
    public long maxRank;

    public string[] lookWares = [];
    public string[] balls = [];
    public string[] powerups = [];
    public string? backdrop;

    /// <summary>Colours as eight hexadecimal digits, by trait name.</summary>
    public Dictionary<string, object> traits = [];

    /// <summary>The local player's record, or null before their identity has been built.</summary>
    public static DuelPlayer? Self => MultiplayerManager.Instance?.Identity.Self;

    /// <summary>The player's number of trophies. Setting it also updates <see cref="maxRank"/>.</summary>
    public int Rank
    {
        get => unchecked((int)rank);
        set
        {
            rank = value;
            maxRank = Math.Max(maxRank, rank);
        }
    }

    public void GenerateFromProfile(PlayerProfile player, MultiplayerIdentity identity)
    {
        var look = player.GetMergedLook();
        lookWares = [.. look.Inventory.Wares.Select(static ware => ware.ID)];
        balls = [.. player.MultiWareInventory.GetMultiWareContents<Ball>().Select(static ball => ball.ID)];
        powerups = [.. player.MultiWareInventory.GetMultiWareContents<Powerup>().Select(static powerup => powerup.ID)];
        backdrop = player.GetAvatarView().BackdropId;
        traits = [];
        foreach (var trait in look.Traits)
        {
            var colour = trait.ToHex().TrimStart('#').ToUpperInvariant();
            traits[trait.Name] = colour.Length == 6 ? $"{colour}FF" : colour;
        }
        username = identity.Username;
        maxRank = Math.Max(maxRank, player.MostTrophies);
        Rank = identity.Rank;
    }
}
