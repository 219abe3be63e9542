namespace Varnolo.Ui.Navigation;

/// <summary>The menus. Each of them fills the screen.</summary>
public enum GameMenu
{
    None = 0,
    GameOver = 1,
    Customization = 2,
    Inventory = 3,
    InventoryLocked = 5,
    Pvp = 6,
    PvPMatchMaking = 7,
    PvPLocked = 8,
    Store = 9,
    Board = 10,
    Saga = 11,
    PvPMatchFound = 12,
    PwFHome = 13,
    PwFLocked = 14,
    PwFJoinMatchmaking = 15,
    PwFRoomGenMatchmaking = 16,
    Collection = 17,
    Leaderboard = 18,
    LeagueRoad = 19,
}

/// <summary>Which menus belong to which place in the navigation bar. The order of the places decides in which direction menus slide.</summary>
internal static class PlaceOrder
{
    private static readonly GameMenu[][] Places =
    [
        [GameMenu.Store],
        [GameMenu.Customization, GameMenu.Collection],
        [GameMenu.Saga],
        [GameMenu.Inventory, GameMenu.InventoryLocked],
        [GameMenu.Pvp, GameMenu.PvPLocked, GameMenu.PvPMatchMaking, GameMenu.PvPMatchFound, GameMenu.Leaderboard, GameMenu.LeagueRoad],
        [GameMenu.PwFHome, GameMenu.PwFLocked, GameMenu.PwFJoinMatchmaking, GameMenu.PwFRoomGenMatchmaking],
    ];

    /// <summary>Whether <paramref name="to"/> comes before <paramref name="from"/> in the navigation bar.</summary>
    public static bool LeadsBack(GameMenu from, GameMenu to)
    {
        var index = FindIndex(to);
        return index >= 0 && index < FindIndex(from);
    }

    public static bool AreInSamePlace(GameMenu first, GameMenu second)
    {
        var index = FindIndex(first);
        return index >= 0 && index == FindIndex(second);
    }

    private static int FindIndex(GameMenu menu) => Array.FindIndex(Places, place => place.Contains(menu));
}

/// <summary>The popups. Only one is shown at a time. Add new ones at the end, so that existing values don't change.</summary>
public enum PopupMenu
{
    None,
    StarterPack,
    NoAds,
    InfiniteLives,
    StarTournamentStart,
    StarTournamentLeaderboard,
    StarTournamentReward,
    StarTournamentInfo,
    UserNameInput,
    OutOfLives,
    PiggyBank,
    HowToPlay,
    BoosterIntro,
    BoosterInfo,
    PreMatch,
    KeepPlaying,
    StreakFusionMain,
    StreakFusionReward,
    Offline,
    PwfUnlock,
    PwfInfo,
    PwfRoomFull,
    PwfRoomClosed,
    PwfCreateRoomError,
    PwfRoomCloseConfirm,
    PwfConnectionError,
    PwfInvalidRoomCode,
    PaymentFailed,
    PaymentPending,
    PvpUnlock,
    PvpInfo,
    BoosterPurchasePopup,
    StarChestTutorialPopup,
    GemsPurchasePopup,
    InfiniteLivesConfirmationPopup,
    SettingsPopup,
    CoinPurchaseFailedPopup,
    ExitAppPopup,
    PvPLockedPopup,
    PerkUnlock,
    StarChestInfoPopup,
    PwFLockedPopup,
    RateUs,
    Language,
    AvatarSetup,
    OutdatedGame,
    OutdatedFriend,
    OtherBoard,
    DuelVoid,
    DuelLate,
    PwfRematchDeclined,
    PwfRematchUnanswered,
}

public enum MenuBackground { None, Wood }

public enum BottomBarState { None, Navigation, Boosts }

public enum TopBarState { None, StarBar, WalletBar }

/// <summary>Whether the buttons for events and offers are shown above the map.</summary>
public enum AccessPointViewState { None, Show }

public enum LeftSideMenu { None, OpponentBoosts }

/// <summary>Whether the screen behind popups is dimmed.</summary>
public enum PopupBackcast { None, Show }
