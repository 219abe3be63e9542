using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Tutorial;

/// <summary>
/// Introduces one thing in the menus, once: it waits for its moment, then leads through the steps that lie on its node
/// and below it. Only one runs at a time.
/// </summary>
public abstract partial class Onboard : StageletServiceReceiver
{
    [Injected] private protected partial IPreMatchService? PreMatchService { get; }
    [Injected] private protected partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] internal partial VarnoloTrackingServiceManager Tracking { get; }

    /// <summary>Its name in reports.</summary>
    public string Id { get; init; } = "";

    /// <summary>The marks that it leaves. Who has them all needs it no more, so one without marks never runs.</summary>
    public IReadOnlyList<OnboardRegister> Registers { get; init; } = [];

    /// <summary>Who has come farther on the map knows his way.</summary>
    public int LastLevel { get; init; } = int.MaxValue;

    public IReadOnlyList<OnboardStep> Steps { get; private set; } = [];

    /// <summary>True when its steps lock all buttons but the one that is meant.</summary>
    public virtual bool DisableOtherButtons => false;

    public OnboardingManager OnboardingManager { get; private set; } = null!;

    internal int StepIndex { get; private set; }

    /// <summary>Known when it begins to wait.</summary>
    public PlayerProfile Player { get; private set; } = null!;

    public bool IsNeeded => Player != null && Player.ChallengeLevel <= LastLevel && !OnboardingManager.IsAlreadyOnboarded(this);

    protected bool IsShowing => OnboardingManager.ShowingOnboard == this;

    public string GetOnBoardId() => Id;

    public void InitializeOnboard() => OnInitializeOnboard();

    /// <returns>True when another one runs, and this one has to wait.</returns>
    public bool StartShowingOnboard()
    {
        if (OnboardingManager.IsShowingOnboard) return true;
        if (!IsNeeded) return false;
        OnboardingManager.SetShowingOnboard(this);
        ShowNextOnboardStep();
        return false;
    }

    /// <summary>For whoever sees that the player has done what the step is about.</summary>
    public void CompleteCurrentStep()
    {
        if (IsShowing && StepIndex < Steps.Count) Steps[StepIndex].CompleteStep();
    }

    public void IncrementOnboardStep() => StepIndex++;

    /// <summary>Makes way for others when a step cannot be shown. Nothing is remembered, so it may begin anew.</summary>
    public void Abort()
    {
        if (!IsShowing) return;
        Log.Info($"[Onboard] '{Id}' ends early at step {StepIndex}");
        LeaveStep();
        StepIndex = 0;
        OnboardingManager.ClearShowingOnboard();
    }

    /// <summary>The player has seen what it is about and wants to do something else. It doesn't come back.</summary>
    public void Dismiss()
    {
        if (!IsShowing) return;
        LeaveStep();
        CompleteOnboard();
    }

    public virtual void OnStepCompleted()
    {
        StepIndex++;
        ShowNextOnboardStep();
    }

    public virtual void CompleteOnboard()
    {
        if (!OnboardingManager.IsAlreadyOnboarded(this)) OnboardingManager.CompleteOnboarding(this);
        OnboardingManager.ClearShowingOnboard();
    }

    /// <summary>Waits for the moment to begin.</summary>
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
        Player = await PlayerProfileLoader.Initialize();
        if (!IsDestroyed && IsNeeded) OnInitializeOnboard();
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
