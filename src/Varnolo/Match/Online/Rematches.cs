using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Session;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;

namespace Varnolo.Match.Online;

/// <summary>What a friend does after a match. Until they answer, they may still be there.</summary>
public enum RematchAnswer { None, WantsRematch, HasLeft }

/// <summary>After a match with a friend, tells each player whether the other one wants a rematch.</summary>
public sealed partial class Rematches() : BaseService(autoInitialize: false)
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), ExitTimeout = TimeSpan.FromSeconds(1);

    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private readonly CancellationTokenSource _disposeCancellation = new();
    private DuelTerms? _terms;
    private IDisposable? _listening;
    private Task _lastSend = Task.CompletedTask;

    /// <summary>The last match after which the player declined a rematch.</summary>
    private string? _declinedMatchId;

    /// <summary>Raised with whether the friend wants a rematch. If not, the friend has left.</summary>
    public event Action<bool>? OnAnswered;

    /// <summary>The friend's answer after the last match.</summary>
    public RematchAnswer FriendsAnswer { get; private set; }

    private DuelTerms? LastMatch =>
        PvPManager.Duel is { IsRemoteGame: true, Parameters: { Type: GameType.PwF, Terms: { } terms } } ? terms : null;

    /// <summary>Called when a match with a friend is over. Listens for the friend's answer until the player leaves.</summary>
    public void Open()
    {
        Close();
        if (LastMatch is not { } terms) return;
        _terms = terms;
        _listening = Cloud.Documents.Listen(DuelDocument.GetPath(terms.MatchId), match =>
        {
            if (terms != _terms) return;
            var answer = ReadAnswer(match, terms);
            if (answer == RematchAnswer.None || answer == FriendsAnswer) return;
            FriendsAnswer = answer;
            OnAnswered?.Invoke(answer == RematchAnswer.WantsRematch);
        });
    }

    /// <summary>Sends the player's answer, if the friend may still be waiting for it. After declining, the player counts as gone.</summary>
    public void Answer(bool isWanted)
    {
        if (_terms is not { } terms) return;
        if (!isWanted)
        {
            _declinedMatchId = terms.MatchId;
            Close();
        }
        _lastSend = Send(DuelDocument.CreateAnswerWrite(terms, CharacterManager.Player.PlayerId, isWanted), _lastSend);
        _lastSend.LogFailure("[Rematches] Could not send the player's response to the rematch offer");
    }

    public override void Dispose()
    {
        _disposeCancellation.Cancel();
        Close();
        base.Dispose();
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Hooks.OnApplicationQuitEvent += Leave;
        Own(new Subscription(() => Hooks.OnApplicationQuitEvent -= Leave));
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>
    /// Declines a rematch when the player closes the game during a match, since
    /// they will never reach the results page, where the friend would ask.
    /// </summary>
    private void Leave()
    {
        if (LastMatch is { } match && match.MatchId != _declinedMatchId) _terms = match;
        // Sends nothing if the player has already declined.
        Answer(isWanted: false);
        Stage.Current.FinishBeforeExit(Task.WhenAny(_lastSend, Task.Delay(ExitTimeout)));
    }

    /// <summary>
    /// Reads the friend's answer. A friend who fell silent counts as gone,
    /// unless they answer after all: their connection may have been down.
    /// </summary>
    private RematchAnswer ReadAnswer(CloudDocument match, DuelTerms terms)
    {
        var friend = terms.GetOpponent(CharacterManager.Player.PlayerId);
        if (DuelDocument.ReadAnswer(match, terms, friend) is { } isWanted) return isWanted ? RematchAnswer.WantsRematch : RematchAnswer.HasLeft;
        return DuelDocument.HasFallenSilent(match, terms, friend) ? RematchAnswer.HasLeft : RematchAnswer.None;
    }

    /// <summary>Sends the answer and retries while the connection is down, because the friend is waiting for it.</summary>
    private async Task Send(DocumentWrite answer, Task previousSend)
    {
        await previousSend.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        while (!_disposeCancellation.IsCancellationRequested)
        {
            try
            {
                await Cloud.Documents.Write([answer]);
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                Log.Warning($"[Rematches] Could not send the player's response to the rematch offer: {exception.Message}");
                do await Task.Delay(RetryPause, GameClock.Instance);
                while (!_disposeCancellation.IsCancellationRequested && await Cloud.Check() != CloudStatus.Available);
            }
        }
    }

    private void Close()
    {
        _listening?.Dispose();
        _terms = null;
        _listening = null;
        FriendsAnswer = RematchAnswer.None;
    }
}
