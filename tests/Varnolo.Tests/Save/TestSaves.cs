/*
 * Replaces the game state service, so that a provider can be tested without files or a cloud.
 * Start connects a provider to this instance and to Features, then initializes it. Its
 * ScheduleSave calls then raise Scheduled, and its other saves report success at once or when
 * Saving completes.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Save;

namespace Varnolo.Tests.Save;

/// <summary>Counts scheduled saves instead of saving anything. A test can delay immediate saves.</summary>
sealed class TestSaves : TestService, IGameStateService
{
    public TestFeatures Features { get; } = new(areOn: true);
    /// <summary>
    /// Calls aren't merged and the count isn't reset, so three calls in a row add 3.
    /// </summary>
    public int Scheduled { get; private set; }
    public TaskCompletionSource? Saving { get; set; }

    /// <summary>Starts a provider that uses this service.</summary>
    public T Start<T>(T provider) where T : class, IService
    {
        var registry = new ServiceRegistry();
        registry.RegisterService<IGameStateService>(this);
        registry.RegisterService<IFeaturesConfigProvider>(Features);
        registry.RegisterService(provider);
        registry.ResolveServiceDependencies(null);
        // Initialization has to finish synchronously. A provider that is still waiting for
        // something fails here instead of being returned half started.
        Assert.True(provider.Initialize().IsCompletedSuccessfully);
        return provider;
    }

    public IReadOnlyList<IService> ExpectedProviders => [];
    public LoadOutcome Outcome => LoadOutcome.Loaded;
    public bool IsSafe => true;
    public SaveChoice? Choice => null;
    public event Action? OnSavingFailed { add { } remove { } }

    public void ExpectProvider(IService provider) { }
    public Task ChooseSave(bool isCloud) => Task.CompletedTask;
    public void RegisterProvider(ISaveDataProvider saveDataProvider) { }
    public void CompleteProviderRegistration() { }
    public Task<Result<ISaveResult>> TryLoadGameState() => throw new NotSupportedException();
    public Task<Result<ISaveResult>> SaveDeferred() => SaveImmediate();
    public Task<Result<ISaveResult>> SaveGameState() => SaveImmediate();
    public void ScheduleSave() => Scheduled++;

    public async Task<Result<ISaveResult>> SaveImmediate()
    {
        // A save that has begun waits for the source it found, even if Saving is replaced
        // meanwhile. Null means no wait.
        if (Saving != null) await Saving.Task;
        return Result<ISaveResult>.Success(new SaveResult(FileSaveType.All));
    }
}
