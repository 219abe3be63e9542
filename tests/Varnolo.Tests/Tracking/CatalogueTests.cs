/*
 * Pins down the analytics output as text. Operations pairs calls on the tracking manager with the
 * reports they cause, and Events pairs event objects with their name and parameters; one test
 * walks each table. Rows of Operations run against a RecordedTracking of their own, so state
 * doesn't carry over from row to row. Further tests check that milestones are reported when
 * reached and that the prizes of a chest are counted by type. The report objects at the top feed
 * several rows, so changing a value there changes the text expected in those rows.
 */
using System.Text.RegularExpressions;
using Varnolo.Config;
using Varnolo.Players.Prizes;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Tests.Tracking;

/// <summary>Checks the exact text of every report, because its readers rely on every name, key and position.</summary>
public class CatalogueTests
{
    /// <summary>
    /// The text that PiggyBank yields in all three purchase reports. It has to stay in step with
    /// that object: its Price of 1.5 becomes pricepoint and its UsdPrice of 1.7 becomes
    /// pricepoint_USD.
    /// </summary>
    private const string Purchase = "currency=EUR pricepoint=1.5 pricepoint_USD=1.7 source=Piggy Bank product_id=pig product_name=Piggy";
    /// <summary>
    /// Follows from the call LogAdStarted("RV", "Shop", 3), where the multiplier of 3 goes with
    /// multiplier_if=1. The completed and closed reports repeat this text although their calls take
    /// no arguments, so the receiver has to remember the advert that was started.
    /// </summary>
    private const string Advert = "ad_type=RV ad_id=0 ad_location=Shop multiplier_if=1 multiplier_amount=3";

    /// <summary>
    /// Written as Swap:2;Burn:1, in the order in which the entries are added. An empty dictionary
    /// gives boosts_activated=null in the report on a match, whereas the report on a chest leaves
    /// out boosters_gained altogether.
    /// </summary>
    private static readonly Dictionary<string, int> Boosts = new() { ["Swap"] = 2, ["Burn"] = 1 };
    /// <summary>
    /// The amount of .25 appears unchanged as value and again as ecpm=250, because ecpm is the
    /// revenue of a thousand impressions: .25 × 1000. The report takes netplace as
    /// network_placement and has no entry for place.
    /// </summary>
    private static readonly AdRevenue Revenue = new(.25, "net", "unit", "REWARDED", "place", "netplace");

    /// <summary>
    /// The numbers 5 to 10 all differ, so that two swapped fields would show up in the text. Levels
    /// that belong to a single occasion, such as the failed level 3 and the streak of 4 before a
    /// reset, are passed to the call separately. StreakFusionReset reports StartingLevel as
    /// new_starting_streak_level=5.
    /// </summary>
    private static readonly StreakReport Streak = new()
    {
        EventType = "streak", VariantID = "v", StartingLevel = 5, CurrentStreak = 6, HighestStreak = 7, Goal = 8, PopupViews = 9, Resets = 10,
    };

    /// <summary>
    /// The two prices differ so that a mix-up would show. A successful purchase also marks the
    /// player as payer and sends two attribution events, one of them for the piggy offer.
    /// </summary>
    private static readonly PurchaseReport PiggyBank = new()
    {
        Currency = "EUR", Price = 1.5, UsdPrice = 1.7, Source = "Piggy Bank", ProductId = "pig", ProductName = "Piggy",
    };

    /// <summary>
    /// LogOfferShown writes all eight fields, with ProductId last. LogOfferDisplayData leaves out
    /// PricePoint and ProductId, and its row uses a copy with IsForced off to cover forced_if=0 as
    /// well.
    /// </summary>
    private static readonly OfferReport Offer = new()
    {
        Name = "o", AccessPoint = "a", UnlockCondition = "u", Currency = "c", PricePoint = "p", Rewards = "r", ProductId = "s", IsForced = true,
    };

