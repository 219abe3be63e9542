using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>A configuration table of any type, for code that loads and checks all tables.</summary>
public interface IRemoteConfig : IService
{
    string ConfigTypeName { get; }

    /// <param name="force">Reloads the table even if it's already loaded.</param>
    Task Initialize(bool force);

    /// <summary>Whether the shipped table is still the baseline that remote changes apply to.</summary>
    bool IsBakedBaselineDataUpToDate { get; }
}

/// <summary>A configuration table, for code that reads its data.</summary>
public interface IRemoteConfigDataProvider<out TConfigData> : IRemoteConfig
{
    /// <summary>The table. Await <see cref="IRemoteConfig.Initialize"/> before reading it.</summary>
    TConfigData Data { get; }
}
