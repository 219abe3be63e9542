using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: what the player has learnt and unlocked.</summary>
public sealed class FirestoreProgressData
{
    /// <summary>The keys of the board rules that the player has been taught, and of features that have been unlocked.</summary>
    public List<string>? CompletedBoardRuleTutorials { get; set; }
}

/// <summary>Stored in the cloud: how much the player has played.</summary>
public sealed class FirestorePlayerStatsData
{
    public int PwfGamesPlayed { get; set; }
    public int PvpGamesPlayed { get; set; }
    public string? LastGameModePlayed { get; set; }
}

/// <summary>Stored in the cloud: how many room codes the player has created to play with friends.</summary>
public sealed class FirestorePwfData
{
    public int UsedFreeRoomGeneration { get; set; }
    public Timestamp LastFreeRoomGenerationTime { get; set; }
    public int RoomGenerationCount { get; set; }
}

/// <summary>Stored in the cloud: how the player has responded to requests to rate the game.</summary>
public sealed class FirestoreRatingSaveData
{
    public List<FirestoreRatingInteraction> RatingHistory { get; set; } = [];
}

/// <summary>Stored in the cloud: one response to a request to rate the game.</summary>
public sealed class FirestoreRatingInteraction
{
    public int Level { get; set; }

    /// <summary>"Rated" or "Cancelled".</summary>
    public string? InteractionType { get; set; }

    public FirestoreRatingData RatingData { get; set; } = new();
    public Timestamp InteractionTime { get; set; }
    public int SessionNumber { get; set; }
}

/// <summary>Stored in the cloud: the stars and feedback in a response to a rating request.</summary>
public sealed class FirestoreRatingData
{
    public int Stars { get; set; }
    public string Feedback { get; set; } = "";
    public bool NativePromptTriggered { get; set; }
}
