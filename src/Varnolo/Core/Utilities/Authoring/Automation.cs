using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>For an editor for data assets: the fields of an object that get their values from a table. The game itself doesn't use it.</summary>
public sealed class Automation
{
    /// <summary>The table, which has a value for each field and level.</summary>
    public Stageasset? AutomatorObject { get; set; }
    public List<Field> Fields { get; init; } = [];

    public sealed record Field(string PropertyPath, bool Automate = true);
}