    /// <summary>
    /// Each row lists the complete output of its call in the order of reporting. An empty array
    /// demands that nothing is reported, as for the panel called cellar. Entries with the prefix
    /// attribution: and entries with := are recorded among the ordinary events, so their position
    /// counts too. Values such as TakeOne aren't passed in the call; the tracker gets its player
    /// facts from FakePlayerFacts. Titles are cut to 100 characters, which is why 120 go in, and
    /// empty text comes out as null.
    /// </summary>
    private static readonly (Action<ITrackingManager> Report, string[] Expected)[] Operations =
    [
        (it => it.ReportNonPayer(), ["mon_payer_if:=non-payer"]),
        (it => it.LogAppDisconnected("lost"), ["app_disconnected error_type=lost"]),
        (it => it.LogNotificationShown("lives", new('x', 120), null), [$"app_notification_sent notification_type=lives title={new string('x', 100)} description=null"]),
        (it => it.LogNotificationOpen("lives", "", "Full"), ["app_notification_open notification_type=lives title=null description=Full"]),
        (it => it.LogTutorialEngage("Basics", "sow", 2), ["gp_core_mainLaunch", "gp_tutorial_engage step_phase=Basics step_name=sow step_number=2"]),
        (it => it.LogAiComputedTimedOut(), ["ai_compute_timed_out"]),
        (it => it.LogMenuChangeEvent("Map", "Store"), ["gp_core_mainLaunch", "gp_menu_open source=Map destination=Store"]),
        (it => it.LogPopupOpen("Lives", "Map"), ["gp_popup_open popup_name=Lives menu_name=Map"]),
        (it => it.LogPanelOpen("start_chest", "Map"), ["gp_core_mainLaunch", "gp_starchest_open source=Map"]),
        (it => it.LogPanelOpen("cellar", "Map"), []),
        (it => it.LogMainShopOpen("Map"), ["gp_core_mainLaunch", "gp_mainShop_open source=Map"]),
        (it => it.LogPvpScreenOpen("Map"), ["gp_core_mainLaunch", "gp_pvp_open source=Map"]),
        (it => it.LogSettingsOpen("Map"), ["gp_core_mainLaunch", "gp_settings_open source=Map"]),
        (it => it.LogLooksOpen("Map"), ["gp_core_mainLaunch", "gp_avatar_open source=Map"]),
        (it => it.LogLeaderboardOpen("Map"), ["gp_core_mainLaunch", "gp_leaderboard_open source=Map"]),
        (it => it.LogPiggyBankOpen("Map"), ["gp_core_mainLaunch", "gp_piggybank_open source=Map"]),
        (it => it.LogStreakEventEnter("Map"), ["gp_core_mainLaunch", "gp_streakmode_open source=Map"]),
        (it => it.LogHomeOpen("Map"), ["gp_core_mainLaunch", "gp_home_open source=Map"]),
        (it => it.LogStarChestOpen("Map"), ["gp_core_mainLaunch", "gp_starchest_open source=Map"]),
        (it => it.LogTrophyRoadOpen("Map"), ["gp_core_mainLaunch", "gp_trophyroad_open source=Map"]),
        (it => it.LogInventoryOpen("Map"), ["gp_core_mainLaunch", "gp_items_open source=Map"]),

        (it => it.LogPvpFindMatch(), ["gp_game_initiate game_count=9 perk_equipped=TakeOne game_mode=pvp is_infinite_lives=0"]),
        (it => it.LogSinglePlayerMatchStart(true, 7), ["gp_core_mainLaunch", "gp_game_start game_id=null game_count=0 game_loading_time_s=0 perk_equipped=TakeOne firstmove_if=1 game_mode=streak map_level=7"]),
        (it => it.LogMultiplayerMatchStart("m1", false), ["gp_core_mainLaunch", "gp_game_start game_id=m1 game_count=9 game_loading_time_s=0 perk_equipped=TakeOne firstmove_if=0 game_mode=pvp map_level=0 is_infinite_lives=0"]),
        (it => it.LogSinglePlayerMatchFinish(false, 7, "win", 25, 1, Boosts, 3), ["gp_game_finish game_id=null game_count=0 game_outcome=win perk_equipped=TakeOne perk_activated_count=1 boosts_activated=Swap:2;Burn:1 game_score=25 firstmove_if=1 game_mode=saga stars_gained=3 map_level=7"]),
        (it => it.LogMultiplayerMatchFinish("m1", true, false, 5, 0, Boosts), ["gp_game_finish game_id=m1 game_count=9 game_outcome=loss perk_equipped=TakeOne perk_activated_count=0 boosts_activated=Swap:2;Burn:1 game_score=0 firstmove_if=1 game_mode=pvp stars_gained=0 map_level=0 lives_lost=1 is_infinite_lives=0 coins_gained=5"]),
        (it => it.LogSinglePlayerMatchQuit(false, 7, 61, 4, 0, new Dictionary<string, int>()), ["gp_game_quit game_id=null game_count=0 game_duration_s=61 perk_equipped=TakeOne perk_activated_count=0 boosts_activated=null game_score=4 firstmove_if=1 game_mode=saga map_level=7"]),
        (it => it.LogMultiplayerMatchQuit("m1", true, 61, Boosts), ["gp_game_quit game_id=m1 game_count=9 game_duration_s=61 perk_equipped=TakeOne boosts_activated=Swap:2;Burn:1 game_score=0 firstmove_if=1 game_mode=pvp map_level=0"]),
        (it => it.LogOutOfLives(), ["out_of_lives is_infinite_lives=0"]),
        (it =>
        {
            it.StartLevelTracking("g1", "Saga", true);
            // One move by each side, so round_moves and round_moves_opp are both 1. The 9 and the
            // 3 don't appear in the report.
            it.TrackMove(false, 9);
            it.TrackMove(true, 3);
            // Counted as a boost because isPerk is false, hence boosts_activated=Swap:1 while
            // perk_activated_count stays 0.
            it.Level.CountActivation("Swap", isPerk: false);
            // Both ways of playing on are tracked, and the later one decides the suffix of the
            // outcome: win_keepPlayingGems.
            it.TrackKeepPlayingUsingRV();
            it.TrackKeepPlayingUsingGems();
            it.TrackRoundScore(true, 4);
            // Reports the first round and clears its score, moves and boosts. The second round
            // therefore shows 0, 0 and null, but it keeps the suffix and gives
            // loss_keepPlayingGems.
            it.TrackRound(1, true);
            it.TrackRound(2, false);
        },
        [
            "gp_round_finish game_id=g1 game_mode=saga round_outcome=win_keepPlayingGems round_score=4 perk_equipped=TakeOne perk_activated_count=0 boosts_activated=Swap:1 firstmove_if=0 map_level=0 round_moves=1 round_moves_opp=1 round_duration_s=0 round_number=1",
            "gp_round_finish game_id=g1 game_mode=saga round_outcome=loss_keepPlayingGems round_score=0 perk_equipped=TakeOne perk_activated_count=0 boosts_activated=null firstmove_if=0 map_level=0 round_moves=0 round_moves_opp=0 round_duration_s=0 round_number=2",
        ]),

        (it => it.LogEarnings("chest", "free", "star", "table"), ["gp_core_mainLaunch", "ge_reward_earn source=chest class=free class_additional=star type=table"]),
        (it => it.LogPurchases("store", "gem", "swap", "table"), ["gp_core_mainLaunch", "ge_currency_spend source=store class=gem class_additional=swap type=table"]),
        (it => it.LogPurchaseInitiated(PiggyBank), [$"ge_purchase_initiate {Purchase}"]),
        (it => it.LogPurchaseSuccessful(PiggyBank), ["mon_payer_if:=payer", $"ge_purchase_complete {Purchase} status=success failed_reason=null", "attribution:Purchased_1sttime", "attribution:Purchased_piggyoffer"]),
        (it => it.LogPurchaseFailed(PiggyBank, "declined"), [$"ge_purchase_complete {Purchase} status=failed failed_reason=declined"]),
        (it => it.LogSkinRewardCollect(), ["pro_skin_reward_collect"]),
        (it => it.LogChestRewardCollect("c1", "star", 1, Boosts, 2, 3), ["pro_chest_reward_collect chest_id=c1 chest_type=star skins_gained=1 boosters_gained=Swap:2;Burn:1 perk_shards_gained=2 stone_shards_gained=3"]),
        (it => it.LogChestRewardCollect("c1", "star", 0, new Dictionary<string, int>(), 0, 0), ["pro_chest_reward_collect chest_id=c1 chest_type=star skins_gained=0 perk_shards_gained=0 stone_shards_gained=0"]),
        (it => { it.LogAdStarted("RV", "Shop", 3); it.AdReceiver.OnAdCompleted(); it.AdReceiver.OnAdFailed(); }, [$"mon_ad_started {Advert}", "attribution:ad_impression", $"mon_ad_completed {Advert}", $"mon_ad_closed {Advert}"]),
        (it => it.OnAdRevenuePaidEvent(Revenue), ["attribution:ad_revenue", $"ad_impression ad_platform=AppLovin ad_source=net ad_unit_name=unit ad_format=REWARDED value=0.25 currency=USD network_placement=netplace device_type=desktop platform={AdRevenue.Platform} ecpm=250"]),

        (it => it.LogOfferShown(Offer), ["mon_offer_shown offer_name=o access_point=a unlock_condition=u offer_currency=c pricepoint=p rewards=r forced_if=1 product_id=s"]),
        (it => it.LogOfferDisplayData(Offer with { IsForced = false }), ["offer_display offer_name=o access_point=a unlock_condition=u offer_currency=c rewards=r forced_if=0"]),
        (it => it.LogEndGameOfferSurface("o", "paid", "", 2, "s"), ["mon_offer_shown offer_name=o conclusion=paid failreason=null offer_attempt_index=2 product_id=s"]),
        (it => it.LogInfiniteLivesEventClick(), ["gp_specialEvent_open event_type=infinite_lives"]),
        (it => it.LogInfiniteLivesOfferShown(true, "s"), ["mon_offer_shown offer_name=infinite_lives offer_currency=RV pricepoint=null forced_if=1 product_id=s"]),
        (it => it.LogInterstitialNoAdsSpotAlertInteraction(), ["gp_specialEvent_open event_type=no_ads"]),
        (it => it.LogStreakFusionOfferShown(Streak, "auto", "map"), ["mon_offer_shown event_type=streak offer_name=v surfacing_Condition=auto surfacing_location=map streak_goal=8 starting_streak_level=5 current_streak=6 highest_streak=7 number_of_popup_views=9 number_of_resets_for_streak=10"]),
        (it => it.StreakFusionRewardReceived("1", "2", ["a", "b"], ["Currency gem 5 Rare"]), ["streakfusion_reward_collected reward_type=eventFinish event_type=1 offer_name=2 reward_1=chest_a reward_2=chest_b reward_3=Currency gem 5 Rare"]),
        (it => it.StreakFusionReset(Streak, 3, 4), ["streakfusion_reset event_type=streak offer_name=v streak_goal=8 failed_streak_level=3 new_starting_streak_level=5 Streak_before_reset=4 highest_streak=7 number_of_resets_for_streak=10"]),
        (it => it.StreakFusionComplete(Streak, 3), ["streakfusion_complete event_type=streak offer_name=v completed_streak_level=3 starting_streak_level=5 highest_streak=7 number_of_resets_for_streak=10 number_of_popup_views=9 streak_goal=8 streak_complete_time=NOW"]),
        (it => it.StreakFusionExpired(Streak, 3, new(2026, 1, 2, 3, 4, 5), new(2026, 1, 9)), ["streakfusion_expired event_type=streak offer_name=v current_streak=6 expired_streak_level=3 starting_streak_level=5 highest_streak=7 number_of_resets_for_streak=10 number_of_popup_views=9 streak_goal=8 streak_expired_time=NOW streak_start_time=2026-01-02T03:04:05 streak_end_time=2026-01-09T00:00:00"]),
        (it => it.StreakFusionIncreaseStreak(Streak, 3), ["streakfusion_increase_streak event_type=streak offer_name=v current_streak=6 expired_streak_level=3 starting_streak_level=5 highest_streak=7 number_of_resets_for_streak=10 number_of_popup_views=9 streak_goal=8"]),
        (it => it.StarTournamentAutoSurfaced(), ["gp_leaderboard_open source=forced"]),
        (it => it.StarTournamentOpened(), ["gp_leaderboard_open source=access_point"]),
        (it => it.StarTournamentStarted(), ["pro_leaderboard_unlocked"]),
        (it => it.StarTournamentCompleted(50, 2), ["gp_leaderboard_finish leaderboard_position=2 stars_collected=50"]),
        (it => it.StarTournamentLeaderboardRewardReceived("", ["Currency gem 5"]), ["pro_leaderboard_reward_collected reward_type=eventFinish reward_1=Currency gem 5"]),
        (it => it.StarTournamentMilestoneRewardReceived("c1"), ["pro_leaderboard_reward_collected reward_type=milestone reward_1=chest_c1"]),
        (it => it.StarTournamentMilestoneCompleted(5), []),
    ];

