using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Tutorial;

/// <summary>
/// Introduces a feature of the menus to each player once. It waits for the right moment and then runs the steps in its node. Only one introduction runs at a
/// time.
/// </summary>
public abstract partial class Onboard : StageletServiceReceiver
{
    [Injected] private protected partial IPreMatchService? PreMatchService { get; }
    [Injected] private protected partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] internal partial VarnoloTrackingServiceManager Tracking { get; }

    private PlayerProfile? _player;

    /// <summary>The introduction's name in analytics.</summary>
    public string Id { get; init; } = "";

    /// <summary>
    /// The marks ("registers") that are saved in the player's profile on completion. The introduction only runs while one of them is missing, so it needs at
    /// least one.
    /// </summary>
    public IReadOnlyList<OnboardRegister> Registers { get; init; } = [];

    /// <summary>The last level at which players still need this introduction.</summary>
    public int LastLevel { get; init; } = int.MaxValue;

    public IReadOnlyList<OnboardStep> Steps { get; private set; } = [];

    /// <summary>Whether a step disables all buttons except the one it points at.</summary>
    public virtual bool DisableOtherButtons => false;

    public OnboardingManager OnboardingManager { get; private set; } = null!;

    internal int StepIndex { get; private set; }

    /// <summary>The local player. Loaded before <see cref="OnInitializeOnboard"/> is called.</summary>
    public PlayerProfile Player => _player!;

    /// <summary>Whether the player still needs this introduction. False until their profile has been loaded.</summary>
    public bool IsNeeded => _player != null && _player.ChallengeLevel <= LastLevel && !OnboardingManager.IsAlreadyOnboarded(this);

    protected bool IsShowing => OnboardingManager.ShowingOnboard == this;

    public string GetOnBoardId() => Id;

    public void InitializeOnboard() => OnInitializeOnboard();

    /// <summary>Starts the introduction if the player needs it. Returns true if another one is still running, so that this one must try again later.</summary>
    public bool StartShowingOnboard()
    {
        var mustWait = OnboardingManager.IsShowingOnboard;
        if (!mustWait && IsNeeded) Begin();
        return mustWait;
    }

    /// <summary>
    /// Completes the current step. Called when the player has done what the step asks for. The step then calls <see cref="OnStepCompleted"/>, which shows the
    /// next one.
    /// </summary>
    public void CompleteCurrentStep()
    {
        if (IsShowing && StepIndex < Steps.Count) Steps[StepIndex].CompleteStep();
    }

    public void IncrementOnboardStep() => StepIndex++;

    /// <summary>Ends the introduction because a step can't be shown. It isn't marked as complete, so it may start again later.</summary>
    public void Abort()
    {
        if (!IsShowing) return;
        Log.Info($"[Onboard] Aborted '{Id}' at step {StepIndex}");
        LeaveStep();
        StepIndex = 0;
        OnboardingManager.ClearShowingOnboard();
    }

    /// <summary>Ends the introduction because the player has ignored its hints. It won't be shown again.</summary>
    public void Dismiss()
    {
        if (!IsShowing) return;
        LeaveStep();
        CompleteOnboard();
    }

    public virtual void OnStepCompleted()
    {
        IncrementOnboardStep();
        ShowNextOnboardStep();
    }

    public virtual void CompleteOnboard()
    {
        if (!OnboardingManager.IsAlreadyOnboarded(this)) OnboardingManager.CompleteOnboarding(this);
        OnboardingManager.ClearShowingOnboard();
    }

    /// <summary>Starts waiting for the right moment to show the introduction.</summary>
    protected abstract void OnInitializeOnboard();

    protected override void Awake()
    {
        base.Awake();
        OnboardingManager = Node.GetAbove<OnboardingManager>()
            ?? throw new InvalidOperationException($"[Onboard] '{Node.Name}' has no OnboardingManager above it");
        Steps = [.. Node.AllBelow<OnboardStep>()];
    }

    protected override async void Start()
    {
        _player = await PlayerProfileLoader.Initialize();
        if (!IsDestroyed && IsNeeded) OnInitializeOnboard();
    }

    private void Begin()
    {
        OnboardingManager.SetShowingOnboard(this);
        ShowNextOnboardStep();
    }

    private void LeaveStep()
    {
        if (StepIndex < Steps.Count) Steps[StepIndex].Leave();
    }

    private void ShowNextOnboardStep()
    {
        if (StepIndex < Steps.Count && Steps[StepIndex].IsValidOnboardStep()) Steps[StepIndex].DisplayStep();
        else CompleteOnboard();
    }
}
