using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Results.Chests;

/// <summary>Plays the opening of every chest, whichever part of the game opens it. If one is already being shown, further chests are queued.</summary>
public sealed partial class GachaBoxOpenDisplay : StageletServiceReceiver, GachaManager.OpenGachaBoxListener
{
    private readonly ChestShow _show = new();
    private readonly Queue<(IReadOnlyList<ChestDrawResult> Results, GachaBoxOpener? Opener)> _waiting = new();

    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }

    public bool IsShowingGachaBoxOpening => _show.IsShowing;

    public static Stagenode Build()
    {
        var display = new GachaBoxOpenDisplay();
        return new Stagenode("Chests") { display, display._show.Build() }.Fill();
    }

    public void OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        _waiting.Enqueue((results, opener));
        if (!_show.IsShowing) ShowNext();
    }

    /// <summary>Ends the opening immediately, for callers that can't wait. The player keeps everything that was in the chests.</summary>
    public void CutShort()
    {
        // The end of an opening starts the next one in the queue.
        while (_show.IsShowing) _show.CutShort();
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        GachaManager.AddOpenGachaBoxListener(this);
        Own(new Subscription(() => GachaManager.RemoveOpenGachaBoxListener(this)));
    }

    private void ShowNext()
    {
        if (IsDestroyed || !_waiting.TryDequeue(out var opening)) return;
        var (results, opener) = opening;
        var grantedChests = 0;
        _show.Play([.. results.Select(Describe)], source: opener?.BoxDisplayMoveSource, emptied: GrantNextChest, ended: End);

        void GrantNextChest()
        {
            grantedChests++;
            GachaManager.CompleteChest();
        }

        void End()
        {
            // If the opening was cut short, the player still has to get the contents of the remaining chests.
            while (grantedChests < results.Count) GrantNextChest();
            GameEvent.CompleteChest(results[^1].Chest.Type);
            ShowNext();
            // Players who tap through the cards, even slowly, must not buy another chest or, in a popup behind the chest, give up their match.
            var isOverButtons = UIService.CurrentMenu == GameMenu.Store || UIService.CurrentPopup != PopupMenu.None;
            if (!_show.IsShowing && isOverButtons) TapCatcher.Cover(isSurprise: true);
        }
    }

    private ShownChest Describe(ChestDrawResult result) => new(
        ChestGraphicsCollection.GetChestGraphics(result.Chest.GraphicsObject), ChestGraphicsCollection.GetBackground(result.Chest.BackgroundColor),
        [.. result.RarePrizes.Select(Describe)]);

    private PrizeFace Describe(RarePrize rare)
    {
        var face = PrizeFace.Of(rare.Prize, rare.Rarity);
        var novelty = Compare(rare.Prize, CharacterManager.Player);
        if (novelty == Novelty.Duplicate && Assets.Resource is { } assets)
            return face with { CashedIn = PrizeFace.Of(rare.CashIn(assets).Prize, rare.Rarity) };
        return face with { IsNew = novelty == Novelty.New };
    }

    private static Novelty Compare(Prize prize, PlayerProfile player)
    {
        // A prize that has already been granted is among the player's things by now, but its reward remembers whether it was there before.
        var reward = prize.RewardItem;
        if (reward is { RewardItemType: RewardItemType.Cosmetic, IsOwnedCosmetic: true }) return Novelty.Duplicate;
        if (reward is { IsNewReward: true }) return Novelty.New;
        // Other prizes can be compared with the player's things.
        return prize.GetNovelty(player);
    }
}
