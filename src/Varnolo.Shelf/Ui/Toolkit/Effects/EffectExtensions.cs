using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Further ways to show and colour an effect.</summary>
internal static class EffectExtensions
{
    extension(Effect effect)
    {
        /// <summary>Shows a copy on another node. It is destroyed when the effect is over.</summary>
        public Callback ShowAndDieAt(Stagenode parent) => effect.ShowAndDieAt(parent.WorldPosition, parent);

        /// <summary>Shows a copy that stays until the caller removes it, by calling the returned callback.</summary>
        public Callback ShowAndAwaitDeathAt(Vector2 position)
        {
            var copy = effect.CopyTo(position, effect.Node.Parent);
            copy.Show();
            var removeCopy = new Callback();
            removeCopy.Then(() => copy.IfAlive()?.Node.Destroy());
            return removeCopy;
        }

        public void AssignColorProfile(ColorProfile profile) => ColorProfileAssign.AssignAllComponents(effect.Node, profile);
    }
}
