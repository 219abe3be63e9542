namespace Varnolo.App.Startup;

/// <summary>The steps of the startup, in order. Errors are stored under these names.</summary>
public enum LoaderStep { ConsentPrompt, VersionCheck, ResourceLoad, InventoryInit, FirebaseInit, SceneLoading }

public enum TroubleKind { Fail, Hang, Late }

/// <summary>A problem in one step of the startup, so that testers can see how the game copes with it.</summary>
/// <param name="StepTimeout">How long the startup waits for this step, or null for the usual time.</param>
public sealed record LoaderTrouble(LoaderStep Step, TroubleKind Kind, TimeSpan? StepTimeout = null)
{
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(.3);

    /// <summary>Parses text such as "InventoryInit=fail".</summary>
    public static LoaderTrouble? Parse(string text)
    {
        if (text.Split('=') is not [var stepName, var kindName]) return null;
        if (!Enum.TryParse<LoaderStep>(stepName, ignoreCase: true, out var step)) return null;
        if (!Enum.TryParse<TroubleKind>(kindName, ignoreCase: true, out var kind)) return null;
        return new(step, kind);
    }

    internal async Task Simulate(LoaderStep step, CancellationToken cancellation)
    {
        if (step != Step) return;
        await Task.Delay(Kind == TroubleKind.Hang ? Timeout.InfiniteTimeSpan : Delay, cancellation);
        if (Kind == TroubleKind.Fail) throw new InvalidOperationException($"{step} failed, as requested by --trouble");
    }
}
