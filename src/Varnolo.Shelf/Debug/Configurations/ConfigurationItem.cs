namespace Varnolo.Debug.Configurations;

/// <summary>One of the things that a <see cref="Configuration"/> changes. Each hook returns whether it succeeded.</summary>
internal abstract class ConfigurationItem(string name)
{
    public string Name { get; } = name;

    /// <summary>For build tools: whether the item can be applied repeatedly.</summary>
    public virtual bool Idempotent => true;

    /// <summary>Applies the item.</summary>
    public virtual bool OnConfigure(Configuration configuration) => true;

    /// <summary>Resets the item.</summary>
    public virtual bool OnUnconfigure(Configuration configuration) => true;

    /// <summary>Called if the item has been applied, but a later item of the same configuration has failed.</summary>
    public virtual bool OnRollbackConfigure(Configuration configuration) => true;

    /// <summary>Called if the item has been reset, but a later item of the same configuration has failed.</summary>
    public virtual bool OnRollbackUnconfigure(Configuration configuration) => true;

    /// <summary>For build tools, which can call it at the end of a build.</summary>
    public virtual void OnConfigurationComplete(Configuration configuration) { }
}

/// <summary>The name of the package that a build tool creates. It has no effect on a running game.</summary>
internal sealed class BundleConfigurationItem(string name, string packageName) : ConfigurationItem(name)
{
    public string PackageName { get; } = packageName;
}

/// <summary>The version that a build tool writes into the package. It has no effect on a running game.</summary>
internal sealed class VersionConfigurationItem(string name) : ConfigurationItem(name)
{
    public string Suffix { get; init; } = "";
    public bool SplitApkByArchitecture { get; init; }
    public int BundleVersion { get; init; }
    public string BuildPath { get; init; } = "";
}
