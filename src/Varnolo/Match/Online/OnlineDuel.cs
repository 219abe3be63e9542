using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The match that was found last: against whom, and how it is played. Whichever board is in use takes it from here.</summary>
public sealed class OnlineDuel
{
    /// <summary>The opponent plays on a far machine.</summary>
    public bool IsRemoteGame { get; internal set; }

    /// <summary>Whether a win brings trophies.</summary>
    public bool PaysTrophies { get; internal set; } = true;

    /// <summary>Whether a loss takes some.</summary>
    public bool CostsTrophies { get; internal set; } = true;

    /// <summary>Null before the first match.</summary>
    public Profile? OpponentProfile { get; internal set; }

    public GameParameters Parameters
    {
        get;
        internal set
        {
            field = value;
            IsPlayed = false;
        }
    } = new();

    /// <summary>From then on the time of the first turn runs.</summary>
    public DateTime StartsAt { get; internal set; }

    /// <summary>It has begun, and does so once.</summary>
    public bool IsPlayed { get; internal set; }
}
