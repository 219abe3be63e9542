using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Effects;

internal static class EffectorExtensions
{
    // How long copies are kept after the end of the effect, in seconds.
    private const float DestroyDelay = .05f;

    extension(Effector)
    {
        /// <summary>Shows a copy of an effect with the scene's effector, in front of everything else.</summary>
        public static Callback ShowEffect(Effect effect, Vector2 position) => FindEffector().ShowEffectAt(effect, position);

        /// <summary>Shows a copy of an effect with the scene's effector, beside another node.</summary>
        public static Callback ShowEffect(Effect effect, Stagenode sibling, Vector2 position) => FindEffector().ShowEffectAt(effect, sibling, position);
    }

    private static Effector FindEffector() => Effector.Instance ?? throw new InvalidOperationException("[Effector] No effector on the stage");

    extension(Effector effector)
    {
        /// <summary>Shows a copy below the effector's own node.</summary>
        public Callback ShowEffectAt(Effect effect, Vector2 position) => effector.ShowCopy(effect.Copy(effector.Node), position);

        /// <summary>Shows a copy beside another node, so that the two are drawn in the same part of the screen.</summary>
        public Callback ShowEffectAt(Effect effect, Stagenode sibling, Vector2 position) => effector.ShowCopy(effect.Copy(sibling.Parent), position);

        private Callback ShowCopy(Effect copy, Vector2 position)
        {
            var handle = copy.ShowAt(position);
            handle.WhenSettled(() => Timer.Run(() => copy.IfAlive()?.Node.Destroy(), DestroyDelay));
            effector.TriggerEffectInstantiateListeners(copy);
            return handle;
        }
    }
}
