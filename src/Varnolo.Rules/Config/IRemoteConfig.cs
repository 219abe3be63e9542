using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>A table of the game, for those who load and check them all.</summary>
public interface IRemoteConfig : IService
{
    string ConfigTypeName { get; }

    /// <param name="force">Loads anew even when the table is there.</param>
    Task Initialize(bool force);

    /// <summary>Whether the shipped table is still the one that remote changes start from.</summary>
    bool IsBakedBaselineDataUpToDate { get; }
}

/// <summary>A table of the game, for those who read it.</summary>
public interface IRemoteConfigDataProvider<out TConfigData> : IRemoteConfig
{
    /// <summary>The table. Await <see cref="IRemoteConfig.Initialize"/> before reading it.</summary>
    TConfigData Data { get; }
}
