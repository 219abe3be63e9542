using Stagix;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>A curve in the format of the config tables: a list of points, each with the shape of the section after it.</summary>
public sealed class SerializedCurve
{
    /// <summary>A point with this slope keeps the value constant until the next one.</summary>
    private const float Step = float.PositiveInfinity;

    public enum Type { Flat = 0, Linear = 1, EaseIn = 2, EaseOut = 3, EaseInOut = 4 }

    public sealed class Key
    {
        public float Time { get; set; }
        public float Value { get; set; }
        public Type Type { get; set; }

        /// <summary>The slope with which the section before this point ends. The previous point sets it, because it has the section's shape.</summary>
        public float? DueSlope { get; private set; }

        /// <summary>Adds this point to a curve, and prepares the next point. The points must therefore be added in order.</summary>
        public CurveKey AddToCurve(ICollection<CurveKey> curve, Key? next)
        {
            var section = GetSectionSlopes(next);
            if (next != null && section.End != null) next.DueSlope = section.End;

            var defaultInSlope = Type == Type.Flat ? Step : 0;
            var key = new CurveKey(Time, Value, InSlope: DueSlope ?? defaultInSlope, OutSlope: section.Start);
            curve.Add(key);
            return key;
        }

        /// <summary>Returns the slopes at both ends of the section from this point to the next. The end is null if the next point decides.</summary>
        private (float Start, float? End) GetSectionSlopes(Key? next)
        {
            var averageSlope = next == null || next.Time == Time ? 0 : (next.Value - Value) / (next.Time - Time);
            return Type switch
            {
                Type.Flat => (Step, null),
                Type.Linear => (averageSlope, averageSlope),
                Type.EaseIn => (0, 2 * averageSlope),
                Type.EaseOut => (2 * averageSlope, 0),
                Type.EaseInOut => (0, 0),
                _ => (0, null),
            };
        }
    }

    public List<Key> Keys { get; set; } = [];

    public Curve Parse()
    {
        var keys = new List<CurveKey>();
        for (var i = 0; i < Keys.Count; i++)
        {
            var next = Keys.ElementAtOrDefault(i + 1);
            Keys[i].AddToCurve(keys, next);
        }
        return new([.. keys]);
    }
}
