using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;

namespace Varnolo.Players.Powerups;

/// <summary>All that is fixed about a boost: what others call it, how it looks and what is said of it. Its price and its first level stand in <see cref="PowerUpsConfig"/>.</summary>
/// <param name="Id">Its name in matches.</param>
/// <param name="PowerupId">Its name in saves, tables and the player's loadout.</param>
/// <param name="Effect">What it does, in one sentence.</param>
public sealed record BoostKind(string Id, string PowerupId, string Name, Coat Coat, Sprite Sign, string Effect)
{
    /// <summary>In the order in which they stand below the board.</summary>
    public static readonly BoostKind[] All =
    [
        new(BoostType.TakeOne, "perk_take_ball", "Take one", Coat.Go, IconArt.TakeOne, "Takes one stone from any pit into your store."),
        new(BoostType.Swap, "boost_swap", "Swap", Coat.Player, IconArt.Swap, "Swaps the stones of a pit with those across."),
        new(BoostType.BackOne, "boost_back_one", "Back one", Coat.Lilac, IconArt.BackOne, "Pushes all stones of a pit back by one."),
        new(BoostType.Incinerate, "boost_incinerate", "Burn", Coat.Opponent, IconArt.Burn, "Burns all stones of a pit."),
    ];

    /// <summary>The one that is kept: every match has it once.</summary>
    public static BoostKind Perk => All[0];

    public bool IsPerk => Id == Perk.Id;

    /// <summary>The name on buttons and above popups.</summary>
    public string Title => Name.ToUpperInvariant();

    /// <summary>The ware that counts how many a player has.</summary>
    public string WareId => $"{PowerupId}_item";

    public Sprite Tile => IsPerk ? BoostArt.TakeOne : BoostArt.Tile(Coat, Sign);

    /// <param name="id">As matches, the loadout or the inventory call it.</param>
    public static BoostKind? Find(string? id) => Array.Find(All, kind => kind.Id == id || kind.PowerupId == id || kind.WareId == id);
}
