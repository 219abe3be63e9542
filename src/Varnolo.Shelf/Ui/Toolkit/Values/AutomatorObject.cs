using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Core.Utilities.Authoring;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>A table with a row of values for each name and a column for each level. It also lists the assets that the values are meant for.</summary>
public sealed class AutomatorObject : Stageasset
{
    public List<Automator> Automators { get; init; } = [];
    public List<Automatable> Automatables { get; init; } = [];

    /// <summary>A row of the table: a name with a value for each level.</summary>
    public sealed class Automator
    {
        public enum Source
        {
            /// <summary>The values are numbers on a curve.</summary>
            Values,

            /// <summary>There is a list with an object for each level.</summary>
            Objects,
        }

        public string Name { get; set; } = "";
        public Source Type { get; set; }
        public CurveValueScaler Values { get; set; } = new();
        public List<object> Objects { get; init; } = [];

        /// <summary>Looks up the value for a level, counted from 1: an int or one of the objects. Null if the list of objects is too short.</summary>
        public object? GetAutomatedValue(int level) => Type switch
        {
            Source.Values => (int)Values.ScaleTo(level - 1),
            Source.Objects when Objects.CanHaveIndex(level - 1) => Objects[level - 1],
            _ => null,
        };
    }

    /// <summary>An asset that gets the values.</summary>
    public sealed record Automatable(int Value, Stageasset? Asset) : ListAttribute.Castable
    {
        /// <summary>Creates the entry when somebody drops an asset onto the list in an editor. Anything else gives an empty entry.</summary>
        public object OnCastToList(object? dropped) => new Automatable(0, dropped as Stageasset);
    }
}
