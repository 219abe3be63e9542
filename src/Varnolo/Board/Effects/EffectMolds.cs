using Stagix;

namespace Varnolo.Board.Effects;

/// <summary>The effects by the names of what causes them.</summary>
internal static class EffectMolds
{
    public static readonly IReadOnlyDictionary<string, Stagemold> All = new Dictionary<string, Stagemold>();
}
