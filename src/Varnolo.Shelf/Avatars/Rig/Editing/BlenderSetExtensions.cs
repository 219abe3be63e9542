using Stagix;

namespace Varnolo.Avatars.Rig;

// Lists, adds and pauses blenders. Only for avatar editors.
internal static partial class BlenderSetExtensions
{
    extension(BlenderSet blenderSet)
    {
        /// <summary>Returns the blenders that aren't linked to another one.</summary>
        public Blender[] GetDisplayBlenders() => [.. blenderSet.GetBlenders().Where(static blender => !blender.CopiesOther)];

        /// <summary>Applies all blenders, including those that are paused. Doesn't copy ratios between linked blenders.</summary>
        public void UpdateBlenderSetWithDisplay()
        {
            blenderSet.MovedNodes.Clear();
            foreach (var blender in blenderSet.GetBlenders()) blender.DisplayBlendTransforms();
        }

        /// <summary>Pauses all blenders and shows the avatar at rest.</summary>
        public void DisableBlenders()
        {
            foreach (var blender in blenderSet.GetBlenders())
            {
                blender.DisplayBlended = false;
                blender.DisplayDefaultTransforms();
            }
        }

        public void EnableBlenders()
        {
            foreach (var blender in blenderSet.GetBlenders()) blender.DisplayBlended = true;
            blenderSet.UpdateBlenderSetWithDisplay();
        }

        /// <summary>Adds an empty blender on a new node.</summary>
        public void AddBlender()
        {
            var node = new Stagenode();
            blenderSet.Node.Add(node);
            node.Name = $"Blender {blenderSet.Node.Children.Count}";
            node.Add(new Blender { Name = node.Name });
            RigStagelet.CreateAll(node);
            blenderSet.UpdateBlenders();
        }
    }
}
