using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Lets the player claim an event's reward, and opens the chests in it. An unclaimed reward isn't lost.</summary>
internal abstract partial class EventRewardPopup : EventPopup, GachaBoxOpener
{
    [Injected] private partial EventRewards Rewards { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> SpriteLoader { get; }

    private bool _isTaken;

    protected EventRewardPopup() => OnDismiss = () => Claim();

    public Stagenode BoxDisplayMoveSource => Node;

    private protected SpriteRepository? Sprites => SpriteLoader.Resource;

    private protected Chest FindChest(string id) => Rewards.Find(id);

    private protected Reward GetReward(RewardItem item) => PrizeFace.GetReward(item, Sprites);

    /// <summary>Gives the reward to the player, and returns its chests.</summary>
    protected abstract IReadOnlyList<PaidChest> Take();

    protected override void EnableView()
    {
        _isTaken = false;
        base.EnableView();
    }

    /// <param name="story">What the player has achieved, shown above the rewards.</param>
    internal static PopupFrame Build(
        CombinedText title, Sprite hero, ColorScheme colorScheme, Stagenode[] story, IReadOnlyList<Reward> rewards, Action claim) => new(title)
    {
        ColorScheme = colorScheme,
        Hero = hero,
        Body = [.. story, new RewardSlots(rewards)],
        Main = new MainButton(Phrases.EventClaim, claim),
    };

    private protected void Claim()
    {
        if (_isTaken) return;
        _isTaken = true;
        var chests = Take();
        UIService.GoBackPopup();
        foreach (var (chest, contents) in chests) GachaManager.OpenChestFromRewardData(contents, chest, this);
    }
}