    /// <summary>
    /// Checks the event objects directly, without a tracker. Unlike in Operations, null and empty
    /// text leave nothing after the equals sign, and flags read True or False. Nested values appear
    /// in brackets: a finished game gives [score, user:25,opp:17,target:25], and a game without an
    /// opponent still lists [id, ]. Some events put their numbers in the name, such as
    /// D0_playtime_10mins, and have no parameters; a third argument of 5 turns that into
    /// Dcmpt_days_0_playtime_10_level_5. An optional parameter is left out when unset, as
    /// previous_star_rating is in one of its two rows.
    /// </summary>
    private static readonly (AnalyticEvent Event, string Expected)[] Events =
    [
        (new GameStartEvent(new GameStartEventData("Saga", true, 7, "", "g1", null, null, false, 0, 0, 0, "b", "s", "be", "se")), "gp_game_start game_mode=Saga perk_equipped= firstmove_if=True map_level=7 game_id=g1 opponent_player_id= opponent_perk_equiped= is_infinite_lives=False streak_number=0 game_count=0 game_loading_time_s=0 board_owned=b stone_owned=s board_equipped=be stone_equipped=se"),
        (new GameInitiateEvent(new GameInitiateEventData("PvP", "p", "b", "g1", "Bo", 3, true)), "gp_game_initiate game_mode=PvP perk_equipped=p boosts_equipped=b game_id=g1 opponent_player_id=Bo game_count=3 is_infinite_lives=True"),
        (new GameFinishedEvent(new GameFinishedEventData("Saga", false, 7, "p", "win", 25, 17, 1, "b", 25, "g1", null, null, 0, null, 3, 0, false, 0, 0, 0)), "gp_game_finish game_mode=Saga firstmove_if=False perk_equipped=p map_level=7 game_outcome=[outcome, win];[score, user:25,opp:17,target:25] perk_activated_count=1 boosts_activated=b game_id=g1 opponent=[id, ];[perk_equipped, ];[perk_activated_count, 0] opponent_boost_activated= stars_gained=3 coins_gained=0 is_infinite_lives=False streak_number=0 game_loading_time_s=0 game_count=0"),
        (new GameQuitEvent(new GameQuitEventData("PvP", true, 7, "p", "", 1, "b", "g1", "Bo", "q", 2, "c", true, 0, 0, 0)), "gp_game_quit game_mode=PvP firstmove_if=True perk_equipped=p map_level=7 game_outcome=[score, ] perk_activated_count=1 boosts_activated=b game_id=g1 opponent=[id, Bo];[perk_equipped, q];[perk_activated_count, 2] opponent_boost_activated=c is_infinite_lives=True streak_number=0 game_duration_s=0 game_count=0"),
        (new DayZeroEvent(0, 10), "D0_playtime_10mins"),
        (new DayZeroEvent(0, 10, 5), "Dcmpt_days_0_playtime_10_level_5"),
        (new OfflineTriggerEvent(true, "Map"), "gp_offline_trigger offline_switch=True previous_screen=Map"),
        (new InterstitialAdShownEvent(3), "watched_interstitial_3_video"),
        (new TutorialEngagedEvent("sow", "Basics"), "gp_tutorial_engage step_name=sow step_phase=Basics"),
        (new TutorialEngagedEvent("sow", TutorialEngagedEvent.FormatStepPhase("Your First Capture"), 2), "gp_tutorial_engage step_name=sow step_phase=your_first_capture_rules step_number=2"),
        (new CoinsEarnEvent(new EconomyTrackingEventData("s", 5, 15, "Saga", 3)), "ge_coins_earn source=s delta_amount=5 new_amount=15 game_mode=Saga game_number=3"),
        (new CoinsSpendEvent(new EconomyTrackingEventData("s", -5, 5, "Saga", 3)), "ge_coins_spend source=s delta_amount=-5 new_amount=5 game_mode=Saga game_number=3"),
        (new GemsEarnEvent(new EconomyTrackingEventData("s", 5, 15, "PvP", 3)), "ge_gems_earn source=s delta_amount=5 new_amount=15 game_mode=PvP game_number=3"),
        (new GemsSpendEvent(new EconomyTrackingEventData("s", -5, 5, "PwF", 3)), "ge_gems_spend source=s delta_amount=-5 new_amount=5 game_mode=PwF game_number=3"),
        (new RewardEarnedEvent(new("t", "c", "s", "a")), "ge_reward_earn gems=t class=c class_additional=a source=s"),
        (new RVMiniGameMultiplierClaimedEvent(new("30", "15")), "gp_rv_minigame_collect multiplier=30 time_spent=15"),
        (new OpenedCollectibleViewEvent(new("Map", "Board", true, false, "new_cosmetic_visible")), "gp_ui_interaction source=Map destination=Board is_first=True is_cta_highlighted=False cta_reason=new_cosmetic_visible"),
        (new PreviewCollectibleEvent(new("Board", "b1", "Oak", "Rare", "previewed", "True")), "gp_customization_interaction customisation_type=Board customization_id=b1 customization_name=Oak rarity=Rare action=previewed is_cta_highlighted=True"),
        (new UnlockedCollectibleEvent(new("Board", "b1")), "pro_customization_unlock customisation_type=Board customization_id=b1"),
        (new EnteredATTFlowEvent(new("s", "allow")), "app_att_click screen_name=s button_clicked=allow"),
        (new OpenATTPromptViewEvent(new("s")), "app_att_view screen_name=s"),
        (new PwfCreateRoomClickEvent(new(null, false, "room_code_could_not_be_created", "Free")), "gp_pwfRoom_created code_used= is_successful=False failed_reason=room_code_could_not_be_created room_type=Free gems_used=0"),
        (new PwfJoinClickEvent(new("ABC", true, null)), "gp_pwfRoom_joined code_used=ABC is_successful=True failed_reason="),
        (new PwfRoomCloseEvent(Constants.Events.ClosedRoom, "room_timed_out"), "gp_room_closed reason=room_timed_out"),
        (new RatingPopupAppearedEvent(new RatingPopupAppearedData { LevelNumber = 5, SessionNumber = 2 }), "rating_popup_appeared level_number=5 session_number=2 total_previous_popups_shown=0"),
        (new RatingPopupDismissedEvent(new RatingPopupDismissedData { TimeSpentOnPopup = 1.5f, DismissalMethod = RatingAnalyticsConstants.DismissalMethod.CloseButton }), "rating_popup_dismissed level_number=0 session_number=0 time_spent_on_popup=1.5 dismissal_method=close_button"),
        (new RatingStarSelectedEvent(new RatingStarSelectedData { StarRating = 4 }), "rating_star_selected level_number=0 session_number=0 star_rating=4"),
        (new RatingStarSelectedEvent(new RatingStarSelectedData { StarRating = 2, PreviousStarRating = 4 }), "rating_star_selected level_number=0 session_number=0 star_rating=2 previous_star_rating=4"),
        (new RatingFeedbackSubmittedEvent(new RatingFeedbackSubmittedData { StarRating = 3, FeedbackText = "ok", FeedbackLength = 2 }), "rating_feedback_submitted level_number=0 session_number=0 star_rating=3 feedback_text=ok feedback_length=2"),
        (new RatingNativePromptTriggeredEvent(new RatingNativePromptTriggeredData { Platform = "android" }), "rating_native_prompt_triggered level_number=0 session_number=0 platform=android"),
        (new RatingFlowCompletedEvent(new RatingFlowCompletedData { CompletionType = "rated", TotalTimeInFlow = 2, FinalOutcome = "feedback_submitted", StarRating = 3 }), "rating_flow_completed level_number=0 session_number=0 completion_type=rated total_time_in_flow=2 final_outcome=feedback_submitted star_rating=3"),
    ];

