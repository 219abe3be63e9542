using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>A value that grows with a level along a curve.</summary>
public class CurveValueScaler
{
    public float BaseValue { get; set; }
    public float MaxValue { get; set; }
    public Curve Curve { get; set; } = Curve.Linear;

    /// <summary>The level at which the curve ends.</summary>
    public int Steps { get; set; } = 10;

    public float ScaleTo(float level) => BaseValue + (MaxValue - BaseValue) * Math.Clamp(Curve.Evaluate(level / Steps), 0, 1);
}

/// <summary>Quantities that follow from a level, by name, and the assets that they drive.</summary>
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

        /// <summary>What belongs to a level, counted from 1: a whole number, an object, or nothing.</summary>
        public object? GetAutomatedValue(int level) => Type switch
        {
            Source.Values => (int)Values.ScaleTo(level - 1),
            Source.Objects when Objects.CanHaveIndex(level - 1) => Objects[level - 1],
            _ => null,
        };
    }

    public sealed record Automatable(int Value, Stageasset? Asset) : ListAttribute.Castable
    {
        /// <summary>An entry for a dropped asset; anything else makes an empty one.</summary>
        public object OnCastToList(object? dropped) => new Automatable(0, dropped as Stageasset);
    }
}

/// <summary>Names an automator and the fields of the holder that it drives.</summary>
public sealed class Automation
{
    public AutomatorObject? AutomatorObject { get; set; }
    public List<Field> Fields { get; init; } = [];

    public sealed record Field(string PropertyPath, bool Automate = true);
}
