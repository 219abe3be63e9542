using Varnolo.Config;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session.Levels;

namespace Varnolo.Tests.Config;

public class ShippedTablesTests
{
    [Fact]
    public void Every_shipped_table_loads_and_keeps_its_rules()
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld(ownResources: false);
        world.Load(AdParametersConfigProvider.Instance, AvatarConfig.Instance, BotCurves.Instance, BotNames.Instance, FeaturesConfig.Instance,
            HintMoveConfig.Instance, InterstitialAdsConfig.Instance, SagaLivesConfig.Instance, BotProfileConfig.Instance, AIDifficultyConfig.Instance);

        Assert.Empty(log.Errors);
        Assert.Empty(BrokenRules());
    }

    private static IEnumerable<string> BrokenRules()
    {
        foreach (var (table, isValid) in new[]
        {
            ("avatar", AvatarConfig.Instance.IsValid),
            ("hints", HintMoveConfig.Instance.Data.ValidateData()),
            ("lives", SagaLivesConfig.Instance.Data.ValidateData()),
            ("bot names: 200 different ones", BotNames.Instance.Names.Distinct().Count() == 200 && BotNames.Instance.GetUniqueRandomNames(500).Distinct().Count() == 200),
            ("bot curves: six", BotCurves.Instance.Curves.Select(curve => curve.Id).Distinct().Count() == 6),
            ("the usual bots", BotProfileConfig.Instance.GetAllBotProfiles().Select(profile => profile.ProfileId).Intersect([BotProfileNames.LegacyBot, BotProfileNames.PacifistBot]).Count() == 2),
            ("newer implementations", new[] { "boardRebuild", "levelParamRework", "walletSaveRework", "paymentsSaveRework", "newFTUE" }.All(FeaturesConfig.Instance.GetFeatureState)),
        })
            if (!isValid) yield return table;

        foreach (var curve in BotCurves.Instance.Curves)
            if (curve.Points.Length == 0 || curve.Points.Any(point => point < 0 || point > curve.Duration) || !curve.Points.SequenceEqual(curve.Points.Order())) yield return $"bot curve {curve.Id}";
        foreach (var level in HintMoveConfig.Instance.Data.Levels)
            if (level.Level < 1 || level.Frequency < 0 || level.Delay <= 0) yield return $"hint of level {level.Level}";
        foreach (var difficulty in AIDifficultyConfig.Instance.GetAllAIDifficulties())
            if (difficulty.MinBotDifficulty > difficulty.MaxBotDifficulty || difficulty.Filters is not { Count: > 0 }) yield return $"difficulty {difficulty.DifficultyId}";
    }
}
