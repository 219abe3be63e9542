using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.LegacyBoard;

/// <summary>Connects the older board to the referee, and through it to an opponent on another machine.</summary>
internal sealed class OlderPvPMatchService(ICloud cloud, DuelTerms terms, BoardFlow board) : BaseService(autoInitialize: false), IPvPMatchService
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), CheckPause = TimeSpan.FromSeconds(2), SilentAbsence = TimeSpan.FromSeconds(2);

    private readonly MissedTime _missed = new(GameClock.Instance);
    private DateTimeOffset? _lostSince;

    /// <summary>
    /// Whether the clock must be compared with the referee's, because the player's next turn may have begun before they saw it.
    /// </summary>
    private bool _isUnsure = true;

    public bool IsReconnecting => GameClock.Instance.GetUtcNow() - _lostSince >= SilentAbsence;

    public float? SilenceLeft =>
        board is { IsTurn: true, ActivePlayer.IsPlayerControlled: false, Clock: { IsRunning: true } clock } && clock.Remaining < clock.OpponentTimeBuffer
            ? clock.Remaining
            : null;

    /// <summary>Whether the player loses if this turn times out too.</summary>
    public bool IsLastChance => board is { IsTurn: true, ActivePlayer.IsPlayerControlled: true, Clock.IgnoredTurnsRemaining: 1 };

    public UnsentMoves? Unsent => Line.Unsent is { Length: > 0 } moves ? new(terms.MatchId, 0, []) { OlderMoves = moves } : null;

    public bool HasWon => board.Standings.Victor == board.Players[0];

    public string? GivenUpMatch { get; private set; }

    public NetworkInterface<BoardMove> Line { get; } = new(cloud.Documents, BoardMove.TryParse) { RetryPause = RetryPause };

    /// <summary>Returns the powerups that a player may use according to the referee.</summary>
    public IPowerupStock GetPowerups(Player player) =>
        new DuelPowerups(
            PowerupRule.FromTerms(player.Id == terms.Player1 ? terms.Boosts1 : terms.Boosts2),
            player.IsPlayerControlled ? new LoadoutPowerups(player.Controller.Profile) : null);

    /// <summary>Aborts the match for a player who leaves before the first move.</summary>
    public Task Leave(string player) => Line.AbortMatch(terms.MatchId, player);

    public void StartMatch() => Watch().LogFailure("[OlderPvPMatchService] Could not monitor the connection");

    /// <param name="seconds">The length of this frame.</param>
    public void Update(float seconds) => _isUnsure |= _missed.HasPassed(seconds);

    /// <summary>
    /// Keeps reporting the opponent's silence to the referee, until it ends the match or the opponent moves after all.
    /// The referee may also have ended the match for another reason.
    /// </summary>
    public async Task ReportSilence()
    {
        var state = board.State;
        var player = board.Players[0].Id;
        var since = GameClock.Instance.GetTimestamp();
        while (IsWaiting())
        {
            try
            {
                await cloud.Documents.Write([DuelDocument.Submit(
                    terms.MatchId, player, 0, new() { Kind = DuelActionKind.Left, Player = terms.GetOpponent(player) })]);
            }
            catch (CloudException) { }
            await Task.Delay(RetryPause, GameClock.Instance);
            var result = await FindResult();
            if (!IsWaiting()) return;
            if (result != null) board.CutShort(result.Winner == player);
            else if (_lostSince != null) since = GameClock.Instance.GetTimestamp();
            else if (GameClock.Instance.GetElapsedTime(since) > RefereeClock.DecisionTimeout)
            {
                GivenUpMatch = terms.MatchId;
                board.CutShort(isWon: true);
                RefereeClock.LeaveUndecided(cloud, terms, player).LogCloudFailure("[OlderPvPMatchService] The match may continue on the server");
            }
        }

        bool IsWaiting() => board.IsPlaying && board.State == state;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<DuelResult?> FindResult()
    {
        try
        {
            return DuelDocument.ReadResult(await cloud.Documents.Read(DuelDocument.Of(terms.MatchId)));
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            return null;
        }
    }

    /// <summary>
    /// Watches the connection and the match, so that players who are only waiting for the opponent notice a lost
    /// connection too. Players who were offline for too long learn here that they have lost.
    /// </summary>
    private async Task Watch()
    {
        var game = board.Terms;
        using var listening = cloud.Documents.Listen(DuelDocument.Of(terms.MatchId), match =>
        {
            if (IsPlaying() && DuelDocument.HasLeft(match, terms, board.Players[0].Id)) board.CutShort(isWon: false);
        });
        cloud.OnConnected += Doubt;
        using var hearing = new Subscription(() => cloud.OnConnected -= Doubt);
        while (IsPlaying())
        {
            if (await cloud.Check() != CloudStatus.Available) _lostSince ??= GameClock.Instance.GetUtcNow();
            else
            {
                var isBack = _lostSince != null;
                _lostSince = null;
                _isUnsure |= isBack;
                if (_isUnsure && board is { IsTurn: true, ActivePlayer: { } player } && (isBack || player.IsPlayerControlled)) _isUnsure = !await FollowReferee(player);
            }
            await Task.Delay(CheckPause, GameClock.Instance);
        }

        bool IsPlaying() => game != null && ReferenceEquals(game, board.Terms);

        void Doubt() => _isUnsure = true;

        // Adjusts the clock to the referee's, because both players may learn late that their turn has begun.
        async Task<bool> FollowReferee(Player player)
        {
            var state = board.State;
            if (await RefereeClock.FindTimeLeft(cloud, terms, board.Players[0].Id) is not { } left || !IsPlaying() || !board.IsTurn || board.State != state)
                return false;
            if (player.IsPlayerControlled) board.Clock.Correct(RefereeClock.GetSecondsToShow(left));
            else board.Clock.Prolong(left);
            return player.IsPlayerControlled;
        }
    }
}
