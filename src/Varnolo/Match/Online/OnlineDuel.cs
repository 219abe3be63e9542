using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The most recently found match, with its opponent and rules. It can be played on the current board or the older one.</summary>
public sealed class OnlineDuel
{
    /// <summary>Whether the opponent plays on another machine.</summary>
    public bool IsRemoteGame { get; internal set; }

    /// <summary>Whether the opponent has entered the player's own room. A rematch takes place without one.</summary>
    public bool IsInOwnRoom { get; private set; }

    /// <summary>Whether a win earns trophies.</summary>
    public bool PaysTrophies { get; internal set; } = true;

    /// <summary>Whether a loss costs trophies.</summary>
    public bool CostsTrophies { get; internal set; } = true;

    /// <summary>The opponent's profile, or null before the first match.</summary>
    public Profile? OpponentProfile { get; internal set; }

    public GameParameters Parameters { get; private set; } = new();

    /// <summary>When the first turn's clock starts.</summary>
    public DateTime StartsAt { get; internal set; }

    /// <summary>Whether the match can be started: from when it's found until the player starts or leaves it.</summary>
    public bool IsReady { get; internal set; }

    /// <summary>Called when a match has been found and the other properties describe it.</summary>
    internal void MakeReady(GameParameters parameters, bool isInOwnRoom = false)
    {
        Parameters = parameters;
        IsInOwnRoom = isInOwnRoom;
        IsReady = true;
    }
}
