/*
 * Holds the exact text of parameter names for reports, grouped by subject, along with a few fixed
 * values. Nothing runs here; the constants only keep the spelling in one place. ParameterMap
 * compares its keys by exact text and case, so two constants with equal text are one key there,
 * and a single different letter makes another key. Constants are copied into the calling code when
 * it's compiled, so another assembly sees a changed text only after it's rebuilt.
 */
namespace Varnolo.Tracking;

public static partial class Constants
{
    /// <summary>Names of parameters, and constant values. Some are misspelt and must stay that way. Some parameters have two constants.</summary>
    public static class Parameters
    {
        // The game and its levels.
        public const string GameId = "game_id";
        public const string GameMode = "game_mode";
        public const string GameCount = "game_count";
        public const string LevelNumber = "level_number";
        public const string MapLevel = "map_level";
        public const string SagaLevelMax = "saga_level_max";
        public const string IsInfiniteLives = "is_infinite_lives";
        public const string StreakNumber = "streak_number";
        /// <summary>
        /// The text has no underscore between "first" and "move", unlike first_time_consent.
        /// FirstMoveIf takes its value from here.
        /// </summary>
        public const string FirstMove = "firstmove_if";
        /// <summary>
        /// The text ends in _s although this name doesn't. It's a separate key from LoadingTime,
        /// whose text is loading_time_s.
        /// </summary>
        public const string GameLoadingTime = "game_loading_time_s";
        public const string GameDurationS = "game_duration_s";
        public const string GameScore = "game_score";
        public const string GameOutcome = "game_outcome";
        /// <summary>
        /// Not a second name of GameScore: score, game_score and round_score are separate keys, so
        /// one event can hold all three. The same goes for the three outcomes.
        /// </summary>
        public const string Score = "score";
        public const string Outcome = "outcome";
        public const string LivesLost = "lives_lost";

        // The players of a game.
        public const string PlayerID = "player_id";
        /// <summary>
        /// A key of its own beside player_id; setting one doesn't fill the other.
        /// </summary>
        public const string ID = "id";
        public const string Opponent = "opponent";
        /// <summary>
        /// The text is opponent_player_id, not opponent_id, and Opponent is a different key.
        /// </summary>
        public const string OpponentId = "opponent_player_id";
        public const string PerkEquipped = "perk_equipped";
        public const string PerkActivatedCount = "perk_activated_count";
        public const string BoostsEquipped = "boosts_equipped";
        public const string BoostsActivated = "boosts_activated";
        /// <summary>
        /// Spelt with one p, while perk_equipped has two. Putting "opponent_" before PerkEquipped
        /// would therefore give a different key.
        /// </summary>
        public const string OpponentPerkEquipped = "opponent_perk_equiped";
        /// <summary>
        /// Singular "boost" here, but plural in boosts_activated, so this name can't be built from
        /// BoostsActivated either.
        /// </summary>
        public const string OpponentBoostsActivated = "opponent_boost_activated";
        public const string BoardEquipped = "board_equipped";
        public const string BoardOwnership = "board_owned";
        public const string StoneEquipped = "stone_equipped";
        public const string StoneOwnership = "stone_owned";

        // The rounds of a game.
        public const string RoundNumber = "round_number";
        public const string RoundScore = "round_score";
        public const string RoundOutcome = "round_outcome";
        public const string RoundMoves = "round_moves";
        public const string RoundMoveOpp = "round_moves_opp";
        public const string RoundDurationS = "round_duration_s";

        // How a game was played. Some of these are names of fields within a parameter.
        public const string User = "user";
        /// <summary>
        /// Not interchangeable with Opponent, whose text is the full word.
        /// </summary>
        public const string Opp = "opp";
        public const string Moves = "moves";
        public const string Captures = "captures";
        public const string ExtraMove = "extra_move";
        public const string MaxStreakMoves = "max_streak_moves";
        public const string BoardStateUser = "boardstate_user";
        public const string BoardStateOpp = "boardstate_opp";
        /// <summary>
        /// The word "end" stands before the side, so this text can't be made by appending something
        /// to BoardStateUser.
        /// </summary>
        public const string BoardStateEndUser = "boardstate_end_user";
        public const string BoardStateEndOpp = "boardstate_end_opp";
        public const string KeepPlaying = "keep_playing";
        /// <summary>
        /// A short key that is separate from keep_playing, not another name for it.
        /// </summary>
        public const string KeepPlayingInst = "kp";
        /// <summary>
        /// One upper-case letter, unrelated to the text of User. Case matters: "u" would be a
        /// different key.
        /// </summary>
        public const string UserScore = "U";
        public const string OppScore = "O";

