using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Navigation;

namespace Varnolo.Onboarding;

/// <summary>A tutorial that starts on the map once the player has reached a certain level.</summary>
internal partial class MapNodeOnboard : Onboard
{
    [Injected] private partial UIService UIService { get; }

    public virtual int Level { get; init; }

    protected override void OnInitializeOnboard()
    {
        UIService.OnMenuChanged += OnMenuChanged;
        Own(new Subscription(() => UIService.OnMenuChanged -= OnMenuChanged));
        CheckCurrentMenu();
    }

    protected virtual bool IsDue() => Player.ChallengeLevel >= Level;

    protected void CheckCurrentMenu() => OnMenuChanged(UIService.CurrentMenu);

    private void OnMenuChanged(GameMenu menu)
    {
        if (menu != GameMenu.Saga)
        {
            // Only abort during the first step, which points at the map. Later steps continue in other menus.
            if (IsShowing && StepIndex == 0) Abort();
        }
        else if (IsDue()) StartShowingOnboard();
    }
}

/// <summary>Leads the player to a new board or stone skin that they have won.</summary>
internal sealed class StoneOnboard : MapNodeOnboard
{
    private CollectiblesMenuView? _skins;

    protected override void OnInitializeOnboard()
    {
        _skins = OnboardingManager.GameUI?.GetBelow<CollectiblesMenuView>();
        _skins?.OnNewSkin += CheckCurrentMenu;
        Own(new Subscription(() => _skins?.OnNewSkin -= CheckCurrentMenu));
        base.OnInitializeOnboard();
    }

    protected override bool IsDue() => base.IsDue() && _skins?.HasNewSkin == true;
}

/// <summary>Shows where to get more of a boost that has run out, whenever the player prepares for a match.</summary>
internal sealed class PowerupPurchaseOnboard : Onboard
{
    public Onboard? PreviousOnboard { get; init; }

    protected override void OnInitializeOnboard()
    {
        if (PreMatchService is not { } popups) return;
        popups.OrdinaryOpponentShown += Begin;
        popups.BossShown += Begin;
        Own(new Subscription(() => popups.OrdinaryOpponentShown -= Begin), new Subscription(() => popups.BossShown -= Begin));
    }

    private void Begin()
    {
        if (PreviousOnboard?.IsNeeded == true || !IsNeeded || Player.FindMissingBoost() == null) return;
        // Abort any tutorial on the map, because the player is now preparing for a match.
        if (!IsShowing) OnboardingManager.ShowingOnboard?.Abort();
        StartShowingOnboard();
    }
}
