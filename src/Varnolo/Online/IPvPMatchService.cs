using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Carries the moves of a match between two machines.</summary>
public interface IPvPMatchService : IService
{
    /// <summary>Whether the running match has lost its line for so long that the player should know.</summary>
    bool IsReconnecting { get; }

    /// <summary>The seconds after which an opponent who lets his time pass counts as gone; null while he plays.</summary>
    float? SilenceLeft { get; }

    /// <summary>Whether the player loses if he lets the time of this turn pass, too.</summary>
    bool IsLastChance { get; }

    /// <summary>What the referee has not yet accepted of the player's moves; null when he has them all.</summary>
    UnsentMoves? Unsent { get; }

    /// <summary>Whether the player's last move has won, though the referee may not have it yet, and its stones still roll.</summary>
    bool HasWon { get; }

    /// <summary>The match about which the cloud has said nothing more. It counts for nobody.</summary>
    string? GivenUpMatch { get; }

    /// <summary>Joins the match that the core has just started, if it is played online.</summary>
    void StartMatch();
}
