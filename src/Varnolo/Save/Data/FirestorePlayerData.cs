using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: what the player has learnt and unlocked.</summary>
public sealed class FirestoreProgressData
{
    /// <summary>Board rules that the player has been taught, and markers of what is unlocked.</summary>
    public List<string>? CompletedBoardRuleTutorials { get; set; }
}

/// <summary>Stored in the cloud: how much the player has played.</summary>
public sealed class FirestorePlayerStatsData
{
    public int PwfGamesPlayed { get; set; }
    public int PvpGamesPlayed { get; set; }
    public string? LastGameModePlayed { get; set; }
}

/// <summary>Stored in the cloud: the room codes for play with friends that the player has made.</summary>
public sealed class FirestorePwfData
{
    public int UsedFreeRoomGeneration { get; set; }
    public Timestamp LastFreeRoomGenerationTime { get; set; }
    public int RoomGenerationCount { get; set; }
}

/// <summary>Stored in the cloud: how the player has answered when asked to rate the game.</summary>
public sealed class FirestoreRatingSaveData
{
    public List<FirestoreRatingInteraction> RatingHistory { get; set; } = [];
}

/// <summary>Stored in the cloud: one answer to that question.</summary>
public sealed class FirestoreRatingInteraction
{
    public int Level { get; set; }

    /// <summary>"Rated" or "Cancelled".</summary>
    public string? InteractionType { get; set; }

    public FirestoreRatingData RatingData { get; set; } = new();
    public Timestamp InteractionTime { get; set; }
    public int SessionNumber { get; set; }
}

/// <summary>Stored in the cloud: the stars and words of such an answer.</summary>
public sealed class FirestoreRatingData
{
    public int Stars { get; set; }
    public string Feedback { get; set; } = "";
    public bool NativePromptTriggered { get; set; }
}
