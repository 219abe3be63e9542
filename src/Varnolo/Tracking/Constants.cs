/*
 * Holds the fixed strings under which the game reports its events, and the places where adverts
 * appear. Event classes pass these constants to the base class AnalyticEvent as the event's name:
 * OfflineTriggerEvent, for instance, hands over Events.OfflineTrigger. The values are compile-time
 * constants, so an assembly that uses them keeps the old text until it is rebuilt. Some constants
 * share one value, and their reports can't be told apart by name. Not every event name comes from
 * here: DayZeroEvent and InterstitialAdShownEvent build theirs from numbers, and the currency
 * events use EconomyTrackingConstants.
 */
namespace Varnolo.Tracking;

/// <summary>The names used in reports. Their spelling must not change, because existing analyses depend on it.</summary>
public static partial class Constants
{
    // The events for opening a screen.
    public const string MenuOpen = "gp_menu_open";
    public const string PopupOpen = "gp_popup_open";
    public const string MainShopOpen = "gp_mainShop_open";
    public const string SettingsOpen = "gp_settings_open";
    public const string PiggyBankOpen = "gp_piggybank_open";
    public const string StarChestOpen = "gp_starchest_open";
    public const string HomeOpen = "gp_home_open";
    public const string AvatarOpen = "gp_avatar_open";
    public const string ItemsOpen = "gp_items_open";
    public const string PvPOpen = "gp_pvp_open";
    public const string StreakModeOpen = "gp_streakmode_open";
    public const string TrophyRoadOpen = "gp_trophyroad_open";
    /// <summary>
    /// Has the same value as Events.StarTournamentLeaderboardOpen, so reports made with either
    /// constant end up under one event name.
    /// </summary>
    public const string LeaderboardOpen = "gp_leaderboard_open";

    /// <summary>Names of events, and the places of adverts.</summary>
    public static class Events
    {
        // The application.
        public const string AppLoadingStarted = "app_loading_started";
        public const string AppLoadingPhaseCompleted = "app_loading_phase_completed";
        /// <summary>
        /// Reported by AppLoadingFinished. The event class AppLoadingStarted doesn't use the
        /// constant of its own name but reports "app_loading_started_v2", so an analysis that pairs
        /// start and end has to look for that name.
        /// </summary>
        public const string AppLoadingCompleted = "app_loading_completed";
        public const string MainLaunch = "gp_core_mainLaunch";
        public const string AppDisconnected = "app_disconnected";
        /// <summary>
        /// One name covers both directions. OfflineTriggerEvent puts the direction in the parameter
        /// OfflineSwitch.
        /// </summary>
        public const string OfflineTrigger = "gp_offline_trigger";
        public const string AppNotificationSent = "app_notification_sent";
        public const string AppNotificationOpen = "app_notification_open";
        public const string ATTPromptViewOpen = "app_att_view";
        public const string ATTPromptClick = "app_att_click";

        // Games.
        public const string GameInitiate = "gp_game_initiate";
        public const string GameStart = "gp_game_start";
        public const string GameQuit = "gp_game_quit";
        public const string GameFinish = "gp_game_finish";
        public const string GameFinishExtended = "gp_game_finishExtended";
        public const string RoundFinish = "gp_round_finish";
        public const string AiComputeTimedOut = "ai_compute_timed_out";
        public const string CreateRoom = "gp_pwfRoom_created";
        public const string JoinRoom = "gp_pwfRoom_joined";
        public const string ClosedRoom = "gp_room_closed";

        // The player's progress.
        public const string TutorialEngage = "gp_tutorial_engage";
        public const string FirstTimeSeeingMap = "completed_meta2_map_ftue";
        public const string StarsUnlocked = "stars_unlocked";
        public const string StarChestUnlocked = "star_chest_unlocked";
        public const string OneBoosterUsed = "at_least_one_booster_used";
        public const string FirstSessionBoosterUsed = "first_session_booster_used";
        public const string OutOfLives = "out_of_lives";
        public const string ProSkinRewardCollected = "pro_skin_reward_collect";
        public const string ProChestRewardCollected = "pro_chest_reward_collect";
        /// <summary>
        /// The value is more general than the constant's name. OpenedCollectibleViewEvent reports
        /// it, with the tab in the parameter Destination.
        /// </summary>
        public const string CollectibleTabInteraction = "gp_ui_interaction";
        /// <summary>
        /// Previewing and equipping a cosmetic share this name. Only the parameter Action of
        /// PreviewCollectibleEvent, "previewed" or "equipped", separates them.
        /// </summary>
        public const string CollectibleInteraction = "gp_customization_interaction";
        public const string CollectibleUnlock = "pro_customization_unlock";

