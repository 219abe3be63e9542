using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Opens at a level, or with a feature.</summary>
internal sealed class LevelLockButtonDisplay(INextLevelProvider progress, IFeaturesConfigProvider features) : LockerDisplay
{
    public int MinLevel { get; init; }

    /// <summary>When set, the level stands in the table of features.</summary>
    public string FeatureName { get; init; } = "";

    protected override bool OnShouldLock() => progress.NextLevel < (FeatureName.Length == 0 ? MinLevel : features.GetFeatureNumber(FeatureName));
}

/// <summary>Stays closed until the player has won so many duels.</summary>
internal sealed class VictoryLockerButtonDisplay(PlayerProfile player, int minVictories) : LockerDisplay
{
    protected override bool OnShouldLock() => player.MultiplayerStats.Wins < minVictories;
}

/// <summary>Opens with the first piece of one's own that an avatar can wear.</summary>
internal sealed class CustomizationLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    protected override bool OnShouldLock() =>
        Player.DefaultInventory.GetWares<AvatarComponentPurchasable>().Count >= Player.Inventory.GetWares<AvatarComponentPurchasable>().Count;
}
