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
    public static LoaderTrouble? Parse(string text) =>
        text.Split('=') is [var step, var kind]
                && Enum.TryParse<LoaderStep>(step, ignoreCase: true, out var parsedStep)
                && Enum.TryParse<TroubleKind>(kind, ignoreCase: true, out var parsedKind)
            ? new(parsedStep, parsedKind)
            : null;

    internal async Task Simulate(LoaderStep step, CancellationToken cancellation)
    {
        if (step != Step) return;
        await Task.Delay(Kind == TroubleKind.Hang ? Timeout.InfiniteTimeSpan : Delay, cancellation);
        if (Kind == TroubleKind.Fail) throw new InvalidOperationException($"{step} failed, as requested by --trouble");
    }
}