        // Currencies, purchases and offers.
        public const string CurrencySpend = "ge_currency_spend";
        /// <summary>
        /// RewardEarnedEvent uses this for rewards other than currencies. Earned coins and gems go
        /// out under EconomyTrackingConstants.CoinsEarn and GemsEarn instead.
        /// </summary>
        public const string RewardEarn = "ge_reward_earn";
        public const string PurchaseInitiate = "ge_purchase_initiate";
        public const string PurchaseComplete = "ge_purchase_complete";
        public const string Purchased1stTime = "Purchased_1sttime";
        public const string Purchased2ndTime = "Purchased_2ndtime";
        public const string PurchasedPiggyOffer = "Purchased_piggyoffer";
        public const string PurchasedNoAdsOffer = "Purchased_noadspack";
        public const string OfferShown = "mon_offer_shown";
        public const string OfferDisplayData = "offer_display";
        public const string StarterPack = "starter_pack";

        // Adverts.
        public const string MonetizationAdStart = "mon_ad_started";
        public const string MonetizationAdCompleted = "mon_ad_completed";
        public const string MonetizationAdClosed = "mon_ad_closed";
        public const string AdImpression = "ad_impression";
        /// <summary>
        /// The day is part of the name, not a parameter, so each day needs its own constant. Days
        /// 0, 1 and 3 have one, day 2 has none.
        /// </summary>
        public const string Watched2RewardedVideoDay0 = "D0_RVs_watched_2_plus";
        public const string Watched2RewardedVideoDay1 = "D1_RVs_watched_2_plus";
        public const string Watched2RewardedVideoDay3 = "D3_RVs_watched_2_plus";
        public const string RewardedMiniGameMultiplyGems = "gp_rv_minigame_collect";

        // Events that run for a limited time.
        public const string SpecialEventOpen = "gp_specialEvent_open";
        public const string StreakFusionIncreaseStreak = "streakfusion_increase_streak";
        public const string StreakFusionReset = "streakfusion_reset";
        public const string StreakFusionComplete = "streakfusion_complete";
        public const string StreakFusionExpired = "streakfusion_expired";
        public const string StreakFusionRewardCollected = "streakfusion_reward_collected";
        /// <summary>
        /// The values of the StarTournament constants say "leaderboard", which is the word to
        /// search for in reports.
        /// </summary>
        public const string StarTournamentUnlocked = "pro_leaderboard_unlocked";
        public const string StarTournamentLeaderboardOpen = "gp_leaderboard_open";
        public const string StarTournamentLeaderboardFinish = "gp_leaderboard_finish";
        public const string StarTournamentRewardCollected = "pro_leaderboard_reward_collected";

        // The places where adverts are shown or offered. These aren't events.
        public const string PvEPreGame = "interstitial_pve_pre_game";
        public const string PvEPostGame = "interstitial_pve_post_game";
        /// <summary>
        /// The value ends in "post_game", like that of PvEPostGame, while PwFContinue ends in
        /// "continue". Take the place from the value, not from the constant's name.
        /// </summary>
        public const string PvPContinue = "interstitial_pvp_post_game";
        public const string PwFContinue = "interstitial_pwf_continue";
        public const string PwFCreateRoom = "rewarded_pwf_create_match";
        /// <summary>
        /// The prefix is spelled differently from that of PvEPreGame, so a filter on
        /// "interstitial_" matches neither this place nor StreakPostGame.
        /// </summary>
        public const string StreakPreGame = "interstitital_streakmode_pre_game";
        public const string StreakPostGame = "interstitital_streakmode_post_game";
        public const string RewardedMultiplyGems = "Rewarded_Multiply_Gems_After_Winning";
        public const string RewardedBooster = "Rewarded_Boosters";
        /// <summary>
        /// Has no "rewarded" prefix, unlike the other rewarded places, so a filter by prefix has to
        /// list this value separately.
        /// </summary>
        public const string RewardedGems = "Insufficient Funds";

        // Second names of the constants above.
        public const string PreOnboarding = ATTPromptClick;
        /// <summary>
        /// Follows SpecialEventOpen if that value changes. Because both are the same constant
        /// value, a switch can't have a case for each.
        /// </summary>
        public const string SpecialEventClick = SpecialEventOpen;
    }
}
