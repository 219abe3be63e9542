using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>How a boost looks and what it is called, wherever it is shown.</summary>
/// <param name="Id">Its name in matches.</param>
/// <param name="PowerupId">Its name in the player's loadout.</param>
/// <param name="Effect">What it does, in one sentence.</param>
public sealed record BoostKind(string Id, string PowerupId, string Name, Coat Coat, Sprite Sign, string Effect)
{
    /// <summary>In the order in which they stand below the board.</summary>
    public static readonly BoostKind[] All =
    [
        new(BoostType.TakeOne, "perk_take_ball", "TAKE", Coat.Go, IconArt.TakeOne, "Takes one stone from any pit into your store."),
        new(BoostType.Swap, "boost_swap", "SWAP", Coat.Player, IconArt.Swap, "Swaps the stones of a pit with those across."),
        new(BoostType.BackOne, "boost_back_one", "BACK", Coat.Lilac, IconArt.BackOne, "Pushes all stones of a pit back by one."),
        new(BoostType.Incinerate, "boost_incinerate", "BURN", Coat.Opponent, IconArt.Burn, "Burns all stones of a pit."),
    ];

    /// <summary>A perk is kept: every match has it once.</summary>
    public bool IsPerk => Id == BoostType.TakeOne;

    public Sprite Tile => IsPerk ? BoostArt.TakeOne : BoostArt.Tile(Coat, Sign);

    /// <param name="id">As matches or the loadout call it.</param>
    public static BoostKind? Find(string? id) => Array.Find(All, kind => kind.Id == id || kind.PowerupId == id);
}
