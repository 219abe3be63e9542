namespace Varnolo.Debug.Visits;

/// <summary>Second names for members that record and replay sessions.</summary>
internal static class AutomatedTestManagerExtensions
{
    extension(NavigationAction action)
    {
        public void Call() => action.Execute();
    }

    // The sessions are called "on start" because both begin when the game starts.
    extension(AutomatedTestManager manager)
    {
        /// <summary>The session that is being recorded, or null.</summary>
        public TestSequence? RecordOnStart => manager.RecordedSession;

        /// <summary>The session that is being replayed, or null.</summary>
        public TestSequence? SimulateOnStart => manager.ReplayedSession;
    }
}
