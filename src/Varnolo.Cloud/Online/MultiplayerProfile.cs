namespace Varnolo.Online;

/// <summary>What others can see of a player. <see cref="PlayerCards"/> lists the properties that the cloud takes from the player's save.</summary>
public sealed class MultiplayerProfile
{
    public string? Name { get; set; }
    public string[] Wares { get; set; } = [];

    /// <summary>Whether the player has chosen their appearance, even if it's the default one.</summary>
    public bool HasFace { get; set; }
    public StringColor[] Traits { get; set; } = [];

    /// <summary>The boosts, one for each slot.</summary>
    public StringInt[] Boosters { get; set; } = [];
    public string? Perk { get; set; }
    public string? Ball { get; set; }
    public int Trophies { get; set; }
    public string? CountryCode { get; set; }
    public string? CountryName { get; set; }
}

/// <summary>An id with an amount.</summary>
public sealed record StringInt(string ID, int Amount)
{
    public StringInt() : this("", 0) { }
}

/// <summary>The id of a coloured item, with its colour.</summary>
public sealed record StringColor(string ID, string HEXColor)
{
    public StringColor() : this("", "#FFFFFF") { }
}
