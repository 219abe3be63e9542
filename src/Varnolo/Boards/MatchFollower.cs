using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>A component that receives the moves of the match, from its initialisation until it's destroyed.</summary>
public abstract partial class MatchFollower : StageletServiceReceiver, IMoveListener
{
    public string MoveListenerType => MoveType.All;

    public virtual bool IsBusy => false;

    [Injected] protected partial IVarnoloCoreService VarnoloCoreService { get; }

    public async Task Init()
    {
        await VarnoloCoreService.Initialize();

        // The scene may have been unloaded while the match service initialised.
        if (IsDestroyed) return;
        VarnoloCoreService.RegisterMoveListener(this);
        Own(new Subscription(() => VarnoloCoreService.UnregisterMoveListener(this)));
        StartFollowing();
    }

    public abstract void OnMove(ProcessedMove processedMove);

    /// <summary>Override this to subscribe to other services as well.</summary>
    protected virtual void StartFollowing() { }
}
