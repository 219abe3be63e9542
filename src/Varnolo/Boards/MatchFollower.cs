using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>A component that follows the match, from its initialisation until it is destroyed.</summary>
public abstract class MatchFollower : StageletServiceReceiver, IMoveListener
{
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
        VarnoloCoreService.RegisterMoveListener(this);
        Own(new Subscription(() => VarnoloCoreService.UnregisterMoveListener(this)));
        StartFollowing();
    }

    public abstract void OnMove(ProcessedMove processedMove);

    /// <summary>The place to listen to others as well.</summary>
    protected virtual void StartFollowing() { }
}
