using Stagix;
using Varnolo.Config;
using Varnolo.Core.Utilities.Authoring;

namespace Varnolo.Players.Mercantile;

/// <summary>Something that an inventory can contain.</summary>
internal interface InventoryItem;

/// <summary>Something that a player can own. Its content determines what it is: a boost, a perk, a stone, a hat. See <see cref="GetContent{T}"/>.</summary>
public sealed class Ware(string id) : Stageasset, ListTypeAttribute.Taggable, InventoryItem
{
    public enum Type
    {
        /// <summary>The content is a component, and is stored in <see cref="Ware.Stagelet"/>.</summary>
        Stagemold = 0,

        /// <summary>The content is a data asset, and is stored in <see cref="Ware.Scriptable"/>.</summary>
        Scriptable = 1,
    }

    /// <summary>The content of a ware, with a tag for its kind.</summary>
    public interface Content : ListTypeAttribute.Taggable;

    /// <summary>Content that is notified when its ware is added to an inventory.</summary>
    public interface WareFilter
    {
        void OnAddWare(Ware ware, WareInventory inventory);
    }

    public string ID { get; } = id;
    public string Name { get; init; } = id;
    public Sprite? Image { get; init; }
    public CurrencyAmount Price { get; init; }

    public Type ContentType { get; init; }
    public Stagelet? Stagelet { get; init; }
    public Stageasset? Scriptable { get; init; }

    /// <summary>The tag by which stocks select wares. The content has a tag of its own, see <see cref="GetTag"/>.</summary>
    public string Tag { get; init; } = "";

    /// <summary>Replaces <see cref="Tag"/> in a <see cref="MultiWareInventory"/> if the content is a data asset.</summary>
    public string ScriptableTag { get; init; } = "";

    /// <summary>Whether players can own several of this ware. Inventories then store it as a <see cref="Mercantile.MultiWare"/>, with a count.</summary>
    public bool MultiWare { get; init; }

    /// <summary>Returns the content if it is a <typeparamref name="T"/>, or else null. This is how to find out what a ware is.</summary>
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

    /// <summary>Returns the tag of the content, or null if it has none.</summary>
    public string? GetTag() => GetContent<Content>()?.GetTag();

    string ListTypeAttribute.Taggable.GetTag() => GetTag() ?? "";

    public MultiWare OfAmount(int amount)
    {
        var tag = ContentType == Type.Scriptable ? ScriptableTag : Tag;
        return new MultiWare(tag, this, amount);
    }

    public override string ToString() => Name;
}

/// <summary>A ware with a count.</summary>
public readonly record struct MultiWare(string? Tag, Ware? Ware, int Amount)
{
    public override string ToString() => Ware!.ToString();
}
