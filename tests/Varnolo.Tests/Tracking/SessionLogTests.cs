/*
 * Runs whole play sessions through the game's screens and services, then compares the lines of
 * events.jsonl with the expected sequence. Events reach the file with a delay, so each test polls
 * it through Read until its closing event appears, and only then checks the order. Event types
 * whose timing or number varies are filtered out first. Running each session in three languages
 * shows that logged names and values do not depend on the display language.
 */
using Newtonsoft.Json.Linq;
using Varnolo.Core.Services;
using Varnolo.Economy.StandIns;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Boards;
using Varnolo.Tests.Languages;
using Varnolo.Tests.Match;
using Varnolo.Tests.Ui.Match;
using Varnolo.Tests.Ui.Store;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Tracking;

public class SessionLogTests
{
    /// <summary>The parameters that distinguish reports of the same name.</summary>
    private static readonly string[] DistinctiveParameters = ["status", "destination", "popup_name", "source"];

    /// <summary>Plays a match that is won with one stone, and one that is given up.</summary>
    [Theory]
    [InlineData("en")]
    [InlineData("tr")]
    [InlineData("ar")]
    public void A_play_session_is_logged_completely_and_in_order(string language)
    {
        using var languageScope = new LanguageScope(language);
        using var table = new BoardTable(Match("m1"));
        table.Settle();
        // Pit 5 holds the only stone on the player's side. It moves into the store, and the score
        // of 1 reaches the target of 1.
        table.Tap(5);
        table.Settle();
        table.Services.GetService<IMatchController>()!.StartMatch(Match("m2"));
        table.Settle();
        table.Services.GetService<IMatchStateService>()!.TryAbortMatch(MatchTable.Me, "enough");
        table.Settle();

        JObject[] reports = [];
        // Each match ends with one gp_game_finishExtended, so the second marks the end of the
        // session. The last array read is kept for the assertions.
        table.Host.RunUntil(() => (reports = Read(table.Host.Stage.DataFolder!)).Count(report => (string?)report["name"] == "gp_game_finishExtended") == 2);
        // Appends the game id so that the two matches can be told apart. Events without one are
        // reduced to their name by Trim.
        string[] loggedEvents =
        [
            .. reports.Where(report => (string)report["name"]! is not ("app_loading_phase_completed" or "user_property"))
                .Select(report => $"{report["name"]} {report["parameters"]!["game_id"]}".Trim()),
        ];
        // Some milestones are reported to two trackers. Both trackers first report the start, in no fixed order.
        Assert.Equal(["app_loading_started", "app_loading_started_v2"], loggedEvents[..2].Order());
        // The abandoned match logs gp_game_quit in place of gp_game_finish, and no level
        // completion.
        Assert.Equal(
        [
            "app_loading_completed",
            "gp_game_start m1", "level_5_completed", "level_5_completed", "gp_game_finish m1", "gp_tutorial_engage", "gp_game_finishExtended",
            "gp_game_start m2", "gp_game_quit m2", "gp_game_finishExtended",
        ], loggedEvents[2..]);

        // Single is enough here because only the won match logs this event.
        var finish = reports.Single(report => (string?)report["name"] == "gp_game_finish")["parameters"]!;
        Assert.Equal("[outcome, win];[score, user:1,opp:0,target:1]", (string?)finish["game_outcome"]);
        Assert.Equal("1", (string?)finish["stars_gained"]);
        Assert.Equal("0", (string?)finish["hc_balance"]);
        Assert.Null((string?)finish["player_id"]);
        // Both matches log this event, so First selects the won one.
        var extended = reports.First(report => (string?)report["name"] == "gp_game_finishExtended")["parameters"]!;
        Assert.Equal("""{"user":1,"opp":0}""", (string?)extended["moves"]);
        // This is the player's side at the start, with the stone still in the last pit. The
        // opponent's side below is the final one, untouched by the single move.
        Assert.Equal("[0,0,0,0,0,1]", (string?)extended["boardstate_user"]);
        Assert.Equal("[4,4,4,4,4,4]", (string?)extended["boardstate_end_opp"]);
    }

