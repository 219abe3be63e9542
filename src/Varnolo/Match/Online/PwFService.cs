using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Online;

/// <summary>
/// Lets players play with friends ("PwF"): opens rooms for friends and joins theirs. <see cref="RoomBill"/> charges the player for a room. If no match takes
/// place in it, it's refunded.
/// </summary>
internal sealed partial class PwFService() : BaseService(autoInitialize: true), IPwFService
{
    [Injected] private partial OnlineModes Modes { get; }
    [Injected] private partial MatchmakingManager MatchmakingManager { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial IPwFConfigProvider Config { get; }
    [Injected] private partial RoomBill Bill { get; }
    [Injected] private partial Rematches Rematches { get; }
    [Injected] private partial IFirebaseFunctionsProvider Functions { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    /// <summary>
    /// Whether the search is being cancelled because the friend has declined. The friend may still have joined just before that.
    /// </summary>
    private bool _hasFriendDeclined;

    /// <summary>How many rooms the player has opened in this run, which is also the number of the last one.</summary>
    private int _roomNumber;

    private long _openedAt;
    private Task _gemPayment = Task.CompletedTask;
    private Task _roomRequest = Task.CompletedTask;

    public event Action<bool>? OnPurchaseProcessed;
    public event Action? OnRoomCodeReceived, OnUnlockPwF, OnLockPwF;

    public bool IsPwFUnlocked => Modes.IsPwFUnlocked;

    /// <summary>The code of the last room. Null while the cloud creates it, or if that has failed. Empty at first, or if the player has closed it.</summary>
    public string? RoomCode { get; private set; } = "";

    public bool IsRematch { get; private set; }

    public TimeSpan RoomTimeLeft => TimeSpan.FromSeconds(Config.RoomTimeOut) - GameClock.Instance.GetElapsedTime(_openedAt);

    /// <summary>Notifies the menus whether matches with friends are unlocked.</summary>
    public void CheckPwFUnlockStatus()
    {
        if (IsPwFUnlocked) OnUnlockPwF?.Invoke();
        else OnLockPwF?.Invoke();
    }

    public int GetRoomGemPrice() => Config.PaymentAmount;

    public TimeSpan? FindTimeToFreeRoom() => Bill.FindTimeToFreeRoom();

    public InGameSpendMethod UpdateSpendMethod()
    {
        Bill.RestoreFreeRooms();
        return Bill.FindSpendMethod();
    }

    public void PayWithFree()
    {
        Bill.UseFreeRoom();
        OpenRoom();
    }

    public void PayWithGems()
    {
        // Ignore the second half of a double click while the first payment is being saved. The second payment would end when the player is already in the room,
        // and CompletePurchase would refund it.
        if (!_gemPayment.IsCompleted) return;
        _gemPayment = TryPay();
        _gemPayment.LogFailure("[PwF] Could not pay for the room");

        async Task TryPay()
        {
            var page = UIService.CurrentMenu;
            var isPaid = await Bill.PayGems();
            CompletePurchase(isPaid, page);
        }
    }

    public void PayWithAd()
    {
        TryPay().LogFailure("[PwF] The advert for a room failed");

        async Task TryPay()
        {
            if (!await UIService.CanGoOnline(GatewayService)) return;
            var page = UIService.CurrentMenu;
            var isPaid = await Bill.WatchAdvert();
            CompletePurchase(isPaid, page);
            if (isPaid) return;
            Log.Error("[PwF] no reward ad available");
            UIService.ShowPopup(PopupMenu.PwfCreateRoomError);
        }
    }

    public void OpenRoom()
    {
        // Each request waits for the previous one.
        _roomRequest = RequestRoom(previousRequest: _roomRequest);
        _roomRequest.LogFailure("[PwF] Could not create a room");
    }

    public void JoinRoom(string roomCode)
    {
        RoomCode = roomCode;
        IsRematch = false;
        MatchmakingManager.JoinFriend(roomCode, Config.JoinTimeOut);
    }

    public void StartRematch()
    {
        IsRematch = true;
        if (PvPManager.Duel.Parameters.Terms?.MatchId is not { } lastMatch) return;
        Rematches.Answer(isWanted: true);
        MatchmakingManager.FindRematch(lastMatch, Config.JoinTimeOut);
    }

    public void AskToCloseRoom() => UIService.ShowPopup(PopupMenu.PwfRoomCloseConfirm);

    public void CloseRoom()
    {
        Bill.Refund();
        _hasFriendDeclined = false;
        Rematches.Answer(isWanted: false);
        MatchmakingManager.CancelFind();
        RoomCode = "";
        TrackRoomClosed("user_clicked_cancel");
    }

    public void SubscribeToMatchFound(Action found) => MatchmakingManager.SubscribeToMatchFound(found);

    public void SubscribeToMatchCancel(Action cancelled) => MatchmakingManager.SubscribeToMatchCancel(cancelled);

    protected override async Task OnInitialize()
    {
        await PlayerState.Initialize();
        // Refund the room if the last run of the game ended while one was open.
        Bill.Refund();
        await Task.WhenAll(Functions.Initialize(), MatchmakingManager.Initialize(), PwFConfigProvider.Instance.Initialize());
        MatchmakingManager.SubscribeToMatchFound(OnMatchFound);
        MatchmakingManager.SubscribeToMatchCancel(ReportDeclinedRematch);
        MatchmakingManager.OnRoomFull += OnRoomFull;
        MatchmakingManager.OnRoomClosed += OnNobodyJoined;
        MatchmakingManager.OnJoinComplete += OnJoinComplete;
        Rematches.OnAnswered += OnRematchAnswered;
        GameEvent.OnCheckPWFUnlockStatus += CheckPwFUnlockStatus;
    }

    /// <summary>
    /// Opens a room and starts to wait for a friend. If the player closes the room or opens another one before its code arrives, it isn't used.
    /// </summary>
    private async Task RequestRoom(Task previousRequest)
    {
        RoomCode = null;
        IsRematch = false;
        _openedAt = GameClock.Instance.GetTimestamp();
        _roomNumber++;
        var roomNumber = _roomNumber;
        // Start to wait for the friend. The search only contacts the cloud when all earlier ones have ended.
        MatchmakingManager.WaitForFriend(Config.RoomTimeOut);
        await WaitForEarlierRooms(previousRequest);
        if (HasOpenedAnotherRoom() || !IsWaitingForCode()) return;

        var answer = await RequestRoomCode();
        if (HasOpenedAnotherRoom()) return;
        if (IsWaitingForCode()) OnRoomRequested(answer);
        // The event always reports a free room, even if the player has paid for it.
        Tracking.Track(() => new PwfCreateRoomClickEvent(new(RoomCode, answer.HasSucceeded, answer.FailureReason, $"{InGameSpendMethod.Free}")));

        bool HasOpenedAnotherRoom() => roomNumber != _roomNumber;
        // The code is null from the start of this request. If the player closes the room, it becomes empty.
        bool IsWaitingForCode() => RoomCode == null;
    }

    /// <summary>
    /// Waits until all earlier searches and requests have ended, even if they failed. A cancelled search would mistake the new room for its own and remove it
    /// from the cloud, and an earlier request could still create its room after the new one.
    /// </summary>
    private async Task WaitForEarlierRooms(Task previousRequest) => await Task.WhenAll(MatchmakingManager.EarlierSearches, previousRequest)
        .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);

    /// <summary>Uses the new room, or reports that there is none.</summary>
    private void OnRoomRequested(RoomAnswer answer)
    {
        // Don't use the room if the search has ended. The connection may have failed for only one of the two requests.
        if (answer.Code != null && MatchmakingManager.IsFindingMatch)
        {
            RoomCode = answer.Code;
            OnRoomCodeReceived?.Invoke();
            return;
        }
        Bill.Refund();
        var isOffline = answer.FailureReason == FirebaseFunctionsProvider.NoConnection;
        UIService.ShowPopup(isOffline ? PopupMenu.PwfConnectionError : PopupMenu.PwfCreateRoomError);
        MatchmakingManager.CancelFind();
    }

    private async Task<RoomAnswer> RequestRoomCode()
    {
        var hasSucceeded = false;
        string? failureReason = "";
        var request = new Dictionary<string, object?>
        {
            [FirebaseFunctionParameterConstants.PlayerID] = CharacterManager.Player.PlayerId,
            [FirebaseFunctionParameterConstants.Level] = PlayerState.NextLevel - 1,
            ["boosts"] = PvPManager.EquippedBoosts,
            ["rules"] = PvPManager.Rules,
        };
        // The callback says whether the request succeeded. It runs before the call returns.
        var answer = await Functions.CallFirebaseFunction(FirebaseFunctionConstants.CreateMatchQueueEntry, request, (success, reason) =>
        {
            hasSucceeded = success;
            failureReason = reason;
        });
        var code = answer?.GetValueOrDefault(FirebaseFunctionParameterConstants.RoomID) as string;
        var isValid = code != null && MatchQueue.IsRoomCode(code);
        return new(isValid ? code : null, hasSucceeded, failureReason);
    }

    private void OnMatchFound()
    {
        // An earlier search can still find a match if the player cancelled it too late. The room that they have opened since then isn't used.
        if (PvPManager.Duel.IsInOwnRoom) Bill.Close();
        else Bill.Refund();
        // Don't request its code any more. The notice that there is no room would lead the player away from the match.
        RoomCode ??= "";
        _hasFriendDeclined = false;
    }

    private void OnRoomFull()
    {
        ExplainFailure(PopupMenu.PwfRoomFull);
        MatchmakingManager.CancelFind();
    }

    /// <summary>Called when the player's room or rematch ends without a match, unless the player has cancelled it.</summary>
    private void OnNobodyJoined()
    {
        // The player has stopped waiting, so decline the rematch if there is one.
        Rematches.Answer(isWanted: false);
        // A room that was never created doesn't need to be closed.
        if (RoomCode == null) return;
        Bill.Refund();
        TrackRoomClosed("room_timed_out");
        ExplainFailure(IsRematch ? PopupMenu.PwfRematchUnanswered : PopupMenu.PwfRoomClosed);
    }

    /// <param name="notice">Shown unless the connection was lost. In that case, the friend may have been there.</param>
    private void ExplainFailure(PopupMenu notice) => UIService.ShowPopup(PvPManager.HasLostConnection ? PopupMenu.PwfConnectionError : notice);

    private void OnJoinComplete(bool hasJoined, string? reason)
    {
        Tracking.Track(() => new PwfJoinClickEvent(new(RoomCode, hasJoined, reason)));
        if (reason == Matchmaker.OutdatedGame) MultiplayerManager.Instance?.MarkAsOutdated();
        PopupMenu? notice = reason switch
        {
            Matchmaker.NoConnection => PopupMenu.PwfConnectionError,
            Matchmaker.OutdatedGame => PopupMenu.OutdatedGame,
            Matchmaker.OutdatedFriend => PopupMenu.OutdatedFriend,
            Matchmaker.OtherBoard => PopupMenu.OtherBoard,
            _ => null,
        };
        if (notice is { } popup) UIService.ShowPopup(popup);
    }

    /// <summary>Stops waiting if the friend doesn't want a rematch.</summary>
    private void OnRematchAnswered(bool isWanted)
    {
        if (isWanted || !MatchmakingManager.IsFindingMatch) return;
        // Withdraw the player's own request. The friend's connection may only have been down, and they could still see it.
        Rematches.Answer(isWanted: false);
        _hasFriendDeclined = true;
        MatchmakingManager.CancelFind();
    }

    private void ReportDeclinedRematch()
    {
        if (_hasFriendDeclined) UIService.ShowPopup(PopupMenu.PwfRematchDeclined);
        _hasFriendDeclined = false;
    }

    /// <summary>Opens the room if the player has paid for it.</summary>
    /// <param name="page">The page on which the player started to pay.</param>
    private void CompletePurchase(bool isPaid, GameMenu page)
    {
        if (isPaid && UIService.CurrentMenu != page)
        {
            // The player has moved to another page and would never see the room.
            Bill.Refund();
            return;
        }
        if (isPaid) OpenRoom();
        OnPurchaseProcessed?.Invoke(isPaid);
    }

    private void TrackRoomClosed(string reason) => Tracking.Track(() => new PwfRoomCloseEvent(Constants.Events.ClosedRoom, reason));

    /// <summary>The cloud's answer to the request for a room.</summary>
    /// <param name="Code">The room's code, or null if the cloud didn't send a valid one.</param>
    private sealed record RoomAnswer(string? Code, bool HasSucceeded, string? FailureReason);
}
