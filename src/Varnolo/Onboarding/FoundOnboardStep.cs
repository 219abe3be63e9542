using Stagix;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Menus.Collection;

namespace Varnolo.Onboarding;

/// <summary>Points at an element that may not be on screen yet. If it doesn't appear in time, the tutorial is aborted.</summary>
/// <param name="missing">The warning that is logged in this case.</param>
internal abstract class FoundOnboardStep(string? missing = null) : WaitingOnboardStep
{
    private const float Timeout = 10;

    /// <summary>Null until it appears.</summary>
    protected abstract Stagenode? Find();

    protected T? FindInScreens<T>(Predicate<T>? condition = null) where T : class =>
        Onboard.OnboardingManager.GameUI?.AllBelow<T>().FirstOrDefault(found => condition?.Invoke(found) != false);

    protected override void Wait(float seconds)
    {
        if (Find() is { ActiveInTree: true } target)
        {
            HighlightTarget = target;
            Show();
        }
        else if (seconds > Timeout)
        {
            if (missing != null) Log.Warning(missing);
            Onboard.Abort();
        }
    }
}

/// <summary>The button of the next level on the map.</summary>
internal sealed class NodeOnboardStep() : FoundOnboardStep("Could not find appropriate node for node onboard tutorial step")
{
    protected override Stagenode? Find() => FindInScreens<NextGoalMarker>()?.Action;
}

/// <summary>The slot of a boost that has run out, before a match.</summary>
internal sealed class EmptySocketOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<PrematchLoadout>()?.EmptySocket;
}

/// <summary>The tab with the new skin.</summary>
internal sealed class NewSkinTabOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<CollectiblesMenuView>()?.NewTab;
}

/// <summary>The skin itself.</summary>
internal sealed class NewSkinOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<CollectiblesMenuView>()?.NewTile;
}