    /// <summary>
    /// Joins the reports of all rows into one sequence and compares it with the joined
    /// expectations. A missing or extra report therefore shifts everything after it, and the first
    /// difference shows which row to look at.
    /// </summary>
    [Fact]
    public void Every_tracked_action_reports_the_expected_analytics_events()
    {
        Assert.Equal(Operations.SelectMany(static operation => operation.Expected), Operations.SelectMany(static operation =>
        {
            // A fresh tracker per row keeps the counts and the running level of one row out of the
            // next.
            var tracking = new RecordedTracking { Player = new FakePlayerFacts() };
            operation.Report(tracking);
            // Some reports carry the current time. It is recognised by today's date in UTC,
            // followed by T and the rest up to the next space, and replaced by NOW. The fixed
            // start and end times in the row for StreakFusionExpired don't begin with today's
            // date, so they are compared as written.
            return tracking.Reports.Select(static report => Regex.Replace(report, $@"{DateTime.UtcNow:yyyy-MM-dd}T\S+", "NOW"));
        }));
    }

    [Fact]
    public void Every_analytics_event_lists_its_parameters_in_order()
    {
        // Prepending the name before joining means that an event without parameters gives just its
        // name, with no trailing space. The pairs come in the order of Parameters, so reordering
        // them in an event fails the test.
        Assert.Equal(Events.Select(static row => row.Expected), Events.Select(static row =>
            string.Join(
                ' ', row.Event.Parameters.Select(static parameter => $"{parameter.Key}={ParameterMap.Format(parameter.Value)}").Prepend(row.Event.EventName))));
        // Event types with a row above, plus three that are exempt from having one. A type added
        // to TrackingServices.ReportedEvents fails the check below until it has a row in Events or
        // joins the exemptions here.
        Type[] tested =
        [
            .. Events.Select(static row => row.Event.GetType()),
            typeof(AppLoadingStarted),
            typeof(AppLoadingFinished),
            typeof(GameFinishExtendedEvent),
        ];
        Assert.Empty(TrackingServices.ReportedEvents.Except(tested));
    }

