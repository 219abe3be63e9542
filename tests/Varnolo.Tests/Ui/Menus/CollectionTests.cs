/*
 * Drives the whole game from the collection menu and checks which items are equipped, new or
 * locked, and how the map and the navigation bar announce them. Most tests call Open, which sets
 * the next level and ends on the boards tab, then tap tiles by name and compare the result of
 * ReadTiles. CountNewItemsAtLevel covers the way back to the map. The screen is shared state
 * within a test: Restart replaces it, after which Open has to be called again.
 */
using Stagix;
using Varnolo.Avatars;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Economy.Cosmetics;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Wardrobe;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Online;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Tests.Ui.Menus;

/// <summary>Tests the collection in the complete game by tapping.</summary>
public sealed class CollectionTests : IDisposable
{
    /// <summary>
    /// Not readonly, because Restart returns the screen to use from then on. The properties below
    /// look everything up through this field on each call, so they follow the replacement.
    /// </summary>
    private MatchScreen _screen = new();

    private IWalletDataProvider Wallet => _screen.Get<IWalletDataProvider>();
    private CollectiblesMenuView Menu => _screen.Host.Stage.Scenes.FindFirst<CollectiblesMenuView>()!;
    private TabRow Tabs => Menu.Node.GetBelow<TabRow>()!;

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void An_unlocked_board_can_be_equipped_and_stays_equipped()
    {
        Open(nextLevel: 21);
        // ReadTiles rounds the heights so that tiles of one row compare as equal, sorts from the
        // top row down and then from left to right, and adds the marks to the ID. A tile that is
        // both new and locked reads "Toy new locked".
        Assert.Equal(["Wood on", "Marble new"], ReadTiles());

        Tap("Night marble");
        Assert.Contains(Menu.Node.AllBelow<Label>(), static label => label.Text == "Cool to the touch, and every stone rings.");
        // The second tap checks that the button doesn't take off a board that is already in use.
        TapEquip();
        TapEquip();
        _screen.Host.Run(1);
        // The equipped board has moved to the front, and looking at it has removed its mark.
        Assert.Equal(["Marble on", "Wood"], ReadTiles());

        _screen = _screen.Restart();
        Open(nextLevel: 56);
        Assert.Equal(["Marble on", "Wood", "Toy new locked"], ReadTiles());
        Tap("Old nursery");
        // The toy board is locked at this level, so the tap must leave the marble one equipped.
        TapEquip();
        Assert.Equal("Marble", Wallet.TryGetEquippedID(WalletConst.BoardCosmeticID));

        // Starts a match to check that the choice in the wallet also decides which board is built.
        // Waiting for the skin matters, because the assertion reads it at once.
        _screen.Get<GameEvent>().ChallengeCharacter(_screen.Get<ISagaService>().GetLevelCharacterProfile(3));
        _screen.Await(() => _screen.Get<IBoardGameService>().IsMatchRunning && _screen.Host.Stage.Scenes.FindFirst<BoardSkin>(onlyActive: false) != null);
        Assert.Equal("Board Marble", _screen.Skin.Node.Name);
    }

    [Fact]
    public void A_board_that_leaves_the_catalogue_stays_in_use_until_the_player_chooses_another_one()
    {
        Open(nextLevel: 21);
        Tap("Night marble");
        TapEquip();
        Assert.Equal("Marble", Wallet.GetEquippedId(WalletConst.BoardCosmeticID));

        // Leaves the menu first, so that Open shows it afresh with the shortened catalogue.
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        // The cast gives access to the provider's own list. It fails if All ever returns another
        // type of collection.
        var catalogue = (List<BoardCosmetic>)_screen.Get<IBoardCosmeticsDataProvider>().All;
        // The position is kept so that the board can go back to the same place in the shared list.
        var index = catalogue.FindIndex(static board => board.Id == "Marble");
        var marble = catalogue[index];
        catalogue.RemoveAt(index);
        Open(nextLevel: 21);
        // The other tests share the catalogue.
        catalogue.Insert(index, marble);
        // The tiles were built during Open, so putting the board back beforehand doesn't add a
        // tile. It also means that a failure here leaves the shared list complete.
        Assert.Equal(["Wood"], ReadTiles());
        Assert.Equal("Marble", Wallet.GetEquippedId(WalletConst.BoardCosmeticID));
        // No tile is tapped first: the remaining board is already the selected one, although the
        // wallet still names the other.
        TapEquip();
        Assert.Equal("Wood", Wallet.GetEquippedId(WalletConst.BoardCosmeticID));
    }