        // What the player owns and gains. The hard currency (HC) are gems, and the soft currency (SC) coins.
        public const string HCBalance = "hc_balance";
        public const string SCBalance = "sc_balance";
        public const string LivesBalance = "lives_balance";
        public const string BoostsBalance = "boosts_balance";
        public const string StarsCollectedTotal = "stars_collected_total";
        public const string Coin = "coin";
        public const string CoinsGained = "coins_gained";
        public const string StarsGained = "stars_gained";
        /// <summary>
        /// The text says "boosters", while the other names for boosts say "boost" or "boosts".
        /// </summary>
        public const string BoostsGained = "boosters_gained";
        public const string SkinsGained = "skins_gained";
        public const string PerkShardsGained = "perk_shards_gained";
        public const string StoneShardsGained = "stone_shards_gained";
        public const string ChestId = "chest_id";
        public const string ChestType = "chest_type";
        /// <summary>
        /// The text is plural, so it differs from RewardPrefix by more than the underscore.
        /// </summary>
        public const string Reward = "rewards";
        public const string RewardType = "reward_type";
        /// <summary>
        /// Ends in an underscore so that a suffix can follow directly. Choose suffixes with care:
        /// "reward_" followed by ConfigType's "type" gives "reward_type", which is already the text
        /// of RewardType.
        /// </summary>
        public const string RewardPrefix = "reward_";
        public const string RewardClass = "class";
        public const string RewardClassAdditional = "class_additional";
        public const string ConfigType = "type";

        // Purchases and offers.
        public const string Currency = "currency";
        public const string PricePoint = "pricepoint";
        /// <summary>
        /// The upper-case ending is part of the key. PricePoint is a separate key, so an event can
        /// hold both.
        /// </summary>
        public const string PricePointUSD = "pricepoint_USD";
        public const string ProductID = "product_id";
        public const string ProductName = "product_name";
        public const string Status = "status";
        public const string FailedReason = "failed_reason";
        /// <summary>
        /// Upper case, whereas ADS is lower case. Comparing strings with == respects case, so use
        /// the constants instead of typing the text.
        /// </summary>
        public const string IAP = "IAP";
        public const string ADS = "ads";
        public const string OfferName = "offer_name";
        public const string OfferCurrency = "offer_currency";
        public const string OfferAttemptIndex = "offer_attempt_index";
        public const string Forced = "forced_if";
        public const string NoAdsEventType = "no_ads";
        public const string AccessPoint = "access_point";
        public const string UnlockCondition = "unlock_condition";
        public const string Conclusion = "conclusion";
        /// <summary>
        /// Easily confused with FailedReason. The texts are failreason and failed_reason, so
        /// swapping the constants moves the value to another key.
        /// </summary>
        public const string FailReason = "failreason";
        /// <summary>The reward that is reported for the offer of more lives.</summary>
        public const string HeartsTBD = "Hearts TBD";

        // Adverts.
        public const string AdType = "ad_type";
        public const string AdId = "ad_id";
        public const string AdLocation = "ad_location";
        /// <summary>
        /// AdReceiver keeps a matching pair of flag and amount. Without a multiplier it holds false
        /// and 0, so the flag is needed to tell that case from a real amount of 0.
        /// </summary>
        public const string AdMultiplierBool = "multiplier_if";
        public const string AdMultiplier = "multiplier_amount";
        /// <summary>
        /// This is a name, whereas the constant AdPlatform in the AdRevenue record is a value.
        /// Currency, DeviceType and Platform also exist in both places, so check the class in front
        /// of them.
        /// </summary>
        public const string AdPlatform = "ad_platform";
        public const string AdSource = "ad_source";
        public const string AdUnitName = "ad_unit_name";
        public const string AdFormat = "ad_format";
        /// <summary>
        /// The text is only "value" and doesn't mention adverts. Within this class, the plain name
        /// AdRevenue means this constant and not the record.
        /// </summary>
        public const string AdRevenue = "value";
        public const string NetworkPlacement = "network_placement";
        public const string DeviceType = "device_type";
        public const string Platform = "platform";
        /// <summary>
        /// The AdRevenue record calculates its Ecpm as the revenue times 1000: 0.002 dollars for
        /// one advert gives 2.
        /// </summary>
        public const string Ecpm = "ecpm";

