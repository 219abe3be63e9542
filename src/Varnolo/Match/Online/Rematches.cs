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

    /// <summary>The match after which the player can still ask for a rematch. Null once they have left or declined.</summary>
    private DuelTerms? _openMatch;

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
        _openMatch = terms;
        _listening = Cloud.Documents.Listen(DuelDocument.GetPath(terms.MatchId), match =>
        {
            if (terms != _openMatch) return;
            var answer = ReadAnswer(match, terms);
            if (answer == RematchAnswer.None || answer == FriendsAnswer) return;
            FriendsAnswer = answer;
            OnAnswered?.Invoke(answer == RematchAnswer.WantsRematch);
        });
    }

    /// <summary>Sends the player's answer, if the friend may still be waiting for it. After declining, the player counts as gone.</summary>
    public void Answer(bool isWanted)
    {
        if (_openMatch is { } match) Answer(match, isWanted);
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

    private void Answer(DuelTerms match, bool isWanted)
    {
        if (!isWanted)
        {
            _declinedMatchId = match.MatchId;
            Close();
        }
        var answer = DuelDocument.CreateAnswerWrite(match, CharacterManager.Player.PlayerId, isWanted);
        _lastSend = SendAfter(_lastSend, answer);
        _lastSend.LogFailure("[Rematches] Could not send the player's response to the rematch offer");
    }

    /// <summary>
    /// Declines a rematch when the player closes the game, even if the match isn't over yet. Otherwise, the friend would wait for an answer after it.
    /// </summary>
    private void Leave()
    {
        if (FindMatchToDecline() is { } match) Answer(match, isWanted: false);
        Stage.Current.FinishBeforeExit(Task.WhenAny(_lastSend, Task.Delay(ExitTimeout)));
    }

    /// <summary>Returns the match after which the player hasn't declined a rematch yet, or null if there is none.</summary>
    private DuelTerms? FindMatchToDecline()
    {
        // While the last match is still running, it isn't open for an answer yet.
        if (LastMatch is { } last && last.MatchId != _declinedMatchId) return last;
        return _openMatch;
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
    private async Task SendAfter(Task previousSend, DocumentWrite answer)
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
                await WaitForCloud();
            }
        }
    }

    private async Task WaitForCloud()
    {
        do
        {
            await Task.Delay(RetryPause, GameClock.Instance);
        }
        while (!_disposeCancellation.IsCancellationRequested && await Cloud.Check() != CloudStatus.Available);
    }

    private void Close()
    {
        _listening?.Dispose();
        _openMatch = null;
        _listening = null;
        FriendsAnswer = RematchAnswer.None;
    }
}
