using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>The clothes and colours of an avatar.</summary>
public class Look : TraitProvider
{
    /// <summary>Creates an empty look.</summary>
    public Look() : this(new WareInventory { Tag = WareInventory.EquippedTag }, []) { }

    /// <summary>Creates a look from the IDs of its wares. Unknown IDs are ignored.</summary>
    public Look(IEnumerable<string> wareIds, List<TraitValue> traits, AssetRepository assets) : this(new WareInventory(wareIds, assets), traits) { }

    public Look(IEnumerable<string> wareIds, IEnumerable<TraitData> traits, AssetRepository assets)
        : this(wareIds, [.. traits.Select(static trait => new TraitValue(trait.Name, trait.Color))], assets) { }

    private protected Look(WareInventory inventory, List<TraitValue> traits)
    {
        Inventory = inventory;
        Traits = traits;
    }

    /// <summary>Creates the look for an outfit.</summary>
    public static Look Of(Outfit outfit, AssetRepository assets) => new(outfit.Pieces, [.. outfit.Traits.Select(static trait => trait.Copy())], assets);

    public WareInventory Inventory { get; }
    public List<TraitValue> Traits { get; }

    /// <summary>Whether avatars can wear the ware.</summary>
    public static bool HasLookContent(Ware ware) => ware.HasContent<AvatarPiece>();

    /// <summary>Returns the look as an outfit, for painting pictures of it.</summary>
    public Outfit ToOutfit() => new(GetAvatarComponents().Select(static component => component.Id), Traits);

    public Look Copy() => new(new WareInventory(Inventory), Traits.ConvertAll(static trait => trait.Copy()));

    public virtual List<AvatarComponent> GetAvatarComponents() => Inventory.GetItemsFromWares<AvatarComponent>();

    public virtual void Equip(Ware ware) => Inventory.AddWare(ware);

    public virtual void Unequip(Ware ware) => Inventory.RemoveWare(ware);

    public bool IsEquipped(Ware ware) => Inventory.HasWare(ware);

    public virtual TraitValue? GetTraitValue(string name) => Traits.Find(trait => trait.Name == name);

    public void SetTraitValue(TraitValue value)
    {
        Traits.RemoveAll(trait => trait.Name == value.Name);
        Traits.Add(value);
    }

    /// <summary>Adds the default wares for all parts of the body without a piece.</summary>
    public void FillInDefaultWares(WareInventory defaults)
    {
        foreach (var ware in defaults.Wares)
        {
            if (ware.GetContent<AvatarComponent>()?.Space is not { } space) continue;
            var isCovered = Inventory.HasWare(worn => worn.GetContent<AvatarComponent>()?.Space == space);
            if (!isCovered) Inventory.AddWare(ware);
        }
    }
}

/// <summary>
/// A stored look that the player is editing. Changes apply directly to the stored look. Missing pieces are shown as the default ones.
/// </summary>
internal sealed class EditableLook(Look look, WareInventory defaultInventory) : Look(look.Inventory, look.Traits)
{
    public override List<AvatarComponent> GetAvatarComponents()
    {
        var components = base.GetAvatarComponents();
        foreach (var component in defaultInventory.GetItemsFromWares<AvatarComponent>())
            if (!components.Exists(worn => worn.Space == component.Space)) components.Add(component);
        return components;
    }
}
