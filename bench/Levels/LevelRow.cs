using Levels.Journey;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>A level and how it went for everybody.</summary>
/// <param name="Players">For each of <see cref="ModelPlayer.All"/>, as is what follows.</param>
/// <param name="AfterLosses">How often they win after some losses in a row, when the game helps.</param>
/// <param name="Stars">How many of a regular player's wins earn three stars, four and five.</param>
/// <param name="Guided">How often somebody wins who does what the game shows: the hints at first, the rings later.</param>
sealed record LevelRow(Level Level, LevelReport[] Players, double[] AfterLosses, double[] Stars, double Guided)
{
    public const int Losses = 3;

    public static string Head =>
        $"level {string.Concat(ModelPlayer.All.Select(static player => $"{player.Name,9}"))}  aim  guided  seconds  first move  close  far  hits  3, 4, 5 stars";

    public LevelReport Regular => Players[1];

    public static LevelRow Measure(LevelTrial trial, LevelTrial afterLosses, int matches, LevelBasedScoringConfig scoring)
    {
        var players = Array.ConvertAll(ModelPlayer.All, player => trial.Play(player, matches));
        return new(
            trial.Level, players, Array.ConvertAll(ModelPlayer.All, player => afterLosses.Play(player, matches / 2).Wins),
            [.. new[] { 3, 4, 5 }.Select(stars => players[1].GetStarShare(scoring, stars))],
            trial.Play(trial.Level.Number <= Level.LastFirstStep ? ModelPlayer.FollowsHints : ModelPlayer.TapsRings, matches / 2).Wins);
    }

    public override string ToString() =>
        $"{Level.Number,5} {string.Concat(Players.Select(static report => $"{report.Wins,9:F0}"))}{Level.Wins,5}{Guided,8:F0}{Regular.Seconds,9:F0}{Regular.FirstMove,12:F0}{Regular.CloseEnds,7:F0}{Regular.FarEnds,5:F0}"
        + $"{(Level.Boosts == "" ? "" : $"{Regular.Hits:F0}"),6}{string.Concat(Stars.Select(static share => $"{share,5:F0}"))}  {Level.Note}";
}
