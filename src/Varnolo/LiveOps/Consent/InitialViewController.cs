using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Consent;

/// <summary>The full-screen prompts that can appear before the menus are loaded.</summary>
public enum InitialPrompts { None, ATT, Update, Error }

internal interface IInitialViewController : IService
{
    /// <summary>Sets the prompts that can be shown, and how they appear and disappear.</summary>
    void Setup(ViewController<InitialPrompts> promptViewController, TransitionData transitionData);

    /// <summary>Called in every frame by the <see cref="InitialUIController"/>.</summary>
    void UpdateController();

    /// <summary>Completes when the prompt starts to appear. Gives up if another transition takes longer than five seconds.</summary>
    Task ShowPromptView(InitialPrompts prompt);
}

/// <summary>Switches between the prompts of the loading scene. <see cref="InitialUIController"/> finds them in the scene.</summary>
internal sealed class InitialViewController(TimeProvider? clock = null) : BaseService(autoInitialize: false), IInitialViewController
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5), PollInterval = TimeSpan.FromMilliseconds(100);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private ViewController<InitialPrompts>? _promptViewController;
    private TransitionDataSet _transition;

    public bool IsPromptTransitioning => _promptViewController?.IsTransitioning == true;

    public void Setup(ViewController<InitialPrompts> promptViewController, TransitionData transitionData)
    {
        _promptViewController = promptViewController;
        _transition = transitionData.GetTransition(ViewTransition.Scale);
    }

    public void UpdateController() => _promptViewController?.UpdateViewController();

    public async Task ShowPromptView(InitialPrompts prompt)
    {
        var isReady = await WaitForTransition();
        if (isReady) _promptViewController?.Show(prompt, _transition.OnClip, _transition.OffClip, immediate: false);
        else Log.Warning($"[ATT] Timed out waiting to show {prompt}");
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Waits until no prompt is appearing or disappearing. Returns false if that takes too long.</summary>
    private async Task<bool> WaitForTransition()
    {
        var startTime = _clock.GetTimestamp();
        while (IsPromptTransitioning)
        {
            if (_clock.GetElapsedTime(startTime) >= Timeout) return false;
            await Task.Delay(PollInterval, _clock);
        }
        return true;
    }
}

/// <summary>Finds the prompts below its node, passes them to the <see cref="InitialViewController"/>, and updates it in every frame.</summary>
public sealed partial class InitialUIController : StageletServiceReceiver
{
    [Injected] private partial IInitialViewController InitialViewController { get; }

    public void Initialize() =>
        InitialViewController.Setup(new(Search.AllBelow<IView<InitialPrompts>>(Node), InitialPrompts.None), ViewTransitions.Default);

    protected override void Start() => Initialize();

    protected override void Update() => InitialViewController.UpdateController();
}

/// <summary>
/// Tells the consent service that prompts can be shown from now on. It must come after the <see cref="InitialUIController"/> in the scene, which makes them
/// ready.
/// </summary>
public sealed partial class InitialReferenceStore : StageletServiceReceiver
{
    [Injected] private partial IATTPromptService PromptService { get; }

    public required InitialUIController InitialUIController { get; init; }

    protected override void Start() => PromptService.SetReferenceStore(this);
}
