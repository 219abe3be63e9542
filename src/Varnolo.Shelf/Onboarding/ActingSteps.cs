using System.Numerics;
using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Tutorial;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Onboarding;

/// <summary>Performs actions on its target and completes immediately.</summary>
internal sealed class ActionOnboardStep : OnboardStep
{
    public IReadOnlyList<OnboardAction> Actions { get; init; } = [];

    public override void DisplayStep()
    {
        for (var i = 0; i < Actions.Count; i++) DoAction(HighlightTarget!, i);
        Onboard.OnStepCompleted();
    }

    public void DoAction(Stagenode target, int index) => Actions[index].Act(target);
}

/// <summary>Shows or hides its target.</summary>
internal sealed class ShowOnboardAction : OnboardAction
{
    public bool SetActive { get; init; } = true;

    /// <summary>The effect to show at the target in the next frame, or null.</summary>
    public Effect? Effect { get; init; }

    public override void Act(Stagenode target)
    {
        target.Active = SetActive;
        if (Effect != null) Callback.After(0).Then(() => Effect.ShowAndDieAt(target.WorldPosition));
    }
}

/// <summary>Opens a page or, if the step has a target, points at it so that the player goes to the page themselves.</summary>
internal sealed class NavigateActionOnboardStep : OnboardStep
{
    public required Page AwaitingPage { get; init; }

    public override void DisplayStep()
    {
        if (HighlightTarget != null)
        {
            base.DisplayStep();
            return;
        }
        if (!AwaitingPage.IsShowing())
        {
            AwaitingPage.Node.GetBelow<ScrollView>()?.NormalizedPosition = Vector2.UnitY;
            AwaitingPage.Show();
        }
        CompleteStep();
    }
}

/// <summary>Gives the player the default look.</summary>
internal sealed class DefaultLookOnboardStep : OnboardStep
{
    /// <summary>Shows the step, changes the player's look and completes the step at once. Returns whether the step could be shown.</summary>
    public override bool OnDisplayStep()
    {
        var isShown = base.OnDisplayStep();
        var player = Onboard.Player;
        if (player.LookIndex < player.Looks.Count) player.Looks[player.LookIndex] = player.DefaultLook;
        CompleteStep();
        return isShown;
    }
}

/// <summary>Gives the player items to wear, and marks all items that they own as new.</summary>
internal sealed class OnboardCosmetics : OnboardStep
{
    public IReadOnlyList<WareInventory> WareStocks { get; init; } = [];

    public override void DisplayStep()
    {
        var player = Onboard.Player;
        foreach (var ware in WareStocks.SelectMany(static stock => stock.Wares))
        {
            if (!player.Inventory.HasWare(ware)) player.AddWare(ware);
        }
        Ware[] discoveredWares = [.. player.Inventory.Wares.Where(ware => !player.UndiscoveredInventory.HasWare(ware))];
        foreach (var ware in discoveredWares) player.UndiscoveredInventory.AddWare(ware);
        base.DisplayStep();
    }
}

/// <summary>Completes once the pre-match popup has introduced the boss, or has been closed.</summary>
internal sealed class OnboardBossDisplay : WaitingOnboardStep
{
    public PreMatchPopup? Display { get; init; }

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (Display is not { IsTransitioning: true }) CompleteStep();
    }
}

/// <summary>An ordinary step: points at a button, and doesn't lock any others.</summary>
internal sealed class OnboardStepNoneBlock : OnboardStep;
