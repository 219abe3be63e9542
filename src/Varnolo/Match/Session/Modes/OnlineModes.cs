using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Modes;

/// <summary>Duels with strangers: whether the player has come far enough for them.</summary>
public interface IPvPService : IService
{
    event Action? OnUnlockPvP;
    event Action? OnLockPvP;

    bool IsPvPUnlocked { get; }

    /// <summary>Tells all who listen whether they are open.</summary>
    void CheckPvPUnlockStatus();
}

/// <summary>Matches with friends, likewise.</summary>
public interface IPwFService : IService
{
    event Action? OnUnlockPwF;
    event Action? OnLockPwF;

    bool IsPwFUnlocked { get; }

    /// <inheritdoc cref="IPvPService.CheckPvPUnlockStatus"/>
    void CheckPwFUnlockStatus();
}

/// <summary>Opens the online modes level by level.</summary>
public sealed class OnlineModes() : BaseService(autoInitialize: false), IPvPService, IPwFService
{
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private INextLevelProvider _nextLevel = null!;

    public event Action? OnUnlockPvP, OnLockPvP, OnUnlockPwF, OnLockPwF;

    public bool IsPvPUnlocked => IsOpen("pvpEnable", "pvpUnlocked");

    public bool IsPwFUnlocked => IsOpen("playWithFriendsEnable", "playWithFriendsUnlock");

    public void CheckPvPUnlockStatus() => (IsPvPUnlocked ? OnUnlockPvP : OnLockPvP)?.Invoke();

    public void CheckPwFUnlockStatus() => (IsPwFUnlocked ? OnUnlockPwF : OnLockPwF)?.Invoke();

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _nextLevel);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private bool IsOpen(string feature, string level) => _featuresConfigProvider.GetFeatureState(feature) && _nextLevel.NextLevel >= _featuresConfigProvider.GetFeatureNumber(level);
}
