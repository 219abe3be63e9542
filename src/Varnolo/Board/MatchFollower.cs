using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Moves;

namespace Varnolo.Board;

/// <summary>A component that follows the match, from its initialisation until it is destroyed.</summary>
public abstract class MatchFollower : StageletServiceReceiver, IMoveListener
{
    private bool _isFollowing;

    public string MoveListenerType => MoveType.All;

    public virtual bool IsBusy => false;

    // What is off the screen stands still and would never be done.
    bool IMoveListener.IsBusy => IsRunning && IsBusy;

    protected IVarnoloCoreService VarnoloCoreService { get; private set; } = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) =>
        VarnoloCoreService = dependencyResolver.GetDependency<IVarnoloCoreService>();

    public virtual async Task Init()
    {
        await VarnoloCoreService.Initialize();
        VarnoloCoreService.RegisterMoveListener(this);
        _isFollowing = true;
    }

    public abstract void OnMove(ProcessedMove processedMove);

    protected override void OnDestroy()
    {
        if (_isFollowing) VarnoloCoreService.UnregisterMoveListener(this);
    }
}