    [Fact]
    public void Changing_tabs_quickly_ends_on_the_last_one_tapped()
    {
        Open(nextLevel: 8);
        foreach (var tab in (ReadOnlySpan<string>)["STONES", "BOARDS", "STONES", "BOARDS", "STONES"])
        {
            _screen.Host.Tap(Tabs.Node.Find(tab)!);
            // The short pause makes each tap arrive soon after the previous one, before the run of
            // 2 seconds below lets the page come to rest.
            _screen.Host.Run(.06f);
        }
        _screen.Host.Run(2);
        Assert.Equal(CollectionView.Stones, Menu.Node.GetBelow<CollectionViewController>()!.CurrentTab);
        Assert.Equal(2, Tabs.OpenTab);
        Assert.Equal(["Glass on", "Pebble new locked"], ReadTiles());

        // Going back leaves the collection at once instead of stepping through the tabs opened
        // before.
        _screen.Host.Stage.Input.GoBack();
        _screen.Host.Run(1);
        Assert.Equal(GameMenu.Saga, _screen.Get<UIService>().CurrentMenu);
    }

    [Fact]
    public void The_avatar_is_visible_after_leaving_the_collection_on_another_tab()
    {
        // Open ends on the boards tab, so the menu is left while the avatar page is hidden.
        Open(nextLevel: 8);
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        _screen.Get<UIService>().GoToMenu(GameMenu.Collection);
        _screen.Host.Run(1);
        Assert.Equal(CollectionView.Avatar, Menu.Node.GetBelow<CollectionViewController>()!.CurrentTab);
        // Checking the tab alone would miss a page that is current but still faded out.
        Assert.Equal(1, Menu.Node.GetBelow<AvatarCosmeticsView>()!.Node.Get<Group>()!.Alpha);
    }

    [Fact]
    public void The_map_announces_the_items_that_a_level_has_unlocked()
    {
        Open(nextLevel: 20);
        // Views the board while level 20 keeps it locked. That must not use up the mark it gets on
        // being unlocked at level 21.
        Tap("Night marble");
        Assert.Equal(1, CountNewItemsAtLevel(21));
        Assert.Contains(_screen.Host.Stage.Scenes.FindFirst<Notice>()!.Node.AllBelow<Label>(), static label => label.Text == "New board: Night marble");

        // The player saw the board while it was locked, and closes the game before looking at it again.
        _screen = _screen.Restart();
        Open(nextLevel: 21);
        Assert.Equal(["Wood on", "Marble new"], ReadTiles());
    }

    [Fact]
    public void A_locked_item_that_can_be_previewed_is_marked_as_new_only_once()
    {
        Open(nextLevel: 15);
        Assert.Equal(1, CountNewItemsAtLevel(16));
        Assert.False(Menu.HasNewSkin);

        // The player closes the invitation to duels, opens the collection, and wins an earlier level again.
        _screen.Get<UIService>().GoBackPopup();
        _screen.Host.Run(1);
        Open(nextLevel: 16);
        // Opening the collection at level 16 has already shown the item, so reaching that level
        // once more must count nothing.
        Assert.Equal(0, CountNewItemsAtLevel(16));
    }

