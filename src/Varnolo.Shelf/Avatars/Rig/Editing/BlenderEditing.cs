using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Adds, pauses and shows blenders. Only avatar editors do that.</summary>
internal static class BlenderEditing
{
    extension(Blender blender)
    {
        /// <summary>The manager that the editor has added, or null if there is none.</summary>
        public BlendManager? BlendManager => blender.Node.GetAbove<BlendManager>();

        public Blend? GetBlendOf(Stagenode node) => blender.Blends.Find(blend => blend.Affected == node);

        /// <summary>Returns all ratios at which one of the nodes has a pose.</summary>
        public List<float> GetAllRatios() => [.. blender.Blends.SelectMany(static blend => blend.GetRatios()).Distinct()];

        public void SetCurrentTransformsAsDefaultTransforms()
        {
            foreach (var blend in blender.Blends) blend.SetCurrentTransformAsDefaultTransform();
        }

        /// <summary>Shows the result of a change.</summary>
        public void UpdateView() => blender.Set?.UpdateBlenderSetWithDisplay();

        /// <summary>Disables all other blenders of the set.</summary>
        public void DisableSiblingBlenders()
        {
            foreach (var sibling in blender.Set?.GetBlenders() ?? [])
            {
                if (sibling == blender || !sibling.Enabled) continue;
                sibling.Enabled = false;
                blender.DisabledSiblings.Add(sibling);
            }
        }

        /// <summary>Enables all blenders that <c>DisableSiblingBlenders</c> has ever disabled.</summary>
        public void EnableSiblings()
        {
            foreach (var sibling in blender.DisabledSiblings) sibling.Enabled = true;
        }
    }

    extension(BlenderSet set)
    {
        /// <summary>Returns the blenders that have a ratio of their own, instead of copying another blender's.</summary>
        public Blender[] GetDisplayBlenders() => [.. set.GetBlenders().Where(static blender => !blender.CopiesOther)];

        /// <summary>Adds an empty blender on a new node.</summary>
        public void AddBlender()
        {
            var node = new Stagenode();
            set.Node.Add(node);
            node.Name = $"Blender {set.Node.Children.Count}";
            node.Add(new Blender { Name = node.Name });
            RigStagelet.CreateAll(node);
            set.FindBlenders();
        }

        /// <summary>Pauses all blenders and shows the avatar at rest.</summary>
        public void DisableBlenders()
        {
            foreach (var blender in set.GetBlenders())
            {
                blender.DisplayBlended = false;
                blender.PoseAtRest();
            }
        }

        /// <summary>Lets all blenders move the avatar again.</summary>
        public void EnableBlenders()
        {
            foreach (var blender in set.GetBlenders()) blender.DisplayBlended = true;
            set.UpdateBlenderSetWithDisplay();
        }

        /// <summary>Shows the poses of all blenders, even of paused ones. Doesn't copy any ratios before.</summary>
        public void UpdateBlenderSetWithDisplay()
        {
            set.MovedNodes.Clear();
            foreach (var blender in set.GetBlenders()) blender.DisplayBlendTransforms();
        }
    }
}
