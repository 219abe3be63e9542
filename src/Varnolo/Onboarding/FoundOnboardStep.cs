using Stagix;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Menus.Collection;

namespace Varnolo.Onboarding;

/// <summary>Points at an element that may not be on screen yet. Aborts the tutorial if it doesn't appear in time.</summary>
/// <param name="timeoutWarning">The warning to log if the element doesn't appear.</param>
internal abstract class FoundOnboardStep(string? timeoutWarning = null) : WaitingOnboardStep
{
    private const float Timeout = 10;

    /// <summary>Returns the element, or null until it appears.</summary>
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
            if (timeoutWarning != null) Log.Warning(timeoutWarning);
            Onboard.Abort();
        }
    }
}

/// <summary>Points at the button of the next level on the map.</summary>
internal sealed class NodeOnboardStep() : FoundOnboardStep("Could not find appropriate node for node onboard tutorial step")
{
    protected override Stagenode? Find() => FindInScreens<NextGoalMarker>()?.ButtonNode;
}

/// <summary>In the popup before a match, points at the slot of a boost that has run out.</summary>
internal sealed class EmptySocketOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<PrematchLoadout>()?.EmptySocket;
}

/// <summary>Points at the tab with the new skin.</summary>
internal sealed class NewSkinTabOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<CollectiblesMenuView>()?.NewTab;
}

/// <summary>Points at the new skin.</summary>
internal sealed class NewSkinOnboardStep : FoundOnboardStep
{
    protected override Stagenode? Find() => FindInScreens<CollectiblesMenuView>()?.NewTile;
}
