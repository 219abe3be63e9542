using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Consent;

/// <summary>The prompts that can fill the screen before there are menus.</summary>
public enum InitialPrompts { None, ATT, Update, Error }

internal interface IInitialViewController : IService
{
    void Setup(ViewController<InitialPrompts> promptViewController, TransitionData transitionData);
    void UpdateController();

    /// <summary>Completes when the prompt starts to appear, or gives up if the previous one hasn't gone within five seconds.</summary>
    Task ShowPromptView(InitialPrompts prompt);
}

/// <summary>Shows the prompts of the loading scene.</summary>
internal sealed class InitialViewController(TimeProvider? clock = null) : BaseService(autoInitialize: false), IInitialViewController
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5), Pause = TimeSpan.FromMilliseconds(100);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private ViewController<InitialPrompts>? _promptViewController;
    private TransitionDataSet _open;

    public bool IsPromptTransitioning => _promptViewController?.IsTransitioning == true;

    public void Setup(ViewController<InitialPrompts> promptViewController, TransitionData transitionData)
    {
        _promptViewController = promptViewController;
        _open = transitionData.GetTransition(ViewTransition.Scale);
    }

    public void UpdateController() => _promptViewController?.UpdateViewController();

    public async Task ShowPromptView(InitialPrompts prompt)
    {
        for (var since = _clock.GetTimestamp(); IsPromptTransitioning; await Task.Delay(Pause, _clock))
        {
            if (_clock.GetElapsedTime(since) < Timeout) continue;
            Log.Warning($"[ATT] Timed out waiting to show {prompt}");
            return;
        }
        _promptViewController?.Show(prompt, _open.OnClip, _open.OffClip, immediate: false);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>Placed above the prompts in the loading scene. Passes them to their controller and updates it.</summary>
public sealed partial class InitialUIController : StageletServiceReceiver
{
    [Injected] private partial IInitialViewController InitialViewController { get; }

    public void Initialize() =>
        InitialViewController.Setup(new(Search.AllBelow<IView<InitialPrompts>>(Node), InitialPrompts.None), ViewTransitions.Default);

    protected override void Start() => Initialize();

    protected override void Update() => InitialViewController.UpdateController();
}

/// <summary>Notifies the consent service that its prompts exist. Placed after their controller in the scene.</summary>
public sealed partial class InitialReferenceStore : StageletServiceReceiver
{
    [Injected] private partial IATTPromptService PromptService { get; }

    public required InitialUIController InitialUIController { get; init; }

    protected override void Start() => (PromptService as ATTPromptService)?.SetReferenceStore(this);
}
