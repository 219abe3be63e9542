/*
 * Shows screens by running the complete game on a HeadlessHost and steering it to the wanted
 * place. An entry builds the game with BuildGame, and its Play action then waits for the menus
 * through Start, writes progress, wares or settings into the game's services, opens a menu, popup
 * or level, and lets time pass until the picture is ready. Most of the order matters: services can
 * be used only after Start, and saved progress has to be in place before the screen that reads it
 * opens. Several helpers are internal because the lessons drive the game through them as well.
 */
using System.Globalization;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>Screens and popups of the complete game, for a player who has some boosts.</summary>
static class GameEntries
{
    /// <summary>
    /// An entry gets its state from Play alone, since nearly all share the same builder. Lambdas
    /// that capture a level, a board or a popup can't be static, while the rest are.
    /// BoardLook.All.Skip(1) leaves out the first board, and a look added to that list gets its own
    /// entry without a change here.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("pre-match", "before an ordinary level", BuildGame, 1) { Play = static host => OpenPreMatch(host, 12) },
        new("pre-match-boss", "before a boss", BuildGame, 1) { Play = static host => OpenPreMatch(host, 20) },
        new("pre-match-chapter", "before the first level of a chapter", BuildGame, 1) { Play = static host => OpenPreMatch(host, 41) },
        new("pre-match-chapter-rule", "before a later level of the chapter", BuildGame, 1) { Play = static host => OpenPreMatch(host, 45) },
        new("level", "a level on the board", BuildGame) { Play = static host => StartLevel(host, 12) },
        .. new[] { 45, 65, 95, 135, 195 }.Select(static level =>
            new Entry($"level-chapter-{level}", "a chapter with a special rule, which a tap on its sign explains", BuildGame, .8f)
            {
                Play = host => { StartLevel(host, level); Tap(host, "Chapter"); },
            }),
        new("level-boss", "a boss on the board", BuildGame) { Play = static host => StartLevel(host, 20) },
        .. BoardLook.All.Skip(1).Select(static look => new Entry($"level-{look.Id.ToLowerInvariant()}", $"a level on the board {look.Id}", BuildGame)
        {
            Play = host => StartLevel(host, 12, look),
        }),
        new("level-timed", "a level with a time limit for turns", BuildGame) { Play = static host => StartLevel(host, 61) },
        new("level-paused", "a paused level, whose board is hidden", BuildGame, .8f) { Play = static host => { StartLevel(host, 61); Pause(host); } },
        new("quit", "what it costs to leave a level", BuildGame, .8f) { Play = static host => Quit(host, 12) },
        new("quit-covered", "the question before the window closes, in front of everything that is open", BuildGame, .8f)
        {
            Play = static host => { StartLevel(host, 12); Get<UIService>().ShowPopup(PopupMenu.SettingsPopup); host.Run(1); host.Stage.Close(); },
        },
        new("quit-early", "leaving one of the first levels, which costs no life", BuildGame, .8f) { Play = static host => Quit(host, 6) },
        new("boost-purchase", "buying more of a boost", BuildGame, 1) { Play = static host => OfferBoost(host, "Swap") },
        new("boost-owned", "what a boost does that the player has equipped", BuildGame, 1)
        {
            Play = static host =>
            {
                // The pre-match popup has to be open for a second before its slots are searched.
                // First takes the first slot that holds something and throws if all are empty, so
                // this entry depends on the boosts that Start hands out.
                OpenPreMatch(host, 12);
                host.Run(1);
                host.Tap(host.Stage.Scenes.FindFirst<PreMatchPopup>()!.Node.AllBelow<BoostSlot>().First(static slot => slot.Count > 0).Node);
                host.Run(1);
            },
        },
        new("gems", "buying more gems", BuildGame, 1) { Play = static host => Show(host, PopupMenu.GemsPurchasePopup) },
        new("shop", "the shop with everything that it can contain", BuildGame, 1) { Play = static host => Shop(host, sellsForMoney: true) },
        new("shop-long", "the shop with long prices and large numbers", BuildGame, 1) { Play = ShopWithLongPrices },
        new("shop-wide", "the shop in a wide window", BuildGame, 1) { Window = (1600, 900), Play = ShopEnd },
        new("shop-foot", "the end of the shop", BuildGame, 1) { Play = ShopEnd },
        new("shop-chests", "the shop when nothing is sold for money", BuildGame, 1) { Play = static host => Shop(host, sellsForMoney: false) },
        new("boost-intro", "the introduction of a new boost", BuildGame, 1) { Play = static host => Show(host, PopupMenu.BoosterIntro) },
        new("avatar-setup", "choosing the first avatar", BuildGame, 1)
        {
            Play = static host => { Show(host, PopupMenu.AvatarSetup); host.Run(2); Tap(host, "Starting face"); },
        },
        new("style-avatar", "the avatar of a player who owns some pieces", BuildGame, 1.5f) { Play = static host => OpenCollection(host, 61, static _ => { }) },
        new("style-hats", "hats, one of them tried on", BuildGame, 1.5f)
        {
            Play = static host => OpenCollection(host, 61, static host => { Tap(host, "Hats"); Tap(host, "hat_top"); }),
        },
        new("style-new", "two new pieces that the player hasn't looked at yet", BuildGame, 1.5f)
        {
            Play = static host => { Start(host); GivePieces("hat_top", "glasses_cat"); OpenCollection(host, 61, static _ => { }); },
        },
        new("style-stones", "the wardrobe as a separate menu, with stones", BuildGame, 1.5f)
        {
            Play = static host => { GoToMap(host, 61); Get<UIService>().GoToMenu(GameMenu.Customization); host.Run(2); Tap(host, "Ball"); },
        },
        new("collection-menu", "the boards of a player who has won 350 levels", BuildGame, 1) { Play = static host => SelectSkin(host, 351, "Blue glacier") },
        new("collection-stones", "the stones of the same player", BuildGame, 1) { Play = static host => SelectSkin(host, 801, "Little friends") },
        new("collection-new", "the boards of a new player", BuildGame, 1) { Play = static host => SelectSkin(host, 17, "Night marble"), Window = (1920, 1080) },
        new("inventory", "the player's boosts", BuildGame, 2.3f) { Play = static host => Open(host, GameMenu.Inventory) },
        new("inventory-perks", "the player's perk", BuildGame, 2.3f) { Play = static host => { Open(host, GameMenu.Inventory); OpenPerks(host); } },
        new("inventory-no-perks", "the perks page before the player has any", BuildGame, 1)
        {
            Play = static host => { Start(host, hasBoosts: false); Get<UIService>().GoToMenu(GameMenu.Inventory); OpenPerks(host); },
        },
        new("inventory-empty", "the boosts page before the player has any", BuildGame, 1) { Play = static host => Open(host, GameMenu.InventoryLocked) },
        new("map-new-skin", "the map after a level that unlocked a board", BuildGame, 2.2f)
        {
            Play = static host => { GoToMap(host, 21); host.Run(2); Get<GameEvent>().OpenMapOrStartNextLevel(); },
        },
        new("map-piggy", "the gems of a won level fly into the piggy bank", BuildGame, .55f) { Play = static host => FillPiggyBank(host, Rank.Three) },
        new("map-piggy-full", "the gems drop off because the piggy bank is full", BuildGame, 1)
        {
            Play = static host => FillPiggyBank(host, Rank.Perfect, levels: 9),
        },
        .. new[]
        {
            PopupMenu.UserNameInput, PopupMenu.PerkUnlock, PopupMenu.PvPLockedPopup, PopupMenu.PwFLockedPopup,
            PopupMenu.Offline, PopupMenu.PaymentPending, PopupMenu.PaymentFailed, PopupMenu.CoinPurchaseFailedPopup, PopupMenu.StarChestTutorialPopup,
            PopupMenu.AvatarSetup,
        }.Select(static popup => new Entry($"popup-{popup}", "as the game shows it", BuildGame, 2) { Play = host => Show(host, popup) }),
        new("map-menu", "the map with its bars, as the game shows it", BuildGame, 3) { Play = static host => GoToMap(host, 26) },
        new("map-star-chest", "a full star chest stands on the large button", BuildGame, 1.5f)
        {
            Play = static host =>
            {
                // The services are reached only after Start. The stars are added before the map
                // opens, so that the map finds a full chest when it appears. GoToMap runs Start
                // once more, which does no more than wait for menus that exist already and hand
                // out the wares again.
                Start(host);
                Get<CharacterManager>().Player.RememberOpenedStarChest();
                Get<GachaManager>().AddStars(GachaManager.StarBoxStars);
                GoToMap(host, 26);
            },
        },
        new("map-end", "the last level is won and a portal opens", BuildGame, 1) { Play = EndMap },
        new("map-end-portal", "the portal, which promises more levels", BuildGame, 1)
        {
            Play = static host => { EndMap(host); host.Run(1); host.Tap(host.Stage.Scenes.FindFirst<PortalDisplay>()!.Node); },
        },
    ];

    /// <summary>
    /// The options and the switch in OlderBoardEntries are static state that outlives a single
    /// entry, so they are set on each build, before Game.Build runs.
    /// </summary>
    internal static IEnumerable<Stagenode> BuildGame()
    {
        GameOptions.Current = new(GameMenu.None);
        OlderBoardEntries.SwitchOn();
        return [Game.Build()];
    }

    /// <summary>
    /// Opens the popup in front of a level as if the player had won all levels before it; 12 means
    /// that levels 1 to 11 are won. The popup gets no level as an argument, so the pre-match
    /// service has to be prepared with opponent and level before it is shown.
    /// </summary>
    internal static void OpenPreMatch(HeadlessHost host, int level)
    {
        Start(host);
        WinLevelsBefore(level);
        // The saga service is initialised after the progress has been written, and only then asked
        // for the opponent.
        host.Run(Get<ISagaService>().Initialize);
        Get<IPreMatchService>().Prepare(Get<ISagaService>().GetLevelCharacterProfile(level), level);
        Get<UIService>().ShowPopup(PopupMenu.PreMatch);
    }

    /// <summary>
    /// The two seconds let the menu open before the given steps look for nodes to tap in it.
    /// </summary>
    private static void OpenCollection(HeadlessHost host, int level, Action<HeadlessHost> play)
    {
        GoToMap(host, level);
        Get<UIService>().GoToMenu(GameMenu.Collection);
        host.Run(2);
        play(host);
    }

    /// <summary>
    /// Needs a Start beforehand, because the pieces come from the loaded asset repository. A name
    /// has to exist there, as the result is used without a check for null.
    /// </summary>
    private static void GivePieces(params ReadOnlySpan<string> pieces)
    {
        foreach (var piece in pieces) Get<CharacterManager>().Player.AddWare(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>(piece)!);
    }

    /// <summary>
    /// Searches the whole main scene by node name and takes the last match in the order of
    /// traversal, since a name can occur more than once. Last throws if no node has the name, which
    /// shows at once that a label has been renamed. The pause afterwards gives the reaction to the
    /// tap time to finish before the next step.
    /// </summary>
    private static void Tap(HeadlessHost host, string name)
    {
        var node = host.Stage.Scenes.Find(MainScene.BuildIndex)!.Roots.SelectMany(static root => root.SelfAndBelow()).Last(node => node.Name == name);
        host.Tap(node);
        host.Run(.6f);
    }

    /// <summary>
    /// Shows a level after its opening cards have been closed. It doesn't advance the saved
    /// progress: the level is entered directly through its opponent.
    /// </summary>
    internal static void StartLevel(HeadlessHost host, int level, BoardLook? board = null)
    {
        Start(host);
        // The board is equipped before the level starts, so that the level is opened with that
        // look already chosen.
        if (board != null) Equip(WalletConst.BoardCosmeticID, board.Id);
        // The third argument selects the overload below. Left out, the call would match this
        // method again, with its optional board, and recurse without end.
        StartLevel(host, level, seconds: 0);
        CloseCards();
        host.Run(5);
    }

    /// <summary>
    /// Starts a level without closing cards, which is what the lessons need to show slides and
    /// announcements. The caller must have run Start, and the loadout and progress should be
    /// complete by now, because nothing is changed here before the match begins.
    /// </summary>
    internal static void StartLevel(HeadlessHost host, int level, float seconds)
    {
        host.Run(() => Task.WhenAll(Get<GameEvent>().Initialize(), Get<IBoardGameService>().Initialize()));
        // The match controller is registered for the board scene alone, so it is fetched from the
        // registry of that scene and not through Get. It has to be ready before the challenge
        // opens the level.
        host.Run(ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex)
            .Registry.GetService<IMatchController>()!.Initialize);
        Get<GameEvent>().ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(level));
        host.Run(seconds);
    }

    /// <summary>
    /// Works in three steps that build on each other: a wallet for this kind of cosmetic, the piece
    /// inside it, then the choice of that piece. The results of both TryAdd calls are ignored, so a
    /// wallet or piece that is there already doesn't stop the last step.
    /// </summary>
    private static void Equip(string kind, string id)
    {
        var wallet = Get<IWalletDataProvider>();
        wallet.TryAddCosmeticWallet(new CosmeticWallet(kind, amount: 1, WalletItemType.Cosmetic, collectibles: []));
        wallet.TryAddCollectibleToWalletItem(kind, new CosmeticCollectible(id, isUnlocked: true, isEquipped: false, isViewed: true));
        wallet.EquipOnly(kind, id);
    }

    /// <summary>
    /// Returns the component so that a caller can go on with the same menu, as Quit does.
    /// </summary>
    internal static Pause Pause(HeadlessHost host)
    {
        var pause = host.Stage.Scenes.FindFirst<Pause>()!;
        pause.ShowDropDownMenu();
        return pause;
    }

    private static void Quit(HeadlessHost host, int level)
    {
        StartLevel(host, level);
        Pause(host).OnTapQuitGame();
    }

    /// <summary>
    /// The popup is opened without saying which boost it sells, so the purchase service has to be
    /// told first.
    /// </summary>
    private static void OfferBoost(HeadlessHost host, string boost)
    {
        Start(host);
        Get<AdManager>().BeginNow();
        Get<BoosterPurchaseService>().SetBoosterPurchaseSource(boost, "");
        Get<UIService>().ShowPopup(PopupMenu.BoosterPurchasePopup);
    }

    /// <summary>
    /// Opens the map with the given next level and with nothing in front of it. Popups would cover
    /// the map or catch the taps that later steps make, so their causes are removed before the menu
    /// opens.
    /// </summary>
    internal static void GoToMap(HeadlessHost host, int nextLevel)
    {
        Start(host);
        // Prevent the invitations and offers that appear after a few levels.
        host.Stage.Prefs.Set("LEVELS_SINCE_INVITATION", -9);
        // Mark everything that has been unlocked as announced, so that no popup covers the map.
        foreach (var unlock in (string[])["playWithFriendsUnlock", "pvpUnlocked"]) Get<IProgressDataProvider>().PlayerCompletedABoardRuleTutorial(unlock);
        // The loop ends because each boost it finds is marked as explained, after which
        // FindNewBoost returns the next one and finally null.
        var player = Get<CharacterManager>().Player;
        while (player.FindNewBoost() is { } boost) player.AddTutoredPowerUp(boost);
        WinLevelsBefore(nextLevel);
        Get<UIService>().GoToMenu(GameMenu.Saga);
    }

    /// <summary>
    /// Writes a result for each level below the next one. For level 1 the loop adds nothing.
    /// </summary>
    internal static void WinLevelsBefore(int nextLevel)
    {
        var save = Get<SaveGameManager>();
        // A fixed seed gives the same stars on each run, so the map looks the same. The upper
        // bound of Next is exclusive, which makes the results 1 to 3.
        var random = new Random(3);
        for (var level = 1; level < nextLevel; level++) save.MainSagaProgression.LevelStates.Add(new(level, random.Next(1, 4)));
        save.MainSagaProgression.NextLevel = nextLevel;
        // Rounds up to a multiple of ten with integer division: 12 gives 21 / 10 * 10 = 20, 20
        // stays 20, and 21 gives 30.
        save.MainSagaProgression.NextBossChest = (nextLevel + 9) / 10 * 10;
    }

    private static void EndMap(HeadlessHost host)
    {
        // The next level 1001 stands for 1000 won levels, after which the map has no further level
        // to offer.
        GoToMap(host, 1001);
        host.Run(3);
        Get<UIService>().ClearPopups();
        Get<UIService>().GoBackPopup();
    }

    private static void Open(HeadlessHost host, GameMenu menu)
    {
        Start(host);
        Get<UIService>().GoToMenu(menu);
        host.Run(.2f);
    }

    /// <summary>
    /// Expects that the inventory has just been requested. It waits a second for the menu to exist
    /// and then taps the node named "PERKS"; a different name there would make First throw.
    /// </summary>
    private static void OpenPerks(HeadlessHost host)
    {
        host.Run(1);
        host.Tap(host.Stage.Scenes.FindFirst<InventoryMenu>()!.Node.SelfAndBelow().First(static node => node.Name == "PERKS"));
    }

    /// <summary>
    /// Finds a skin on whichever tab holds it and taps its tile. It sets only the number of the
    /// next level and adds no level results, unlike WinLevelsBefore; 351 stands for 350 won levels.
    /// </summary>
    private static void SelectSkin(HeadlessHost host, int nextLevel, string skin)
    {
        Start(host);
        Get<SaveGameManager>().MainSagaProgression.NextLevel = nextLevel;
        Get<UIService>().GoToMenu(GameMenu.Collection);
        host.Run(2);
        var menu = host.Stage.Scenes.FindFirst<CollectiblesMenuView>()!;
        // Each pass checks the tab that is visible before it switches, so a skin on the first
        // visible tab needs no switch at all. The stones come last and aren't checked inside the
        // loop; the search after the loop does that. A name on neither tab fails there, because
        // the result is used without a check for null.
        foreach (var tab in (CollectionView[])[CollectionView.Board, CollectionView.Stones])
        {
            if (Find() != null) break;
            menu.ShowTab(tab);
            host.Run(1);
        }
        host.Tap(Find()!.Node);

        // Searches afresh on each call, since the tiles change with the tab.
        CosmeticTouchable? Find() => menu.Node.AllBelow<CosmeticTouchable>().FirstOrDefault(tile => tile.Node.Name == skin);
    }

    /// <summary>
    /// Adds the gems only when the map is already open, so that their flight can be seen. Nine
    /// levels fill the bank, so that the gems of the last one no longer fit.
    /// </summary>
    private static void FillPiggyBank(HeadlessHost host, Rank rank, int levels = 1)
    {
        GoToMap(host, 26);
        host.Run(2);
        var bank = Get<PiggyBankManager>();
        for (var level = 1; level <= levels; level++)
        {
            // Clears the gain noted so far before each level, so that the flight afterwards
            // concerns the last level and not the sum of all.
            bank.ForgetGain();
            bank.AddGems(Rank.None, rank, 25);
        }
        // Players' builds have no piggy bank, because they sell nothing for money.
        host.Stage.Scenes.FindFirst<PiggyBankButtonDisplay>()?.AbsorbJewels(default);
    }

    /// <summary>
    /// The shop needs a second to be laid out before it can scroll. The default position is zero on
    /// both axes, which is the lower end of the list.
    /// </summary>
    private static void ShopEnd(HeadlessHost host)
    {
        Shop(host, sellsForMoney: true);
        host.Run(1);
        host.Stage.Scenes.FindFirst<StoreMenu>()!.Node.GetBelow<ScrollView>()!.NormalizedPosition = default;
    }

    private static void ShopWithLongPrices(HeadlessHost host)
    {
        // The region is static and would otherwise carry over to entries shown later, so it is
        // kept here and put back at the end. The two seconds pass before that, so that the shop is
        // still drawn with the long prices.
        var region = PlayerCulture.Region;
        PlayerCulture.Region = CultureInfo.GetCultureInfo("en-AE");
        Shop(host, sellsForMoney: true);
        // Comes on top of what Shop has given: the gems grow by 1,250 + 8,999,999 = 9,001,249 in
        // all. The shop is open by then, so its counters have to follow the change.
        foreach (var currency in new[] { WalletConst.GemID, WalletConst.CoinID })
            Get<IWalletDataProvider>().AddAmountDeferred(currency, 8_999_999);
        host.Run(2);
        PlayerCulture.Region = region;
    }

    /// <summary>
    /// Fills the shop with what it can sell. Whether there is a test store has to be settled before
    /// the purchase service is initialised below, and the three sources of goods have to be ready
    /// before the menu opens.
    /// </summary>
    private static void Shop(HeadlessHost host, bool sellsForMoney)
    {
        Start(host);
        Get<StandInAnswers>().HasTestStore = sellsForMoney;
        Get<AdManager>().BeginNow();
        var save = Get<SaveGameManager>();
        save.MainSagaProgression.NextLevel = 20;
        save.InterstitialNoAdsData.SavedFirstWatchedInterstitial();
        Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, 1_250);
        host.Run(() => Task.WhenAll(Get<IIAPService>().Initialize(), Get<StoreChests>().Initialize(), Get<NoAdsShopOffer>().Initialize()));
        Get<UIService>().GoToMenu(GameMenu.Store);
    }

    /// <summary>
    /// Prepares adverts and shop chests whatever the popup is, so that one method can serve popups
    /// that need them and popups that don't.
    /// </summary>
    private static void Show(HeadlessHost host, PopupMenu popup)
    {
        Start(host);
        Get<AdManager>().BeginNow();
        host.Run(Get<StoreChests>().Initialize);
        Get<UIService>().ShowPopup(popup);
    }

    /// <summary>
    /// Has to run before anything else touches the services: it waits until the menus exist and the
    /// tutorial service has its scene. Without boosts it stops there, and the player then also
    /// lacks the face tag set below, not just the wares.
    /// </summary>
    internal static void Start(HeadlessHost host, bool hasBoosts = true)
    {
        host.Await(() => HasMenus(host));
        host.Run(Get<TutorialService>().AwaitScene);
        if (!hasBoosts) return;
        // Assigned inside the asynchronous lambda. The host runs that task to its end before it
        // returns, so the variable is set when the next lines use it.
        PlayerProfile? player = null;
        host.Run(async () => player = await Get<PlayerProfileLoader>().Initialize());
        player!.AddMigrationTag(PlayerProfile.HasFaceTag);
        var assets = Get<IResourceLoadTask<AssetRepository>>().Resource!;
        // Three burn boosts and one perk are enough for the inventory, its perks page and the
        // equipped slot before a level. Asset names have to exist in the repository.
        foreach (var (ware, count) in (ReadOnlySpan<(string, int)>)[("boost_incinerate_item", 3), ("perk_take_ball_item", 1)])
            player!.AddMultiWare(assets.GetStageasset<Ware>(ware)!.OfAmount(count));
    }
}
