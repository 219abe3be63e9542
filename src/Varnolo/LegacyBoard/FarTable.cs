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

/// <summary>Joins the older board to the referee, and through him to somebody on another machine.</summary>
internal sealed class FarTable(ICloud cloud, DuelTerms terms, BoardFlow board) : BaseService(autoInitialize: false), IPvPMatchService
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), CheckPause = TimeSpan.FromSeconds(2), SilentAbsence = TimeSpan.FromSeconds(2);

    private DateTimeOffset? _lostSince;

    public bool IsReconnecting => GameClock.Instance.GetUtcNow() - _lostSince >= SilentAbsence;

    public float? SilenceLeft =>
        board is { IsTurn: true, ActivePlayer.IsPlayerControlled: false, Clock: { IsRunning: true } clock } && clock.Remaining < clock.OpponentTimeBuffer
            ? clock.Remaining
            : null;

    /// <summary>Whether the player loses if he lets the time of this turn pass, too.</summary>
    public bool IsLastChance => board is { IsTurn: true, ActivePlayer.IsPlayerControlled: true, Clock.IgnoredTurnsRemaining: 1 };

    public INetworkInterface<BoardMove> OpenLine() => new NetworkInterface<BoardMove>(cloud.Documents, BoardMove.TryParse) { RetryPause = RetryPause };

    /// <summary>What a player may use, as the referee knows it.</summary>
    public IHand Bring(Player player) =>
        new DuelHand(
            PowerupRule.FromTerms(player.Id == terms.Player1 ? terms.Boosts1 : terms.Boosts2),
            player.IsPlayerControlled ? new LoadoutHand(player.Controller.Profile) : null);

    /// <summary>The player goes before anything was played.</summary>
    public Task Leave(string player) => OpenLine().AbortMatch(terms.MatchId, player);

    public void StartMatch() => Watch().LogFailure("[FarTable] Nobody watches the line");

    /// <summary>Tells the referee that the opponent is silent, until he finds it long enough or the opponent moves after all.</summary>
    public async Task ReportSilence()
    {
        var state = board.State;
        var player = board.Players[0].Id;
        while (board.IsPlaying && board.State == state)
        {
            try
            {
                await cloud.Documents.Write([DuelDocument.Submit(
                    terms.MatchId, player, 0, new() { Kind = DuelActionKind.Left, Player = terms.OtherOf(player) })]);
                return;
            }
            catch (CloudException)
            {
                await Task.Delay(RetryPause, GameClock.Instance);
            }
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Who only waits for the opponent shall know, too, that nothing can come.</summary>
    private async Task Watch()
    {
        for (var game = board.Terms; game != null && ReferenceEquals(game, board.Terms);)
        {
            if (await cloud.Check() != CloudStatus.Available) _lostSince ??= GameClock.Instance.GetUtcNow();
            else if (_lostSince != null)
            {
                _lostSince = null;
                // The opponent may not even have known that it is his turn.
                if (await RefereeClock.FindTimeLeft(cloud, terms, board.Players[0].Id) is { } left
                        && board is { IsTurn: true, ActivePlayer.IsPlayerControlled: false })
                    board.Clock.Prolong(left);
            }
            await Task.Delay(CheckPause, GameClock.Instance);
        }
    }
}
