using Varnolo.Config;

namespace Varnolo.Tests.Save;

/// <summary>Either all features are enabled from the first level, or none ever is.</summary>
sealed class TestFeatures(bool areOn) : TestService, IFeaturesConfigProvider
{
    public bool AreOn { get; set; } = areOn;
    public FeaturesConfigData Data { get; } = new();
    public string ConfigTypeName => nameof(TestFeatures);
    public bool IsBakedBaselineDataUpToDate => true;
    public bool GetFeatureState(string id) => AreOn;
    public int GetFeatureNumber(string id) => AreOn ? 0 : int.MaxValue;
    public Task Initialize(bool force) => Task.CompletedTask;
}
