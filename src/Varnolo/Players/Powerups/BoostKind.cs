using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;

namespace Varnolo.Players.Powerups;

/// <summary>
/// How a boost looks and what is said of it. What it does stands in <see cref="BoostRule"/>, its price and its first level
/// in <see cref="PowerUpsConfig"/>.
/// </summary>
/// <param name="Id">Its name in matches.</param>
/// <param name="PowerupId">Its name in saves, tables and the player's loadout.</param>
/// <param name="Effect">What it does, in one sentence.</param>
/// <param name="Demo">The play of the small board that shows it at work.</param>
public sealed record BoostKind(string Id, string PowerupId, CombinedText Label, Coat Coat, Sprite Sign, CombinedText Effect, string Demo = "")
{
    /// <summary>In the order in which they stand below the board.</summary>
    public static readonly BoostKind[] All =
    [
        Of(BoostType.TakeOne, Phrases.BoostTakeOne, Coat.Go, IconArt.TakeOne, Phrases.BoostTakeOneEffect, "slide_take_one"),
        Of(BoostType.Swap, Phrases.BoostSwap, Coat.Player, IconArt.Swap, Phrases.BoostSwapEffect, "slide_swap"),
        Of(BoostType.BackOne, Phrases.BoostBackOne, Coat.Lilac, IconArt.BackOne, Phrases.BoostBackOneEffect, "slide_back_one"),
        Of(BoostType.Incinerate, Phrases.BoostBurn, Coat.Opponent, IconArt.Burn, Phrases.BoostBurnEffect, "slide_incinerate"),
    ];

    /// <summary>Those that only the older board knows. No level brings them yet.</summary>
    public static readonly BoostKind[] OlderOnly =
    [
        new("Bomb", "boost_bomb", Phrases.BoostBomb, Coat.Sun, IconArt.Bomb, Phrases.BoostBombEffect),
        new("Vacuum", "boost_vacuum", Phrases.BoostVacuum, Coat.Panel, IconArt.Vacuum, Phrases.BoostVacuumEffect),
    ];

    /// <summary>The one that is kept: every match has it once.</summary>
    public static BoostKind Perk => All[0];

    public bool IsPerk => Id == Perk.Id;

    /// <summary>The name on buttons and above popups.</summary>
    public CombinedText Title => Label.ToUpper();

    /// <summary>Its English name, by which tables call it.</summary>
    public string Name => Label.ToEnglish();

    /// <summary>The ware that counts how many a player has.</summary>
    public string WareId => WareIdOf(PowerupId);

    public Sprite Tile => IsPerk ? BoostArt.TakeOne : BoostArt.Tile(Coat, Sign);

    /// <summary>The same for a boost that a table names, known here or not.</summary>
    public static string WareIdOf(string powerupId) => $"{powerupId}_item";

    /// <param name="id">As matches, the loadout or the inventory call it.</param>
    public static BoostKind? Find(string? id) => Array.Find(All, kind => kind.Id == id || kind.PowerupId == id || kind.WareId == id);

    /// <summary>What a thing of the inventory is called, which belongs to a boost or not.</summary>
    public static CombinedText NameOf(string name) => Array.Find(All, kind => kind.Name == name)?.Label ?? CombinedText.FromTable(name);

    private static BoostKind Of(string type, CombinedText label, Coat coat, Sprite sign, CombinedText effect, string demo) =>
        new(type, BoostRule.Find(type)!.PowerupId, label, coat, sign, effect, demo);
}
