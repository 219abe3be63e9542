using Varnolo.Core.Services;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Online;

/// <summary>Matches with friends ("PwF"), for use by the menus. Matches against strangers are "PvP"; see <see cref="IPvPService"/>.</summary>
public interface IPwFService : IService
{
    /// <summary>Raised after an attempt to pay for a room, with whether it succeeded.</summary>
    event Action<bool>? OnPurchaseProcessed;

    event Action? OnRoomCodeReceived;
    event Action? OnUnlockPwF;
    event Action? OnLockPwF;

    bool IsPwFUnlocked { get; }

    /// <summary>The code of the room, or null while the room is being created.</summary>
    string? RoomCode { get; }

    /// <summary>Whether the player is waiting for a rematch, not in a room.</summary>
    bool IsRematch { get; }

    /// <summary>How much longer the room waits for the friend.</summary>
    TimeSpan RoomTimeLeft { get; }

    /// <summary>Joins the friend's room with this code. Doesn't search for anybody else.</summary>
    void JoinRoom(string roomCode);

    /// <summary>Opens a room, which must already have been paid for.</summary>
    void OpenRoom();

    /// <summary>Asks the last opponent for a rematch.</summary>
    void StartRematch();

    /// <summary>Asks the player whether to close the room. If they agree, <see cref="CloseRoom"/> closes it.</summary>
    void AskToCloseRoom();

    /// <summary>Closes the room, refunds it and stops searching.</summary>
    void CloseRoom();

    void SubscribeToMatchFound(Action found);
    void SubscribeToMatchCancel(Action cancelled);

    /// <summary>Gives back the free rooms whose waiting time has passed, and returns how the next room is paid for.</summary>
    InGameSpendMethod UpdateSpendMethod();

    void PayWithGems();
    void PayWithAd();

    /// <summary>Opens a room that costs nothing, because the player has a free one left or has already paid for one that they never used.</summary>
    void PayWithFree();

    int GetRoomGemPrice();

    /// <inheritdoc cref="RoomBill.FindTimeToFreeRoom"/>
    TimeSpan? FindTimeToFreeRoom();

    /// <summary>Raises <see cref="OnUnlockPwF"/> or <see cref="OnLockPwF"/>, depending on whether matches with friends are unlocked.</summary>
    void CheckPwFUnlockStatus();
}

/// <summary>Charges the player for a room, and refunds the gems if no friend joins.</summary>
public interface IRoomPayments : IService
{
    /// <param name="paid">
    /// Called when the gems have been spent, but before that is saved. Changes made by this callback are part of the same save.
    /// </param>
    Task<bool> PayGems(int amount, Action paid);

    void GiveBackGems(int amount);

    /// <summary>Shows an advert. Returns false if there was none or the player didn't watch it.</summary>
    Task<bool> WatchAdvert();
}
