using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Looks;

/// <summary>Allows an avatar piece to be sold as a ware. Equipping it removes any other piece from the same space.</summary>
public sealed class AvatarComponentPurchasable(string tag) : Stagelet, Ware.Content, Ware.WareFilter
{
    public string GetTag() => tag;

    public void OnAddWare(Ware ware, WareInventory inventory)
    {
        var isEquipped = inventory.HasTag(WareInventory.EquippedTag);
        if (!isEquipped) return;
        var space = FindSpace(ware);
        if (space == null) return;
        foreach (var other in inventory.Wares.ToArray())
            if (other != ware && FindSpace(other) == space) inventory.RemoveWare(other);
    }

    /// <summary>Returns the space of the avatar that the ware occupies, such as "Hats". Null if it isn't an avatar piece.</summary>
    private static string? FindSpace(Ware ware) => ware.GetContent<AvatarComponent>()?.Space;
}

/// <summary>The background of an avatar.</summary>
public sealed class Backdrop(string id) : Stagelet
{
    public const string DefaultId = "backdrop_dawn";

    /// <summary>All backdrops: the dawn for new players, and the landscapes of the map.</summary>
    public static readonly IReadOnlyList<Backdrop> All = [.. AvatarScene.All.Select(static scene => new Backdrop(scene.Id))];

    public string ID { get; } = id;
}

/// <summary>The IDs of an avatar's body and backdrop.</summary>
public readonly record struct AvatarView(string AvatarControlId, string BackdropId)
{
    /// <summary>The scene that the backdrop shows.</summary>
    public AvatarScene Scene => AvatarScene.Find(BackdropId);

    /// <summary>Returns the view for a level. Avatars without a backdrop get the level's landscape.</summary>
    public AvatarView At(int level) => string.IsNullOrEmpty(BackdropId) ? this with { BackdropId = AvatarScene.OfLevel(level).Id } : this;

    /// <summary>Returns the avatar's rig, or null for the default one.</summary>
    public Stagemold? FindAvatarControl(AssetRepository assets) => assets.GetStagemold(AvatarControlId);

    public Backdrop? FindBackdrop(AssetRepository assets) => assets.GetComponent<Backdrop>(BackdropId) ?? assets.GetComponent<Backdrop>(Backdrop.DefaultId);
}
