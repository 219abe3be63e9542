/*
 * Maps old names for duels, rooms, match flow, popups, landings and tutorials to the current
 * members of the same objects. Most of the work stays with the receiver, but a few members decide
 * or do something themselves: one checks the menu, one runs a callback, and some login callbacks
 * only write to the log. The Register and Subscribe names attach the caller's delegate directly to
 * the receiver's events. The caller must therefore keep that delegate and pass it to the matching
 * Deregister or Unsubscribe name.
 */
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(LeagueStep step) { public int League => step.Number; }

    extension(INetworkAdaptor adaptor)
    {
        internal bool SubmitRemoteMove(Move move) => adaptor.SendMove(move);
        internal void SubmitAbortMatch() => adaptor.ReportLeaving();
        // Passes on the time of the opponent's last move; no timer is created in this method.
        internal void StartDisconnectTimeout(DateTime lastMoveTimestamp) => adaptor.ReportSilentOpponent(lastMoveTimestamp);
    }

    extension(IPwFService service)
    {
        // Can be null, so check it before showing or sharing the code.
        public string? RoomID => service.RoomCode;
        public void CreateMatch() => service.OpenRoom();
        public void StartMatchmaking(string roomCode) => service.JoinRoom(roomCode);
        // Cancelling has two steps: this one calls AskToCloseRoom, and CancelFindMatchConfirmed
        // calls CloseRoom. They are not interchangeable.
        public void CancelFindMatch() => service.AskToCloseRoom();
        public void CancelFindMatchConfirmed() => service.CloseRoom();
    }

    extension(MultiplayerIdentity identity) { public void SynchronizeIdentity() => identity.BuildIdentity(); }

    extension(DuelRankManager manager)
    {
        // The value is a number of trophies, not a position in a ranking, so a higher number is
        // better.
        public int Rank => manager.Trophies;
        public int MaxRank => manager.MostTrophies;
        public void HoldRank() => manager.BeginDuel();
        // Counterpart of HoldRank, which begins the duel. Both arguments are plain ints, so the
        // compiler won't notice if before and after are swapped.
        public void RedeemRank(int before, int after) => manager.EndDuel(before, after);
    }

    extension(IBoardGameService boardGame)
    {
        public void RegisterVarnolCoreService(IVarnoloCoreService coreService) => boardGame.RegisterCoreService(coreService);
    }

    extension(GameEvent gameEvent)
    {
        public void ClaimTutorialUnlock() => gameEvent.ContinueAfterWin();
        public void SagaNextGame() => gameEvent.OpenMapOrStartNextLevel();
        public void NextSagaChallenger() => gameEvent.StartNextLevel();
        // Reaches the save through the event's PlayerState, which must therefore be set.
        public void ScheduleSave() => gameEvent.PlayerState.ScheduleSave();
    }

    extension(ILiveEventPopUpManager popups)
    {
        public void UpdateCurrentLiveEventForEventType(LiveEventType type) => popups.SelectEvent(type);
        public void UpdateCurrentLiveEventForEventType(PopupMenu popup) => popups.SelectEvent(popup);
        // Only the Saga menu asks for an event. Another menu gets an empty list, and ChooseEvent
        // doesn't run at all.
        public IReadOnlyList<PopupMenu> GetEligibleLiveEvent(GameMenu menu) => menu == GameMenu.Saga ? popups.ChooseEvent() : [];
    }

    extension(IPreMatchService popup)
    {
        public void DetermineActiveDisplay(CharacterProfile opponent, int level) => popup.Prepare(opponent, level);
        // The old word Main stands for the boss event, and Node, below, for the ordinary opponent
        // event.
        public void RegisterMainChallengeDisplay(Action onDisplayPopup) => popup.BossShown += onDisplayPopup;
        // Removal needs an equal delegate, meaning the same method on the same target. A lambda
        // written anew at this call would not match the registered one.
        public void DeregisterMainChallengeDisplay(Action onDisplayPopup) => popup.BossShown -= onDisplayPopup;
        public void RegisterNodeChallengeDisplay(Action onDisplayPopup) => popup.OrdinaryOpponentShown += onDisplayPopup;
        public void DeregisterNodeChallengeDisplay(Action onDisplayPopup) => popup.OrdinaryOpponentShown -= onDisplayPopup;
    }

    extension(IStoneLandingService landings)
    {
        // The callback types differ by kind: normal landings pass an int, extra moves and captures
        // pass nothing, and the subscription to all landings passes the raw data.
        public void SubscribeToNormalLandings(Action<int> callback) => landings.NormalLanding += callback;
        public void SubscribeToExtraMoveLandings(Action callback) => landings.ExtraMoveLanding += callback;
        public void SubscribeToCaptureLandings(Action callback) => landings.CaptureLanding += callback;
        public void SubscribeToAllLandings(Action<RawStoneLandingData> callback) => landings.AnyLanding += callback;
        public void UnsubscribeFromNormalLandings(Action<int> callback) => landings.NormalLanding -= callback;
        public void UnsubscribeFromExtraMoveLandings(Action callback) => landings.ExtraMoveLanding -= callback;
        public void UnsubscribeFromCaptureLandings(Action callback) => landings.CaptureLanding -= callback;
        public void UnsubscribeFromAllLandings(Action<RawStoneLandingData> callback) => landings.AnyLanding -= callback;
    }

    extension(ITutorialService tutorials)
    {
        // Hands startGame to the lesson without running it here. The result is that of
        // TryStartLesson.
        public bool CheckForTutorialStepOnLevel(int level, Action startGame) => tutorials.TryStartLesson(level, startGame);
        public void GetHowToPlayData() => tutorials.ShowHowToPlay();
        // Runs the callback at once, before returning to the caller. Null is allowed and does
        // nothing.
        public void NotifyResumeOnboarding(Action? resumeOnboarding) => resumeOnboarding?.Invoke();
    }

    extension(MultiplayerManager manager)
    {
        public void OnLogin() { } // The status follows the connection.
        // Only logs; the manager's status is not changed here.
        public void OnLoginFailed() => Log.Warning("[MultiplayerManager] Cannot reach Servers");
        public void OnUpdatedClientConfirmed() => manager.CompleteConnection();
        public void OnNotUpdatedClientConfirmed() => manager.MarkAsOutdated();
        // The name is left blank in the log if Self is still null.
        public void OnIdentityConfirmed() => Log.Info($"Identity confirmed as {manager.Identity.Self?.username}");
    }

    extension(Standings standings) { internal bool IsGameOverIfIncremented(Player player) => standings.WinsGameWithRound(player); }
}