    /// <summary>The player wins a level, enters the shop, buys gems, spends them on a chest, and cancels another purchase.</summary>
    [Theory]
    [InlineData("en")]
    [InlineData("tr")]
    [InlineData("ar")]
    public void A_visit_to_the_shop_after_a_level_is_logged_in_order(string language)
    {
        using var languageScope = new LanguageScope(language);
        using var game = new MatchScreen();
        var flow = game.Get<GameEvent>();
        var signals = game.Get<ISignalService>();
        var tour = new ShopTour(game);
        game.Host.Run(flow.Initialize);
        // Has to be set before StartNextLevel, which starts the level the save game points to.
        game.Get<SaveGameManager>().MainSagaProgression.NextLevel = 12;
        flow.StartNextLevel();
        // The condition is polled, so the signal may be emitted more than once before the outcome
        // and the menu are there. The single gp_game_finish expected below means that repeats must
        // not be logged again.
        game.Await(() =>
        {
            signals.Emit(new VictorySignal { IsWin = true });
            return flow.LastOutcome != null && game.Get<UIService>().CurrentMenu == GameMenu.GameOver;
        });
        tour.Enter();
        // The store's answer has to be chosen before Pay triggers the purchase.
        tour.Answers.Store = StoreAnswer.Buy;
        tour.Pay("$2.99");
        tour.CloseThankYou();
        // Adds gems ahead of the chest priced at 500. This grant must not be logged: the only
        // ge_gems_earn expected below comes from the purchase.
        game.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, 400);
        tour.Pay("500");
        tour.OpenChest();
        tour.Answers.Store = StoreAnswer.Cancel;
        tour.Pay("$9.99");

        JObject[] reports = [];
        // The cancelled purchase is the last action, and its completion is logged with the status
        // "failed".
        game.Await(() => (reports = Read(game.Host.Stage.DataFolder!)).Any(static report => (string?)report["parameters"]!["status"] == "failed"));
        // Starts at gp_game_start, since what precedes it belongs to startup. A cancelled purchase
        // still logs its initiation and the pending popup.
        Assert.Equal(
        [
            "gp_game_start", "gp_menu_open GameOver", "gp_game_finish", "gp_game_finishExtended", "gp_mainShop_open GameOver", "gp_menu_open Store",
            "ge_purchase_initiate gem_purchase_popup", "gp_popup_open PaymentPending", "ge_purchase_complete success", "Purchased_1sttime", "in_app_purchase",
            "ge_gems_earn iap_gem_purchase_popup",
            "pro_skin_reward_collect", "ge_currency_spend ChestOfferDisplay", "ge_reward_earn power up chest at store",
            "ge_purchase_initiate gem_purchase_popup", "gp_popup_open PaymentPending", "ge_purchase_complete failed",
        ], reports.SkipWhile(static report => (string?)report["name"] != "gp_game_start").Where(IsPlayerAction).Select(Describe));

        // Exclude startup events, which may arrive late, and the opponent's boosts, which are tracked as a menu.
        static bool IsPlayerAction(JObject report) =>
            (string?)report["name"] is not ("user_property" or "gp_core_mainLaunch" or "app_loading_completed" or "app_loading_phase_completed")
            && !$"{report["parameters"]}".Contains("OpponentBoosts");

        // Shows the first distinctive parameter present, in the order of the array, so a status
        // takes precedence over a source: a completed purchase reads "ge_purchase_complete
        // success". Events with none of them keep only their name.
        static string Describe(JObject report) =>
            $"{report["name"]} {DistinctiveParameters.Select(key => report["parameters"]![key]).FirstOrDefault(static value => value != null)}".Trim();
    }

    private static MatchParameters Match(string id)
    {
        // Each side is six pits followed by a store. The player has one stone, next to the store,
        // so a single tap wins.
        var parameters = MatchTable.On([0, 0, 0, 0, 0, 1, 0, 4, 4, 4, 4, 4, 4, 0], target: 1);
        parameters.MatchId = id;
        // The level number shows up in the log as level_5_completed.
        parameters.Metadata = new PvEMatchMetadata { SagaLevel = 5 };
        return parameters;
    }

    internal static JObject[] Read(string folder)
    {
        // The game still has the file open for writing, so the reader must allow shared write
        // access or opening could fail.
        using var file = new StreamReader(new FileStream(Path.Combine(folder, "events.jsonl"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        // The last line may not have been written completely.
        return [.. file.ReadToEnd().Split('\n').SkipLast(1).Select(JObject.Parse)];
    }
}
