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
public sealed partial class OnlineModes() : BaseService(autoInitialize: false), IPvPService, IPwFService
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    public event Action? OnUnlockPvP, OnLockPvP, OnUnlockPwF, OnLockPwF;

    public bool IsPvPUnlocked => IsOpen("pvpEnable", "pvpUnlocked");

    public bool IsPwFUnlocked => IsOpen("playWithFriendsEnable", "playWithFriendsUnlock");

    public void CheckPvPUnlockStatus() => (IsPvPUnlocked ? OnUnlockPvP : OnLockPvP)?.Invoke();

    public void CheckPwFUnlockStatus() => (IsPwFUnlocked ? OnUnlockPwF : OnLockPwF)?.Invoke();

    protected override Task OnInitialize() => Task.CompletedTask;

    private bool IsOpen(string feature, string level) => Features.GetFeatureState(feature) && NextLevelProvider.NextLevel >= Features.GetFeatureNumber(level);
}
