using Stagix;

namespace Varnolo.Debug.Overlay;

internal static class DebugScreenManagerExtensions
{
    extension(DebugScreenManager manager)
    {
        /// <summary>An action that enables the overlay, for callers that need a callback.</summary>
        public Action SelfActivateAction => () => manager.Enabled = true;

        public void ToggleVisible() => manager.SetVisible(!manager.IsVisible);
    }

    extension(DebugScreenManager)
    {
        /// <summary>Adds a screen to the existing overlay. It isn't in the menu until it is registered.</summary>
        public static DebugScreen? Add(Type type)
        {
            var manager = Stage.Current.Scenes.FindFirst<DebugScreenManager>(onlyActive: false);
            if (manager == null)
            {
                Log.Error("[DebugScreenManager] No Instance of DebugScreenManager found");
                return null;
            }
            if (!type.IsAssignableTo(typeof(DebugScreen)))
            {
                Log.Error("[DebugScreenManager] must by typeof DebugScreen");
                return null;
            }
            var screen = (DebugScreen)Activator.CreateInstance(type)!;
            screen.Manager = manager;
            manager.Node.Add(screen);
            return screen;
        }

        /// <summary>Whether there has been any input, from the mouse or another device, since the overlay was last visible.</summary>
        public static bool HasMouseMoved() => Stage.Current.Scenes.FindFirst<DebugScreenManager>() is { HasNewInput: true };
    }
}
