using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

internal static class EffectorExtensions
{
    extension(Effector)
    {
        /// <summary>Shows a copy of an effect with the scene's effector, in front of everything else.</summary>
        public static Callback ShowEffect(Effect effect, Vector2 position) => FindEffector().ShowEffectAt(effect, position);

        /// <summary>Shows a copy of an effect with the scene's effector, beside another node.</summary>
        public static Callback ShowEffect(Effect effect, Stagenode sibling, Vector2 position) => FindEffector().ShowEffectAt(effect, sibling, position);
    }

    private static Effector FindEffector() => Effector.Instance ?? throw new InvalidOperationException("[Effector] No effector on the stage");
}
