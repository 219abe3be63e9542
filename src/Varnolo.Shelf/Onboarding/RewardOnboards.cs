using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Tutorial;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Onboarding;

/// <summary>Starts when the player has reached one of the begin pages or left one of the end pages, provided that the previous onboarding is done.</summary>
internal class PageOnboard : Onboard, Page.PageBeginListener, Page.PageEndListener
{
    public IReadOnlyList<Page> BeginPages { get; init; } = [];
    public IReadOnlyList<Page> EndPages { get; init; } = [];
    public Onboard? PreviousOnboard { get; init; }

    void Page.PageBeginListener.OnPageBeginStart(Page page) { }

    void Page.PageBeginListener.OnPageBeginFinish(Page page) => Begin();

    void Page.PageEndListener.OnPageEndStart(Page page) { }

    void Page.PageEndListener.OnPageEndFinish(Page page) => Begin();

    protected override void OnInitializeOnboard()
    {
        foreach (var page in BeginPages) page.AddPageBeginListener(this);
        foreach (var page in EndPages) page.AddPageEndListener(this);
    }

    protected virtual void Begin()
    {
        if (PreviousOnboard?.IsNeeded != true) StartShowingOnboard();
    }
}

/// <summary>A <see cref="PageOnboard"/> that only starts if the player has shards of a certain kind. Keeps the next opponent's popup closed.</summary>
internal abstract partial class ShardOnboard<T> : PageOnboard where T : class
{
    [Injected] private partial ISagaService SagaService { get; }

    protected override void Begin()
    {
        if (!Player.MultiWareInventory.MultiItems.Exists(static item => item.Ware?.HasContent<T>() == true)) return;
        KeepNextOpponentClosed();
        PreMatchService?.ClosePopups();
        base.Begin();
    }

    private void KeepNextOpponentClosed()
    {
        const int noLevel = 0;
        SagaService.MainSaga.NodeManager.ExpandOnUnlock = noLevel;
    }
}

/// <inheritdoc/>
internal sealed class PerkShardOnboard : ShardOnboard<PerkShard>;

/// <inheritdoc/>
internal sealed class StoneShardOnboard : ShardOnboard<StoneShard>;

/// <summary>An onboarding that doesn't start automatically.</summary>
internal sealed class StoneSlotOnboard : Onboard
{
    protected override void OnInitializeOnboard() { }
}

/// <summary>Starts when the star chest is full.</summary>
internal sealed partial class IntroduceStarOnboard : Onboard
{
    [Injected] private partial GachaManager GachaManager { get; }

    protected override void OnInitializeOnboard()
    {
        GachaManager.OnStarAdded += OnStarAdded;
        Own(new Subscription(() => GachaManager.OnStarAdded -= OnStarAdded));
    }

    private void OnStarAdded()
    {
        if (GachaManager.IsStarChestFull) StartShowingOnboard();
    }
}

/// <summary>Starts when the player has just completed a certain level for the first time.</summary>
internal sealed partial class VictoryOnboard : Onboard
{
    [Injected] private partial GameEvent GameEvent { get; }

    public int ShowOnLevel { get; init; } = 4;

    protected override void OnInitializeOnboard()
    {
        GameEvent.OnLevelSettled += Begin;
        Own(new Subscription(Unsubscribe));
    }

    private void Begin(LevelOutcome outcome)
    {
        if (Player.ChallengeLevel != ShowOnLevel + 1) return;
        Unsubscribe();
        StartShowingOnboard();
    }

    private void Unsubscribe() => GameEvent.OnLevelSettled -= Begin;
}

/// <summary>Starts when a boss is shown before a match.</summary>
internal sealed class BossLoadoutOnboard : Onboard
{
    internal const float StartDelay = .4f;

    protected override void OnInitializeOnboard()
    {
        if (PreMatchService is not { } popups) return;
        popups.BossShown += Begin;
        Own(new Subscription(() => popups.BossShown -= Begin));
    }

    private void Begin() => Callback.After(StartDelay).Then(() => StartShowingOnboard());
}

/// <summary>Starts before a match without a boss, and makes sure that the player owns the item that it explains.</summary>
internal sealed class LoadoutSlotOnboard : Onboard
{
    public MultiWare MinMultiWare { get; init; }

    protected override void OnInitializeOnboard()
    {
        if (PreMatchService is not { } popups) return;
        popups.OrdinaryOpponentShown += Begin;
        Own(new Subscription(() => popups.OrdinaryOpponentShown -= Begin));
    }

    private void Begin()
    {
        if (OnboardingManager.IsShowingOnboard || !IsNeeded) return;
        GiveItem();
        Callback.After(BossLoadoutOnboard.StartDelay).Then(() =>
        {
            // An opening chest covers the popup. The onboarding then starts before the next match.
            if (!IsChestOpening()) StartShowingOnboard();
        });
    }

    private void GiveItem()
    {
        if (MinMultiWare.Ware == null) return;
        var owned = Player.MultiWareInventory.GetMultiWareWithWare(MinMultiWare.Ware);
        if (owned.Amount < MinMultiWare.Amount) Player.MultiWareInventory.AddMultiWare(MinMultiWare);
    }

    private bool IsChestOpening() => OnboardingManager.GameUI?.GetBelow<GachaBoxOpenDisplay>(onlyActive: false) is { IsShowingGachaBoxOpening: true };
}
