namespace Varnolo.Match.Older;

/// <summary>A turn that an opponent could play, as its search has ranked it.</summary>
public interface ICandidateTurn
{
    /// <summary>The stones in the opponent's store less those in the player's, afterwards.</summary>
    int StoreDifference { get; }

    bool UsesPowerup { get; }

    /// <summary>The first action captures or wins another move.</summary>
    bool BeginsWithCaptureOrFreeMove { get; }

    /// <summary>The first action is a powerup.</summary>
    bool BeginsWithPowerup { get; }

    bool EndsGame { get; }
}
