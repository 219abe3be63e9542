using Varnolo.Core.Services;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Online;

/// <summary>Matches with friends, as the menus see them.</summary>
public interface IPwFService : IService
{
    /// <summary>Whether a room was paid for.</summary>
    event Action<bool>? OnPurchaseProcessed;

    event Action? OnRoomCodeReceived;
    event Action? OnUnlockPwF;
    event Action? OnLockPwF;

    bool IsPwFUnlocked { get; }

    /// <summary>How the next room is paid, as <see cref="GetCurrentSpendMethod"/> has found last.</summary>
    InGameSpendMethod CurrentSpendMethod { get; }

    /// <summary>The code of the room; null while it is being made.</summary>
    string? RoomID { get; }

    /// <summary>So long the room still waits for the friend.</summary>
    TimeSpan RoomTimeLeft { get; }

    /// <summary>Enters a friend's room.</summary>
    void StartMatchmaking(string roomCode);

    /// <summary>Opens a room. Whoever wants one pays first.</summary>
    void CreateMatch();

    /// <summary>Asks whoever was the last opponent for another match.</summary>
    void StartRematch();

    /// <summary>Asks the player whether the room shall be closed.</summary>
    void CancelFindMatch();

    void CancelFindMatchConfirmed();

    void SubscribeToMatchFound(Action found);
    void SubscribeToMatchCancel(Action cancelled);

    InGameSpendMethod GetCurrentSpendMethod();
    void PayWithGems();
    void PayWithAd();
    void PayWithFree();
    int GetRoomGemPrice();

    /// <inheritdoc cref="IPvPService.CheckPvPUnlockStatus"/>
    void CheckPwFUnlockStatus();
}

/// <summary>Takes what a room costs, and gives it back if nobody comes.</summary>
public interface IRoomPayments : IService
{
    /// <param name="paid">Told as soon as the gems are gone, and before that is saved: what it notes is saved with it.</param>
    Task<bool> PayGems(int amount, Action paid);

    void GiveBackGems(int amount);

    /// <summary>Shows an advert; false when there was none, or the player did not watch it.</summary>
    Task<bool> WatchAdvert();
}