    /// <summary>Uses the milestones that ship with the game.</summary>
    [Fact]
    public void Milestones_are_reported_when_they_are_reached()
    {
        // The configuration is loaded before the tracker is used, because it supplies the
        // milestones that the rest of the test walks past. The player is one day past joining,
        // which suits the milestone that starts with D1.
        using var world = new Config.ConfigWorld(ownResources: false);
        world.Load(TrackingEventConfig.Instance);
        var player = new FakePlayerFacts { DaysSinceFirstJoining = 1 };
        var tracking = new RecordedTracking { Player = player };
        // Three levels give two milestones, level_10_completed and then stars_unlocked.
        for (var level = 9; level <= 11; level++) tracking.OnNextLevelUnlocked(level);
        // A milestone is reported when its count is reached and not again above it: of five
        // adverts, the second gives D1_RVs_watched_2_plus and the fifth gives watched_RVs_5_plus.
        for (var adverts = 1; adverts <= 5; adverts++) tracking.LogRewardedAdShown(adverts);
        tracking.LogInterstitialAdShown(5);
        tracking.LogInterstitialAdShown(6);
        // Only session 2 with its 10 minutes yields a milestone. Session 1 is longer at 18 and
        // session 5 much longer at 99, so length alone isn't enough.
        tracking.LogSessionLength(1, 18);
        tracking.LogSessionLength(2, 10);
        tracking.LogSessionLength(5, 99);
        // Day 3 is a milestone and day 4 isn't.
        tracking.LogRetention(3);
        tracking.LogRetention(4);
        // The second pass must add nothing: the expected list holds the star chest and the two
        // boost milestones a single time.
        for (var i = 0; i < 2; i++)
        {
            tracking.LogUnlockedStarChest();
            player.TrackingData!.ReportFirstBoost(tracking);
            player.TrackingData.ReportFirstBoostOfFirstDay(tracking);
        }
        // Opening home is tried with the initial NextLevel and again at level 5, and
        // completed_meta2_map_ftue is expected once from the two calls.
        tracking.LogHomeOpenCheckFirstTime();
        player.NextLevel = 5;
        tracking.LogHomeOpenCheckFirstTime();

        // Names that go to attribution before analytics. The others are sent the other way round,
        // so level_10_completed gives its attribution entry first, while star_chest_unlocked gives
        // it second.
        string[] attributionFirst = ["level_10_completed", "stars_unlocked", "completed_meta2_map_ftue"];
        // Follows the order of the calls above. Each of the 11 names stands for two reports, which
        // makes 22 in all.
        string[] expected =
        [
            "level_10_completed", "stars_unlocked", "D1_RVs_watched_2_plus", "watched_RVs_5_plus", "watched_interstitial_5_video",
            "second_session_usage_10mins_plus",
            "D3_returned_users", "star_chest_unlocked", "at_least_one_booster_used", "first_session_booster_used", "completed_meta2_map_ftue",
        ];
        Assert.Equal(
            expected.SelectMany(name => attributionFirst.Contains(name) ? new[] { $"attribution:{name}", name } : [name, $"attribution:{name}"]),
            tracking.Reports);
    }

    /// <summary>
    /// Covers the overload that takes prizes and does the counting itself, whereas the rows in
    /// Operations pass finished counts.
    /// </summary>
    [Fact]
    public void The_report_of_a_chest_counts_its_prizes_by_type()
    {
        var tracking = new RecordedTracking();
        var fixture = new Players.PlayerFixture();
        // The pebble counts as a skin, two swap boosts give boost_swap:2 without the _item ending,
        // and three shards give perk_shards_gained=3. The life belongs to none of the counted
        // kinds and leaves no trace in the report.
        Prize[] prizes =
        [
            new(fixture.Ware("Pebble_item")),
            new(fixture.Ware("boost_swap_item").OfAmount(2)),
            new(fixture.Ware("perk_take_ball_shard").OfAmount(3)),
            Prize.MakeLivesPrize(1),
        ];
        tracking.LogChestRewardCollect("c1", "star", prizes, fixture.Player);
        Assert.Equal(
            ["pro_chest_reward_collect chest_id=c1 chest_type=star skins_gained=1 boosters_gained=boost_swap:2 perk_shards_gained=3 stone_shards_gained=0"],
            tracking.Reports);
    }
}
