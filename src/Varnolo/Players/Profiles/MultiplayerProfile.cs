namespace Varnolo.Players.Profiles;

/// <summary>What others may see of a player.</summary>
public sealed class MultiplayerProfile
{
    public string? Name { get; set; }
    public string[] Wares { get; set; } = [];

    /// <summary>The player has chosen how he looks, even if that is how all begin.</summary>
    public bool HasFace { get; set; }
    public StringColor[] Traits { get; set; } = [];

    /// <summary>One for each boost slot.</summary>
    public StringInt[] Boosters { get; set; } = [];
    public string? Perk { get; set; }
    public string? Ball { get; set; }
    public int Trophies { get; set; }
    public string? CountryCode { get; set; }
    public string? CountryName { get; set; }

    public static MultiplayerProfile Of(PlayerProfile player)
    {
        var look = player.Looks.FirstOrDefault();
        return new()
        {
            Name = player.Username,
            Trophies = player.Trophies,
            Boosters = [.. player.Loadout.Boosts.Select(boost => boost == null ? new StringInt() : new(boost.ID, player.GetPowerupAmount(boost)))],
            Perk = player.Loadout.Perk?.ID ?? "",
            Ball = player.Loadout.GetFirstBall()?.ID ?? "",
            HasFace = player.HasMigrationTag(PlayerProfile.HasFaceTag),
            Wares = [.. look?.Inventory.Wares.Select(static ware => ware.ID) ?? []],
            Traits = [.. look?.Traits.Select(static trait => new StringColor(trait.Name, trait.ToHex())) ?? []],
            CountryCode = player.CountryCode,
            CountryName = player.CountryName,
        };
    }
}

/// <summary>An id with an amount.</summary>
public sealed record StringInt(string ID, int Amount)
{
    public StringInt() : this("", 0) { }
}

/// <summary>The id of something coloured, with its colour.</summary>
public sealed record StringColor(string ID, string HEXColor)
{
    public StringColor() : this("", "#FFFFFF") { }
}
