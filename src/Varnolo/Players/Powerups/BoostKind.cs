using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;

namespace Varnolo.Players.Powerups;

/// <summary>
/// The appearance and the texts of a boost. Its effect is defined in
/// <see cref="BoostRule"/>, its price and its first level in <see cref="PowerUpsConfig"/>.
/// </summary>
/// <param name="Id">The boost's ID in matches. In saves, it has two others: <paramref name="PowerupId"/> and <see cref="WareId"/>.</param>
/// <param name="PowerupId">The boost's ID in tables and in the player's loadout.</param>
/// <param name="Label">The translated name.</param>
/// <param name="Effect">What the boost does, in one sentence.</param>
/// <param name="Demo">The moves on the small board that demonstrate the boost.</param>
public sealed record BoostKind(string Id, string PowerupId, CombinedText Label, ColorScheme ColorScheme, Sprite Icon, CombinedText Effect, string Demo = "")
{
    /// <summary>The perk, which isn't used up: the player has it once in every match.</summary>
    public static readonly BoostKind Perk =
        Of(BoostType.TakeOne, Phrases.BoostTakeOne, ColorScheme.Go, IconArt.TakeOne, Phrases.BoostTakeOneEffect, "slide_take_one");

    /// <summary>The perk and all boosts, in the order in which they are shown below the board.</summary>
    public static readonly BoostKind[] All =
    [
        Perk,
        Of(BoostType.Swap, Phrases.BoostSwap, ColorScheme.Player, IconArt.Swap, Phrases.BoostSwapEffect, "slide_swap"),
        Of(BoostType.BackOne, Phrases.BoostBackOne, ColorScheme.Lilac, IconArt.BackOne, Phrases.BoostBackOneEffect, "slide_back_one"),
        Of(BoostType.Incinerate, Phrases.BoostBurn, ColorScheme.Opponent, IconArt.Burn, Phrases.BoostBurnEffect, "slide_incinerate"),
    ];

    /// <summary>The boosts that only the older board supports. No level awards them yet.</summary>
    public static readonly BoostKind[] OlderOnly =
    [
        new("Bomb", "boost_bomb", Phrases.BoostBomb, ColorScheme.Sun, IconArt.Bomb, Phrases.BoostBombEffect),
        new("Vacuum", "boost_vacuum", Phrases.BoostVacuum, ColorScheme.Panel, IconArt.Vacuum, Phrases.BoostVacuumEffect),
    ];

    public bool IsPerk => Id == Perk.Id;

    /// <summary>The translated name in capitals, for buttons and the titles of popups.</summary>
    public CombinedText Title => Label.ToUpper();

    /// <summary>The English name, as used in tables.</summary>
    public string Name => Label.ToEnglish();

    /// <summary>The boost's ID in the player's inventory, which counts how many they have.</summary>
    public string WareId => WareIdOf(PowerupId);

    public Sprite Tile => IsPerk ? BoostArt.TakeOne : BoostArt.Tile(ColorScheme, Icon);

    /// <summary>Returns the <see cref="WareId"/> for the ID of any powerup, even if it isn't listed here.</summary>
    public static string WareIdOf(string powerupId) => $"{powerupId}_item";

    /// <param name="id">Any of the boost's three IDs.</param>
    public static BoostKind? Find(string? id) => Array.Find(All, kind => kind.Id == id || kind.PowerupId == id || kind.WareId == id);

    /// <summary>Returns the translated name of an item in the inventory, whether or not it is a boost.</summary>
    public static CombinedText NameOf(string name) => Array.Find(All, kind => kind.Name == name)?.Label ?? CombinedText.FromTable(name);

    private static BoostKind Of(string type, CombinedText label, ColorScheme colorScheme, Sprite sign, CombinedText effect, string demo) =>
        new(type, BoostRule.Find(type)!.PowerupId, label, colorScheme, sign, effect, demo);
}
