using Stagix;

namespace Varnolo.Players.Mercantile;

// Wares whose content is a data asset instead of a component. The game itself has none.
public sealed partial class Ware
{
    /// <summary>Whether the content is a component or a data asset.</summary>
    public enum Type { Stagemold = 0, Scriptable = 1 }

    public Type ContentType { get; init; }

    /// <summary>The data asset that is the ware's content.</summary>
    public Stageasset? Scriptable { get; init; }

    /// <summary>Replaces <see cref="Tag"/> in a <see cref="MultiWareInventory"/>.</summary>
    public string ScriptableTag { get; init; } = "";

    private bool IsDataAsset => ContentType == Type.Scriptable;
}
