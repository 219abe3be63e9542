using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>What the player has learnt and unlocked, as stored in the cloud.</summary>
public sealed class FirestoreProgressData
{
    /// <summary>The keys of the board rules that the player has been taught, and of features that have been unlocked.</summary>
    public List<string>? CompletedBoardRuleTutorials { get; set; }
}

/// <summary>How much the player has played, as stored in the cloud.</summary>
public sealed class FirestorePlayerStatsData
{
    public int PwfGamesPlayed { get; set; }
    public int PvpGamesPlayed { get; set; }
    public string? LastGameModePlayed { get; set; }
}

/// <summary>How many room codes the player has created to play with friends, as stored in the cloud.</summary>
public sealed class FirestorePwfData
{
    public int UsedFreeRoomGeneration { get; set; }
    public Timestamp LastFreeRoomGenerationTime { get; set; }
    public int RoomGenerationCount { get; set; }
}

/// <summary>The player's responses to rating requests, as stored in the cloud.</summary>
public sealed class FirestoreRatingSaveData
{
    public List<FirestoreRatingInteraction> RatingHistory { get; set; } = [];
}

/// <summary>A response to a rating request, as stored in the cloud.</summary>
public sealed class FirestoreRatingInteraction
{
    public int Level { get; set; }

    /// <summary>"Rated" or "Cancelled".</summary>
    public string? InteractionType { get; set; }

    public FirestoreRatingData RatingData { get; set; } = new();
    public Timestamp InteractionTime { get; set; }
    public int SessionNumber { get; set; }
}

/// <summary>The stars and the feedback in a response to a rating request, as stored in the cloud.</summary>
public sealed class FirestoreRatingData
{
    public int Stars { get; set; }
    public string Feedback { get; set; } = "";
    public bool NativePromptTriggered { get; set; }
}
