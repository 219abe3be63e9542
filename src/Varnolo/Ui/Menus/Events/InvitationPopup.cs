using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Invites the player to an event. Closing the popup in any way marks the invitation as shown.</summary>
internal abstract partial class InvitationPopup(LiveEventType type) : EventPopup(type)
{
    [Injected] protected partial EventRewards Rewards { get; }
    [Injected] protected partial IResourceLoadTask<SpriteRepository> Sprites { get; }
    [Injected] protected partial GameEvent GameEvent { get; }
    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }

    private bool _hasBegun;

    /// <summary>The ID of the event's variant, or null if there is no invitation.</summary>
    private protected string? Invitation { get; set; }

    protected override void EnableView()
    {
        Invitation = null;
        _hasBegun = false;
        base.EnableView();
    }

    protected override void BeginLeaving()
    {
        if (Invitation != null) CoolDownTimers.UpdateCoolDown(Type, Invitation);
        Invitation = null;
    }

    /// <summary>Starts the event on the first tap. The player can leave the popup even if that fails.</summary>
    /// <returns>False for all later taps.</returns>
    private protected bool TryBegin(Action activate)
    {
        if (_hasBegun) return false;
        _hasBegun = true;
        try
        {
            activate();
        }
        catch (InvalidOperationException exception)
        {
            Log.Exception(exception, $"[{GetType().Name}] Could not start the event");
        }
        return true;
    }
}
