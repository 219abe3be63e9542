using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Keeps a button locked until the player reaches a fixed level or the level of a feature.</summary>
internal sealed class LevelLockButtonDisplay(INextLevelProvider progress, IFeaturesConfigProvider features) : LockerDisplay
{
    public int MinLevel { get; init; }

    /// <summary>The feature whose level is used instead of <see cref="MinLevel"/>, if set.</summary>
    public string FeatureName { get; init; } = "";

    protected override bool OnShouldLock()
    {
        var unlockLevel = FeatureName.Length == 0 ? MinLevel : features.GetFeatureNumber(FeatureName);
        return progress.NextLevel < unlockLevel;
    }
}

/// <summary>Stays locked until the player has won a certain number of duels.</summary>
internal sealed class VictoryLockerButtonDisplay(PlayerProfile player, int minVictories) : LockerDisplay
{
    protected override bool OnShouldLock() => player.MultiplayerStats.Wins < minVictories;
}

/// <summary>Unlocks when the player owns an avatar item other than the default ones.</summary>
internal sealed class CustomizationLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    protected override bool OnShouldLock()
    {
        var defaultItems = Player.DefaultInventory.GetWares<AvatarComponentPurchasable>();
        var ownedItems = Player.Inventory.GetWares<AvatarComponentPurchasable>();
        return ownedItems.Count <= defaultItems.Count;
    }
}
