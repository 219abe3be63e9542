using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Navigation;

namespace Varnolo.Onboarding;

/// <summary>Starts on the map once the player has reached a level.</summary>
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
            // The first step points at the map. Players who have followed it are past that step when they leave.
            if (IsShowing && StepIndex == 0) Abort();
        }
        else if (IsDue()) StartShowingOnboard();
    }
}

/// <summary>Leads the player to a board or stones that they have won.</summary>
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
        popups.RegisterNodeChallengeDisplay(Begin);
        popups.RegisterMainChallengeDisplay(Begin);
        Own(new Subscription(() => popups.DeregisterNodeChallengeDisplay(Begin)), new Subscription(() => popups.DeregisterMainChallengeDisplay(Begin)));
    }

    private void Begin()
    {
        if (PreviousOnboard?.IsNeeded == true || !IsNeeded || Player.FindSpentBoost() == null) return;
        // The player is preparing for a match instead of following a tutorial on the map.
        if (!IsShowing) OnboardingManager.ShowingOnboard?.Abort();
        StartShowingOnboard();
    }
}
