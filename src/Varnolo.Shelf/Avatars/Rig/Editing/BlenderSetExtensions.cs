using Stagix;

namespace Varnolo.Avatars.Rig;

// Lists, adds and pauses the blenders of an avatar, to edit it. The game doesn't use this.
internal static partial class BlenderSetExtensions
{
    extension(BlenderSet blenderSet)
    {
        /// <summary>Returns the blenders that have a ratio of their own, instead of copying another blender's.</summary>
        public Blender[] GetDisplayBlenders() => [.. blenderSet.GetBlenders().Where(static blender => !blender.CopiesOther)];

        /// <summary>Moves the avatar to the poses of all blenders, even if they are paused. Doesn't copy any ratios before.</summary>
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
                // Pauses the blender.
                blender.DisplayBlended = false;
                blender.DisplayDefaultTransforms();
            }
        }

        /// <summary>Lets all blenders move the avatar again.</summary>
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
