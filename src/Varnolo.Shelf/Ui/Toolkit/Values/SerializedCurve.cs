using Stagix;

namespace Varnolo.Ui.Toolkit.Values;

/// <summary>A curve in the format of the config tables: a list of points, each with the shape of the section after it.</summary>
public sealed class SerializedCurve
{
    public enum Type { Flat = 0, Linear = 1, EaseIn = 2, EaseOut = 3, EaseInOut = 4 }

    public sealed class Key
    {
        public float Time { get; set; }
        public float Value { get; set; }
        public Type Type { get; set; }

        /// <summary>The slope at the end of the previous section, or null if that section doesn't define one.</summary>
        public float? DueSlope { get; private set; }

        public CurveKey AddToCurve(ICollection<CurveKey> curve, Key? next)
        {
            var slope = next == null || next.Time == Time ? 0 : (next.Value - Value) / (next.Time - Time);
            var (leaving, arriving) = Type switch
            {
                Type.Flat => (float.PositiveInfinity, default(float?)),
                Type.Linear => (slope, slope),
                Type.EaseIn => (0, 2 * slope),
                Type.EaseOut => (2 * slope, 0),
                Type.EaseInOut => (0, 0),
                _ => (0, null),
            };
            if (next != null && arriving != null) next.DueSlope = arriving;
            var key = new CurveKey(Time, Value, DueSlope ?? (Type == Type.Flat ? float.PositiveInfinity : 0), leaving);
            curve.Add(key);
            return key;
        }
    }

    public List<Key> Keys { get; set; } = [];

    public Curve Parse()
    {
        var keys = new List<CurveKey>();
        for (var i = 0; i < Keys.Count; i++) Keys[i].AddToCurve(keys, i + 1 < Keys.Count ? Keys[i + 1] : null);
        return new([.. keys]);
    }
}