        // Events that run for a limited time.
        public const string EventType = "event_type";
        /// <summary>
        /// The capital C is part of the key, although surfacing_location is all lower case.
        /// </summary>
        public const string SurfacingCondition = "surfacing_Condition";
        public const string SurfacingLocation = "surfacing_location";
        public const string LeaderboardPosition = "leaderboard_position";
        public const string StarsCollected = "stars_collected";
        public const string StreakGoal = "streak_goal";
        public const string CurrentStreak = "current_streak";
        public const string HighestStreak = "highest_streak";
        public const string StartingStreakLevel = "starting_streak_level";
        public const string NewStartingStreakLevel = "new_starting_streak_level";
        /// <summary>
        /// The word order differs between the constant and its text, so search for both when
        /// looking for uses.
        /// </summary>
        public const string StreakCompleteAtLevel = "completed_streak_level";
        public const string FailedStreakLevel = "failed_streak_level";
        /// <summary>
        /// StreakIncreaseAtLevel takes its value from here, so a change affects both. The
        /// parameter's name alone doesn't tell the two cases apart.
        /// </summary>
        public const string StreakExpiredAtLevel = "expired_streak_level";
        // A longer streak has always been reported under the same name as an expired one.
        public const string StreakIncreaseAtLevel = StreakExpiredAtLevel;
        /// <summary>
        /// The capital S is part of the key, unlike in the other streak names.
        /// </summary>
        public const string StreakBeforeReset = "Streak_before_reset";
        public const string NumberOfResetsForStreak = "number_of_resets_for_streak";
        public const string NumberOfPopupViewed = "number_of_popup_views";
        public const string StreakStartTime = "streak_start_time";
        public const string StreakEndTime = "streak_end_time";
        public const string StreakCompleteTime = "streak_complete_time";
        public const string StreakExpiredTime = "streak_expired_time";

        // The start of the application, and its connection.
        public const string LoadingPhase = "loading_phase";
        public const string LoadingTime = "loading_time_s";
        public const string Timestamp = "timestamp_s";
        public const string RamSize = "ram_size";
        public const string AssetName = "asset_name";
        public const string IsOffline = "is_offline";
        public const string OfflineSwitch = "offline_switch";
        public const string ErrorType = "error_type";

        // Screens, tutorials and notifications.
        public const string Source = "source";
        public const string Destination = "destination";
        public const string PreviousScreen = "previous_screen";
        public const string Popup = "popup_name";
        /// <summary>
        /// ATTMenuName repeats this text as a separate literal, so changing one doesn't change the
        /// other.
        /// </summary>
        public const string Menu = "menu_name";
        public const string StepPhase = "step_phase";
        public const string StepName = "step_name";
        public const string TutorialStepNumber = "step_number";
        public const string NotificationType = "notification_type";
        /// <summary>
        /// ATTPromptTitle has the same text, and ATTPromptDescription has that of Description. One
        /// ParameterMap can't hold both constants of such a pair as separate entries.
        /// </summary>
        public const string Title = "title";
        public const string Description = "description";

        // The questions about tracking (ATT), terms and notifications.
        public const string FirstTimeConsent = "first_time_consent";
        public const string IsGdpr = "is_gdpr";
        /// <summary>
        /// The text is the general "screen_name". ATTPromptName takes its value from here.
        /// </summary>
        public const string ATTScreenName = "screen_name";
        public const string ATTButtonClicked = "button_clicked";
        public const string ATTPromptTitle = "title";
        public const string ATTPromptDescription = "description";
        public const string ATTMenuName = "menu_name";

        // Rooms for playing with friends.
        public const string RoomType = "room_type";
        public const string CodeUsed = "code_used";
        public const string IsSuccessful = "is_successful";
        public const string GemsUsed = "gems_used";
        public const string Reason = "reason";

        // The collection, and the game that multiplies gems.
        public const string IsFirstTimeUserOpenedCollectiblesTab = "is_first";
        public const string IsCTAHighlighted = "is_cta_highlighted";
        public const string CTAReason = "cta_reason";
        public const string CustomisationType = "customisation_type";
        /// <summary>
        /// Spelt with a z, as is ItemName, while CustomisationType has an s. Don't derive one from
        /// another.
        /// </summary>
        public const string ItemId = "customization_id";
        public const string ItemName = "customization_name";
        public const string Rarity = "rarity";
        public const string Action = "action";
        /// <summary>
        /// Separate from the advert keys multiplier_if and multiplier_amount.
        /// </summary>
        public const string MiniGameSelectedMultiplier = "multiplier";
        public const string MiniGameTimeSpentInGame = "time_spent";

        // The request to rate the game.
        public const string SessionNumber = "session_number";
        public const string TotalPreviousPopupsShown = "total_previous_popups_shown";
        public const string TimeSpentOnPopup = "time_spent_on_popup";
        public const string DismissalMethod = "dismissal_method";
        public const string StarRating = "star_rating";
        public const string PreviousStarRating = "previous_star_rating";
        public const string FeedbackText = "feedback_text";
        public const string FeedbackLength = "feedback_length";
        public const string CompletionType = "completion_type";
        /// <summary>
        /// Has no _s ending, unlike game_duration_s and loading_time_s, so the name doesn't state a
        /// unit.
        /// </summary>
        public const string TotalTimeInFlow = "total_time_in_flow";
        public const string FinalOutcome = "final_outcome";

        // Second names of the constants above.
        public const string FirstMoveIf = FirstMove;
        public const string GameLoadingTimeS = GameLoadingTime;
        public const string TutorialStepPhase = StepPhase;
        public const string TutorialStepName = StepName;
        /// <summary>
        /// Yields "screen_name", although the constant speaks of a prompt.
        /// </summary>
        public const string ATTPromptName = ATTScreenName;
    }
}
