using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>A component that follows the match, from its initialisation until it is destroyed.</summary>
public abstract class MatchFollower : StageletServiceReceiver, IMoveListener
{
    private bool _isFollowing;

    public string MoveListenerType => MoveType.All;

    public virtual bool IsBusy => false;

    protected IVarnoloCoreService VarnoloCoreService { get; private set; } = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) =>
        VarnoloCoreService = dependencyResolver.GetDependency<IVarnoloCoreService>();

    public async Task Init()
    {
        await VarnoloCoreService.Initialize();

        // The scene may have gone while the match got ready.
        if (IsDestroyed) return;
        _isFollowing = true;
        VarnoloCoreService.RegisterMoveListener(this);
        StartFollowing();
    }

    public abstract void OnMove(ProcessedMove processedMove);

    /// <summary>The place to listen to others as well; <see cref="StopFollowing"/> takes it back.</summary>
    protected virtual void StartFollowing() { }

    protected virtual void StopFollowing() { }

    protected override void OnDestroy()
    {
        if (!_isFollowing) return;
        VarnoloCoreService.UnregisterMoveListener(this);
        StopFollowing();
    }
}
