using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>A component that follows the match, from its initialisation until it is destroyed.</summary>
public abstract partial class MatchFollower : StageletServiceReceiver, IMoveListener
{
    public string MoveListenerType => MoveType.All;

    public virtual bool IsBusy => false;

    [Injected] protected partial IVarnoloCoreService VarnoloCoreService { get; }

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
