using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Profiles;

// The items and the avatar that all players have from the start.
public sealed partial class PlayerProfile
{
    /// <summary>
    /// Gives a new player the default items, and equips the default avatar. This only sets the saved IDs, so <see cref="AfterLoad"/> must be called afterwards.
    /// </summary>
    public void SetDefaultCosmeticsAndEquipAvatar(IAvatarConfigProvider avatars, ICosmeticItemsConfigProvider cosmetics)
    {
        var avatarIds = GetIds(avatars.DefaultAvatarGroupName);
        SavedInventoryIds = [.. GetIds(avatars.DefaultCosmeticsGroupName), .. avatarIds];
        SavedEquippedInventoryIds = avatarIds;
        SavedSerializableLooks = [new() { LooksInventoryIds = [.. avatarIds] }];

        List<string> GetIds(string group) => [.. cosmetics.GetCosmeticsByGroups([group]).Select(static item => item.ItemId).OfType<string>()];
    }

    /// <summary>
    /// Gives an existing player any default items that they lack, for example because the save is older, and completes their look.
    /// </summary>
    public void GiveDefaultCosmetics(IAvatarConfigProvider avatars, ICosmeticItemsConfigProvider cosmetics)
    {
        var avatarWares = FindWares(avatars.DefaultAvatarGroupName);
        foreach (var ware in avatarWares.Concat(FindWares(avatars.DefaultCosmeticsGroupName)))
            if (!Inventory.HasWare(ware)) Inventory.AddWare(ware);
        CompleteLook(avatarWares);

        Ware[] FindWares(string group) => [.. cosmetics.GetCosmeticsByGroups([group]).Select(item => _assets.GetStageasset<Ware>(item.ItemId)).OfType<Ware>()];
    }

    /// <summary>Dresses the avatar if it wears nothing, and adds colours that it lacks.</summary>
    private void CompleteLook(IEnumerable<Ware> avatarWares)
    {
        if (Looks.Count == 0) Looks.Add(new());
        LookIndex = Math.Clamp(LookIndex, 0, Looks.Count - 1);
        var look = Looks[LookIndex];
        if (look.GetAvatarComponents().Count == 0)
            foreach (var ware in avatarWares) look.Equip(ware);
        foreach (var trait in Cast.You.Outfit.Traits)
            if (look.GetTraitValue(trait.Name) == null) look.SetTraitValue(trait.Copy());
    }
}
