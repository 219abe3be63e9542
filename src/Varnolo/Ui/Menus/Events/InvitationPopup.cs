using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Invites the player to an event. The invitation counts as shown, however it is closed.</summary>
internal abstract partial class InvitationPopup(LiveEventType type) : EventPopup(type)
{
    [Injected] protected partial EventRewards Rewards { get; }
    [Injected] protected partial IResourceLoadTask<SpriteRepository> Sprites { get; }
    [Injected] protected partial GameEvent GameEvent { get; }
    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }

    private bool _hasBegun;

    /// <summary>The ID of the variant that the player is invited to, or null for none.</summary>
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

    /// <summary>Starts the event with the first tap. Even if that fails, the player can leave the popup.</summary>
    /// <returns>False for every further tap.</returns>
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