    [Fact]
    public void A_new_hat_is_marked_until_worn_and_an_unowned_one_can_only_be_tried_on()
    {
        var table = _screen.Get<ICosmeticItemsConfigProvider>().Data.Cosmetics;
        var hat = table.Find(static item => item.ItemId == "hat_top")!;
        // The hat can't be won while it has no row in the table.
        table.Remove(hat);
        // Opens the collection without the row and restores it before the hat is given to the
        // player, so the hat arrives as something new.
        Open(nextLevel: 20);
        table.Add(hat);
        var player = _screen.Get<CharacterManager>().Player;
        // Kept to compare by reference later: wearing the hat has to produce another portrait
        // object.
        var portrait = PwFHomeMenu.TwoFaces;
        player.AddWare(_screen.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>("hat_top")!);
        var stylePlace = _screen.Host.Stage.Scenes.FindFirst<NavigationBar>()!.Node.AllBelow<NavigationPlace>(onlyActive: false)
            .First(static place => place.Node.Active && place.Name.Equals(Phrases.PlaceStyle));
        // The news must show in both places, on the navigation bar and on the avatar tab, and both
        // must clear once the hat is worn.
        Assert.True(stylePlace.News.IsUndiscovered && Tabs.NewsOf(0).IsUndiscovered);

        _screen.Host.Tap(Tabs.Node.Find("AVATAR")!);
        _screen.Host.Run(1);
        // Assert.Single checks that exactly one type is marked and also returns it.
        var markedType = Assert.Single(Menu.Node.AllBelow<CustomizationTypeDisplay>(), static type => type.Node.GetBelow<Discoverable>() != null);
        Assert.Equal("Hats", markedType.Node.Name);
        Touch("Hats");
        Touch("hat_top");
        Assert.Contains("hat_top", player.Outfit.Pieces);
        Assert.NotSame(portrait, PwFHomeMenu.TwoFaces);
        Assert.False(stylePlace.News.IsUndiscovered || Tabs.NewsOf(0).IsUndiscovered);

        var avatar = _screen.Get<IAvatarService>().PlayerAvatarSet!.PlayerAvatar;
        // The player owns no cowboy hat. The avatar wears it while the menu is open, and leaving
        // the menu brings back the owned top hat.
        Touch("hat_cowboy");
        Assert.Equal("hat_cowboy", GetWornHat());
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        Assert.Equal("hat_top", GetWornHat());

        string? GetWornHat() => avatar.AvatarControl!.GetAvatarComponent("Hats")?.Id;

        // Calls the touchable directly, so the result doesn't depend on where the item lies on the
        // screen.
        void Touch(string name) => Menu.Node.AllBelow<MenuTouchable>().First(touchable => touchable.Node.Name == name).Touch();
    }

    private void Open(int nextLevel)
    {
        // Initialization and the level come before the menu, whose tiles depend on both. The wait
        // is needed because the tab can be tapped only once the menu is showing.
        _screen.Host.Run(_screen.Get<GameEvent>().Initialize);
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = nextLevel;
        _screen.Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        _screen.Get<UIService>().GoToMenu(GameMenu.Collection);
        _screen.Await(() => Menu.IsShowing);
        _screen.Host.Tap(Tabs.Node.Find("BOARDS")!);
        _screen.Host.Run(1);
    }

    /// <summary>Goes to the map, which shows nothing new yet, and reaches a level. Returns the number of new items that the navigation bar then shows.</summary>
    private int CountNewItemsAtLevel(int nextLevel)
    {
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        // The badge object is fetched once and read again after the level has changed.
        var badge = _screen.Host.Stage.Scenes.FindFirst<NavigationBar>()!.Node.AllBelow<NavigationPlace>()
            .First(static place => place.Node.Active && place.Name.Equals(Phrases.PlaceStyle)).Badge;
        // A precondition: the returned count is the number of items this level added only if the
        // badge starts at zero.
        Assert.Equal(0, badge.Count);
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = nextLevel;
        // Setting the level doesn't show the map by itself. This call does, and the run after it
        // leaves time for the badge to be updated.
        _screen.Get<GameEvent>().OpenMapOrStartNextLevel();
        _screen.Host.Run(2);
        return badge.Count;
    }

    private void TapEquip() => _screen.Host.Tap(Menu.Node.GetBelow<EquipTouchable>()!.Node);

    /// <summary>
    /// Tiles are found by node name, such as "Night marble", whereas ReadTiles reports the ID,
    /// "Marble". First throws if no tile has the name.
    /// </summary>
    private void Tap(string tile) => _screen.Host.Tap(Menu.Node.AllBelow<CosmeticTouchable>().First(touchable => touchable.Node.Name == tile).Node);

    /// <summary>Returns the tiles in the order in which they are shown, row by row.</summary>
    private string[] ReadTiles() =>
    [
        .. Menu.Node.AllBelow<CosmeticTouchable>()
            .OrderByDescending(static tile => MathF.Round(tile.Node.AnchoredPosition.Y))
            .ThenBy(static tile => tile.Node.AnchoredPosition.X)
            .Select(static tile => (Tile: tile.Collectible, Card: tile.Node.Get<Card>()!))
            .Select(static pair => pair.Tile.Id + (pair.Card.IsInUse ? " on" : "") + (pair.Card.IsNew ? " new" : "") + (pair.Tile.IsUnlocked ? "" : " locked")),
    ];
}
