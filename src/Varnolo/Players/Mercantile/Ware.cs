using Stagix;
using Varnolo.Config;
using Varnolo.Core.Utilities.Authoring;

namespace Varnolo.Players.Mercantile;

/// <summary>Something that an inventory can contain.</summary>
internal interface InventoryItem;

/// <summary>
/// Something that a player can own. Its content says what it is: the content of a hat is an <see cref="Avatars.Rig.AvatarPiece"/>, and that of a boost is a
/// <see cref="Powerups.Powerup"/>. <see cref="GetContent{T}"/> finds out.
/// </summary>
public sealed partial class Ware(string id) : Stageasset, ListTypeAttribute.Taggable, InventoryItem
{
    /// <summary>The content of a ware, with a tag for its kind.</summary>
    public interface Content : ListTypeAttribute.Taggable;

    /// <summary>Content that is notified when its ware is added to an inventory, for example to remove another hat.</summary>
    public interface WareFilter
    {
        void OnAddWare(Ware ware, WareInventory inventory);
    }

    public string ID { get; } = id;
    public string Name { get; init; } = id;
    public Sprite? Image { get; init; }

    /// <summary>What <see cref="WareInventory.Buy"/> charges.</summary>
    public CurrencyAmount Price { get; init; }

    /// <summary>The component that is the ware's content. <see cref="GetContent{T}"/> returns it.</summary>
    public Stagelet? Stagelet { get; init; }

    /// <summary>The tag by which stocks select wares. The content has a tag of its own, see <see cref="GetTag"/>.</summary>
    public string Tag { get; init; } = "";

    /// <summary>Whether players can own several of this ware. If so, it belongs in a <see cref="MultiWareInventory"/>.</summary>
    public bool MultiWare { get; init; }

    /// <summary>Returns the content if it is a <typeparamref name="T"/>, or else null.</summary>
    public T? GetContent<T>() where T : class
    {
        if (IsDataAsset) return Scriptable as T;
        // A missing component is only an error if the caller asks for one, not for a data asset.
        var canBeComponent = typeof(T).IsInterface || typeof(T).IsAssignableTo(typeof(Stagelet));
        if (!canBeComponent) return null;
        if (Stagelet == null) throw new InvalidOperationException($"Ware {this} is set to stagemold but contains a null stagelet");
        return Stagelet.As<T>();
    }

    public bool HasContent<T>() where T : class => GetContent<T>() != null;

    public WareFilter? GetFilter() => GetContent<WareFilter>();

    /// <summary>Returns the tag of the content, not the ware's own <see cref="Tag"/>. Null if the content has none.</summary>
    public string? GetTag() => GetContent<Content>()?.GetTag();

    string ListTypeAttribute.Taggable.GetTag() => GetTag() ?? "";

    /// <summary>Returns a number of this ware, to add to or remove from a <see cref="MultiWareInventory"/>.</summary>
    public MultiWare OfAmount(int amount) => new(IsDataAsset ? ScriptableTag : Tag, this, amount);

    public override string ToString() => Name;
}

/// <summary>A number of the same ware, for example 3 boosts.</summary>
/// <param name="Ware">Null if an inventory was asked for a ware that it doesn't contain.</param>
public readonly record struct MultiWare(string? Tag, Ware? Ware, int Amount)
{
    public override string ToString() => Ware!.ToString();
}
