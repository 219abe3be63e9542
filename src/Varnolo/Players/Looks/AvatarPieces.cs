using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>Makes an avatar's piece a ware, and keeps worn wares to one for each space.</summary>
public sealed class AvatarComponentPurchasable(string tag) : Stagelet, Ware.Content, Ware.WareFilter
{
    public string GetTag() => tag;

    public void OnAddWare(Ware ware, WareInventory inventory)
    {
        if (!inventory.HasTag("equipped") || ware.GetContent<AvatarComponent>()?.Space is not { } space) return;
        foreach (var other in inventory.Wares.ToArray())
            if (other != ware && other.GetContent<AvatarComponent>()?.Space == space) inventory.RemoveWare(other);
    }
}

/// <summary>What stands behind an avatar.</summary>
public sealed class Backdrop(string id) : Stagelet
{
    public const string Usual = "backdrop_dawn";

    /// <summary>Templates of all there are: the morning of the first days, and the landscapes of the map.</summary>
    public static readonly IReadOnlyList<Backdrop> All = [.. AvatarScene.All.Select(static scene => new Backdrop(scene.Id)
    {
        Mold = new(() => new(scene.Id) { new Backdrop(scene.Id) }),
    })];

    public string ID { get; } = id;

    /// <summary>For templates: builds the node that carries such a backdrop.</summary>
    public Stagemold? Mold { get; init; }
}

/// <summary>An avatar's body and what is behind it, by their ids.</summary>
public readonly record struct AvatarView(string AvatarControlId, string BackdropId)
{
    /// <summary>What that backdrop looks like.</summary>
    public AvatarScene Scene => AvatarScene.Find(BackdropId);

    /// <summary>Whoever has no backdrop of their own stands in the landscape of a level.</summary>
    public AvatarView At(int level) => string.IsNullOrEmpty(BackdropId) ? this with { BackdropId = AvatarScene.OfLevel(level).Id } : this;

    /// <summary>Null for who comes in the usual rig.</summary>
    public Stagemold? FindAvatarControl(AssetRepository assets) => assets.GetStagemold(AvatarControlId);

    public Backdrop? FindBackdrop(AssetRepository assets) => assets.GetComponent<Backdrop>(BackdropId) ?? assets.GetComponent<Backdrop>(Backdrop.Usual);
}
