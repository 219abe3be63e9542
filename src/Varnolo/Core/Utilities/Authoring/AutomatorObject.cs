using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>A value that increases with a level along a curve.</summary>
public class CurveValueScaler
{
    public float BaseValue { get; set; }
    public float MaxValue { get; set; }
    public Curve Curve { get; set; } = Curve.Linear;

    /// <summary>The level at which the curve ends.</summary>
    public int Steps { get; set; } = 10;

    public float ScaleTo(float level) => BaseValue + (MaxValue - BaseValue) * Math.Clamp(Curve.Evaluate(level / Steps), 0, 1);
}

/// <summary>
/// Values that depend on a level. An <see cref="Automator"/> calculates one of them, an <see cref="Automatable"/> is an asset that they control, and an
/// <see cref="Automation"/> names the fields of an object that they control.
/// </summary>
public sealed class AutomatorObject : Stageasset
{
    public List<Automator> Automators { get; init; } = [];
    public List<Automatable> Automatables { get; init; } = [];

    public sealed class Automator
    {
        public enum Source { Values, Objects }

        public string Name { get; set; } = "";
        public Source Type { get; set; }
        public CurveValueScaler Values { get; set; } = new();
        public List<object> Objects { get; init; } = [];

        /// <summary>Returns the value for a level, counted from 1: an integer, an object or null.</summary>
        public object? GetAutomatedValue(int level) => Type switch
        {
            Source.Values => (int)Values.ScaleTo(level - 1),
            Source.Objects when Objects.CanHaveIndex(level - 1) => Objects[level - 1],
            _ => null,
        };
    }

    public sealed record Automatable(int Value, Stageasset? Asset) : ListAttribute.Castable
    {
        /// <summary>Creates an entry for a dropped asset, or an empty entry for anything else.</summary>
        public object OnCastToList(object? dropped) => new Automatable(0, dropped as Stageasset);
    }
}

/// <summary>Refers to an automator and to the fields of the owner that it controls.</summary>
public sealed class Automation
{
    public AutomatorObject? AutomatorObject { get; set; }
    public List<Field> Fields { get; init; } = [];

    public sealed record Field(string PropertyPath, bool Automate = true);
}
