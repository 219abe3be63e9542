namespace Varnolo.Online;

/// <summary>The names of collections, documents and fields in the cloud.</summary>
public static class FirestoreConstants
{
    public const string
        UserSavesCollectionName = "/user_saves",
        PlayerCardsCollectionName = "player_cards",
        PlayerRewardsCollectionName = "player_rewards",
        UserSessionsCollectionName = "user_sessions",
        SessionsCollectionName = "sessions",
        PlayerMatchesCollectionName = "player_matches",
        ActiveGamesCollectionName = "active_games",
        MatchQueueCollectionName = "match_queue";

    // The fields of saves in the older format. All of these are fields, whatever their names say.
    public const string
        PersistenceDocumentName = "persistence",
        ForceUpdateDocumentName = "forceUpdate",
        SagaProgressionDocumentName = "sagaProgression",
        EventSagaProgressions = "eventSagaProgressions",
        SagaLivesDocumentName = "sagaLives",
        PlayerIDDocumentName = "playerId",
        VersionDocumentName = "version",
        MultiplayerProfileFieldName = "multiplayerProfile",
        InterstitialAdsFieldName = "interstitialAds",
        InterstitialNoAdsFieldName = "interstitialNoAds",
        PlayerSessionDataFieldName = "playerSessionData",
        LiveEventsFirstDisplayFieldName = "liveEventsFirstTimeDisplayData",
        WalletFieldName = "wallet",
        StarTournamentFieldName = "starTournamentData";

    // Matches between two players.
    public const string
        PlayerActiveMatchDocumentName = "Match",
        MatchDocumentIdFieldName = "id",
        MoveDataFieldName = "moveData",
        TimestampFieldName = "timestamp",
        MatchDocumentOpponentIdFieldName = "opponentId",
        StartingPlayerIdFieldName = "startingPlayer",
        PlayerId1FieldName = "player1",
        PlayerId2FieldName = "player2";
}

/// <summary>The names of the cloud's functions.</summary>
public static class FirebaseFunctionConstants
{
    public const string
        CreateMatchQueueEntry = "createPwFMatchQueueEntry",
        EnqueuePlayer = "enqueuePlayerForMatch",
        VoidMatch = "voidMatch",
        ReadUptime = "readUptime",
        SettleBotDuel = "settleBotDuel";
}

/// <summary>The names of the parameters and results of the cloud's functions.</summary>
public static class FirebaseFunctionParameterConstants
{
    /// <summary>The region in which the functions run. It's part of each call, but not a parameter of the function.</summary>
    public const string Region = "europe-west3";

    /// <summary>Only for <see cref="FirebaseFunctionConstants.CreateMatchQueueEntry"/>: its parameters, and the room's code in its result.</summary>
    public const string PlayerID = "playerID", Level = "playerLevel", RoomID = "roomID";

    /// <summary>The player and level parameters of all other functions.</summary>
    public const string QueuePlayerId = "playerId", QueueLevel = "level";
}
