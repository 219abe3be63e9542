namespace Varnolo.Match.Older;

/// <summary>A turn that a computer opponent could play, as ranked by its search.</summary>
public interface ICandidateTurn
{
    /// <summary>How many stones the computer opponent leads by after the turn.</summary>
    int StoreDifference { get; }

    bool UsesPowerup { get; }

    /// <summary>Whether the first action captures or earns another move.</summary>
    bool BeginsWithCaptureOrFreeMove { get; }

    /// <summary>Whether the first action is a powerup.</summary>
    bool BeginsWithPowerup { get; }

    /// <summary>Whether the turn ends the game.</summary>
    bool IsOver { get; }
}
