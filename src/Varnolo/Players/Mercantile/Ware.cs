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
public sealed class Ware(string id) : Stageasset, ListTypeAttribute.Taggable, InventoryItem
{
    /// <summary>The type of a ware's content, which says where it is stored. All of the game's own wares contain a component.</summary>
    public enum Type
    {
        /// <summary>The content is a component, and is stored in <see cref="Ware.Stagelet"/>.</summary>
        Stagemold = 0,

        /// <summary>The content is a data asset, and is stored in <see cref="Ware.Scriptable"/>.</summary>
        Scriptable = 1,
    }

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

    public Type ContentType { get; init; }

    // The content is in one of these two, depending on its type. GetContent returns it.
    public Stagelet? Stagelet { get; init; }
    public Stageasset? Scriptable { get; init; }

    /// <summary>The tag by which stocks select wares. The content has a tag of its own, see <see cref="GetTag"/>.</summary>
    public string Tag { get; init; } = "";

    /// <summary>Replaces <see cref="Tag"/> in a <see cref="MultiWareInventory"/> if the content is a data asset.</summary>
    public string ScriptableTag { get; init; } = "";

    /// <summary>Whether players can own several of this ware. If so, it belongs in a <see cref="MultiWareInventory"/>.</summary>
    public bool MultiWare { get; init; }

    /// <summary>Returns the content if it is a <typeparamref name="T"/>, or else null.</summary>
    public T? GetContent<T>() where T : class
    {
        if (ContentType == Type.Scriptable) return Scriptable as T;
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
    public MultiWare OfAmount(int amount)
    {
        var tag = ContentType == Type.Scriptable ? ScriptableTag : Tag;
        return new MultiWare(tag, this, amount);
    }

    public override string ToString() => Name;
}

/// <summary>A number of the same ware, for example 3 boosts.</summary>
/// <param name="Ware">Null if an inventory was asked for a ware that it doesn't contain.</param>
public readonly record struct MultiWare(string? Tag, Ware? Ware, int Amount)
{
    public override string ToString() => Ware!.ToString();
}
